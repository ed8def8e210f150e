// Compares the number of each item that client and server count, in the warehouses and in the temporary
// store. Whatever the player gains or spends has to belong to a request by then: see game/net/Underway.h.
#include "game/net/Underway.h"
#include "game/player/NewPlayerData.h"
#include "game/player/warehouse/StashModule.h"
#include "game/shell/GameManager.h"
#include "server/features/Items.h"
#include "server/features/Warehouse.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

template <class Counts>
void AddCounts(Facts& facts, std::string_view where, const Counts& counts) {
  for (const auto& [item, count] : counts) {
    if (count != 0) facts.Add("{} {}: {}", where, item, count);
  }
}

void CountsOfClient(Facts& facts) {
  AddCounts(facts, "count of", GameManager::PlayerData().Counts());
  for (const auto& [item, count] : GameManager::PlayerData().Counts()) {
    const int ahead = Run::Get<Underway>().Ahead(item);
    if (ahead != 0) facts.Add("{} of {} counted without a request, or after it was sent", ahead, item);
  }
  for (const ItemConf& goods : GameManager::StashModule().GetTemporarilyProductList())
    facts.Add("left outside {}: {}", goods.id, goods.num);
}

void CountsOfServer(server::Player& player, Facts& facts) {
  AddCounts(facts, "count of", server::AllItems(player));
  AddCounts(facts, "left outside", server::TemporaryGoods(player));
}

const FeatureFixture kPlayer({.ofClient = CountsOfClient, .ofServer = CountsOfServer});

}  // namespace
}  // namespace game
