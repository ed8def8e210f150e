#include "game/player/bars/ResourceBar.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

VIEW(ResourceBarNumber, ResourceBarBase)
VIEW(ResourceBarProgress, ResourceBarBase)
VIEW(ResourceBarSidebar, ResourceBarBase)
VIEW(ResourceBarPage, ResourceBarBase)
VIEW(ResourceBarMagic, ResourceBarBase)

// --- What all have in common ---

void ResourceBarBase::SetKind(ResourceBarKind kind) {
  kind_ = kind;
  Run::Get<ResourceAnimController>().RegisterResourceBar(*this);
  Begin();
}

void ResourceBarBase::OnDestroy() {
  View::OnDestroy();
  if (auto* controller = Run::Find<ResourceAnimController>()) controller->DeregisterResourceBar(*this);
}

int ResourceBarBase::Count() const { return ResourceAnimController::GetResourceBarCurNumber(kind_); }

Hold ResourceBarBase::Keep(int leftOut) {
  if (!kept_ || !keptAt_) keptAt_ = Without(leftOut);
  if (leftOut > 0 && IsFree()) SetDigitalDataShow(*keptAt_);
  return kept_.Take();
}

// Shows the present count once nobody holds the number back any more: there may have been nothing to fly to
// the bar.
void ResourceBarBase::CatchUp() {
  if (!keptAt_ || kept_) return;
  keptAt_.reset();
  if (!IsBusy()) SetDigitalDataShow(Count());
}

void ResourceBarBase::EndFlights() {
  if (!IsBusy()) return;
  flying_ = 0;
  roll_.Kill();
  SetDigitalDataShow(Due());
}

void ResourceBarBase::Await(int from) {
  if (IsFree()) SetDigitalDataShow(from);
  keptAt_.reset();
  ++flying_;
}

void ResourceBarBase::PlayResourceBarStartAnim() {
  GameManager::SoundModule().PlayResourceAppearSound(kind_);
}

void ResourceBarBase::PlayResourceBarEndAnim() {
  effect->Burst();
  GameManager::SoundModule().PlayResourceAnimEndSound(kind_);
}

void ResourceBarBase::PlayDigitalScrollAnim(int from, int to) {
  --flying_;
  roll_.Kill();
  // What the server has said meanwhile counts once the last icon is in.
  const auto settle = [this, to] { SetDigitalDataShow(flying_ > 0 ? to : Due()); };
  roll_ =
      Tween::Value<float>(this, float(from), float(to), 0.5f,
                          [this](float value) { SetDigitalDataShow(static_cast<int>(std::floor(value))); },
                          {.ease = Ease::InOutQuad, .onComplete = settle});
}

// --- Numbers ---

void ResourceBarNumber::Begin() {
  SetDigitalDataShow(Count());
  subscriptions_ += Subscribe<PlayerDataChangeEvent>([this](const PlayerDataChangeEvent&) {
    if (IsFree()) SetDigitalDataShow(Count());
  });
}

void ResourceBarNumber::Update() {
  constexpr double kToRead = 0.1;  // seconds
  if (Run::Get<Clock>().UnscaledTime() > since_ + kToRead) seen_ = shown_;
  if (shown_ > 0 && IsFree() && Count() < shown_) SetDigitalDataShow(Count());
}

void ResourceBarNumber::SetDigitalDataShow(int value) {
  if (std::exchange(shown_, value) != value) since_ = Run::Get<Clock>().UnscaledTime();
  number->Set(std::to_string(value));
}

void ResourceBarNumber::PlayResourceBarStartAnim() {
  ResourceBarBase::PlayResourceBarStartAnim();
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
  if (BarTypeOf(Kind()) != ResourceBarType::NumberBar) return;
  for (Button* button : object->GetAllInChildren<Button>()) button->interactable = on;
}

void ResourceBarProgress::SetDigitalDataShow(int) {
  const int level = GameManager::PlayerData().Level();
  const float amount = LevelInfo::BarValue();
  // The first level is just there; each further one begins empty.
  if (level != level_) slider->value = level_ == 0 ? amount : 0;
  level_ = level;
  number->Set(std::to_string(level));
  slider->text = LevelInfo::BarText();
  rise_.Kill();
  if (slider->value != amount)
    rise_ = Tween::To<&Slider::value>(slider.Get(), amount, 0.3f, {.ease = Ease::OutQuad});
}

// --- Sidebars ---

void ResourceBarSidebar::Begin() { object->SetActive(false); }

void ResourceBarSidebar::PlayResourceBarStartAnim() {
  ResourceBarBase::PlayResourceBarStartAnim();
  CancelInvokes();
  // A league's picture changes with the season.
  if (Kind() == ResourceBarKind(ResourceSidebarType::RotationLeagueScoreBar))
    icon->sprite = ItemArt::GetItemSprite(kRotationLeagueMatchScoreKey);
  if (Kind() == ResourceBarKind(ResourceSidebarType::ResidentLeagueScoreBar))
    icon->sprite = ItemArt::GetItemSprite(kResidentLeagueMatchScoreKey);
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
    isShown_ = false;
    endTag->SetTrigger("ResourceBarBounce");
    Invoke(0.5f, [this] { object->SetActive(false); });
  });
}

void ResourceBarSidebar::ShowFill(int value, int capacity) {
  slider->value = capacity > 0 ? float(value) / float(capacity) : 1;
  slider->text = fmt::format("{}/{}", value, capacity);
}

void ResourceBarSidebar::SetDigitalDataShow(int value) {
  using enum ResourceSidebarType;
  const auto kind = std::get<ResourceSidebarType>(Kind());
  const auto stash = ResourceAnimController::StashOf(kind);
  slider->object->SetActive(stash.has_value());
  number->object->SetActive(!stash);
  if (!stash) return number->Set(std::to_string(value));
  ShowFill(value, kind == TemporarilyStashBar ? kTemporarilyCapacity
                                              : GameManager::StashModule().GetCurLevelMaxCapacity(*stash));
}

// --- Pages ---

void ResourceBarPage::PlayResourceBarEndAnim() {
  ResourceBarBase::PlayResourceBarEndAnim();
  if (Kind() != ResourceBarKind(ResourcePageBarType::PointBar)) endTag->SetTrigger("TaskPoints_Icon");
}

}  // namespace game
