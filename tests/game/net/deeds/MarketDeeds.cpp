// At the market: the player's own stall, and that of somebody who advertises.
#include "game/orders/TradeModule.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"
#include "server/Directory.h"
#include "server/features/Market.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

TradeModule& Stall() { return GameManager::TradeModule(); }

void OpenStall(Doer& me) { me.TapBuilding(kTradingPost); }

// Leaves the add-goods dialog open with eggs chosen, ready for the caller to put them on sale or
// pay for an advert.
void ChooseEggs(Doer& me) {
  me.Have(kEgg, 12);
  OpenStall(me);
  const auto goods = GameManager::PlayerData().GetProductList(StashType::Product);
  // The row number of the eggs, counted from 0: as third product they give "goods/2". This holds
  // only while the dialog shows the products in the order of GetProductList. Have makes sure the
  // eggs are in it.
  const auto eggs = std::ranges::find(goods, kEgg, &ItemConf::id) - goods.begin();
  me.Tap({"TradingDialog/own/0/onClickButton", fmt::format("AddGoodsDialog/goods/{}/onClickButton", eggs)});
}

// Visits a stall that has eggs in its first place.
void VisitStall(Doer& me) {
  constexpr int kHost = 90002;
  ws::UserInfo host;
  me.OnServer([&](server::Player& player) {
    server::Listing& place = server::EditStall(player.realm, kHost).places.front();
    // Replaces the whole listing but keeps its id, so nothing of an earlier sale in this place
    // remains.
    place = {.id = place.id, .state = server::ListingState::OnSale, .item = kEgg, .count = 2, .price = 20};
    // Fills in the host for the visit below, which needs the person as a message.
    server::GetPerson(player.realm, kHost).ToMessage(host);
  });
  GameManager::VisitHomeModule().CallOnPerson(host, VisitMode::Trading);
  // Three seconds for the visit to load and the stall to show, before a caller taps on it.
  me.test.Play(3);
}

// Sets up the player's first place on the server and clears the wait for the next advert, so that
// trade.open.ad is not held up by one.
void PutEggsOnSale(server::Player& player) {
  auto& stall = player.Edit<server::Stall>();
  stall.nextAd = 0;
  stall.places[0].state = server::ListingState::OnSale;
  stall.places[0].item = kEgg;
  stall.places[0].count = 2;
}

const DeedList kMarketDeeds(
    {"Market",
     {{"trade.slot.unlock",
       [](Doer& me) {
         OpenStall(me);
         // The fifth place, as they count from 0. Tapping it offers the expansion, and the request
         // follows on ok.
         me.Tap({"TradingDialog/own/4/onClickButton"});
         me.Ask("SlotExpansionDialog/ok");
       }},
      {"trade.shelve",
       [](Doer& me) {
         ChooseEggs(me);
         me.Ask("AddGoodsDialog/addGoodBtn");
       }},
      {"trade.unshelve",
       [](Doer& me) {
         me.OnServer(PutEggsOnSale);
         OpenStall(me);
         // Deleting also asks first, so the request belongs to the ok below.
         me.Tap({"TradingDialog/own/0/onClickButton", "SellingEditDialog/deleteGood"});
         me.Ask("SlotExpansionDialog/ok");
       }},
      {"trade.ad.exchange",
       [](Doer& me) {
         // The opposite of PutEggsOnSale: the next advert lies 600 ahead, so there is a wait that
         // can be bought off.
         me.OnServer(
             [](server::Player& player) { player.Edit<server::Stall>().nextAd = server::Now() + 600; });
         ChooseEggs(me);
         me.Tap({"AddGoodsDialog/advert/speedAd"});
         me.Ask("SlotExpansionDialog/ok");
       }},
      {"trade.open.ad",
       [](Doer& me) {
         me.OnServer(PutEggsOnSale);
         me.Ask([] { Stall().SendAdOpenInfoReq(Stall().GetTradingPanelData().at(0).slotIndex); });
       }},
      {"trade.sell.reward",
       [](Doer& me) {
         me.OnServer([](server::Player& player) {
           // Sells the first place to a neighbour on the server, so that tapping it afterwards
           // collects the money instead of opening the goods.
           server::Sell(player.realm, player.Edit<server::Stall>().places[0], 90002);
         });
         OpenStall(me);
         me.Ask("TradingDialog/own/0/onClickButton");
       }},
      {"trade.world", [](Doer& me) { me.Ask([] { Stall().SendRefreshAdvertiseData(true); }); }},
      {"trade.buy",
       [](Doer& me) {
         VisitStall(me);
         me.Ask("TradingDialog/other/0/buyButton");
       }},
      {"trade.buy.permit.cnt", [](Doer& me) {
         me.OnServer([](server::Player& player) {
           // Uses up the purchases allowed: with a limit of 10, ten are counted and the next goes
           // beyond it.
           for (int i = 0; i < Stall().GetTradeBuyLimit(); ++i) server::CountPurchase(player);
         });
         VisitStall(me);
         // With the limit reached, this button no longer buys as in trade.buy but offers a further
         // purchase, which the ok then asks for.
         me.Tap({"TradingDialog/other/0/buyButton"});
         me.Ask("SlotExpansionDialog/ok");
       }}}});

}  // namespace
}  // namespace game
