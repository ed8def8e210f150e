/*
 * Puts a raccoon at a plot for one theft and runs its stay there, from the badge over it to its
 * departure. CreateCropStealingNpcObject picks one of two set-ups, by whether the island is a
 * visited one. Through FollowTheft, server messages replace theft_ and redraw the badge; a chase
 * only sends a request and leaves theft_ as it is. The kick-out and the completion are coroutines
 * that share scene_, so that starting one stops the other, and both end in Leave, which destroys
 * the object. bubble_ holds the bubble that is up at the time, be it a badge or the closing tip.
 */
#include "game/social/cropsteal/CropStealingNpc.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/EnumNames.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "game/art/ModelView.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Effects.h"
#include "game/scene/world/Fading.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/SocialSdkSettings.h"
#include "game/social/SocialViews.h"
#include "game/social/cropsteal/CropStealingBubbles.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/visit/Islander.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

using enum CropStealingState;

constexpr float kSize = 2.1f;
constexpr Vec3 kInTheCrop(0, 0.6f, 0);  // where it can be seen
constexpr float kJump = 0.8f;
constexpr Vec3 kBody(1.5f, 1.9f + kJump, 1.5f);  // a finger aims at it in the air, too
constexpr float kRunningSpeed = 3;
constexpr double kDustSeconds = 2, kRunSeconds = 4;

}  // namespace

Object* CropStealingNpc::MakeFigure(Object& parent) {
  Object* figure = ModelView::Make(CropStealingNpcPath, &parent);
  figure->SetLocalPosition(Vec3(0));
  figure->SetLocalScale(kSize);
  return figure;
}

CropStealingNpc* CropStealingNpc::CreateCropStealingNpcObject(Object& plot, const ws::NpcStealData& theft,
                                                              bool isVisit) {
  const CropStealingState state = CropStealingModule::GetNpcStealDataWithNpcForNpc(theft);
  // Checked before anything is created, so a refused theft leaves no object behind on the plot.
  // Callers have to expect null.
  if (state == Idle || state == Failure) return nullptr;
  Object* object = Object::Create("NPC_Stealing_01", &plot);
  object->SetLocalPosition(kInTheCrop);
  auto* thief = object->Add<CropStealingNpc>();
  thief->theft_ = theft;
  thief->plot_ = &plot;
  thief->figure_ = MakeFigure(*object);
  thief->body_ = object->Add<BoxCollider>();
  thief->body_->SetSize(kBody);
  // Half the height, so that the box stands on the object's origin: it is 2.7 high and its centre
  // lies at 1.35.
  thief->body_->SetCenter({0, kBody.y / 2, 0});
  thief->figure_->SetLocalRotation(glm::angleAxis(glm::radians(-60.f), Vec3(0, 1, 0)));
  // Both set-ups may draw at once, from theft_, plot_, figure_ and body_, so these have to be
  // filled in before.
  isVisit ? thief->InitCropStealingOtherNpcData() : thief->InitCropStealingSelfNpcData();
  if (isVisit && state == Stealing && theft.fromuser().userid() != SocialSdkSettings::GetSelfUserId())
    Islander::CallToChase();
  return thief;
}

void CropStealingNpc::OnDestroy() {
  ClearBubble();
  // The callback is taken out of the member before it runs, so it can't be called a second time.
  if (destroyEvent_) std::exchange(destroyEvent_, nullptr)();
}

void CropStealingNpc::ClearBubble() {
  if (bubble_) bubble_->Close();
  bubble_ = nullptr;
}

// --- Taps ---

void CropStealingNpc::OnShortClickEvent() {
  SelectableBase::OnShortClickEvent();
  // The order of the cases matters. The player's own badge takes the tap whatever the state, then
  // a running theft is chased, and other states get a toast. Failure gets no answer: RunOff sets
  // it on a raccoon that is already running away.
  const CropStealingState state = CropStealingModule::GetNpcStealDataWithNpcForNpc(theft_);
  if (auto* own = GameManager::BubbleModule().Get<BubbleCropStealingSelfState>(*object))
    own->badgeBtn->onClick.Raise();
  else if (state == Stealing)
    Chase();
  else if (state != Failure)
    Toast("cropStealing_toast_steal");
}

void CropStealingNpc::Chase() {
  constexpr float kPause = 1.5f;  // whoever goes on needs no word
  auto& chase = Run::Get<LastChase>();
  chase.Note();
  chase.thief = this;
  // Each tap drops the message still waiting and starts the pause anew. Taps at 0, 1 and 2 seconds
  // thus give one message, at 3.5 seconds.
  CancelInvokes();
  Invoke(kPause, [this] {
    // The state is looked up again after the pause, as the theft may have ended in the meantime.
    if (CropStealingModule::GetNpcStealDataWithNpcForNpc(theft_) != Stealing) return;
    EventTipMessage::ShowTipMessage(LanguageHelper::Format("cropStealing_bubble_kickout_label",
                                                           NicknameOf(theft_.fromuser()),
                                                           ItemInfo::GetNameByUnitId(theft_.itemid())));
  });
  PlayAnimation(CropStealingNpcAnimation::Frightened);
  // Nothing is counted down here. The raccoon's courage changes when a message reaches
  // FollowTheft, which also makes it jump.
  CropStealingModule::RequestNpcStealDrive(UserNumber(theft_.fromuser().userid()), theft_.npcid());
}

// The given method is called once right away and again after each message that fits, so it has to
// cope with being repeated.
void CropStealingNpc::FollowTheft(void (CropStealingNpc::*show)()) {
  subscriptions_ += Subscribe<RefreshSelfSceneOtherNpcStealRecallResp>([=, this](const auto& change) {
    const ws::NpcStealData& now = change.NpcStealData;
    // Messages about other thefts arrive here too. Both the product and the player stolen from
    // have to agree; the raccoon's own number isn't compared.
    if (now.productid() != theft_.productid() || now.touser().userid() != theft_.touser().userid()) return;
    // Has to be worked out before theft_ is overwritten. Courage that falls from 3 to 2 makes it
    // jump; the same or more only redraws.
    const bool jumps = now.courage() < theft_.courage();
    theft_ = now;
    if (jumps) Jump();
    (this->*show)();
  });
  (this->*show)();
}

void CropStealingNpc::Jump() {
  constexpr float kSeconds = 0.25f;
  // Quick taps come while a jump is still under way. Without the stop and the reset, the next jump
  // would start in mid-air, with two tweens pulling at the figure.
  Tween::KillAll(figure_);
  figure_->SetLocalPosition(Vec3(0));
  Tween::Jump(figure_, Vec3(0), kJump, 1, kSeconds);
}

void CropStealingNpc::PlayAnimation(CropStealingNpcAnimation animation) const {
  // The enumerator's name serves as the clip's name, so renaming one changes which clip is asked
  // for.
  if (auto* animator = figure_ ? figure_->Get<Animator>() : nullptr)
    animator->Play(EnumName(animation), {.fade = 0.15f});
}

// --- A foreign one on the player's island ---

void CropStealingNpc::InitCropStealingSelfNpcData() {
  subscriptions_ += Subscribe<PushPlantHarvestRefreshSelfSceneOtherNpcStealState>([this](const auto& ripe) {
    if (ripe.SoilUid == theft_.targetid()) RefreshCropStealingSelfNpcShow();
  });
  FollowTheft(&CropStealingNpc::RefreshCropStealingSelfNpcShow);
}

void CropStealingNpc::RefreshCropStealingSelfNpcShow() {
  const CropStealingState state = CropStealingModule::GetNpcStealDataWithNpcForNpc(theft_);
  // Only the figure and its collider go when the theft is over. The object stays, because the
  // badge hangs on it and still has to tell the outcome. RunOff reads the hidden figure as a sign
  // that nobody is left to run.
  figure_->SetActive(state == Stealing);
  body_->SetEnabled(state == Stealing);
  if (state == Stealing) PlayAnimation(CropStealingNpcAnimation::Steal);
  ShowCropStealingOtherStateBubble(state);
}

void CropStealingNpc::ShowCropStealingOtherStateBubble(CropStealingState state) {
  const Soil* soil = plot_ ? plot_->Get<Soil>() : nullptr;
  // Without a plant there is nothing left for the badge to speak of, so it is closed and not
  // updated.
  if (!soil || !soil->plant) return ClearBubble();
  // One that has come anew would take no quick taps.
  auto* badge = dynamic_cast<BubbleCropStealingOtherState*>(bubble_.Get());
  if (!badge)
    bubble_ = badge = GameManager::BubbleModule().Create<BubbleCropStealingOtherState>(
        *object, IsVisiting() ? BubblePlace::Visit : BubblePlace::Home);
  if (badge) badge->SetCropState(state, theft_);
}

// --- Any on a visited island ---

void CropStealingNpc::InitCropStealingOtherNpcData() {
  PlayAnimation(CropStealingNpcAnimation::Steal);
  const ws::NpcStealData* own = CropThieves().GetNpcStealDataWithSelfById(theft_.npcid());
  // Knowing the raccoon's number isn't enough to call it the player's own: sender, product and the
  // player stolen from have to match as well. Otherwise it is treated as a foreign one, with a
  // badge to chase it by.
  if (!own || theft_.fromuser().userid() != SocialSdkSettings::GetSelfUserId() ||
      theft_.productid() != own->productid() || theft_.touser().userid() != own->touser().userid())
    return FollowTheft(&CropStealingNpc::RefreshCropStealingOtherNpcShow);
  const CropStealingState state = CropStealingModule::GetNpcStealDataWithNpcForNpc(*own);
  if (state != Stealing && state != Success) return;
  subscriptions_ += CropThieves().RefreshCropStealingCutDownEvent.Subscribe(
      [this](int) { ShowCropStealingSelfStateBubble(); });
  FollowTheft(&CropStealingNpc::ShowCropStealingSelfStateBubble);
}

void CropStealingNpc::RefreshCropStealingOtherNpcShow() {
  const CropStealingState state = CropStealingModule::GetNpcStealDataWithNpcForNpc(theft_);
  // Unlike on the player's own island, a foreign theft that is over leaves no badge here.
  state == Stealing ? ShowCropStealingOtherStateBubble(state) : ClearBubble();
}

void CropStealingNpc::ShowCropStealingSelfStateBubble() {
  using State = BubbleCropStealingSelfState::State;
  ClearBubble();
  auto* badge = GameManager::BubbleModule().Create<BubbleCropStealingSelfState>(*object, BubblePlace::Visit);
  // The clock decides here, not the state: with an end of 1000 the badge says Complete from second
  // 1000 on, even if no message has come yet.
  if (badge)
    badge->SetCropState(theft_.endtime() <= DateUtil::NewDate() ? State::Complete : State::Stealing, theft_);
  bubble_ = badge;
}

void CropStealingNpc::VisitFocusCropStealingNpc() const {
  constexpr float kFarther = 38;
  auto& camera = Run::Get<CameraPerspective>();
  const Vec3 place = object->Position();
  // Takes no time, so the glide that follows starts 38 units farther out, wherever the camera was
  // before.
  camera.FocusCameraOnGameObject(place,
                                 {.distance = CropStealingModule::CameraDepth + kFarther, .seconds = 0});
  camera.FocusCameraOnGameObject(place + Vec3(0, CropStealingModule::CameraOffsetY, 0),
                                 {.distance = CropStealingModule::CameraDepth, .seconds = 1.5f});
}

// --- Scenes ---

// Off the beds by a short way, and on where nothing stands: there it is in plain sight. Of several such ways
// it takes the one towards the player.
Vec3 CropStealingNpc::WayOut() const {
  // The ways lie 22.5 degrees apart. Each gets a point for every open spot along it, nothing for a
  // blocked one and minus one for a bed, plus the dot product with the direction to the camera,
  // between -1 and 1. Twelve open spots at -0.5 make 11.5 and beat ten at 0.5, which make 10.5, so
  // the player's side decides only between ways that are nearly equal.
  constexpr int kWays = 16;
  constexpr float kBed = 1.5f;  // units from its middle
  const Vec3 start = object->Position();
  const Vec3 toPlayer = glm::normalize(Run::Get<CameraPerspective>().GetPose().Position() - start);
  const NavGround& ground = Run::Get<Navigation>().Ground();
  const std::vector<Soil*>& beds = Soil::GetSoils(IsVisiting() ? OnIsland::Visited : OnIsland::Own);
  const auto worthOf = [&](Vec3 place) {
    const Vec3 cell = (place - ground.corner) / ground.cellSize;
    const bool isBed = std::ranges::any_of(
        beds, [&](const Soil* bed) { return glm::distance(bed->object->Position(), place) < kBed; });
    return isBed ? -1.f : float(ground.IsOpen(int(cell.x), int(cell.z)));
  };
  // Lower than any sum can get, which is about -13, so that even a bad way is taken when there is
  // no better.
  std::pair<float, Vec3> best(-1000, Vec3(0));
  for (int i = 0; i < kWays; ++i) {
    const Vec3 ahead = glm::angleAxis(glm::two_pi<float>() * float(i) / kWays, Vec3(0, 1, 0)) * Vec3(0, 0, 1);
    float worth = glm::dot(ahead, toPlayer);
    // Tries the spots 1 to 12 units away, 3 units a second for 4 seconds. Leave covers the same
    // distance from the same constants, so the raccoon doesn't run beyond what was tested.
    for (float way = 1; way <= kRunningSpeed * float(kRunSeconds); ++way)
      worth += worthOf({start.x + ahead.x * way, 0, start.z + ahead.z * way});
    if (worth > best.first) best = {worth, ahead};
  }
  return best.second;
}

void CropStealingNpc::RunOff() {
  if (!figure_->ActiveSelf()) return DestroyNpcObjectAndData();  // it has left with its loot
  theft_.set_state(int(Failure));                                // nobody chases it any more
  body_->SetEnabled(false);                                      // taps are for the field
  subscriptions_.End();                                          // and what grows there next isn't its crop
  ClearBubble();
  // A completion may still be playing. It has to stop before the kick-out takes its token, or both
  // would move the same raccoon.
  scene_.Stop();
  Forget(KickOut(scene_.Token()));
}

void CropStealingNpc::PlayKickOutEffect() {
  // Whoever is on another island meanwhile has helped nobody.
  if (object->Active() && theft_.fromuser().userid() != SocialSdkSettings::GetSelfUserId()) {
    GameManager::PlayerData().AddPlayerResources(
        {.itemList = {{theft_.itemid(), 1}}, .addData = AddData::Done, .startObject = object});
    if (IsVisiting())
      Intimacy::TellDeed(theft_.touser().userid(), LanguageHelper::Format("Social_notify_SelfChaseTogether",
                                                                          NicknameOf(theft_.touser())));
  }
  RunOff();
}

Task<> CropStealingNpc::Leave(std::stop_token stop) {
  constexpr double kFades = 0.2;
  constexpr float kQuickSteps = 2;
  const Vec3 ahead = WayOut();
  PlayAnimation(CropStealingNpcAnimation::Walk);
  if (auto* animator = figure_->Get<Animator>()) animator->speed = kQuickSteps;
  // The figure may still have a turn of its own from earlier. It is cleared so that the object's
  // heading alone counts: a way along x gives 90 degrees.
  figure_->SetLocalRotation(Quat(1, 0, 0, 0));
  object->SetRotation(glm::angleAxis(std::atan2(ahead.x, ahead.z), Vec3(0, 1, 0)));
  Tween::MoveInWorld(object, object->Position() + ahead * kRunningSpeed * float(kRunSeconds),
                     float(kRunSeconds));
  // Waits 3.8 seconds and fades for the last 0.2, so that the raccoon vanishes just as its 4
  // seconds of running end.
  co_await Delay(kRunSeconds - kFades, stop);
  FadeTo(*figure_->Get<ModelView>(), 0);
  co_await Delay(kFades, stop);
  DestroyNpcObjectAndData();
}

Task<> CropStealingNpc::KickOut(std::stop_token stop) {
  Ref<Object> dust = Effects::Scuffle(*object);
  figure_->SetActive(false);
  co_await Delay(kDustSeconds, stop);
  // The cloud may have gone by itself during the wait, hence the test.
  if (dust) dust->Destroy();
  figure_->SetActive(true);
  Effects::Tears(*figure_);
  co_await Leave(stop);
}

void CropStealingNpc::PlayCompleteEffect(std::vector<ws::CommonItemInfo> rewards) {
  ClearBubble();
  scene_.Stop();
  Forget(Complete(std::move(rewards), scene_.Token()));
}

Task<> CropStealingNpc::Complete(std::vector<ws::CommonItemInfo> rewards, std::stop_token stop) {
  constexpr float kNear = 22;
  auto& camera = Run::Get<CameraPerspective>();
  const Vec3 toCamera = camera.GetPose().Position() - object->Position();
  Tween::Rotate(figure_, glm::angleAxis(std::atan2(-toCamera.x, -toCamera.z), Vec3(0, 1, 0)), 0.5f);
  // A little longer than the half second of the turn, so that Idle begins after it.
  co_await Delay(0.6, stop);
  PlayAnimation(CropStealingNpcAnimation::Idle);
  camera.FocusCameraOnGameObject(object->Position(), {.distance = kNear});
  co_await Delay(1, stop);

  auto* tip = GameManager::BubbleModule().Create<BubbleCropStealingStateTip>(*object, BubblePlace::Visit);
  bubble_ = tip;
  // bubble_ becomes empty once the tip is gone, whoever closes it, and the scene waits for that.
  // If no tip could be made, it goes straight on to leaving.
  if (tip) {
    tip->SetLabel(LanguageHelper::Text("cropStealing_bubble_success_label"), rewards, true);
    while (bubble_) co_await NextFrame(stop);
  }
  co_await Delay(1, stop);
  co_await Leave(stop);
}

}  // namespace game
