/*
 * Shows a random tip at once and another every three seconds. Each OnEnable gathers the keys
 * afresh, and OnDisable ends the repeating call.
 */
#include "game/account/login/SplashUI.h"

#include "engine/core/Random.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"

namespace game {

WIDGET(SplashUI)

void GameTipsModule::Init() {
  tipsList_ = LanguageManager::GetAllKeys();
  std::erase_if(tipsList_, [](const std::string& key) { return !key.starts_with("GameTips_"); });
}

Phrase GameTipsModule::GetRandomTips() const {
  if (tipsList_.empty()) return {};
  // Relies on Range leaving out its upper bound: with 5 tips the last index is 4.
  return LanguageHelper::LocalText(tipsList_[size_t(Run::Get<Random>().Range(0, int(tipsList_.size())))]);
}

void SplashUI::OnEnable() {
  constexpr float kSecondsEach = 3;
  gameTipsModule_.Init();
  const auto next = [this] { Set(gameTipsModule_.GetRandomTips()); };
  next();
  Invoke(kSecondsEach, next, kSecondsEach);
}

}  // namespace game
