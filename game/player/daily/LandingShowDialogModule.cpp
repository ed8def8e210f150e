/*
 * Holds greetings in a queue by key and shows them one after another through the UI module. Init
 * queues three and subscribes to LandingDialogCloseEvent. On that event Greet hands over a
 * CacheDialog whose action is ShowNext, which takes due entries out until one shows something,
 * then hands over another CacheDialog if more are due. OfferCalendar puts the calendar back in the
 * queue after it has had its turn.
 */
#include "game/player/daily/LandingShowDialogModule.h"

#include "engine/core/EventBus.h"
#include "engine/platform/Input.h"
#include "game/npc/NpcModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/daily/SignInModule.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"

namespace game {

// Their keys. Who plays for a minute gets at least the gift of the day: the workers' finds are counted
// anyway, and the last has a button at home.
constexpr int kCalendar = 0, kWorkers = 1, kGift = 2;

void LandingShowDialogModule::OfferCalendar() {
  // While the key is still queued the calendar has its turn ahead, and going on would hand over a
  // second dialog for the same greeting.
  if (queue_.contains(kCalendar)) return;
  AddCalendar();
  GameManager::UIModule().ShowModuleDialogOrCache(Next());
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
  subscriptions_ += Subscribe<LandingDialogCloseEvent>([this](const LandingDialogCloseEvent&) { Greet(); });
}

void LandingShowDialogModule::RegisterFirstLandingShowDialog(ILandingShowDialog show, int key,
                                                             int unlockLevel) {
  // Assigning by key replaces an entry that still waits, so one key never has two turns pending.
  queue_[key] = {std::move(show), unlockLevel};
}

void LandingShowDialogModule::SendLandingDialogCloseEvent() { Publish(LandingDialogCloseEvent{}); }

CacheDialog LandingShowDialogModule::Next() {
  // The action names no greeting. ShowNext picks one when the action runs, by the queue and the
  // player's level at that moment.
  return {.DialogName = "Greetings",
          .ShowAction = [] { GameManager::LandingShowDialogModule().ShowNext(); },
          .isNews = true};
}

bool LandingShowDialogModule::IsDue(const std::pair<const int, FirstLandingShowDialogInfo>& entry) {
  return entry.second.unlockLevel <= GameManager::PlayerData().Level();
}

void LandingShowDialogModule::Greet() {
  // Who reaches a greeting's level while they play is greeted the next time.
  if (!Run::Get<Situation>().isInitBuild || std::ranges::none_of(queue_, IsDue)) return;
  UIModule& ui = GameManager::UIModule();
  // The greeting opens at once only if nothing is open, the screen isn't touched and the main
  // scene is showing. Otherwise it goes through the cache.
  const bool isFree =
      Run::Get<OpenThings>().IsEmpty() && !Run::Get<Input>().IsTouched() && ui.IfInMainScene();
  isFree ? ui.Open(Next()) : ui.ShowModuleDialogOrCache(Next());
}

void LandingShowDialogModule::ShowNext() {
  auto next = std::ranges::find_if(queue_, IsDue);
  // The entry leaves the queue before its function runs, so it has used its turn even if it shows
  // nothing, and the loop is bound to end. The search starts again because the extracted iterator
  // can't be advanced. With 0, 1 and 2 due, where 0 returns false and 1 returns true, only 2 is
  // left for the line below.
  while (next != queue_.end() && !queue_.extract(next).mapped().show())
    next = std::ranges::find_if(queue_, IsDue);
  if (std::ranges::any_of(queue_, IsDue)) GameManager::UIModule().ShowModuleDialogOrCache(Next());
}

}  // namespace game
