/*
 * Plays a board in real time on top of the rules of PuzzleBoard. Move asks the board for the
 * outcome of a swipe at once and gives the driver of the piece a leg that shows it. Step cuts time
 * into short slices, in which walkers pace, legs advance, and whoever is under way looks out for
 * others. What happens is queued as events until TakeEvents, and Settle ends the play once.
 */
#include "game/minigames/merge/puzzle/rules/PuzzleYard.h"

#include <cmath>

namespace game {
namespace {

using enum ChessPiecesMove;
using Outcome = PuzzleBoard::Outcome;

// Seconds that a walker stands before it sets off again, and how near to it, in units, an animal
// on the board loses the game.
constexpr float kWalkerRest = 1, kWalkerRadius = 0.8f;

// Degrees, looked up by the value of the way: the order has to match that of ChessPiecesMove.
constexpr float YawOf(ChessPiecesMove way) {
  constexpr float kYaws[] = {0, 180, 270, 90};
  return kYaws[int(way)];
}

}  // namespace

// There and back, at two units a second: one way takes as many seconds.
float PuzzleYard::ReachOf(const ChessPiece& walker) {
  // The longer side counts, whichever way it walks: 6 by 2 gives 3, so 6 units from end to end in
  // 3 seconds.
  const Vec3 size = walker.chessPiecesInfoData.chessPiecesSize;
  return std::max(size.x, size.z) / 2;
}

// The drivers are made in the order of the board's pieces, so one number means the same piece in
// both. The tuning is kept as a pointer and has to outlive the yard.
PuzzleYard::PuzzleYard(const PuzzleTables& tables, int board, const PuzzleTuning& tuning)
    : board_(tables, board), tuning_(&tuning), road_(board_.Top(), tuning) {
  for (const ChessPiece& piece : board_.Pieces()) {
    PuzzleDriver& driver = drivers_.emplace_back(piece);
    driver.pose = {PuzzleBoard::WorldOf(driver.at, driver.size), YawOf(driver.chessMove)};
    driver.pace.along = ReachOf(piece);
    // No time passes here: it only puts the walker at the positive end of its way, instead of in
    // the middle.
    if (driver.type == CellState::RoadNpc) Walk(int(drivers_.size()) - 1, 0);
  }
}

std::optional<int> PuzzleYard::RemainingTime() const {
  const int limit = board_.Data().curLevelTime;
  if (limit == PuzzleTables::kNoTimeLimit) return std::nullopt;
  // A second counts once it is over: with a limit of 60 this tells 60 until a whole second has
  // passed, and 0 after 60 of them.
  return std::max(0, limit - int(playingTime_));
}

int PuzzleYard::PieceAt(Vec2 place) const {
  for (size_t i = 0; i < drivers_.size(); ++i) {
    const ChessPiece& piece = board_.Pieces()[i];
    if (piece.IsMovable() && !piece.isMoveOut && drivers_[i].Covers(place)) return int(i);
  }
  return -1;
}

bool PuzzleYard::IsWalking(int number) const {
  // After the end nobody counts as walking, as StepOnce no longer calls Walk.
  return playing_ && drivers_[size_t(number)].pace.rested > kWalkerRest;
}

void PuzzleYard::Tell(PuzzleEvent::Kind kind, int piece, int other) {
  events_.push_back({kind, piece, other, piece < 0 ? Up : Of(piece).chessMove});
}

// --- Swipes ---

std::optional<ChessPiecesMove> PuzzleYard::WayOf(int piece, Vec2 swipe) const {
  const bool upright = IsUpright(board_.Pieces()[size_t(piece)].chessPiecesMove);
  // Measured so that 0 and 180 are straight across the piece and 90 is along it. With an
  // OperatingAngle of 150 a swipe needs 30 degrees from across: for an upright piece (1, 1) has 45
  // and means Up, while (2, -1) has about 27 and means nothing.
  const float angle = glm::degrees(upright ? std::atan2(swipe.y, swipe.x) : std::atan2(swipe.x, swipe.y));
  // To either side alike: a sideways swipe shouldn't cost a step.
  const float fromAcross = std::min(std::abs(angle), 180 - std::abs(angle));
  if (fromAcross < 180 - tuning_->OperatingAngle) return std::nullopt;
  if (upright) return angle > 0 ? Up : Down;
  return angle > 0 ? Right : Left;
}

bool PuzzleYard::Move(int piece, ChessPiecesMove way) {
  if (!playing_ || board_[piece].isMoveOut || now_ < Of(piece).turnShield) return false;
  // Has to come before Slide, which takes its way from the driver.
  TurnChessPieces(piece, way);  // even where it may not go
  const Outcome outcome = board_.MoveChessPieces(piece, way);
  if (outcome.kind != Outcome::Refused) Slide(piece, outcome);
  // Also true when the board refused: the swipe was taken, though the piece only turned.
  return true;
}

void PuzzleYard::TurnChessPieces(int number, ChessPiecesMove way) {
  constexpr double kShield = 0.1;
  const ChessPiece& piece = board_[number];
  PuzzleDriver& driver = Of(number);
  driver.chessMove = way;
  if (!piece.IsMovable()) return;
  driver.pose.yaw = YawOf(way);
  // While isTurn is set, another turn starts no new shield, so swiping to and fro can't hold a
  // piece back.
  if (way != piece.chessPiecesMove && !std::exchange(driver.isTurn, true)) driver.turnShield = now_ + kShield;
}

void PuzzleYard::Slide(int piece, const Outcome& outcome) {
  constexpr float kHurry = 0.7f;
  PuzzleDriver& driver = Of(piece);
  const ChessPiecesMove way = driver.chessMove;
  const bool leaves = outcome.kind == Outcome::Leaves;
  driver.at = board_[piece].currentPosition;
  int cells = outcome.cells;
  if (leaves) {
    const Cell rest = way == Up || way == Right ? board_.Top() - driver.at
                                                : driver.at - PuzzleBoard::ChessboardStartingPoint;
    // With the top at 9, an animal that goes up from 5 has 4 cells to go, and its driver ends at
    // 8. From 9 itself the rest is 0, and without the minimum of 1 the next line would move it
    // back a cell.
    cells = std::max(1, IsUpright(way) ? rest.y : rest.x);  // nobody at the rim steps back first
    driver.at += StepOf(way) * (cells - 1);  // to just inside the last row, where the road begins
  }
  // Starts where the piece is seen now, not on its old cell, so a swipe during a slide makes no
  // jump. It replaces a leg that still runs, whose end is then never told. At a speed of 11, 4
  // cells take 4 / 11 * 0.7, about 0.25 seconds.
  driver.leg = PuzzleLeg{.kind = leaves ? PuzzleLeg::SlideOut : PuzzleLeg::Slide,
                         .points = {driver.pose.place, PuzzleBoard::WorldOf(driver.at, driver.size)},
                         .seconds = float(cells) / tuning_->MoveSpeed * kHurry,
                         .yaw = driver.pose.yaw,
                         .hit = outcome.hit};
  Tell(PuzzleEvent::Drives, piece);
}

// --- Time ---

void PuzzleYard::Step(double seconds) {
  constexpr float kLongestStep = 1 / 60.f;  // so that nobody jumps over a walker in a slow frame
  // Taken once for the whole call: if the play ends in one of the slices, the others keep the old
  // pace.
  seconds *= Pace();
  for (; seconds > 0; seconds -= kLongestStep) StepOnce(std::min(float(seconds), kLongestStep));
}

void PuzzleYard::StepOnce(float seconds) {
  const int count = int(drivers_.size());
  if (playing_) now_ += seconds;
  // Everybody moves before anybody looks, so that distances are compared at the same moment.
  for (int piece = 0; piece < count; ++piece) {
    PuzzleDriver& driver = Of(piece);
    if (driver.type == CellState::RoadNpc && playing_) Walk(piece, seconds);
    if (driver.leg && !(playing_ && driver.IsHeld())) Follow(piece, seconds);
  }
  for (int piece = 0; piece < count && playing_; ++piece) {
    if (Of(piece).IsOnBoard()) LookForWalkers(piece);
    if (Of(piece).IsOnRoad() && Of(piece).type == CellState::Normal) LookForOthers(piece);
  }
  // The result waits for the last slide, which may still meet a walker. Solved is asked first: a
  // board won with its last step stays won, as a second Settle does nothing.
  if (std::ranges::none_of(drivers_, &PuzzleDriver::IsOnBoard)) {
    if (board_.IsSolved()) Settle({});
    if (board_.IsLost()) Settle(DefeatType::Step);
  }
  const auto moves = [](const PuzzleDriver& driver) { return driver.leg.has_value(); };
  if (!playing_ && std::ranges::none_of(drivers_, moves) && !std::exchange(over_, true))
    Tell(PuzzleEvent::Over);
  // Without the check for a solved board the clock could still turn a win into a defeat while the
  // last one slides out.
  if (!playing_ || board_.OperateSteps() == 0 || board_.IsSolved()) return;
  playingTime_ += seconds;
  if (RemainingTime() == 0) Settle(DefeatType::Time);
}

void PuzzleYard::Follow(int piece, float seconds) {
  PuzzleDriver& driver = Of(piece);
  driver.leg->elapsed += seconds;
  driver.pose = driver.leg->Pose();
  if (!driver.leg->IsOver()) return;
  // A slide within the board ends here. A slide out goes on like any leg of the road: DriveOn is
  // asked for the next one, and false means that there is none.
  if (driver.leg->kind == PuzzleLeg::Slide) return EndSlide(piece);
  if (driver.leg->kind == PuzzleLeg::SlideOut) {
    driver.moveTime = now_;
    Tell(PuzzleEvent::LeavesBoard, piece);
  }
  if (!road_.DriveOn(driver)) Arrive(piece);
}

void PuzzleYard::EndSlide(int piece) {
  // Read before the reset, which destroys the leg. It is used as an index unchecked, so each Slide
  // has to end against some piece.
  const int hit = Of(piece).leg->hit;
  Of(piece).leg.reset();
  Tell(PuzzleEvent::Stops, piece);
  const bool standsStill = !board_[hit].isMoveOut && !Of(hit).IsMoveIng();
  Tell(PuzzleEvent::Bumps, piece, standsStill ? hit : -1);
}

void PuzzleYard::Arrive(int piece) {
  Of(piece).gone = true;
  Of(piece).leg.reset();
  Tell(PuzzleEvent::Gone, piece);
}

// --- The others ---

// To and fro, resting at each end, and before whoever stands in the way or drives off.
void PuzzleYard::Walk(int number, float seconds) {
  constexpr float kSpeed = 2, kPolite = 1;
  const ChessPiece& piece = board_[number];
  PuzzleDriver& walker = Of(number);
  PuzzleDriver::Pace& pace = walker.pace;
  const bool isUpright = IsUpright(piece.chessPiecesMove);
  const auto placeAt = [&](float along) {
    return PuzzleBoard::WorldOf(piece.currentPosition, piece.Size()) +
           (isUpright ? Vec3(0, 0, along) : Vec3(along, 0, 0));
  };
  pace.rested += seconds;
  if (pace.rested > kWalkerRest) {
    const float reach = ReachOf(piece);
    // The clamp makes next equal to along once the walker stands at an end, which is how the turn
    // below is noticed.
    const float next = std::clamp(pace.along + (pace.isBack ? kSpeed : -kSpeed) * seconds, -reach, reach);
    const Vec2 here = FromAbove(walker.pose.place), there = FromAbove(placeAt(next));
    // Only a step that brings it nearer than both 1 unit and its present distance is barred, so a
    // walker who is already too close can still get away: from 0.8 a step to 0.77 turns it round,
    // one to 0.83 doesn't. It doesn't dodge whoever is IsOnBoard; LookForWalkers settles that.
    const bool isBarred = std::ranges::any_of(drivers_, [&](const PuzzleDriver& other) {
      const bool isBefore = !other.IsOnBoard() && !other.gone && other.type != CellState::LiftBarricade;
      return isBefore && &other != &walker &&
             other.DistanceTo(there) < std::min(kPolite, other.DistanceTo(here));
    });
    if (isBarred || next == pace.along)
      pace = {.along = pace.along, .isBack = !pace.isBack};
    else
      pace.along = next;
  }
  // The walker turns in the first half of its rest.
  const float turned = std::min(1.f, pace.rested / (kWalkerRest / 2));
  // An upright walker who turns towards negative z has a yaw of 0 at first, 90 after a quarter of
  // a second and 180 after half a second.
  walker.pose = {placeAt(pace.along),
                 (isUpright ? 180.f : 270.f) + (pace.isBack ? 180.f : 0.f) - 180.f * (1 - turned)};
}

void PuzzleYard::LookForWalkers(int piece) {
  PuzzleDriver& driver = Of(piece);
  for (int other = 0; other < int(drivers_.size()); ++other) {
    if (Of(other).type != CellState::RoadNpc) continue;
    if (driver.DistanceTo(FromAbove(Of(other).pose.place)) > kWalkerRadius) continue;
    // Without a leg it stays where they met, while the others finish theirs.
    driver.leg.reset();
    Tell(PuzzleEvent::Stops, piece);
    Tell(PuzzleEvent::MeetsWalker, piece, other);
    return Settle(DefeatType::Npc);
  }
}

void PuzzleYard::LookForOthers(int piece) {
  PuzzleDriver& driver = Of(piece);
  const bool wasHeld = driver.IsHeld();
  // Looks in each slice, but events are told only when being held begins or ends, so that the legs
  // aren't started or stopped over and over.
  road_.ShootRaycast(driver, drivers_, now_);
  if (driver.IsHeld() == wasHeld) return;
  Tell(wasHeld ? PuzzleEvent::Drives : PuzzleEvent::Stops, piece);
  if (driver.IsRayBlocked()) Tell(PuzzleEvent::Waits, piece);
}

void PuzzleYard::Settle(std::optional<DefeatType> defeat) {
  // The first result counts, and later calls change nothing.
  if (!std::exchange(playing_, false)) return;
  defeat_ = defeat;
  // Nobody is held any more from here on, so those who waited have to move their legs again.
  for (int piece = 0; piece < int(drivers_.size()); ++piece)
    if (Of(piece).IsOnRoad()) Tell(PuzzleEvent::Drives, piece);
  Tell(defeat ? PuzzleEvent::Lost : PuzzleEvent::Won);
}

}  // namespace game
