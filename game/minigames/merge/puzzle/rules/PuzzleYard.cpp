#include "game/minigames/merge/puzzle/rules/PuzzleYard.h"

#include <cmath>

namespace game {
namespace {

using enum ChessPiecesMove;

constexpr float kLongestStep = 1 / 60.f;  // so that nobody jumps over a walker in a slow frame
constexpr double kNever = std::numeric_limits<double>::max();
constexpr float kCell = 2;  // units
constexpr float kHeight = 0.02f;
constexpr float kBody = 0.92f;  // of its cells that an animal fills
constexpr float kWalkerRadius = 0.6f, kWalkerRest = 1;

constexpr float YawOf(ChessPiecesMove way) {
  constexpr float kYaws[] = {0, 180, 270, 90};
  return kYaws[int(way)];
}
Vec2 Heading(float yaw) { return {std::sin(glm::radians(yaw)), std::cos(glm::radians(yaw))}; }
Vec2 Plan(Vec3 place) { return {place.x, place.z}; }
// Into the axes of something that is turned by so much: across and along.
Vec2 Turned(Vec2 way, float yaw) {
  const Vec2 ahead = Heading(yaw);
  return {way.x * ahead.y - way.y * ahead.x, glm::dot(way, ahead)};
}
Vec2 HalfSize(const ChessPiece& piece) {
  const Vec3 size = piece.chessPiecesInfoData.chessPiecesSize;
  return Vec2(size.x, size.z) * (kCell * kBody / 2);
}
ChessPiecesMove GetMakeTurnChessPiecesMove(ChessPiecesMove way) { return IsUpright(way) ? Left : Up; }

}  // namespace

PuzzleYard::PuzzleYard(const PuzzleTables& tables, int board, const PuzzleTuning& tuning)
    : board_(tables, board),
      tuning_(&tuning),
      corner_(PuzzleBoard::ChessboardStartingPoint),
      top_(board_.Top()),
      exit_(corner_.x, top_.y + ExitHeight) {
  for (const ChessPiece& piece : board_.Pieces()) {
    Driver& driver = drivers_.emplace_back();
    driver.at = piece.currentPosition;
    driver.chessMove = piece.chessPiecesMove;
    driver.pose = {WorldOf(driver.at, piece.Size()), YawOf(driver.chessMove)};
    if (piece.Type() == CellState::RoadNpc) Walk(int(drivers_.size()) - 1);
  }
}

Vec3 PuzzleYard::WorldOf(Cell cell) {
  constexpr float kHalfMap = 152;
  return {kCell * float(cell.x) + 1 - kHalfMap, 0, kCell * float(cell.y) + 1 - kHalfMap};
}

Vec3 PuzzleYard::WorldOf(Cell cell, Cell size) {
  return WorldOf(cell) + Vec3(size.x % 2 == 0 ? -1 : 0, kHeight, size.y % 2 == 0 ? -1 : 0);
}

std::optional<int> PuzzleYard::RemainingTime() const {
  const int limit = board_.Data().curLevelTime;
  if (limit == PuzzleTables::kNoTimeLimit) return std::nullopt;
  return std::max(0, limit - int(playingTime_));
}

int PuzzleYard::PieceAt(Vec2 place) const {
  for (size_t i = 0; i < drivers_.size(); ++i) {
    const ChessPiece& piece = board_.Pieces()[i];
    if (piece.Type() != CellState::Normal && piece.Type() != CellState::Shelter) continue;
    const Pose& pose = drivers_[i].pose;
    const Vec2 apart = glm::abs(Turned(place - Plan(pose.place), pose.yaw)), half = HalfSize(piece) / kBody;
    if (!piece.isMoveOut && apart.x <= half.x && apart.y <= half.y) return int(i);
  }
  return -1;
}

bool PuzzleYard::IsRaised(int number) const {
  const ChessPiece& lift = board_.Pieces()[size_t(number)];
  const auto standsOnIt = [&](const ChessPiece& piece) {
    return !piece.isMoveOut && (piece.Type() == CellState::Normal || piece.Type() == CellState::Shelter) &&
           glm::all(glm::lessThan(piece.Low(), lift.High())) &&
           glm::all(glm::lessThan(lift.Low(), piece.High()));
  };
  return lift.ChangeToBarrier && std::ranges::none_of(board_.Pieces(), standsOnIt);
}

// --- Swipes ---

std::optional<ChessPiecesMove> PuzzleYard::WayOf(int piece, Vec2 swipe) const {
  const bool upright = IsUpright(board_.Pieces()[size_t(piece)].chessPiecesMove);
  const float angle = glm::degrees(upright ? std::atan2(swipe.y, swipe.x) : std::atan2(swipe.x, swipe.y));
  // To either side alike: a sideways swipe shouldn't cost a step.
  const float fromAcross = std::min(std::abs(angle), 180 - std::abs(angle));
  if (fromAcross < 180 - tuning_->OperatingAngle) return std::nullopt;
  if (upright) return angle > 0 ? Up : Down;
  return angle > 0 ? Right : Left;
}

bool PuzzleYard::Move(int number, ChessPiecesMove way) {
  constexpr double kShield = 0.1;
  Driver& driver = Of(number);
  const ChessPiece& piece = board_[number];
  if (!playing_ || piece.isMoveOut || now_ < driver.turnShield) return false;
  // It turns even where it may not go.
  if (piece.Type() == CellState::Normal || piece.Type() == CellState::Shelter) {
    if (way != piece.chessPiecesMove && !std::exchange(driver.isTurn, true))
      driver.turnShield = now_ + kShield;
    driver.pose.yaw = YawOf(way);
  }
  driver.chessMove = way;
  const PuzzleBoard::Outcome outcome = board_.MoveChessPieces(number, way);
  if (outcome.kind == PuzzleBoard::Outcome::OutOfSteps) Lose(DefeatType::Step);
  if (outcome.kind == PuzzleBoard::Outcome::OutOfSteps || outcome.kind == PuzzleBoard::Outcome::Refused)
    return true;

  int cells = outcome.cells;
  float seconds = float(cells) / tuning_->MoveSpeed;
  driver.at = piece.currentPosition;
  driver.hit = outcome.hit;
  if (outcome.kind == PuzzleBoard::Outcome::Leaves) {
    // To just inside the last row, where the road begins.
    const Cell rest = (way == Up || way == Right ? top_ - driver.at : driver.at - corner_);
    cells = (IsUpright(way) ? rest.y : rest.x) - 1;
    seconds = float(cells + 1) / tuning_->MoveSpeed;
    driver.at += StepOf(way) * cells;
  }
  driver.isMoveIng = outcome.kind == PuzzleBoard::Outcome::Slides;
  constexpr float kHurry = 0.7f;
  driver.way = Way{.points = {driver.pose.place, WorldOf(driver.at, piece.Size())},
                   .seconds = seconds * kHurry,
                   .turnFrom = driver.pose.yaw,
                   .hurries = true,
                   .next = driver.isMoveIng ? Next::Stand : Next::Leave,
                   .nextAt = seconds * kHurry};
  Tell(PuzzleEvent::Drives, number);
  return true;
}

// --- Time ---

void PuzzleYard::Step(double seconds) {
  for (; seconds > 0; seconds -= kLongestStep) StepOnce(std::min(float(seconds), kLongestStep));
}

void PuzzleYard::StepOnce(float seconds) {
  const int count = int(drivers_.size());
  if (playing_) now_ += seconds;
  for (int piece = 0; piece < count; ++piece) {
    if (playing_ && board_[piece].Type() == CellState::RoadNpc) Walk(piece);
    if (Of(piece).way && !Of(piece).paused) Follow(piece, seconds);
  }
  for (int piece = 0; piece < count && playing_; ++piece) {
    const Driver& driver = Of(piece);
    if (driver.gone) continue;
    if (driver.isMoveIng || board_[piece].isMoveOut) LookForWalkers(piece);
    const Vec3 corner = WorldOf({corner_.x - RoadCenterWidth, top_.y + RoadCenterWidth});
    if (driver.onRoad && board_[piece].Type() == CellState::Normal &&
        glm::distance(driver.pose.place, corner) >= OutDistance)
      ShootRaycast(piece);
  }
  // It stands still while the last ones are on their way out.
  if (!playing_ || board_.CurrentChessPiecesCount() <= 0) return;
  playingTime_ += seconds;
  if (RemainingTime() == 0) Lose(DefeatType::Time);
}

void PuzzleYard::Follow(int piece, float seconds) {
  Driver& driver = Of(piece);
  driver.way->elapsed += seconds;
  SetPose(driver);
  if (driver.way->next == Next::None || driver.way->elapsed < driver.way->nextAt) return;
  const Next next = std::exchange(driver.way->next, Next::None);
  Then(piece, next);
}

void PuzzleYard::SetPose(Driver& driver) const {
  const Way& way = *driver.way;
  const float done = way.seconds > 0 ? std::min(way.elapsed / way.seconds, 1.f) : 1;
  // Half of the way in four sevenths of the time, faster and faster, and the rest at full speed.
  constexpr float kStart = 4 / 7.f;
  const float along = !way.hurries    ? done
                      : done < kStart ? done * done / (kStart * kStart) / 2
                                      : 0.5f + (done - kStart) / (1 - kStart) / 2;
  float length = 0;
  for (size_t i = 1; i < way.points.size(); ++i) length += glm::distance(way.points[i - 1], way.points[i]);
  float left = along * length;
  driver.pose.place = way.points.back();
  for (size_t i = 1; i < way.points.size(); ++i) {
    const float leg = glm::distance(way.points[i - 1], way.points[i]);
    if (left < leg) {
      driver.pose.place = glm::mix(way.points[i - 1], way.points[i], left / leg);
      break;
    }
    left -= leg;
  }
  driver.pose.yaw = way.turnFrom + way.turnBy * (1 - (1 - done) * (1 - done));
}

void PuzzleYard::Then(int piece, Next next) {
  Driver& driver = Of(piece);
  switch (next) {
    case Next::None:
      return;
    case Next::Stand:
      driver.way.reset();
      driver.isMoveIng = false;
      Tell(PuzzleEvent::Stops, piece);
      return Tell(PuzzleEvent::Bumps, piece, StandsStill(driver.hit) ? driver.hit : -1);
    case Next::Leave:
      driver.onRoad = true;
      driver.moveTime = driver.raycastAt = now_;
      Tell(PuzzleEvent::LeavesBoard, piece);
      return PullOutChessboard(piece, driver.chessMove);
    case Next::AfterTurn:
      driver.pose.yaw = driver.way->turnFrom + driver.way->turnBy;
      if (ToExit(driver) > RemovalDistance)
        ChessPiecesCrastidrome(piece, GetMakeTurnChessPiecesMove(driver.chessMove));
      else
        Arrive(piece);
      driver.startTurn = driver.isOpenLeftRightRay = false;
      return;
    case Next::AfterStraight:
      if (ToExit(driver) > RemovalDistance && driver.at.y < exit_.y + 3)
        return PullOutChessboard(piece, driver.chessMove);
      return Arrive(piece);
  }
}

// --- The way out ---

float PuzzleYard::ToExit(const Driver& driver) const { return glm::distance(Vec2(driver.at), Vec2(exit_)); }

void PuzzleYard::ChessPiecesMakeTurn(int piece, ChessPiecesMove way) {
  constexpr float kEarly = 0.1f;
  constexpr int kCurve = 3;  // straight pieces
  Driver& driver = Of(piece);
  const Cell from = driver.at;
  const Cell to = way == Up     ? Cell(from.x - TurningAmplitude, top_.y + TurningAmplitude)
                  : way == Down ? Cell(from.x - TurningAmplitude, corner_.y - TurningAmplitude)
                  : way == Left ? Cell(corner_.x - TurningAmplitude, from.y + TurningAmplitude)
                                : Cell(top_.x + TurningAmplitude, from.y + TurningAmplitude);
  // The curve goes half way out to the corner between the two.
  const Cell high = glm::max(from, to), low = glm::min(from, to);
  const Cell bend(way == Left ? low.x : high.x, way == Up ? high.y : low.y);
  const Vec3 start = driver.pose.place, end = WorldOf(to),
             control = WorldOf(bend - (bend - (from + to) / 2) / 2);
  Way turn{.seconds = glm::distance(Vec2(from), Vec2(to)) / tuning_->MoveSpeed,
           .turnFrom = driver.pose.yaw,
           .turnBy = way == Up || way == Right ? -90.f : 90.f,
           .next = Next::AfterTurn};
  for (int i = 0; i <= kCurve; ++i) {
    const float t = float(i) / kCurve;
    turn.points.push_back(glm::mix(glm::mix(start, control, t), glm::mix(control, end, t), t));
  }
  turn.nextAt = turn.seconds - kEarly;
  driver.way = std::move(turn);
  driver.chessMove = way;
  driver.at = to;
  driver.startTurn = true;
  driver.openTurn = false;
}

void PuzzleYard::ChessPiecesCrastidrome(int piece, ChessPiecesMove way) {
  constexpr float kEarly = 0.15f;
  Driver& driver = Of(piece);
  driver.chessMove = way;
  const bool lastLeg = way == Up && driver.at.x <= corner_.x;
  const int cells = lastLeg     ? exit_.y - driver.at.y
                    : way == Up ? top_.y - driver.at.y
                                : driver.at.x - corner_.x;
  if (cells < 0) return Then(piece, Next::AfterStraight);
  driver.at += StepOf(way) * cells;
  const float seconds = float(cells) / tuning_->MoveSpeed;
  driver.way = Way{.points = {driver.pose.place, WorldOf(driver.at, board_[piece].Size())},
                   .seconds = seconds,
                   .turnFrom = driver.pose.yaw,
                   .next = Next::AfterStraight,
                   .nextAt = seconds - kEarly};
}

void PuzzleYard::Arrive(int piece) {
  Driver& driver = Of(piece);
  driver.gone = true;
  driver.way.reset();
  Tell(PuzzleEvent::Gone, piece);
  if (!playing_) return;
  bool allGone = true;
  for (int other = 0; other < int(drivers_.size()); ++other)
    allGone &= Of(other).gone || board_[other].Type() != CellState::Normal;
  if (allGone || board_.IsKey(piece)) Win();
}

// --- Traffic ---

void PuzzleYard::ShootRaycast(int piece) {
  constexpr float kBeside = 10;
  constexpr double kSetOff = 0.2;
  Driver& driver = Of(piece);
  if (now_ >= driver.resumeAt) {
    driver.resumeAt = kNever;
    ResumeMovingIfFree(piece);
  }
  if (!driver.startTurn) {
    driver.openTurn = false;
    if (now_ >= driver.raycastAt) ForwardRay(piece);
    return;
  }
  if (driver.openTurn) return;

  const Vec2 ahead = Heading(driver.pose.yaw);
  std::vector<int> beside;
  Cast(piece, driver.pose.place, {-ahead.y, ahead.x}, kBeside, beside);
  Cast(piece, driver.pose.place, {ahead.y, -ahead.x}, kBeside, beside);
  if (!IsCanTurn(piece, beside)) return PauseMoving(piece);
  // Who left the board first turns first.
  if (driver.isOpenLeftRightRay &&
      std::ranges::any_of(beside, [&](int other) { return Of(other).moveTime < driver.moveTime; }))
    return PauseMoving(piece);
  driver.isRayBlocked = false;
  driver.openTurn = true;
  driver.resumeAt = now_ + kSetOff;
  driver.raycastAt = std::min(driver.raycastAt, now_);
}

void PuzzleYard::ForwardRay(int piece) {
  Driver& driver = Of(piece);
  // A long animal's own nose is further ahead than a short one sees.
  const float sight = std::max(tuning_->StraightRayLength, HalfSize(board_[piece]).y + 1);
  std::vector<int> met;
  Cast(piece, driver.pose.place, Heading(driver.pose.yaw), sight, met);
  driver.isRayBlocked = !met.empty();
  if (!driver.isRayBlocked) return ResumeMovingIfFree(piece);
  if (driver.paused) return;
  driver.raycastAt = now_ + double(tuning_->StraightRayWaitingTime) / 1000;
  PauseMoving(piece);
  Tell(PuzzleEvent::Waits, piece);
}

bool PuzzleYard::IsCanTurn(int piece, const std::vector<int>& beside) const {
  const Driver& driver = drivers_[size_t(piece)];
  const int offset = int(tuning_->TurnRayOffset);
  const Cell low = corner_ - RoadCenterWidth, high = top_ + RoadCenterWidth, at = driver.at;
  std::array<Cell, 3> probes{};
  switch (driver.chessMove) {
    case Up:
      for (int i = 0; i < 3; ++i) probes[size_t(i)] = {at.x + offset + 3, high.y - 3 - i};
      break;
    case Down:
      for (int i = 0; i < 3; ++i) probes[size_t(i)] = {at.x - offset, low.y + 2 + i};
      break;
    case Left:
      for (int i = 0; i < 3; ++i) probes[size_t(i)] = {low.x + 3 + i, at.y + offset};
      break;
    case Right:
      for (int i = 0; i < 3; ++i) probes[size_t(i)] = {high.x - 3 - i, at.y - 3 - offset};
      break;
  }
  const Vec2 ahead = Heading(driver.pose.yaw), left{-ahead.y, ahead.x};
  std::vector<int> coming;
  for (const Cell probe : probes)
    for (const Vec3 aside : {Vec3(0), Vec3(1, 0, 0), Vec3(0, 0, 1)})
      Cast(piece, WorldOf(probe) + aside, left, tuning_->TurnRayLength, coming);
  return std::ranges::all_of(
      coming, [&](int other) { return beside.empty() ? false : std::ranges::count(beside, other) > 0; });
}

void PuzzleYard::Cast(int caller, Vec3 from, Vec2 way, float length, std::vector<int>& met) const {
  struct Hit {
    float distance;
    int piece;
  };
  std::array<Hit, 64> hits;
  size_t count = 0;
  for (int other = 0; other < int(drivers_.size()) && count < hits.size(); ++other) {
    const Driver& driver = drivers_[size_t(other)];
    const ChessPiece& piece = board_.Pieces()[size_t(other)];
    if (other == caller || driver.gone || piece.Type() != CellState::Normal) continue;
    const Vec2 half = HalfSize(piece), apart = Plan(from) - Plan(driver.pose.place);
    if (glm::dot(apart, apart) > (length + 12) * (length + 12)) continue;
    const Vec2 start = Turned(apart, driver.pose.yaw), ray = Turned(way, driver.pose.yaw);
    float enters = 0, leaves = length;
    for (int axis = 0; axis < 2; ++axis) {
      if (std::abs(ray[axis]) < 1e-5f) {
        if (std::abs(start[axis]) > half[axis]) leaves = -1;
        continue;
      }
      const float one = (-half[axis] - start[axis]) / ray[axis], two = (half[axis] - start[axis]) / ray[axis];
      enters = std::max(enters, std::min(one, two));
      leaves = std::min(leaves, std::max(one, two));
    }
    if (enters > 0 && enters <= leaves) hits[count++] = {enters, other};
  }
  std::sort(hits.begin(), hits.begin() + std::ptrdiff_t(count),
            [](const Hit& a, const Hit& b) { return a.distance < b.distance; });
  for (size_t i = 0; i < count; ++i) met.push_back(hits[i].piece);
}

void PuzzleYard::PauseMoving(int piece) {
  if (!std::exchange(Of(piece).paused, true)) Tell(PuzzleEvent::Stops, piece);
}

void PuzzleYard::ResumeMovingIfFree(int piece) {
  if (Of(piece).isRayBlocked || !std::exchange(Of(piece).paused, false)) return;
  Tell(PuzzleEvent::Drives, piece);
}

// --- Walkers ---

// To and fro over its cells, with a rest at each end. Its size counts in units.
void PuzzleYard::Walk(int number) {
  const ChessPiece& piece = board_[number];
  const Vec3 size = piece.chessPiecesInfoData.chessPiecesSize;
  const float half = std::max(size.x, size.z) / 2, leg = kWalkerRest + half;  // two units a second
  const bool upright = IsUpright(piece.chessPiecesMove);
  const float time = std::fmod(float(now_), 2 * leg);
  const bool back = time >= leg;
  const float gone = std::clamp((time - (back ? leg : 0) - kWalkerRest) / half, 0.f, 1.f);
  const float along = half * (1 - 2 * gone) * (back ? -1.f : 1.f);
  Pose& pose = Of(number).pose;
  pose.place =
      WorldOf(piece.currentPosition, piece.Size()) + (upright ? Vec3(0, 0, along) : Vec3(along, 0, 0));
  // It turns in the first half of its rest.
  const float turned = std::min(1.f, (time - (back ? leg : 0)) / (kWalkerRest / 2));
  pose.yaw = (upright ? 180.f : 270.f) + (back ? 180.f : 0.f) - 180.f * (1 - turned);
}

bool PuzzleYard::IsWalking(int number) const {
  const Vec3 size = board_.Pieces()[size_t(number)].chessPiecesInfoData.chessPiecesSize;
  const float leg = kWalkerRest + std::max(size.x, size.z) / 2;
  return playing_ && std::fmod(float(now_), leg) > kWalkerRest;
}

void PuzzleYard::LookForWalkers(int number) {
  Driver& driver = Of(number);
  for (int other = 0; other < int(drivers_.size()); ++other) {
    if (board_[other].Type() != CellState::RoadNpc) continue;
    const Vec2 apart = Turned(Plan(Of(other).pose.place - driver.pose.place), driver.pose.yaw);
    const Vec2 outside = glm::max(glm::abs(apart) - HalfSize(board_[number]), Vec2(0));
    if (glm::dot(outside, outside) > kWalkerRadius * kWalkerRadius) continue;
    driver.way.reset();
    driver.isMoveIng = false;
    Tell(PuzzleEvent::Stops, number);
    Tell(PuzzleEvent::MeetsWalker, number, other);
    return Lose(DefeatType::Npc);
  }
}

void PuzzleYard::Win() {
  if (!std::exchange(playing_, false)) return;
  won_ = true;
  Tell(PuzzleEvent::Won);
}

void PuzzleYard::Lose(DefeatType defeat) {
  if (!std::exchange(playing_, false)) return;
  defeat_ = defeat;
  Tell(PuzzleEvent::Lost);
}

}  // namespace game
