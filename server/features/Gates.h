// Whether a player's level has opened a feature of features.csv.
#pragma once
#include "game/config/records/ConfigRows.h"
#include "game/rules/ItemIds.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Achievements.h"
#include "server/features/Items.h"
#include "server/features/SeasonPass.h"

namespace server {

enum class Gate {
  SeasonPass = 1,
  DailySign = 2,
  Market = 7,
  FirstStall = 8,
  Achievements = 9,
  Harbor = 12,
  TradingPost = 16,
  Wheel = 19,
  Events = 22,
  Finds = 26,
  LifeTree = 33,
  DecorationFactory = 34
};

inline bool HasPassed(Player& player, Gate gate) {
  const Feature* feature = game::FindRow(Data().features, &Feature::module, int(gate));
  return !feature || CountItem(player, game::kLevelKey) >= feature->level;
}

}  // namespace server
