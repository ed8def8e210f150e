/*
 * Leads an animal from the edge of the board to the exit and keeps it apart from the others on the
 * way. DriveOn() replaces a leg that is over by the next one: a turn after a slide or a straight,
 * and after a turn a straight, or another turn if the lane's end is already passed. ShootRaycast()
 * only changes the driver's traffic state, by rays against the other animals' bodies. That state
 * links the two: a new turn starts as ComesToTurn, and its end sets Drives.
 */
#include "game/minigames/merge/puzzle/rules/PuzzleRoad.h"

namespace game {
namespace {

using enum ChessPiecesMove;

// The lanes are driven left along the bottom and the top, and up along both sides, so nobody ever
// turns into Right or Down here.
ChessPiecesMove GetMakeTurnChessPiecesMove(ChessPiecesMove way) { return IsUpright(way) ? Left : Up; }

// Only animals see each other.
bool IsSeen(const PuzzleDriver& other, const PuzzleDriver& by) {
  return &other != &by && !other.gone && other.type == CellState::Normal;
}

}  // namespace

PuzzleRoad::PuzzleRoad(Cell top, const PuzzleTuning& tuning)
    : corner_(PuzzleBoard::ChessboardStartingPoint),
      top_(top),
      exit_(corner_.x, top_.y + ExitHeight),
      tuning_(&tuning) {}

// --- The way ---

bool PuzzleRoad::DriveOn(PuzzleDriver& driver) const {
  // Needs a leg, and goes by its end, not by the pose. Whoever comes along the upper lane turns
  // into the cell 3 left of and 6 above the board's upper left one. The exit is 3 and 4 cells from
  // there, a distance of exactly 5, so that turn is the last leg.
  if (glm::distance(Vec2(driver.at), Vec2(exit_)) <= RemovalDistance) return false;
  if (driver.leg->kind == PuzzleLeg::Turn)
    EndTurn(driver);
  else
    PullOutChessboard(driver, driver.chessMove);
  return true;
}

void PuzzleRoad::EndTurn(PuzzleDriver& driver) const {
  // A turn is over 0.1 seconds early, when its yaw isn't quite there yet. Setting the full angle
  // keeps such remainders from adding up over several turns. The place isn't corrected: the next
  // leg starts from where the animal is.
  driver.pose.yaw = driver.leg->yaw + driver.leg->turn;
  driver.StartTurn(false);
  const ChessPiecesMove way = GetMakeTurnChessPiecesMove(driver.chessMove);
  // Two turns in a row are driven as one, without another look aside.
  if (!ChessPiecesCrastidrome(driver, way)) ChessPiecesMakeTurn(driver, way);
}

void PuzzleRoad::PullOutChessboard(PuzzleDriver& driver, ChessPiecesMove way) const {
  ChessPiecesMakeTurn(driver, way);
  driver.StartTurn(true);
}

void PuzzleRoad::ChessPiecesMakeTurn(PuzzleDriver& driver, ChessPiecesMove way) const {
  constexpr int kCurve = 3;  // straight pieces
  const Cell from = driver.at;
  const Cell to = way == Up     ? Cell(from.x - TurningAmplitude, top_.y + TurningAmplitude)
                  : way == Down ? Cell(from.x - TurningAmplitude, corner_.y - TurningAmplitude)
                  : way == Left ? Cell(corner_.x - TurningAmplitude, from.y + TurningAmplitude)
                                : Cell(top_.x + TurningAmplitude, from.y + TurningAmplitude);
  // The curve goes half way out to the corner between the two.
  const Cell high = glm::max(from, to), low = glm::min(from, to);
  // The cell where the old direction meets the new lane. From (90, 37) up to (87, 42) it is (90,
  // 42). The middle is (88, 39) in whole numbers, which puts the control point at (89, 41).
  const Cell bend(way == Left ? low.x : high.x, way == Up ? high.y : low.y);
  const Vec3 start = driver.pose.place, end = PuzzleBoard::WorldOf(to),
             control = PuzzleBoard::WorldOf(bend - (bend - (from + to) / 2) / 2);
  PuzzleLeg turn{.kind = PuzzleLeg::Turn,
                 .seconds = glm::distance(Vec2(from), Vec2(to)) / tuning_->MoveSpeed,
                 .yaw = driver.pose.yaw,
                 .turn = way == Up || way == Right ? -90.f : 90.f};
  // Points on a quadratic curve from start to end that bends towards control.
  for (int i = 0; i <= kCurve; ++i) {
    const float t = float(i) / kCurve;
    turn.points.push_back(glm::mix(glm::mix(start, control, t), glm::mix(control, end, t), t));
  }
  driver.leg = std::move(turn);
  driver.chessMove = way;
  // `at` is where the next leg is reckoned from, so it changes only once `from` has been used.
  driver.at = to;
}

bool PuzzleRoad::ChessPiecesCrastidrome(PuzzleDriver& driver, ChessPiecesMove way) const {
  const bool isLast = way == Up && driver.at.x <= corner_.x;
  // On the left lane the straight runs on to the exit's row. On the right lane it ends at the
  // board's top row, and on the upper and lower lanes at its first column, where the next turn
  // begins.
  const int cells = isLast      ? exit_.y - driver.at.y
                    : way == Up ? top_.y - driver.at.y
                                : driver.at.x - corner_.x;
  // Nothing has been changed yet, so EndTurn() can still make a turn of it. Who leaves to the
  // right from the top row ends its turn 3 rows above it, which gives -3. With 0 cells the leg is
  // simply over at once.
  if (cells < 0) return false;
  driver.chessMove = way;
  driver.at += StepOf(way) * cells;
  driver.leg = PuzzleLeg{.kind = PuzzleLeg::Straight,
                         .points = {driver.pose.place, PuzzleBoard::WorldOf(driver.at, driver.size)},
                         .seconds = float(cells) / tuning_->MoveSpeed,
                         .yaw = driver.pose.yaw};
  return true;
}

// --- Traffic ---

void PuzzleRoad::ShootRaycast(PuzzleDriver& driver, const std::vector<PuzzleDriver>& all, double now) const {
  using enum PuzzleDriver::Traffic;
  constexpr double kSetOff = 0.2;
  // Near the exit nobody waits.
  const Vec3 corner = PuzzleBoard::WorldOf({corner_.x - RoadCenterWidth, top_.y + RoadCenterWidth});
  // 13 units are six and a half cells.
  if (glm::distance(driver.pose.place, corner) < OutDistance) return;

  switch (driver.traffic) {
    case Drives:
      if (ForwardRay(driver, all))
        driver.PauseMoving(Queues, now + double(tuning_->StraightRayWaitingTime) / 1000);
      return;
    case ComesToTurn:
      // The turn is the current leg already, so waiting holds it at its start. If the lane is free
      // at the first look, there is no delay.
      driver.traffic = IsCanTurn(driver, all) ? OpenTurn : WaitsToTurn;
      return;
    case WaitsToTurn:
      // The lane isn't looked at again during this delay.
      if (IsCanTurn(driver, all)) driver.PauseMoving(SetsOff, now + kSetOff);
      return;
    case Queues:
    case SetsOff:
      return ResumeMovingIfFree(driver, all, now);
    case OpenTurn:
      return;
  }
}

void PuzzleRoad::ResumeMovingIfFree(PuzzleDriver& driver, const std::vector<PuzzleDriver>& all,
                                    double now) const {
  const bool isRayBlocked = driver.IsRayBlocked();
  // A queue needs both: its time is up and nobody is ahead any more. SetsOff only needs the time.
  if (now < driver.heldUntil || (isRayBlocked && ForwardRay(driver, all))) return;
  driver.traffic = isRayBlocked ? PuzzleDriver::Drives : PuzzleDriver::OpenTurn;
}

bool PuzzleRoad::ForwardRay(const PuzzleDriver& driver, const std::vector<PuzzleDriver>& all) const {
  // A long animal's own nose is further ahead than a short one sees.
  const float sight = std::max(tuning_->StraightRayLength, driver.half.y + 1);
  const Vec2 from = FromAbove(driver.pose.place), ahead = Heading(driver.pose.yaw);
  return std::ranges::any_of(all, [&](const PuzzleDriver& other) {
    return IsSeen(other, driver) && other.IsMetBy(from, ahead, sight);
  });
}

bool PuzzleRoad::IsCanTurn(const PuzzleDriver& driver, const std::vector<PuzzleDriver>& all) const {
  constexpr float kBeside = 10;
  // Three cells across the lane that it turns into, as seen from where the turn ends, in the lane's middle.
  struct Row {
    Cell first, step, offset;
  };
  // In the order of ChessPiecesMove, by which it is indexed.
  constexpr Row kRows[] = {{{3, -1}, {0, 1}, {1, 0}},     // up, into the upper lane: where the turn begins
                           {{0, -2}, {0, 1}, {-1, 0}},    // down, into the lower lane: where it ends
                           {{-1, 0}, {1, 0}, {0, 1}},     // left, into the left lane: where it ends
                           {{-1, -3}, {1, 0}, {0, -1}}};  // right, into the right lane: where it begins
  const Row& row = kRows[int(driver.chessMove)];
  const Cell first = driver.at + row.first + row.offset * int(tuning_->TurnRayOffset);
  // All rays across the lane go to the driver's left. Turning up or right, that is along with the
  // traffic there; turning down or left, it is against it.
  const Vec2 here = FromAbove(driver.pose.place), ahead = Heading(driver.pose.yaw), left(-ahead.y, ahead.x);

  const auto comesAlong = [&](const PuzzleDriver& other) {
    for (int i = 0; i < 3; ++i)
      for (const Vec2 aside : {Vec2(0), Vec2(1, 0), Vec2(0, 1)}) {
        // Three rays per cell, the others half a cell aside, so that a body between two cells
        // isn't missed.
        const Vec2 from = FromAbove(PuzzleBoard::WorldOf(first + row.step * i)) + aside;
        if (other.IsMetBy(from, left, tuning_->TurnRayLength)) return true;
      }
    return false;
  };
  return std::ranges::none_of(all, [&](const PuzzleDriver& other) {
    if (!IsSeen(other, driver)) return false;
    const bool isBeside = other.IsMetBy(here, left, kBeside) || other.IsMetBy(here, -left, kBeside);
    // Somebody beside is judged by this alone, without the lane. Only one of two can be earlier,
    // so they don't wait for each other, and equal times stop neither. Whoever is still on the
    // board has the largest moveTime and so holds nobody up.
    if (!isBeside) return comesAlong(other);
    // The animal that left the board first turns first.
    return driver.isOpenLeftRightRay && other.moveTime < driver.moveTime;
  });
}

}  // namespace game
