/*
 * Leads the camera to places, things and plots. Focusing hands a centre, a distance and a time to
 * the base, while dragging, turning and partial moves write the pose and apply it at once. For
 * plots a goal is first tried out on a copy of the camera's eye: the pose is shifted, or pulled
 * back, until the plots lie in the free part of the screen. Which thing the camera was last led to
 * is remembered, because a plot that it was led to is shown with its whole field.
 */
#include "game/scene/camera/CameraPerspective.h"

#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/rules/GridUtil.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

// What one sees from a pose. In its picture, (0, 0) is the lower left corner and (1, 1) the upper right one.
class Sight {
 public:
  // Takes the lens from the real camera but stands at the given pose, so poses can be tried
  // without moving anything.
  Sight(Eye eye, const CameraBase::Pose& pose) : eye_(eye), floor_(pose.center.y) {
    eye_.position = pose.Position(), eye_.rotation = pose.Rotation();
  }
  // Between the counters and the strip of seeds, when that has come up.
  Rect Room() const {
    constexpr float kStrip = 350, kBars = 100, kColumns = 110;  // of a screen that is 1080 high
    // The column is measured against the height, so the aspect turns it into a part of the width:
    // 110 / 1080 is 0.102 of the height, and on a 16:9 screen 0.057 of the width.
    const float side = kColumns / 1080 / aspect_;
    return {side, kStrip / 1080, 1 - 2 * side, 1 - (kStrip + kBars) / 1080};
  }
  // The smallest rectangle in the picture around all corners of the plots' cells. It needs at
  // least one plot, or the infinite start values remain; FieldOf gives at least the plot itself.
  Rect Round(const std::vector<const Soil*>& plots) const {
    constexpr float kHalf = GridUtil::kCellSize / 2;
    Vec2 low(INFINITY), high(-INFINITY);
    for (const Soil* plot : plots)
      for (const Vec3 corner :
           {Vec3(kHalf, 0, kHalf), {kHalf, 0, -kHalf}, {-kHalf, 0, kHalf}, {-kHalf, 0, -kHalf}}) {
        const Vec2 seen(eye_.ToPicture(plot->object->Position() + corner, aspect_));
        low = glm::min(low, seen), high = glm::max(high, seen);
      }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
  }
  // From what is seen there to what is seen here.
  Vec3 Way(Vec2 there, Vec2 here) const { return Ground(here) - Ground(there); }

 private:
  Vec3 Ground(Vec2 seen) const {
    const Ray look = eye_.Through(seen, aspect_);
    // Where the look meets the level of the pose's centre. From 30 above it, with a direction that
    // falls 0.6 per unit, 30 / -0.6 is -50, and the minus makes it 50 units ahead. The direction
    // must not be level.
    return look.origin - look.direction * ((look.origin.y - floor_) / look.direction.y);
  }

  Eye eye_;
  float floor_;
  float aspect_ = Run::Get<Canvases>().Window().x / Run::Get<Canvases>().Window().y;
};

// The plots that join that one, and it too.
std::vector<const Soil*> FieldOf(const Object& plot) {
  // One and a half cells take in the neighbours at the corners, 1.41 cells away, but not the next
  // but one at 2.
  constexpr float kJoins = GridUtil::kCellSize * 1.5f;
  std::vector<const Soil*> field{plot.Get<Soil>()};
  // The list grows while it is walked, so neighbours of neighbours are found as well. The search
  // for duplicates is what lets it end.
  for (size_t known = 0; known < field.size(); ++known)
    for (const Soil* soil : Soil::GetSoils())
      if (glm::distance(soil->object->Position(), field[known]->object->Position()) < kJoins &&
          std::ranges::find(field, soil) == field.end())
        field.push_back(soil);
  return field;
}

}  // namespace

void CameraPerspective::FocusCameraOnGameObject(Vec3 center, CameraFocus focus) {
  mayPan_ = !focus.isFishing;
  // A focus on a bare point forgets the thing, so FocusOnPlot no longer takes the camera as led
  // there.
  ledTo_ = nullptr;
  Focus(nullptr, center, focus.distance, focus.seconds, std::move(focus.onComplete));
}

void CameraPerspective::FocusCameraOnGameObject(Object& target, CameraFocus focus) {
  mayPan_ = !focus.isFishing;
  ledTo_ = &target;
  Focus(&target, target.Position(), focus.distance, focus.seconds, std::move(focus.onComplete));
}

void CameraPerspective::FocusCameraOnGameObjectNoDistance(Object& target) {
  FocusCameraOnGameObject(target, {.distance = pose_.distance});
}

void CameraPerspective::KeepInSight(Vec3 place, float farthest) { Show(place, {{place}}, farthest); }

void CameraPerspective::KeepInSight(const Object& building) {
  constexpr float kWords = 1.2f;  // units
  const Bounds body = GetBoundsRecursive(building);
  // The roof point lies above the middle of the building, raised by the room for words; the other
  // points are the corners at the height of its foot.
  const Vec3 foot = building.Position(), roof(foot.x, body.max.y + kWords, foot.z);
  Show((foot + roof) / 2.f,
       {{foot,
         roof,
         {body.min.x, foot.y, body.min.z},
         {body.min.x, foot.y, body.max.z},
         {body.max.x, foot.y, body.min.z},
         {body.max.x, foot.y, body.max.z}}},
       kTargetDistance);
}

void CameraPerspective::Show(Vec3 middle, const std::vector<Vec3>& ends, float farthest) {
  auto& room = Run::Get<BubbleRoom>();
  room.Update();  // the tap may have brought buttons
  if (std::ranges::all_of(ends, [&](Vec3 end) { return room.Shows(end); })) return;
  // The ground behind a place in the air is further away, and that is what the pose tells of.
  const float beyond = (pose_.center.y - middle.y) / (pose_.Rotation() * Vec3(0, 0, 1)).y;
  // For a place 3 above the centre and a look that falls 0.6 per unit, beyond is 5, and the camera
  // comes 5 nearer. The smaller value wins, so this never takes the camera further away than it
  // is, unless the place lies below the centre.
  FocusCameraOnGameObject(middle, {.distance = std::min(pose_.distance - beyond, farthest)});
}

void CameraPerspective::FocusOnPlot(Object& plot) {
  // Led means that the latest focus was on this very plot and is still under way, or has come to
  // rest exactly on it. Once the view has been moved off, the plot counts as any other.
  const bool isLed = ledTo_ == &plot && (GetCameraMove() || pose_.center == plot.Position());
  Pose goal = pose_;
  if (isLed) {
    goal = OverField(plot);
  } else {
    if (!GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::PlantFocusCamera))
      goal.distance = std::min(goal.distance, kTargetDistance);
    const bool isBehind = camera_->Get<Camera>()->ToWindow(plot.Position()).z <= 0;
    // The shifts below start from what is seen, which means nothing for a plot behind the camera.
    // With a new distance, too, the search starts at the plot.
    if (isBehind || goal.distance != pose_.distance) goal.center = plot.Position();
    std::vector<const Soil*> field = FieldOf(plot);
    std::erase_if(field, [isGrown = bool(plot.Get<Soil>()->plant)](const Soil* other) {
      return bool(other->plant) != isGrown;  // that is other work
    });
    // The field comes first and the plot last, so the plot itself wins when the field is too
    // large. If all of it fits, the second pass changes nothing.
    goal = WithAllInView(WithAllInView(goal, field), {plot.Get<Soil>()});
  }
  goal.center = RestingPlace(goal);  // else it would go too far, and come back
  // All is in view already, so a move that is still running ends here.
  if (goal.center == pose_.center && goal.distance == pose_.distance) return StopMove();
  // This clears ledTo_: another call for the same plot takes the ordinary way, unless something
  // leads the camera there again.
  FocusCameraOnGameObject(goal.center, {.distance = goal.distance});
}

CameraBase::Pose CameraPerspective::OverField(const Object& plot) const {
  constexpr float kFarthest = 70, kStep = 1;
  const std::vector<const Soil*> field = FieldOf(plot);
  Pose pose = pose_;
  pose.center = plot.Position(), pose.distance = kTargetDistance;
  // Steps back from 38 by 1, and moves the field's middle to the middle of the free room at each
  // step. At 70 it gives up and returns the pose even if the field is still too large.
  for (;; pose.distance += kStep) {
    const Sight sight(camera_->Get<Camera>()->GetEye(), pose);
    const Rect seen = sight.Round(field), room = sight.Room();
    pose.center += sight.Way(room.Center(), seen.Center());
    if ((seen.width <= room.width && seen.height <= room.height) || pose.distance >= kFarthest) return pose;
  }
}

CameraBase::Pose CameraPerspective::WithAllInView(Pose pose, const std::vector<const Soil*>& plots) const {
  constexpr int kSteps = 5;  // what comes nearer looks larger
  for (int i = 0; i < kSteps; ++i) {
    const Sight sight(camera_->Get<Camera>()->GetEye(), pose);
    const Rect seen = sight.Round(plots), room = sight.Room();
    // How far the middle of the plots may be from the middle of the room. With a room 0.8 wide and
    // plots 0.6 wide it is 0.1, so plots centred at 0.75 in a room centred at 0.5 are brought to
    // 0.6. Plots larger than the room leave 0 and are centred.
    const Vec2 spare = glm::max(room.Size() - seen.Size(), 0.f) / 2.f;
    const Vec2 goal = glm::clamp(seen.Center(), room.Center() - spare, room.Center() + spare);
    if (goal == seen.Center()) break;
    pose.center += sight.Way(goal, seen.Center());
  }
  return pose;
}

void CameraPerspective::FocusCameraOnCenterByArea(Object& board, float distance, float seconds, float size) {
  constexpr float kBoard = 12;
  // A board of 18 at distance 38 is seen from 57. Neither ledTo_ nor mayPan_ changes here.
  Focus(&board, board.Position(), distance * size / kBoard, seconds, {});
}

void CameraPerspective::MoveCameraTo(Vec3 center, float distance, float part) {
  // A part of what is left, not of the whole way: repeated calls with the same part make smaller
  // and smaller steps.
  const float t = std::clamp(part, 0.f, 1.f);
  pose_.center = Inside(glm::mix(pose_.center, center, t));
  pose_.distance = glm::mix(pose_.distance, distance, t);
  Apply();
}

void CameraPerspective::MoveBoundCamera(Vec2 windowPoint) {
  Vec3 edge(0), finger(0);
  if (!Ground(windowPoint, edge) || !Ground(Run::Get<PlayerControlsMouse>().Position(), finger)) return;
  // The ground that was seen at the window point comes under the finger, as far as the boundaries
  // let it. If either look misses the ground, nothing moves.
  pose_.center = Inside(pose_.center + edge - finger);
  Apply();
}

void CameraPerspective::RotaryCamera(float pitch, float yaw, bool aroundCenter) {
  const Vec3 from = pose_.Position();
  pose_.pitch = pitch;
  pose_.yaw = yaw;
  if (!aroundCenter) {
    // Keeps the centre at its height: 19 units above it at a pitch of 30 degrees make a distance
    // of 38. The pitch must not be 0. The next line needs this distance to put the camera back
    // where it stood.
    pose_.distance = (from.y - pose_.center.y) / std::sin(glm::radians(pitch));
    pose_.center = from - (pose_.Position() - pose_.center);
  }
  Apply();
}

void CameraPerspective::ResetCamera() {
  pose_ = initial_;
  pose_.distance += 1000;
  ResetCameraWithAnimation();
}

}  // namespace game
