// The rules of animal parking: pieces on a grid, each of which slides along its own axis until something
// stops it, or off the board. How long that takes and what happens on the road is up to PuzzleYard.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "game/minigames/merge/puzzle/rules/PuzzleTables.h"

namespace game {

enum class ChessPiecesMove { Up, Down, Left, Right };  // Up is away from the player
enum class CellState { Normal, Shelter, RoadNpc, LiftBarricade };
enum class DefeatType { Npc, Time, Step };

using Cell = engine::IVec2;  // column and row on the building grid

constexpr Cell StepOf(ChessPiecesMove way) {
  constexpr Cell kSteps[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
  return kSteps[int(way)];
}
constexpr bool IsUpright(ChessPiecesMove way) {
  return way == ChessPiecesMove::Up || way == ChessPiecesMove::Down;
}

struct ChessPiece {
  ChessPiecesData chessPiecesData;
  ChessPiecesInfoData chessPiecesInfoData;
  Cell currentPosition{0};                                // the centre
  ChessPiecesMove chessPiecesMove = ChessPiecesMove::Up;  // as it was set up
  bool ChangeToBarrier = true;                            // only a lift that is down isn't one
  bool isMoveOut = false;

  CellState Type() const { return CellState(chessPiecesData.type); }
  // An animal or a cart. A rock is a cart that may only go sideways, and so never does.
  bool IsMovable() const {
    const int acrossItsWay = IsUpright(chessPiecesMove) ? 1 : 0;
    return (Type() == CellState::Normal || Type() == CellState::Shelter) &&
           chessPiecesData.move != acrossItsWay;
  }
  // A cart, barrier or walker, each of which asks for a thought of its own.
  bool IsThing() const {
    return Type() != CellState::Normal && (Type() != CellState::Shelter || IsMovable());
  }
  Cell Size() const;  // as it is turned
  // Its cells are all from the first up to, but without, the second.
  Cell Low() const { return currentPosition - Size() / 2; }
  Cell High() const { return Low() + Size(); }
};

class PuzzleBoard {
 public:
  static constexpr Cell ChessboardStartingPoint{80, 20};  // the lower left cell of every board
  static constexpr float kCell = 2;                       // in the world, whose floor is x and z

  // The middle of a cell.
  static engine::Vec3 WorldOf(Cell cell);
  // Where a piece of that turned size stands.
  static engine::Vec3 WorldOf(Cell cell, Cell size);

  // Throws for a board that isn't in the tables.
  PuzzleBoard(const PuzzleTables& tables, int id);
  PuzzleBoard(ChessboardData data, const std::vector<ChessPiecesData>& pieces, const ChessPiecesInfo& shapes);

  struct Outcome {
    enum Kind { Refused, Slides, Leaves } kind = Refused;
    int cells = 0;  // how far it slides
    int hit = -1;   // what it slides against
  };
  // Takes a step, even where there is no room to move. Nobody moves once the board is solved or lost.
  Outcome MoveChessPieces(int piece, ChessPiecesMove way);
  // What a move would do, but for the steps.
  Outcome LookAhead(int piece, ChessPiecesMove way) const;
  // Along its own axis, those ways in which it gets any further.
  std::vector<ChessPiecesMove> OpenWaysOf(int piece) const;
  // Whether it moves at all, that way.
  static bool IsPermitted(const ChessPiece& piece, ChessPiecesMove way);

  // As if it had never been there.
  void TakeAway(int piece);

  const ChessboardData& Data() const { return data_; }
  const std::vector<ChessPiece>& Pieces() const { return pieces_; }
  ChessPiece& operator[](int piece) { return pieces_[size_t(piece)]; }
  Cell Size() const { return size_; }
  Cell Top() const { return ChessboardStartingPoint + size_ - 1; }  // the upper right cell
  // Still. Who is on the road to the exit has left.
  bool HasToLeave(const ChessPiece& piece) const;
  int CurrentChessPiecesCount() const;        // who have to
  int StepAcounts() const { return steps_; }  // left
  bool IsSolved() const { return CurrentChessPiecesCount() == 0; }
  bool IsLost() const { return steps_ == 0 && !IsSolved(); }
  // There is one more star for whoever makes no more moves than the board needs. So many are left for it;
  // below 0 they were too many.
  int StepsForStar() const;
  // It can still be won, or is.
  bool HasStar() const { return StepsForStar() >= (IsSolved() ? 0 : 1); }
  // What a win brings now.
  int Points() const;
  int OperateSteps() const { return moves_; }  // made
  bool IsFree(int lift) const;                 // nobody stands on it
  bool IsRaised(int lift) const { return pieces_[size_t(lift)].ChangeToBarrier && IsFree(lift); }
  int MovesToLift() const;                                  // until the barriers rise, or sink again
  bool HasKey() const { return data_.chessPiecesId != 0; }  // then only that has to leave
  bool IsKey(int piece) const { return pieces_[size_t(piece)].chessPiecesData.id == data_.chessPiecesId; }

  // For looking ahead: what tells two positions apart, and the way back to one, with so many steps left.
  std::string Position() const;
  std::string PositionAfter(int piece, ChessPiecesMove way) const;
  void SetPosition(const std::string& position, int steps = ChessboardData::kNoStepLimit);
  // The same once the barriers have counted one more move, which nobody made.
  std::string Later(std::string position) const;

 private:
  // The cell's piece or raised lift; -1 for none.
  int ObstacleAt(Cell cell) const;
  void Occupy(int piece, bool there);
  void MoveLifts();
  // After so many moves, with one piece elsewhere.
  std::string PositionWith(int moves, int moved, Cell place) const;

  ChessboardData data_;
  Cell size_;
  std::vector<ChessPiece> pieces_;
  std::vector<int> cells_, lifts_;  // the piece on each. A lift stays where it is, whoever stood on it.
  bool hasLifts_ = false;
  int steps_ = 0, moves_ = 0;
};

}  // namespace game
