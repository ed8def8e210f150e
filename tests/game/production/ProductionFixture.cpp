// What grows, is being made, or waits to be collected.
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "server/features/Island.h"
#include "server/features/Production.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// Both sides write their facts through this function, so equal states give equal text. An item 5
// with product id 9, complete in building 7, becomes "7 has 5 as 9"; unfinished it "grows", and in
// the queue it "makes". Empty slots give no line, but the number of places is always told.
void Add(Facts& facts, const UserProduct& product) {
  const auto add = [&](std::string_view what, const ProductSlot& slot) {
    if (slot.itemId != 0) facts.Add("{} {} {} as {}", product.uid, what, slot.itemId, slot.productId);
  };
  for (const ProductSlot& slot : product.output)
    add(slot.state == SlotStatus::Complete ? "has" : "grows", slot);
  for (const ProductSlot& slot : product.queue) add("makes", slot);
  facts.Add("{} has {} places", product.uid, product.slotCount);
}

void ProductsOfClient(Facts& facts) {
  const BuildTimeManager& production = GameManager::BuildTimeManager();
  const std::vector<int64_t> abroad = GameManager::IslandModule().GetIsLandProductUids();
  for (const auto& [uid, product] : production.Products()) {
    // Records of buildings that are neither built here nor on the island being visited are passed
    // over, as the server's list leaves them out, too.
    if (Run::Get<BuildDataManager>().GetBuiltConstructionData(uid) || std::ranges::count(abroad, uid) > 0)
      Add(facts, product);
  }
  // Compares what stands in the soil with what its record says. No plant, no record and an empty
  // output all count as 0. A line is added only for a difference, and since the server's list has
  // no such line, it breaks the agreement.
  for (const Soil* soil : Soil::GetSoils()) {
    const UserProduct* product = production.GetProduct(soil->GetUid());
    const int shown = soil->plant ? soil->plant->unitId : 0,
              made = product && !product->output.empty() ? product->output[0].itemId : 0;
    if (shown != made) facts.Add("{} shows {} for {}", soil->GetUid(), shown, made);
  }
}

void ProductsOfServer(server::Player& player, Facts& facts) {
  ws::GetUserAssetResp state;
  server::AddProduction(player, state);
  // Who has signed in anew hears what is made on the expedition's island when they go there.
  const bool isToldOfIsland = GameManager::IslandModule().GetCurrentIslandId() != 0;
  // Products in the player's own buildings are always listed, those from elsewhere only while the
  // game is on another island.
  for (const ws::UserProductInfo& product : state.productlist()) {
    if (isToldOfIsland || player.Get<server::Island>().buildings.contains(product.uniqueunitid()))
      Add(facts, UserProduct::FromMessage(product));
  }
}

const FeatureFixture kProduction({.ofClient = ProductsOfClient, .ofServer = ProductsOfServer});

}  // namespace
}  // namespace game
