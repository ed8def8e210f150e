// A piece of animal parking as it moves: one leg after the other, each of which can be held and taken up
// again. Whoever stands has no leg.
#pragma once
#include <limits>
#include <optional>
#include <vector>

#include "game/minigames/merge/puzzle/rules/PuzzleBoard.h"

namespace game {

struct PuzzlePose {
  engine::Vec3 place{0};
  float yaw = 0;  // degrees to the right, seen from above; 0 is up
};

struct PuzzleLeg {
  enum Kind { Slide, SlideOut, Turn, Straight } kind = Slide;  // on the board two, on the road two
  std::vector<engine::Vec3> points;
  float seconds = 0;
  float yaw = 0, turn = 0;  // at its start, and by how much it changes
  int hit = -1;             // the piece that a slide ends at
  float elapsed = 0;

  PuzzlePose Pose() const;
  // On the road what follows begins a little earlier, which rounds the corners off.
  bool IsOver() const;
};

struct PuzzleDriver {
  // What it does on the road.
  enum Traffic {
    Drives,
    Queues,       // behind somebody
    ComesToTurn,  // and hasn't looked aside yet
    WaitsToTurn,  // for others in the lane
    SetsOff,      // in a moment
    OpenTurn      // the lane is free for it
  };

  explicit PuzzleDriver(const ChessPiece& piece);

  bool IsOnRoad() const { return leg && (leg->kind == PuzzleLeg::Turn || leg->kind == PuzzleLeg::Straight); }
  bool IsOnBoard() const { return leg && !IsOnRoad(); }  // and moves there
  // On the board, towards something that stops it.
  bool IsMoveIng() const { return leg && leg->kind == PuzzleLeg::Slide; }
  bool IsRayBlocked() const { return traffic == Queues; }
  bool IsHeld() const { return IsRayBlocked() || traffic == WaitsToTurn || traffic == SetsOff; }
  // A turn begins, or is over.
  void StartTurn(bool begins);
  // Holds its leg, at least until then.
  void PauseMoving(Traffic why, double until);
  // That place as seen from here: to the right, and ahead.
  engine::Vec2 Seen(engine::Vec2 place) const;
  // From its body.
  float DistanceTo(engine::Vec2 place) const;
  // Whether it stands there.
  bool Covers(engine::Vec2 place) const;
  // Whether a ray of that length meets it. A ray that begins inside doesn't.
  bool IsMetBy(engine::Vec2 from, engine::Vec2 way, float length) const;

  CellState type;
  Cell size;          // of the cells that it covers
  engine::Vec2 half;  // of its body, across and along

  PuzzlePose pose;
  std::optional<PuzzleLeg> leg;
  Cell at;                    // the end of the leg
  ChessPiecesMove chessMove;  // the way of the last swipe, or on the road of the leg
  bool isTurn = false;        // has been turned round
  double turnShield = 0;      // until then it takes no swipe
  bool gone = false;          // out at the exit

  // Of a walker, who goes to and fro.
  struct Pace {
    float along = 0;  // from the middle, in units
    bool isBack = false;
    float rested = 0;  // seconds since the last turn
  } pace;

  Traffic traffic = Drives;
  double heldUntil = 0;                                  // at the earliest
  double moveTime = std::numeric_limits<double>::max();  // when it left the board
  bool isOpenLeftRightRay = true;                        // its first turn is still to come
};

inline engine::Vec2 FromAbove(engine::Vec3 place) { return {place.x, place.z}; }
// The direction of a yaw.
engine::Vec2 Heading(float yaw);

}  // namespace game
