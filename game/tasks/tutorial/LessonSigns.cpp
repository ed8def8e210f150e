#include "game/tasks/tutorial/LessonSigns.h"

#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/scene/Attention.h"
#include "game/scene/bubbles/Bubble.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/tasks/tutorial/AfterWindow.h"

namespace game {
namespace {

// `bars`: how high the strip at the top is that doesn't count, on a screen that is 1080 high.
bool IsOnScreen(const Object& thing, float bars = 0) {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const Vec3 seen = camera ? camera->ToWindow(thing.Position()) : Vec3(0);
  const Vec2 window = Run::Get<Canvases>().Window();
  return seen.z > 0 && Rect{0, 0, window.x, window.y * (1 - bars / 1080)}.Contains(Vec2(seen));
}

// The view moves, so that the thing is seen elsewhere.
void MoveOnScreen(const Object& thing, Vec2 way) {
  const Camera& eye = *Run::Get<Stage>().MainCamera();
  const Vec3 place = thing.Position();
  const Ray sight = eye.RayThrough(Vec2(eye.ToWindow(place)) + way);
  const Vec3 there = sight.origin + sight.direction * ((place.y - sight.origin.y) / sight.direction.y);
  auto& camera = Run::Get<CameraPerspective>();
  const CameraBase::Pose& pose = camera.GetPose();
  camera.FocusCameraOnGameObject(pose.center + place - there, {.distance = pose.distance});
}

// The fairy of the lesson before, whichever that was: until the next frame, or until she is needed elsewhere.
class Farewell {
 public:
  void Begin(Object* fairy) {
    End();
    fairy_ = fairy;
    Forget(EndSoon(life_.Token()));
  }
  void End() {
    life_.Stop();
    if (fairy_) fairy_->Destroy();  // with her words
    fairy_ = nullptr;
  }
  // She goes on speaking, if the other would say the same. Then that one leaves.
  void Stay(Ref<Object>& other) {
    if (fairy_ && BubbleGuideTip::SaySame(*fairy_, *other)) std::swap(fairy_, other);
  }

 private:
  Task<> EndSoon(std::stop_token stop) {
    co_await NextFrame(stop);
    End();
  }

  Ref<Object> fairy_;
  StopScope life_;
};

}  // namespace

void LessonSigns::Show(NewGuideModule::Signs signs) {
  Clear();
  signs_ = signs;
  if (!signs_.angel) return;
  Run::Get<Farewell>().Stay(signs_.angel);
  Run::Get<Farewell>().End();
  if (auto* words = BubbleGuideTip::On(*signs_.angel)) {
    words->BelongTo(Thing(), toRead_);
    taps_ = words->onLead.Subscribe([this] { Lead(true); });
  }
  SetShown(HasRoom());
  Forget(Watch(life_.Token()));
}

void LessonSigns::Clear() {
  life_.Stop();
  taps_.End();
  if (signs_.angel) Run::Get<Farewell>().Begin(signs_.angel);
  if (signs_.arrow) signs_.arrow->Close();
  signs_ = {};
  place_.reset();
  isLeading_ = false;
}

// --- What is in sight ---

Object* LessonSigns::Thing() const { return signs_.arrow ? signs_.arrow->Target() : nullptr; }

Vec3 LessonSigns::Place() const {
  if (place_) return *place_;
  return Thing() ? Thing()->Position() : signs_.angel->Position();
}

bool LessonSigns::IsInView() const {
  const auto& room = Run::Get<BubbleRoom>();
  return room.Shows(Place()) && room.Shows(signs_.angel->Position());
}

bool LessonSigns::HasRoom() const {
  return Run::Get<Attention>().IsCalm() && IsInView() &&
         (!Thing() || Run::Get<BubbleRoom>().WayToRoomFor(*Thing()) == Vec2(0));
}

// Behind the counters, fairy and hand are as good as gone.
bool LessonSigns::IsGone() const {
  constexpr float kBars = BubbleRoom::kBars;
  return !IsOnScreen(*signs_.angel, kBars) || (Thing() && !IsOnScreen(*Thing(), kBars));
}

void LessonSigns::SetShown(bool shown) {
  using enum BubbleGuideTip::Role;
  isShown_ = shown;
  if (auto* words = BubbleGuideTip::On(*signs_.angel)) words->SetRole(shown ? Explain : Call);
  if (signs_.arrow) signs_.arrow->Toggle(shown);
}

Task<> LessonSigns::Watch(std::stop_token stop) {
  constexpr float kLook = 0.2f;  // seconds between two looks
  while (signs_.angel) {
    if (isShown_ ? IsGone() : HasRoom()) SetShown(!isShown_);
    co_await Delay(kLook, stop);
  }
}

// --- The way there ---

bool LessonSigns::Lead(bool mayFly) {
  if (isLeading_) return false;
  const bool isNear = Thing() && IsOnScreen(*Thing()) && (!mayFly || IsInView());
  const Vec2 way = isNear ? Run::Get<BubbleRoom>().WayToRoomFor(*Thing()) : Vec2(0);
  if (way != Vec2(0))
    MoveOnScreen(*Thing(), way);
  else if (mayFly)
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(Place());
  else
    return false;
  isLeading_ = true;
  Forget(Arrive(life_.Token()));
  return true;
}

// At the coast there may be less room than wished for.
Task<> LessonSigns::Arrive(std::stop_token stop) {
  co_await NextFrame(stop);
  co_await WaitUntil([] { return !Run::Get<CameraPerspective>().GetCameraMove(); }, stop);
  isLeading_ = false;
  if (signs_.angel) SetShown(true);
}

void LessonSigns::LeadAfterWindow(std::optional<Vec3> place, std::function<bool()> isFree,
                                  std::function<void()> onAsked) {
  place_ = place;
  Forget(LeadSoon(place.has_value(), std::move(isFree), std::move(onAsked), life_.Token()));
}

Task<> LessonSigns::LeadSoon(bool mayFly, std::function<bool()> isFree, std::function<void()> onAsked,
                             std::stop_token stop) {
  const bool isWelcome = co_await AfterWindow::Wait(stop) && isFree();
  onAsked();
  if (isWelcome && signs_.angel && !HasRoom()) Lead(mayFly);
}

}  // namespace game
