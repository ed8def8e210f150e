#include "game/tasks/tutorial/NewGuideConditions.h"

#include "engine/core/EnumNames.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/scene/bubbles/Bubble.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/FollowedHint.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/tasks/tutorial/CalmMoment.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideTrigger.h"
#include "game/tasks/tutorial/NewGuideInfo.h"
#include "game/ui/Modality.h"

namespace game {

using Module = NewGuideModule;

namespace {

void Report(TriggerType triggerType, GuideType type) {
  FirebaseAnalyticsUtil::GuideEvent(engine::EnumName(type), engine::EnumName(triggerType));
}

// At the island, and at nothing else.
bool IsPlayerLooking() {
  return !Run::Get<Modality>().HasBubble() && !Run::Get<Situation>().IsInGuide() &&
         Run::Get<TheUI>().IsMainUi() && !Run::Get<FollowedHint>().IsRecent();
}

bool IsOnScreen(const Object& thing) {
  const Vec3 seen = Run::Get<Stage>().MainCamera()->ToWindow(thing.Position());
  const Vec2 window = Run::Get<Canvases>().Window();
  return seen.z > 0 && Rect{0, 0, window.x, window.y}.Contains(Vec2(seen));
}

// The view moves, so that the thing is seen elsewhere.
void MoveOnScreen(const Object& thing, Vec2 way) {
  if (way == Vec2(0)) return;
  const Camera& eye = *Run::Get<Stage>().MainCamera();
  const Vec3 place = thing.Position();
  const Ray sight = eye.RayThrough(Vec2(eye.ToWindow(place)) + way);
  const Vec3 there = sight.origin + sight.direction * ((place.y - sight.origin.y) / sight.direction.y);
  auto& camera = Run::Get<CameraPerspective>();
  const CameraBase::Pose& pose = camera.GetPose();
  camera.FocusCameraOnGameObject(pose.center + place - there, {.distance = pose.distance, .seconds = 0.5f});
}

}  // namespace

bool NewGuideConditions::Trigger(GuideType type) {
  Report(TriggerType::Trigger, type);
  return true;
}

bool NewGuideConditions::TriggerUiGuide(GuideType type) {
  Report(TriggerType::TriggerUi, type);
  Interrupt(type);
  newGuideInfo_ = Module::StartUiGuide(type);
  return true;
}

bool NewGuideConditions::TriggerNextUiGuide(GuideType type) {
  NewGuideInfo* shown = newGuideInfo_;
  if (!shown) return false;
  NewGuideInfo* next = shown->PlayNext();
  if (next != shown) Module::DestroyNewGuideInfo(shown);
  newGuideInfo_ = next;
  if (!next) return false;
  next->onLeft = [type] { GameManager::NewGuideModule().TriggerUiGuide(type); };
  next->StartGuide();
  return true;
}

void NewGuideConditions::Interrupt(GuideType) {
  Module::DestroyNewGuideInfo(newGuideInfo_);
  newGuideInfo_ = nullptr;
}

bool NewGuideConditions::EndGuide(GuideType type) {
  if (GameManager::NewGuideModule().IsinNewGuide(type)) {
    Report(TriggerType::End, type);
    Publish(EventSkipGuideEnd{type});
  }
  GameManager::GuideModule().SendEndMessageToSever(type);
  return true;
}

void NewGuideConditions::DestroyAngel() {
  look_.Stop();
  if (signs_.angel) {
    BubbleGuideTip::DestroyGuideBubble(*signs_.angel);
    signs_.angel->Destroy();
  }
  if (signs_.arrow) signs_.arrow->Close();
  signs_ = {};
}

void NewGuideConditions::Show(Module::Signs signs) {
  DestroyAngel();
  signs_ = signs;
}

bool NewGuideConditions::IsDone(GuideType earlier) {
  return !GameManager::GuideModule().IsGuideUnDo(earlier);
}
void NewGuideConditions::AutoPlay() { GameManager::NewGuideModule().AutoPlayGuide(); }

void NewGuideConditions::LookAt(Vec3 place) {
  if (!hasLed_) Forget(LeadTo(place, look_.Token()));
}

void NewGuideConditions::MakeRoomForHand() {
  if (!hasLed_) Forget(LeadTo({}, look_.Token()));
}

Task<> NewGuideConditions::LeadTo(std::optional<Vec3> place, std::stop_token stop) {
  co_await CalmMoment::Wait([this] { return IsPlayerLooking() && IsPossible(); }, stop);
  hasLed_ = true;
  const auto& room = Run::Get<BubbleRoom>();
  if (place && !(room.Shows(*place) && (!signs_.angel || room.Shows(signs_.angel->Position()))))
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(*place, {.distance = 38, .seconds = 1});
  else if (const Object* thing = signs_.arrow ? signs_.arrow->Target() : nullptr; thing && IsOnScreen(*thing))
    MoveOnScreen(*thing, room.WayToRoomFor(*thing));
}

}  // namespace game
