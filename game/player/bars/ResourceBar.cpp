/*
 * Makes a bar's number rise when gains land, and not when the player's counts change. count_ is
 * what those counts say, due_ what is announced but not yet in them, number_ what the bar should
 * show, and shown_ the value on its way there. Expect raises due_, Await notes an icon in the air,
 * and Land raises number_. Update rolls shown_ on in each frame, and lets number_ follow count_
 * once there is nothing left to wait for.
 */
#include "game/player/bars/ResourceBar.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "game/net/Underway.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/BarContents.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/LevelModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

VIEW(ResourceBarNumber, ResourceBarBase)
VIEW(ResourceBarProgress, ResourceBarBase)
VIEW(ResourceBarSidebar, ResourceBarBase)
VIEW(ResourceBarPage, ResourceBarBase)
VIEW(ResourceBarMagic, ResourceBarBase)

constexpr float kRoll = 0.5f;    // seconds that a number takes to a gain
constexpr float kShines = 0.4f;  // for which the level's bar is seen full

// --- What all have in common ---

void ResourceBarBase::SetKind(ResourceBarKind kind) {
  // Set before Begin, as a number bar settles there and asks for the count of its kind.
  kind_ = kind;
  Run::Get<ResourceAnimController>().RegisterResourceBar(kind, *this);
  Begin();
}

void ResourceBarBase::OnDestroy() {
  View::OnDestroy();
  // Find and not Get, since the controller may be gone before the bar.
  if (auto* controller = Run::Find<ResourceAnimController>()) controller->DeregisterResourceBar(*this);
}

void ResourceBarBase::Recount() {
  const int change = ResourceAnimController::GetResourceBarCurNumber(kind_) - count_;
  count_ += change;
  if (change > 0) {
    // A rise pays off what was due and leaves number_ for Land or Update to raise. With 100
    // counted and 20 due, a count of 120 leaves 0 due, and the bar still shows 100.
    due_ = std::max(0, due_ - change);
    lastGain_ = Run::Get<Clock>().Time();
  } else if (change < 0) {
    // What is spent has no flight to wait for, so the number falls by it at once. A roll under way
    // simply goes on to the new number_.
    number_ = std::max(0, number_ + change);
    if (rollLeft_ == 0) Show(float(number_));
  }
}

void ResourceBarBase::Show(float value) {
  shown_ = value;
  // On its way up it shows a gain of one at once.
  SetDigitalDataShow(int(value < float(number_) ? std::ceil(value) : std::floor(value)));
}

void ResourceBarBase::Settle() {
  rollLeft_ = 0;
  Recount();
  // With what is due, so that a gain the counts don't hold yet is shown too.
  number_ = count_ + due_;
  Show(float(number_));
}

void ResourceBarBase::EndFlights() {
  flying_ = 0;
  Settle();
}

void ResourceBarBase::Update() {
  constexpr double kMoment = 1.5;   // seconds: something may still fly
  constexpr double kAnswered = 10;  // the server may still have to hear of what has landed
  Roll(Run::Get<Clock>().FrameTime());
  Recount();
  const double now = Run::Get<Clock>().Time();
  const bool isUnanswered = number_ > count_ && !Run::Get<Underway>().Requests().empty();
  // Each of these puts off the correction below, as the difference may still be explained by a
  // flight, a hand-over or an answer from the server.
  if (isUnanswered || IsBusy() || Run::Get<ResourceAnimController>().IsHandingOver()) lastGain_ = now;
  if (now >= lastGain_ + kAnswered) due_ = 0;
  // Below the counts the bar waits 1.5 s for a flight, above them 10 s for the server. So if the
  // count goes from 100 to 120 and nothing flies, the number starts to roll after 1.5 quiet
  // seconds.
  if (number_ == count_ || now < lastGain_ + (number_ < count_ ? kMoment : kAnswered)) return;
  number_ = count_;
  rollLeft_ = kRoll;
}

// Icons that land meanwhile lengthen the way, but never begin it anew: the number moves in every frame.
void ResourceBarBase::Roll(float seconds) {
  if (rollLeft_ == 0) return;
  // The share of the time left is also the share of the way left, which keeps the speed even. From
  // 100 to 150 with 0.5 s left, a frame of 0.1 s leads to 110, and the next, 0.1 of 0.4 s, to 120.
  const float share = std::min(seconds / rollLeft_, 1.f);
  rollLeft_ = share < 1 ? rollLeft_ - seconds : 0;
  Show(share < 1 ? shown_ + (float(number_) - shown_) * share : float(number_));
}

void ResourceBarBase::Expect(int gain) {
  // First takes in changes that came before this gain, which would otherwise be set off against it
  // at the next recount.
  Recount();
  due_ += gain;
}

void ResourceBarBase::Await(int gains) {
  if (!IsBusy() && !object->Active()) ShowWithout(gains);
  ++flying_;
}

void ResourceBarBase::ShowWithout(int gains) {
  Recount();
  // Gives the number from before the gains whether or not they are counted yet: 120 with 0 due and
  // 100 with 20 due both start at 100 for a gain of 20.
  number_ = std::max(0, count_ + due_ - gains);
  Show(float(number_));
}

void ResourceBarBase::Land(int gain) {
  --flying_;
  Recount();
  // Goes no higher than what is counted and due, so a gain that the number already contains isn't
  // added twice. The outer max keeps a landing from lowering the number.
  number_ = std::max(number_, std::min(number_ + gain, count_ + due_));
  rollLeft_ = kRoll;
}

void ResourceBarBase::PlayResourceBarStartAnim() {
  GameManager::SoundModule().PlayResourceAppearSound(kind_);
}

void ResourceBarBase::PlayResourceBarEndAnim() {
  effect->Burst();
  GameManager::SoundModule().PlayResourceAnimEndSound(kind_);
}

// --- Numbers ---

void ResourceBarNumber::Begin() { Settle(); }

void ResourceBarNumber::SetDigitalDataShow(int value) { number->Set(std::to_string(value)); }

void ResourceBarNumber::PlayResourceBarStartAnim() {
  ResourceBarBase::PlayResourceBarStartAnim();
  // Withdraws a pending Invoke from an earlier landing, which would let the buttons answer in the
  // middle of this flight.
  CancelInvokes();
  SetAnswers(false);
}

void ResourceBarNumber::PlayResourceBarEndAnim() {
  ResourceBarBase::PlayResourceBarEndAnim();
  endTag->SetTrigger("Resource");
  if (flying_ == 0) Invoke(1, [this] { SetAnswers(true); });
}

void ResourceBarNumber::EndFlights() {
  ResourceBarBase::EndFlights();
  CancelInvokes();
  SetAnswers(true);
}

// Whether the bar takes touches at all is up to whoever shows and hides it.
void ResourceBarNumber::SetAnswers(bool on) {
  // ResourceBarProgress inherits this, and the buttons of a bar of another type are left as they
  // are.
  if (BarTypeOf(Kind()) != ResourceBarType::NumberBar) return;
  for (Button* button : object->GetAllInChildren<Button>()) button->interactable = on;
}

// A new level is no gain that anybody hands over.
void ResourceBarProgress::Begin() {
  ResourceBarNumber::Begin();
  subscriptions_ += Subscribe<PlayerDataChangeEvent>([this](const PlayerDataChangeEvent&) {
    // Asks the base, because this bar's own IsBusy is true whenever the player's level is above
    // level_, which is a case to settle here.
    if (!ResourceBarNumber::IsBusy() && GameManager::PlayerData().Level() != level_) Settle();
  });
}

bool ResourceBarProgress::IsBusy() const {
  return ResourceBarNumber::IsBusy() || GameManager::PlayerData().Level() > level_;
}

bool ResourceBarProgress::IsAboutToFill() const {
  const int level = GameManager::PlayerData().Level();
  return LevelInfo::BarValue(level, count_) < 1 && LevelInfo::BarValue(level, count_ + due_) == 1;
}

bool ResourceBarProgress::HasShone() const { return !IsBusy() || shines_ >= kShines; }

void ResourceBarProgress::SetDigitalDataShow(int exp) {
  exp_ = exp;
  // Only the first number sets the slider directly; later Update moves it. level_ may lag behind
  // the player's level until the full bar has shone.
  if (level_ == 0) slider->value = LevelInfo::BarValue(level_ = GameManager::PlayerData().Level(), exp);
  number->Set(std::to_string(level_));
  slider->text = LevelInfo::BarText(level_, exp);
}

void ResourceBarProgress::Update() {
  constexpr float kFills = 0.3f;  // seconds from empty to full
  ResourceBarNumber::Update();
  const int level = GameManager::PlayerData().Level();
  // The old level is done when its bar is full, or when nothing flies any more that could fill it.
  const bool isOver =
      level > level_ && (LevelInfo::BarValue(level_, exp_) == 1 || !ResourceBarNumber::IsBusy());
  const float seconds = Run::Get<Clock>().FrameTime(), step = seconds / kFills;
  const float goal = isOver ? 1 : LevelInfo::BarValue(level_, exp_), way = goal - slider->value;
  // Moves at most one step, 0.1 in a frame of 0.03 s, and ends exactly on the goal, so that the
  // comparison with 1 below holds.
  slider->value = std::abs(way) <= step ? goal : slider->value + std::copysign(step, way);
  const bool isFull = isOver && slider->value == 1;
  if (isFull && shines_ == 0) {
    slider->text = LevelInfo::BarText(level_, std::numeric_limits<int>::max());
    endTag->SetTrigger("LevelReached");
    effect->Burst();
  }
  shines_ = isFull ? shines_ + seconds : 0;
  // A lower level is taken over at once. A higher one waits until the full bar has shone and
  // LevelModule is not about to tell of it; then the slider fills again from 0.
  if (level < level_ || (shines_ >= kShines && !GameManager::LevelModule().IsAboutToTell())) {
    level_ = level;
    slider->value = shines_ = 0;
    endTag->SetTrigger("Still");
    SetDigitalDataShow(exp_);
  }
}

// --- Sidebars ---

void ResourceBarSidebar::Begin() { object->SetActive(false); }

void ResourceBarSidebar::PlayResourceBarStartAnim() {
  ResourceBarBase::PlayResourceBarStartAnim();
  CancelInvokes();
  icon->sprite = BarContents::PictureOf(Kind());  // a league's changes with the season
  // A bar that is already out doesn't pop up again for the next gain; its pending hiding was
  // cancelled above.
  if (std::exchange(isShown_, true)) return;
  object->SetActive(true);
  endTag->SetTrigger("ResourceBarPopUp");
}

void ResourceBarSidebar::PlayResourceBarEndAnim() {
  ResourceBarBase::PlayResourceBarEndAnim();
  endTag->SetTrigger("ResourceBarCollection");
  if (flying_ == 0) HideSoon();
}

void ResourceBarSidebar::EndFlights() {
  ResourceBarBase::EndFlights();
  CancelInvokes();
  isShown_ = false;
  object->SetActive(false);
}

void ResourceBarSidebar::HideSoon() {
  Invoke(1, [this] {
    // In the middle of a harvest the next field is about to come.
    if (GameManager::UIModule().HasShowMainUiFrameOpen()) return HideSoon();
    // Cleared before the bar is gone: a gain in the half second of its leaving cancels the Invoke
    // below and makes it pop up anew.
    isShown_ = false;
    endTag->SetTrigger("ResourceBarBounce");
    Invoke(0.5f, [this] { object->SetActive(false); });
  });
}

void ResourceBarSidebar::ShowFill(int value, int capacity) {
  // Without a capacity the bar reads full, which also avoids a division by zero.
  slider->value = capacity > 0 ? float(value) / float(capacity) : 1;
  slider->text = fmt::format("{}/{}", value, capacity);
}

void ResourceBarSidebar::SetDigitalDataShow(int value) {
  const auto stash = BarContents::StashOf(Kind());
  look->SwitchTo(stash.has_value());
  if (!stash) return number->Set(std::to_string(value));
  ShowFill(value, GameManager::StashModule().GetCurLevelMaxCapacity(*stash));
}

// --- Pages ---

void ResourceBarPage::PlayResourceBarEndAnim() {
  ResourceBarBase::PlayResourceBarEndAnim();
  if (Kind() != ResourceBarKind(ResourcePageBarType::PointBar)) endTag->SetTrigger("TaskPoints_Icon");
}

}  // namespace game
