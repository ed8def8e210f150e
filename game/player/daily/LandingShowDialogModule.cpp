#include "game/player/daily/LandingShowDialogModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Scheduler.h"
#include "engine/platform/Input.h"
#include "game/npc/NpcModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/daily/SignInModule.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/Attention.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/ui/OpenThings.h"
#include "game/ui/ScreenRoom.h"
#include "game/ui/UIMask.h"
#include "game/ui/UIModule.h"

namespace game {

constexpr int kWorkers = 0, kCalendar = 1, kGift = 2;  // their keys

void LandingShowDialogModule::OfferCalendar() {
  if (queue_.contains(kCalendar)) return;
  AddCalendar();
  GoOnWhenIdle();
}

void LandingShowDialogModule::AddCalendar() {
  RegisterFirstLandingShowDialog(
      [] { return GameManager::SignInModule().ShowDialog(); }, kCalendar,
      GameManager::UnlockControlModule().UnlockLevel(UnlockModuleType::SignInModule));
}

void LandingShowDialogModule::Init() {
  AddCalendar();
  const auto add = [this](int key, UnlockModuleType feature, ILandingShowDialog show) {
    RegisterFirstLandingShowDialog(std::move(show), key,
                                   GameManager::UnlockControlModule().UnlockLevel(feature));
  };
  add(kWorkers, UnlockModuleType::NpcCultivate, [] { return GameManager::NPCModule().ShowDialog(); });
  add(kGift, UnlockModuleType::DragonGift, [] { return GameManager::RechargeStoreModule().ShowDialog(); });
  subscriptions_ +=
      Subscribe<LandingDialogCloseEvent>([this](const LandingDialogCloseEvent&) { ShowNext(); });
}

void LandingShowDialogModule::RegisterFirstLandingShowDialog(ILandingShowDialog show, int key,
                                                             int unlockLevel) {
  queue_[key] = {std::move(show), unlockLevel};
}

void LandingShowDialogModule::SendLandingDialogCloseEvent() { Publish(LandingDialogCloseEvent{}); }

void LandingShowDialogModule::GoOnWhenIdle() {
  GameManager::UIModule().ShowModuleDialogOrCache({"Greetings", SendLandingDialogCloseEvent});
}

bool LandingShowDialogModule::IsDue(const std::pair<const int, FirstLandingShowDialogInfo>& entry) {
  return entry.second.unlockLevel <= GameManager::PlayerData().Level();
}

void LandingShowDialogModule::ShowNext() {
  // Who reaches a greeting's level while they play is greeted the next time.
  if (!Run::Get<Situation>().isInitBuild || std::ranges::none_of(queue_, IsDue)) return;
  UIModule& ui = GameManager::UIModule();
  // Right after another greeting the next one comes before the island lights up, whatever the finger does.
  // Else nothing may be open: it may be no greeting, and then tells nobody when it closes.
  const bool isFree = ui.HasJustClosed() ? Run::Get<Attention>().Admits(Interruption::Remark)
                                         : Run::Get<OpenThings>().IsEmpty() && !Run::Get<Input>().IsTouched();
  if (!isFree || !ui.IfInMainScene()) return GoOnWhenIdle();
  Forget(ShowOnceLanded(session_.Token()));
}

Task<> LandingShowDialogModule::ShowOnceLanded(std::stop_token stop) {
  const Hold dark = Run::Get<BetweenWindows>().dark.Take(), room = Run::Get<ScreenRoom>().TakeFor();
  while (Run::Get<ResourceAnimController>().IsCounting()) co_await NextFrame(stop);
  if (GameManager::UIModule().HasDialogOpen()) co_return GoOnWhenIdle();
  for (;;) {
    const auto next = std::ranges::find_if(queue_, IsDue);
    if (next == queue_.end() || queue_.extract(next).mapped().show()) co_return;
  }
}

}  // namespace game
