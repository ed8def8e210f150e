/*
 * Builds the fishing place on first need and runs each cast there as a chain of states: Ready,
 * Casting, Landing, Waiting, Bite, Fight, Over. The button, the fish and the tension of the line
 * push it from state to state, and coroutines fill the time between. Those of a cast share the
 * scope cast_, which is stopped before the next stage starts its own, so that two never steer the
 * float at once; view_ does the same for the camera. A catch, a loss, a recall and closing the
 * view all end in BobberReset. Bait and hooked fish are kept by CollectModule.
 */
#include "game/minigames/hub/fishing/Bobber.h"

#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/render/Terrain.h"
#include "engine/stage/Accent.h"
#include "engine/stage/Drawable.h"
#include "game/art/ModelLibrary.h"
#include "game/art/ModelView.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/hub/fishing/FishDialog.h"
#include "game/minigames/hub/fishing/FishingStrrng.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/minigames/hub/fishing/Tension.h"
#include "game/net/Underway.h"
#include "game/npc/NpcModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/GameBubbles.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Effects.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/Vibration.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "game/ui/UIUtil.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// From the angler: what the camera looks at, and where the float comes down straight ahead.
constexpr float kCosine = 0.6494075931975106f;
// Offsets from the angler's position in world axes; they don't turn with him, so they have to be
// changed if his heading is.
constexpr Vec3 kView{2.8f, 0, -4.5f}, kCast{7.5f * kCosine, 0, -7.8f};
constexpr Vec3 kCameraDirection{28, 99.25f, 0};  // low, so that he is large before the water
constexpr float kReelSpeed = 0.75f;              // units a second
// Seconds after a cast: a press was still for it; the catch is looked at; and a mistake is read.
constexpr double kRest = 0.4, kLooks = 1.4, kReads = 3;

FishingNpc& Npc() { return GameManager::NPCModule(); }
BubbleModule& Bubbles() { return GameManager::BubbleModule(); }
CameraPerspective& FishingCamera() { return Run::Get<CameraPerspective>(); }
void Sound(std::string_view path) { GameManager::SoundModule().PlaySound(path); }

// Takes only the first part of the model, which must have at least one.
Object* Make(std::string_view name, std::string_view model, Object* parent) {
  Object* object = Object::Create(name, parent);
  object->Add<Drawable>(Run::Get<ModelLibrary>().Get(model).parts[0].mesh, Look{});
  return object;
}

// The angler and his pier call to fishing, as the sign over him does.
class AnglerSelectable : public SelectableBase {
 public:
  TapRank Rank() const override { return TapRank::Figure; }

 protected:
  // A tap counts only on the player's own island, with no other window in front and the camera
  // free to move.
  void OnShortClickEvent() override {
    if (IsVisiting() || !GameManager::UIModule().IsIslandInFront() || Run::Get<TheCamera>().GetCameraStatic())
      return;
    SelectableBase::OnShortClickEvent();
    GoFishPanel::ShowGoFishedButton();
  }
};

}  // namespace

// --- The place ---

void Bobber::CreatBubble() {
  if (!angler_) Build();
  Bubbles().Create<BubbleGoFish>(*angler_);
  CallPlayer();
}

// Does nothing before the place is built or while it has no such bubble.
void Bobber::CallPlayer() {
  if (auto* call = angler_ ? Bubbles().Get<BubbleGoFish>(*angler_) : nullptr)
    call->Toggle(!isShow_ && GameManager::CollectModule().GetBaitAtHand() > 0);
}

void Bobber::Build() {
  Object* place = Object::Create("FishingPlace", GameManager::InitGameModule().npcParent);
  MakeAngler(*place);
  // The float and the angler must exist before the fish shadows, which are given both; putting
  // away comes last, since it touches the float, the line and both shadows.
  float_ = Make("Bobber", "angling_float", place);
  splash_ = Effects::Splash(*place)->object;
  line_ = Object::Create("FishingLine", place);
  line_->Add<FishingStrrng>();
  fishShadow_ = FishShadow::Create(*place, *float_, *angler_);
  nextShadow_ = FishShadow::Create(*place, *float_, *angler_);
  tension_ = place->Add<Tension>();
  fishState_ = FishState::Ready;
  PutAwayFloat();
}

void Bobber::MakeAngler(Object& place) {
  angler_ = ModelView::Make("angler", &place);
  angler_->SetPosition(places::kAngler);
  angler_->SetRotation(FromEuler({0, places::kAnglerHeading, 0}));
  // Each box is centred at half its height, 0.95 of 1.9 here and 0.25 of 0.5 for the pier, so that
  // it stands on its object's origin.
  angler_->Add<BoxCollider>(Vec3(1.1f, 1.9f, 1.1f), Vec3(0, 0.95f, 0));  // bubbles float over it
  angler_->Add<AnglerSelectable>();
  Object* pier = Object::Create("Pier", angler_);
  pier->SetPosition(places::kFishingPier);
  pier->Add<BoxCollider>(Vec3(1.3f, 0.5f, 1.5f), Vec3(0, 0.25f, 0));
  Object* hand = angler_->FindDeep("Hand_L_root");  // on the side that fishing shows
  // If the model has no such bone, the rod hangs from the angler himself.
  Object* rod = Make("Rod", "angling_rod", hand ? hand : angler_.Get());
  Object* top = Object::Create("Top", rod);
  // The rod's model must have at least one point: the first is its tip, from which Cast lets the
  // float fly.
  top->SetLocalPosition(Run::Get<ModelLibrary>().Get("angling_rod").points.front().position);
  auto* tool = rod->Add<NpcTools>();
  tool->toolId = NpcController::kFishToolId;
  tool->handle = rod;
  tool->top = top;
  angler_->Add<NpcController>()->OnChangeTool(NpcController::kFishToolId);
}

void Bobber::PutAwayFloat() {
  for (Object* part : {float_.Get(), line_.Get()}) part->SetActive(false);
  for (FishShadow* fish : {fishShadow_.Get(), nextShadow_.Get()}) fish->Hide();
}

// The height of the place is ignored, as drops start at sea level. There is one emitter for all
// splashes, so a new one moves it. Up to 30 drops scatter by 1.5; the 70 of a landed fish by 3.5.
void Bobber::Splash(Vec3 place, int drops) {
  splash_->SetPosition({place.x, Terrain::kSeaLevel, place.z});
  auto* particles = splash_->Get<Particles>();
  particles->spray.burst = drops;
  const float reach = std::max(1.5f, float(drops) / 20);  // many drops fly far
  particles->spray.scatter = {reach, 1, reach};
  particles->Play();
}

Tension* Bobber::GetTension() const { return tension_; }
float Bobber::Strain() const {
  return fishState_ == FishState::Fight ? tension_->Value() / LineTension::kBreaks : 0;
}

// --- The view ---

void Bobber::ShowBobber() {
  if (isShow_ || !angler_) return;
  // Set before CallPlayer, which reads it to hide the sign.
  isShow_ = true;
  CallPlayer();
  view_.Stop();
  Forget(MoveIn(view_.Token()));
}

Task<> Bobber::MoveIn(std::stop_token stop) {
  constexpr float kDistance = 18.5f;
  CloudMaskUI& clouds = Run::Get<TheUI>().GetCloudUI();
  // The player's own camera is noted before the first wait and before anything here turns it;
  // CloseBobber puts these values back.
  cameraDistances_ = FishingCamera().Distances();
  cameraDirection_ = FishingCamera().PitchAndYaw();
  clouds.CloudIn(false);
  // The jump of the camera and the closing of windows wait until the clouds cover the screen.
  co_await clouds.Settled(stop);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  FishingCamera().SetDistances({kDistance, cameraDistances_.y});
  FishingCamera().RotaryCamera(kCameraDirection.x, kCameraDirection.y, true);
  FishingCamera().FocusCameraOnGameObject(angler_->Position() + kView,
                                          {.distance = kDistance, .seconds = 0, .isFishing = true});
  Bubbles().DisableAllBuildingBubbleObject();
  if (auto* panel = GoFishPanel::Get()) panel->SetGoFishIsActive(true);
  co_await Delay(0.2, stop);
  clouds.CloudOut();
}

void Bobber::CloseBobber() {
  if (!isShow_) return;
  // Cleared before BobberReset, whose last part waits for reports and cards only while the view is
  // shown. With 0 seconds, the float is then put away without delay.
  isShow_ = false;
  view_.Stop();
  if (!angler_) return;
  BobberReset(FishState::Ready, 0);
  // Comes after BobberReset, which may have started the end of a cast; here he is to stand idle.
  Npc().PlayFishingBeginAnim("Idle00");
  // The island is seen as the player had turned it.
  FishingCamera().SetDistances(cameraDistances_);
  FishingCamera().RotaryCamera(cameraDirection_.x, cameraDirection_.y, true);
  FishingCamera().FocusCameraOnGameObject(angler_->Position(), {.seconds = 0});
  Bubbles().RecoverAllBuildingBubbleObject();
  CallPlayer();
}

// --- A cast ---

void Bobber::BtnFunction() {
  // Landing lasts from the end of the swing until three seconds after the splash, and a click
  // during it takes the float back. No fish is hooked yet, so BobberReset leaves isBaited alone.
  // During the swing itself clicks do nothing.
  if (fishState_ == FishState::Landing) {
    ShowHideFishNpcTips("fish_failure_toast2");
    return BobberReset(FishState::Ready, 0.25f);
  }
  if (fishState_ != FishState::Ready || !isShow_) return;
  // Before anything is paid.
  if (!GameManager::StashModule().IsStashCanPlace(1, StashType::Fish)) return Toast("fish_warehouse");
  if (!GameManager::CollectModule().StartFishing()) return;
  if (auto* panel = GoFishPanel::Get()) panel->CloseStashButton();
  fishState_ = FishState::Casting;
  mistake_ = "";
  cast_.Stop();
  Forget(Cast(cast_.Token()));
}

// Swing 0.89 seconds, flight 0.5, then 3 alone on the water before reeling is possible. Each wait
// carries the stop token, so a reset in between ends the course there.
Task<> Bobber::Cast(std::stop_token stop) {
  constexpr float kSwing = 0.89f, kFlight = 0.5f, kAlone = 3, kApart = 1.5f;
  PutAwayFloat();  // he may still hold a fish
  Npc().PlayFishingBeginAnim("FishingBegin");
  Sound("Sound/rod_swing.mp3");
  co_await Delay(kSwing, stop);

  fishState_ = FishState::Landing;
  landingPoint_ = angler_->Position() + kCast;
  // Dip and OpenMoveBobber later use this height as the water's surface.
  landingPoint_.y = Terrain::kSeaLevel;
  const Object* top = Npc().npcController->toolTop;
  // Without a rod tip the float drops from one unit above its goal.
  float_->SetPosition(top ? top->Position() : landingPoint_ + Vec3(0, 1, 0));
  float_->SetActive(true);
  line_->SetActive(true);
  // Jump is given a goal in the parent's space, hence the conversion.
  co_await Tween::Jump(float_, float_->Parent()->ToLocal(landingPoint_), 2.4f, 1, kFlight).End(stop);

  Splash(landingPoint_, 26);
  Sound("Sound/fishing_splash.mp3");
  Dip();
  co_await Delay(kAlone, stop);
  // Reeling is allowed from here on, even while the kind of fish is still unknown.
  fishState_ = FishState::Waiting;
  while (!GameManager::CollectModule().HookedKind()) co_await NextFrame(stop);  // the server tells late
  fishShadow_->Appear(GameManager::CollectModule().hooked);
  fishShadow_->SetOut();
  co_await Delay(kApart, stop);
  ShowNext();
}

// May be called repeatedly: a shadow already on show is left as it is. Mesichthys calls it as
// well, because a bite can come before Cast has waited its 1.5 seconds, and then stops that wait.
void Bobber::ShowNext() {
  constexpr float kBehind = 4;  // a large fish is as long
  const HookedFish* next = GameManager::CollectModule().Next();
  if (next && !nextShadow_->object->ActiveSelf()) nextShadow_->Appear(*next, kBehind);
}

void Bobber::OpenMoveBobber() {
  if (fishState_ != FishState::Waiting) return;
  // Pulls towards the angler along the surface at a steady speed, so the time follows from the
  // distance: from the landing point about 9.2 units, a little over 12 seconds.
  const Vec3 from = float_->Position(), npc = angler_->Position(), to(npc.x, landingPoint_.y, npc.z);
  reeling_ = Tween::MoveInWorld(float_, to, glm::distance(from, to) / kReelSpeed, {.ease = Ease::Linear});
}

void Bobber::StopMoveBobber() { reeling_.Kill(); }

void Bobber::Dip() {
  constexpr float kSeconds = 0.1f;
  const Vec3 up(0, 0.2f, 0);
  const Vec3 here = float_->Position();
  // The rest height comes from the landing point, not from the float, which may be halfway through
  // an earlier dip; otherwise it would sink with each touch.
  const Vec3 rest(here.x, landingPoint_.y, here.z);
  // While the float is reeled in there is no dip, since killing its tweens would stop the reeling.
  if (reeling_.Running()) return;
  Tween::KillAll(float_);
  Tween::Chain(float_,
               {Tween::MoveInWorld(float_, rest - up, kSeconds), Tween::MoveInWorld(float_, rest, kSeconds)});
  Splash(rest, 6);
  Sound("Sound/water_drop.mp3");
}

// --- A bite ---

void Bobber::Mesichthys() {
  if (GameManager::CollectModule().hooked.baitLeft == 0) return LoseBait();
  // Must be set before ShowTension, which returns in every state but Bite. If the button is
  // already held, the fight starts at once and AwaitPlayer is skipped.
  fishState_ = FishState::Bite;
  StopMoveBobber();
  Bubbles().Create<BubbleFish>(*fishShadow_->object, BubblePlace::Guide);
  Sound("Sound/fish_bite_splash.mp3");
  Pulse(true);
  if (isDown_) return ShowTension();
  ShowNext();
  cast_.Stop();
  Forget(AwaitPlayer(cast_.Token()));
}

Task<> Bobber::AwaitPlayer(std::stop_token stop) {
  constexpr double kJerk = 0.1;
  const Vec3 place = float_->Position();
  // With the float hidden, LineEnd follows the fish; its place was read beforehand for the
  // splashes.
  float_->SetActive(false);
  // 30 to 50 jerks of 0.1 seconds make three to five seconds of grace. Every fourth jerk splashes,
  // and every other splash has a sound: at 12 both, at 8 only the splash.
  for (int jerks = Run::Get<Random>().Range(30, 50); jerks > 0; --jerks) {
    VibrationUtil::TriggerVibration(80);
    if (jerks % 8 == 4) Sound("Sound/fish_splash.mp3");
    if (jerks % 4 == 0) Splash(place, 14);
    co_await Delay(kJerk, stop);
  }
  // This stops the very scope the coroutine runs in, so nothing after it may wait.
  EndBite();
  fishShadow_->ComeBack();
}

// Undoes what the bite has changed, and goes back to Waiting with the float in sight.
void Bobber::EndBite() {
  cast_.Stop();
  Pulse(false);
  Bubbles().Remove<BubbleFish>(*fishShadow_->object);
  fishState_ = FishState::Waiting;
  float_->SetActive(true);
}

bool Bobber::CanLetPass() const {
  return (fishState_ == FishState::Bite || fishState_ == FishState::Waiting) && fishShadow_->HasBitten() &&
         GameManager::CollectModule().Next();
}

void Bobber::LetPass() {
  if (!CanLetPass()) return;
  // EndBite has to come before the swap, as it removes the bubble from the fish that bit. After
  // the swap the old shadow is the spare one, which ShowNext can use again at the next bite.
  EndBite();
  GameManager::CollectModule().NextNibble();
  fishShadow_->MakeRoom();
  std::swap(fishShadow_, nextShadow_);
  fishShadow_->SetOut();
}

bool Bobber::CanComeNearer() const {
  constexpr float kLetsGo = 0.5f;  // seconds
  // At 0.75 units a second, half a second takes 0.375 units; with less left to draw, the answer is
  // no.
  return fishState_ == FishState::Waiting && FishingValues::WayToDraw() > kReelSpeed * kLetsGo;
}

void Bobber::ShowTension() {
  if (fishState_ != FishState::Bite) return;
  // Ends AwaitPlayer, which would otherwise break off the bite in the middle of the fight.
  cast_.Stop();
  fishState_ = FishState::Fight;
  float_->SetActive(false);
  Bubbles().Remove<BubbleFish>(*fishShadow_->object);
  nextShadow_->MakeRoom();
  Npc().SetAnimTrigger("FishingFighting");
  Forget(tension_->Begin(cast_.Token()));
  // The press that hooked the fish is already down, so the fight is told of it here.
  tension_->SetDown();
}

bool Bobber::IsResting() const {
  // After a fight that ends with the finger down, the rest lasts until it is lifted, however long
  // that takes.
  return Run::Get<Clock>().Time() < restUntil_ || (fishState_ == FishState::Over && isDown_);
}

std::string_view Bobber::Mistake() const {
  return IsResting() || Run::Get<Clock>().Time() < readUntil_ ? mistake_ : "";
}

void Bobber::BobberReset(FishState endState, float seconds) {
  cast_.Stop();
  StopMoveBobber();
  Tween::KillAll(float_);
  Pulse(false);
  mistake_ = "";
  tension_->CloseOn();
  // This check and the one for Casting below read the old state, so both must come before it
  // becomes Over.
  if (IsHooked()) GameManager::CollectModule().isBaited = false;  // the fish has it
  Bubbles().Remove<BubbleFish>(*fishShadow_->object);
  // Only when a line is out or a swing has begun; closing the view without a cast plays no such
  // end.
  if (line_->ActiveSelf() || fishState_ == FishState::Casting) Npc().PlayFishingBeginAnim("FishingEnd");
  if (auto* panel = GoFishPanel::Get()) panel->ShowStashButton();
  fishState_ = FishState::Over;
  const double now = Run::Get<Clock>().Time();
  readUntil_ = now + kReads;
  // Only a catch or a loss forces a rest; after a float taken back, the short delay before Ready
  // is enough.
  if (endState == FishState::Over) restUntil_ = now + kRest;
  // The lambda captures nothing on purpose: a coroutine keeps copies of its parameters, but
  // captures would vanish with the temporary lambda at the first wait.
  Forget([](Bobber& self, FishState endState, float seconds, std::stop_token stop) -> Task<> {
    if (seconds > 0) co_await Delay(seconds, stop);
    // Set before the float is put away. Once it is Ready, a click may cast while this still waits;
    // BtnFunction then stops the wait, and Cast puts the float away itself.
    self.fishState_ = endState;
    // The catch is reported, and its card takes it.
    while (self.isShow_ &&
           (Underway::Has("gameplay.event") || GameManager::UIModule().FindDialog<FishDialog>()))
      co_await NextFrame(stop);
    self.PutAwayFloat();
  }(*this, endState, seconds, cast_.Token()));
}

void Bobber::LandFish(std::string_view fish) {
  constexpr float kLeap = 0.55f, kHeld = 1.2f;
  BobberReset(FishState::Over, kHeld);
  // Must follow BobberReset, which has just set a rest of 0.4 seconds; this extends it to 1.4.
  restUntil_ = Run::Get<Clock>().Time() + kLooks;
  Splash(fishShadow_->Shown()->Position(), 70);
  Sound("Sound/fish_bite_splash.mp3");
  fishShadow_->Leap(fish, kLeap);
}

std::optional<Vec2> Bobber::TakeFish() {
  if (!fishShadow_ || fishState_ != FishState::Over || !fishShadow_->object->ActiveSelf()) return {};
  // Read before PutAwayFloat hides the fish.
  const Vec2 place = TransformUtility::WorldToScreenPoint(fishShadow_->Shown()->Position());
  PutAwayFloat();
  return place;
}

void Bobber::LoseFish() {
  constexpr float kGone = 1.4f;  // before anybody casts again
  // Asked before BobberReset closes the tension. The hint is set after it, because the reset
  // clears mistake_.
  const bool isHeld = tension_->IsHeld();
  BobberReset(FishState::Over, kGone);
  mistake_ = isHeld ? "fish_hint_held_long" : "fish_hint_far";
  line_->Get<FishingStrrng>()->Break();
  fishShadow_->FleeInDisorder();
  Sound("Sound/fish_lost.mp3");
  // Runs under the token of the ended cast, so a new cast or closing the view before the line has
  // fallen drops the message.
  Forget([](Bobber& self, std::stop_token stop) -> Task<> {
    co_await Delay(FishingStrrng::kFall, stop);
    self.ShowHideFishNpcTips("fish_failure_toast");
  }(*this, cast_.Token()));
}

void Bobber::LoseBait() {
  constexpr float kGone = 1.4f;
  // Cleared by hand: the state is still Waiting here, so BobberReset doesn't count the fish as
  // hooked and would leave the bait.
  GameManager::CollectModule().isBaited = false;
  BobberReset(FishState::Over, kGone);
  mistake_ = "fish_hint_eaten";
  fishShadow_->FleeInDisorder();
  Sound("Sound/fish_lost.mp3");
  ShowHideFishNpcTips("fish_bait_eaten");
}

void Bobber::ShowHideFishNpcTips(std::string_view key) {
  constexpr int kSeconds = 5;
  Bubbles()
      .Create<BubbleNpcTipCommon>(*angler_, BubblePlace::Guide)
      ->SetLabel(LanguageHelper::Text(key), 0, {kSeconds, true});
}

void Bobber::Pulse(bool on) {
  GoFishPanel* panel = GoFishPanel::Get();
  if (!panel) return;
  pulse_.Kill();
  Object* button = panel->pulsing;
  // A killed pulse may leave the button at any size between 1 and 1.15, so it is set back before a
  // new one starts.
  button->SetLocalScale(1);
  if (on) pulse_ = Tween::Scale(button, 1.15f, 0.25f, {.loops = Tween::kForever, .alternate = true});
}

}  // namespace game
