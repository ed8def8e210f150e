// What is bought of the shop's packs, chests and goods of the day.
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/protocol/Bounds.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreModule.h"
#include "server/features/Shop.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// Neither an offer, nor the rating, nor the daily gift opens by itself.
void KeepOffersClosed(server::Player& player) {
  // The latest time of all keeps the timed offers quiet for the whole test. A test that wants an
  // offer has to set this back first.
  player.Edit<server::TimedOffers>().quietUntil = kLatestTime;
  player.Edit<server::Rating>().wasAsked = true;
  engine::Run::Get<engine::SettingsStore>().SetInt(
      fmt::format("{}{}", RechargeStoreModule::kGreetedKey, player.id), int(server::Now()));
}

// Client and server write their facts through the same code, so equal states give equal text. The
// containers are deduced because the two sides may hold their lists in different types.
void Add(Facts& facts, const auto& packs, const auto& chests, const auto& goods) {
  for (const ws::GiftPackageInfo& pack : packs) facts.Add("pack {}: {} bought", pack.key(), pack.buynum());
  for (const ws::NPCChestLimit& chest : chests)
    facts.Add("chest {}: {} opened", chest.chestid(), chest.buynum());
  for (const ws::GemShopItem& slot : goods)
    facts.Add("shelf {}: {}, {} bought", slot.slotid(), slot.item().itemid(), slot.buynum());
}

// A pack that is sold out is left out, so it makes no difference whether a side still lists it or
// has dropped it already.
void Add(Facts& facts, const ws::GiftPanelInfo& offer) {
  for (const ws::GiftPackageInfo& pack : offer.goodsinfos())
    if (!IsSoldOut(pack)) facts.Add("offer {}: {} bought", pack.goodsid(), pack.buynum());
}

void ShopOfClient(Facts& facts) {
  const RechargeStoreModule& shop = GameManager::RechargeStoreModule();
  Add(facts, shop.GiftPackageInfos, shop.NpcChestLimits, shop.GemShopItems);
  for (const ws::GiftPanelInfo* offer : shop.GetGiftPackageInfos()) Add(facts, *offer);
}

void ShopOfServer(server::Player& player, Facts& facts) {
  // Kept in a variable because two of its lists are read, in separate statements. The chests and
  // the goods of the day are each needed for one call, and a temporary lives until that call
  // returns.
  const ws::PushGiftPackage catalogue = server::Catalogue(player);
  Add(facts, catalogue.giftpackagelist(), server::ChestStates(player).chestlimitlist(),
      server::DailyGoods(player).itemlist());
  for (const ws::GiftPanelInfo& offer : catalogue.giftlist()) Add(facts, offer);
}

const FeatureFixture kShop({.settle = KeepOffersClosed, .ofClient = ShopOfClient, .ofServer = ShopOfServer});

}  // namespace
}  // namespace game
