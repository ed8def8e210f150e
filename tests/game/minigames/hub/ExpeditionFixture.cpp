// What was cleared away and repaired on the expedition.
#include "game/minigames/hub/island/IslandModule.h"
#include "game/shell/GameManager.h"
#include "server/Realm.h"
#include "server/features/Expedition.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// The game asks whenever the player goes there.
bool IsKnown() {
  return Run::Get<Situation>().moduleType == ModuleType::Island &&
         GameManager::IslandModule().islandVModel.getPushIsLandInfo;
}

void DoneByClient(Facts& facts) {
  if (!IsKnown()) return;
  for (const IslandGoodInfo& place : GameManager::IslandModule().islandVModel.model.goods)
    facts.Add("place {} of the expedition is done", place.id);
}

void DoneByServer(server::Player& player, Facts& facts) {
  if (!IsKnown()) return;
  for (const auto& [place, growsAt] : player.Get<server::Expedition>().done)
    facts.Add("place {} of the expedition is done", place);
}

const FeatureFixture kExpedition({.ofClient = DoneByClient, .ofServer = DoneByServer});

}  // namespace
}  // namespace game
