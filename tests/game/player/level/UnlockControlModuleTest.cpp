/*
 * Checks which features and dialogs are open to a player. The first test hands the gate a list of
 * module entries and asks about levels. The second loads dialog rules from config, runs Init, and
 * then asks through the isUnlocked hook of UIModule, where a refusal also sends a tip.
 */
#include "game/player/level/UnlockControlModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/player/NewPlayerData.h"
#include "game/protocol/game/session.pb.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "tests/game/UseConfig.h"

namespace game {
namespace {

TEST(UnlockControlModule, FeaturesOpenWithTheLevel) {
  engine::Run run;
  auto& gate = GameManager::UnlockControlModule();
  Repeated<ws::ModuleConfig> list;
  const auto add = [&list](UnlockModuleType module, int locked, int level) {
    *list.Add() = ws::ModuleConfig({.module = int(module), .locked = locked, .unlocklevel = level});
  };
  // Harbor is listed twice, with 99 and then 12, and the answer must be 12: level 12 opens it,
  // level 11 doesn't.
  add(UnlockModuleType::Harbor, 0, 99);
  add(UnlockModuleType::Harbor, 0, 12);
  // The locked flag outweighs the level: Weather asks for level 1 only and stays shut at 12.
  add(UnlockModuleType::Weather, 1, 1);
  gate.InitModuleConfig(list);

  GameManager::PlayerData().SetItem(kLevelKey, 12);
  EXPECT_TRUE(gate.IfModuleUnlocked(UnlockModuleType::Harbor));
  EXPECT_FALSE(gate.IfModuleUnlocked(UnlockModuleType::Harbor, 11));
  EXPECT_FALSE(gate.IfModuleUnlocked(UnlockModuleType::Weather));
  // A module without an entry is shut, and its level is one that no player reaches.
  EXPECT_FALSE(gate.IfModuleUnlocked(UnlockModuleType::IsLand));
  EXPECT_EQ(gate.UnlockLevel(UnlockModuleType::Harbor), 12);
  EXPECT_EQ(gate.UnlockLevel(UnlockModuleType::IsLand), INT32_MAX);
}

TEST(UnlockControlModule, AClosedDialogSaysWhy) {
  engine::Run run;
  LogCapture log;
  std::vector<std::string> tips;
  const auto onTip =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { tips.push_back(tip.Message); });
  // BDialog stands in two rules but gives one tip, so two refused dialogs make two tips. DDialog
  // opens although its rule names level 99.
  UseConfig("game_base_config", R"({"dialogUnlock": [
      {"moduleName": "old", "dialogs": ["ADialog", "BDialog"], "minCvc": 999999},
      {"moduleName": "broken", "dialogs": ["BDialog", "CDialog"], "isRepair": 1},
      {"moduleName": "fine", "dialogs": ["DDialog"], "minCvc": 100, "unlockLevel": 99}]})");
  GameManager::UnlockControlModule().Init();
  const auto& isUnlocked = GameManager::UIModule().isUnlocked;
  for (const char* dialog : {"BDialog", "CDialog"}) EXPECT_FALSE(isUnlocked(dialog));
  for (const char* dialog : {"DDialog", "EDialog"}) EXPECT_TRUE(isUnlocked(dialog));
  EXPECT_EQ(tips.size(), 2u);
  EXPECT_NE(tips[0], tips[1]);
}

}  // namespace
}  // namespace game
