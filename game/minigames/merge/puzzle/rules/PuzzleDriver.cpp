/*
 * Works out where a moving piece is during its leg, and what a point or a ray meets of its body.
 * The leg's elapsed time becomes a part of its path and of its turn. Seen() brings places into the
 * piece's own axes, so the tests against its body are those of a plain box round 0. They go by
 * `pose`, which has to be up to date.
 */
#include "game/minigames/merge/puzzle/rules/PuzzleDriver.h"

#include <cmath>

namespace game {
namespace {

constexpr float kBody = 0.92f;  // of its cells that an animal fills

// A slide does half of its way in four sevenths of its time, faster and faster, and the rest at full speed.
float GatheringSpeed(float done) {
  constexpr float kStart = 4 / 7.f;
  return done < kStart ? done * done / (kStart * kStart) / 2 : 0.5f + (done - kStart) / (1 - kStart) / 2;
}

// Goes by length, not by the number of points, so uneven sides don't change the speed. A side of
// length 0 never passes left < side, which keeps it out of the division.
Vec3 PlaceOn(const std::vector<Vec3>& points, float part) {
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += glm::distance(points[i - 1], points[i]);
  float left = part * length;
  for (size_t i = 1; i < points.size(); ++i) {
    const float side = glm::distance(points[i - 1], points[i]);
    if (left < side) return glm::mix(points[i - 1], points[i], left / side);
    left -= side;
  }
  return points.back();
}

// Into the axes of something that is turned by so much: to its right, and ahead.
Vec2 Turned(Vec2 way, float yaw) {
  const Vec2 ahead = Heading(yaw);
  return {way.x * ahead.y - way.y * ahead.x, glm::dot(way, ahead)};
}

}  // namespace

Vec2 Heading(float yaw) { return {std::sin(glm::radians(yaw)), std::cos(glm::radians(yaw))}; }

PuzzlePose PuzzleLeg::Pose() const {
  const float done = seconds > 0 ? std::min(elapsed / seconds, 1.f) : 1;
  const bool isSlide = kind == Slide || kind == SlideOut;
  // The turn eases out: at half its time 3/4 of it is done, 67.5 of 90 degrees.
  return {PlaceOn(points, isSlide ? GatheringSpeed(done) : done), yaw + turn * (1 - (1 - done) * (1 - done))};
}

bool PuzzleLeg::IsOver() const {
  constexpr float kEarly[] = {0, 0, 0.1f, 0.15f};
  return elapsed >= seconds - kEarly[kind];
}

PuzzleDriver::PuzzleDriver(const ChessPiece& piece)
    : type(piece.Type()), size(piece.Size()), at(piece.currentPosition), chessMove(piece.chessPiecesMove) {
  const Vec3 cells = piece.chessPiecesInfoData.chessPiecesSize;
  half = Vec2(cells.x, cells.z) * (PuzzleBoard::kCell * kBody / 2);
}

void PuzzleDriver::StartTurn(bool begins) {
  traffic = begins ? ComesToTurn : Drives;
  if (!begins) isOpenLeftRightRay = false;
}

void PuzzleDriver::PauseMoving(Traffic why, double until) {
  traffic = why;
  heldUntil = until;
}

Vec2 PuzzleDriver::Seen(Vec2 place) const { return Turned(place - FromAbove(pose.place), pose.yaw); }

float PuzzleDriver::DistanceTo(Vec2 place) const {
  return glm::length(glm::max(glm::abs(Seen(place)) - half, Vec2(0)));
}

bool PuzzleDriver::Covers(Vec2 place) const {
  const Vec2 apart = glm::abs(Seen(place));
  // Undoes the 0.92 in `half`, so that the whole cells count.
  return apart.x <= half.x / kBody && apart.y <= half.y / kBody;
}

bool PuzzleDriver::IsMetBy(Vec2 from, Vec2 way, float length) const {
  const Vec2 start = Seen(from), ray = Turned(way, pose.yaw);
  // Keeps the stretch of the ray that lies between the body's sides on both axes. From 5 units
  // behind, with a half of 2, that is 3 to 7. A start inside leaves `enters` at 0, which counts as
  // no meeting.
  float enters = 0, leaves = length;
  for (int axis = 0; axis < 2; ++axis) {
    if (std::abs(ray[axis]) < 1e-5f) {
      if (std::abs(start[axis]) > half[axis]) return false;
      continue;
    }
    const float one = (-half[axis] - start[axis]) / ray[axis], two = (half[axis] - start[axis]) / ray[axis];
    enters = std::max(enters, std::min(one, two));
    leaves = std::min(leaves, std::max(one, two));
  }
  return enters > 0 && enters <= leaves;
}

}  // namespace game
