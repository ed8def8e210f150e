// The shop, and the warehouses.
#include "game/account/notify/OfflineNotifyModule.h"
#include "game/player/MissingResources.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shop/EvaluateModule.h"
#include "server/features/Rewards.h"
#include "server/features/Warehouse.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

// Scripts the requests of the shop and the stores, and two of the settings and ratings. A deed
// gives the player what the purchase or sale needs, opens the window by taps or by a direct
// ShowDialog, and leaves the last tap or call to me.Ask or me.AskForNext, so that only this step
// counts as the request.
const DeedList kShopDeeds(
    {"Shop",
     {{"shop.daily.gem",
       [](Doer& me) {
         me.Tap({"newShopBtn", "RechargeStoreDialog/tabs/2", "goods/0/price"});
         me.AskForNext("OnSureGemStoreDialog/price");
       }},
      {"npc.chest.open",
       [](Doer& me) {
         me.test.critic.Tolerate("Chest Animation time out");
         me.Tap({"newShopBtn", "RechargeStoreDialog/tabs/1", "paidChest/price"});
         me.Ask("OnSureChestDialog/single");
       }},
      {"friend.gift.buy",
       [](Doer& me) {
         me.Have(kDiamondKey, 200);
         me.Tap({"newShopBtn", "RechargeStoreDialog/tabs/0", "packs/0/price", "costButton"});
         me.Ask("ConfirmBuyDialog/price");
       }},
      {"resource.props.exchange",
       [](Doer& me) {
         me.Have(kDiamondKey, 100);
         // The check for two wheat is what brings up the popup. Its continuation is empty, as the
         // deed ends with the exchange.
         MissingResources::CommonVerifyResources({{kWheat, 2}}, [] {});
         me.Ask("OrderMaterialPopup/buy");
       }},
      {"building.store.sell",
       [](Doer& me) {
         // Wheat is put in before the dialog opens, so that the first cell of the grid has
         // something to sell.
         me.Have(kWheat, 20);
         StashDialog::ShowDialog(StashType::Crop);
         me.Tap({"StashDialog/grid/0/cell"});
         me.AskForNext("StashDialog/stashHelp/sellButton");
       }},
      {"building.store.upgrade",
       [](Doer& me) {
         // The cost is read from the module and not written down here, so the player can still pay
         // when the rules change.
         for (const ItemConf& item : GameManager::StashModule().GetUpgradeCost(StashType::Crop))
           me.Have(item.id, item.num);
         StashDialog::ShowDialog(StashType::Crop);
         me.Tap({"StashDialog/upgrade"});
         me.Ask("StashUpgradeDialog/upgrade");
       }},
      {"building.store.item.transfer",
       [](Doer& me) {
         me.OnServer([](server::Player& player) {
           // Three more wheat are stored than there is room for, and paying five then makes room
           // again. With room for 10, 13 go in and 5 go out, so the two wheat of the request have
           // a place to return to.
           const int room = GameManager::StashModule().IsStashMargin(StashType::Crop);
           server::StoreGoods(player, {{kWheat, room + 3}});
           server::PayItems(player, {{kWheat, 5}});
         });
         me.Ask([] { GameManager::StashModule().BackStash({kWheat, 2}); });
       }},
      {"user.set.offline",
       [](Doer& me) {
         me.Ask([] {
           GameManager::OfflineNotifyModule().RequestSetOfflineNotifySetting(
               {{OfflineNotifyType::HarvestOfflineSetting, false}});
         });
       }},
      {"user.rate.submit", [](Doer& me) {
         me.Ask([] { GameManager::EvaluateModule().SendRateInfo(4, ws::RateType(0), "More ducks"); });
       }}}});

}  // namespace
}  // namespace game
