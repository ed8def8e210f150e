// Both sides offer a boost for beginners, which the game's own sheets don't: up to level 3 all takes half the
// time.
#pragma once
#include "engine/core/Json.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/shell/GameManager.h"
#include "server/content/Content.h"

namespace game {

inline void OfferBeginnersBoost() {
  ActivityConfig& activities = engine::Run::Get<server::Content>().activities;
  activities.produceBuff = {.baseConfig = {.endTime = INT32_MAX}, .buffValue = 50, .levelRange = {1, 3}};
  GameManager::ConfigModule().newConfigTable.Put("activity_config", engine::ToJson(activities));
}

}  // namespace game
