// The harbor. A ship keeps its id for ever: it is loaded, pays as it leaves, and comes back with other
// crates.
#include "game/protocol/game/orders.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Pace.h"
#include "server/content/Content.h"
#include "server/content/Settings.h"
#include "server/features/Buffs.h"
#include "server/features/Features.h"
#include "server/features/Island.h"
#include "server/features/OrderMaker.h"
#include "server/features/Rewards.h"
#include "server/features/Tracks.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

// Crates are loaded singly or all together, and either way the goods are paid before Load marks a
// crate and gives its experience. Both ways end in SailIfFull, which does nothing until no needs
// are left, then sends the ship on its voyage and pays its rewards. The game is told of the ship
// last, so that it hears of loading and leaving at once. A crate can be swapped for diamonds while
// it is open, and BuyShip adds further ships by level.
OrderGoods& OpenCrate(Order& ship, int index) {
  OrderGoods& crate = CrateOf(ship, index);
  if (game::IsFilled(crate.state))
    throw Refusal{NetWorkErrorCode::StateError, "this crate is loaded already"};
  return crate;
}

// Marks a crate as filled whose goods have been paid, and rewards the player.
void Load(Player& player, OrderGoods& crate) {
  crate.state = OrderCommonState::Product;
  GiveReward(player, game::kExpKey, crate.exp);
  // Two deeds for one crate: the first counts crates, which the track below lives on, the second
  // counts the goods in it.
  Did(player, {Verb::FilledCrate, crate.item});
  Did(player, {Verb::Delivered, crate.item, crate.count, game::kHarbor});
}

void LoadOne(Player& player, const ws::OrderSlotPlaceRequest& request, ws::OrderSlotPlaceResponse& reply) {
  reply.set_orderid(request.orderid());
  reply.set_slotindex(request.slotindex());
  Order& ship = EditOrder(player, request.orderid(), OrderType::Train);
  // Comes before the payment, so that nothing is taken for a crate that is loaded already.
  OrderGoods& crate = OpenCrate(ship, request.slotindex());
  PayItems(player, {{crate.item, crate.count}});
  Load(player, crate);
  SailIfFull(player, ship);
  TellOrder(player, ship);
}

void LoadAll(Player& player, const ws::SlotMuiltPlaceReq& request) {
  Order& ship = EditOrder(player, request.orderid(), OrderType::Train);
  // Settles what the ship still needs in one go; the loop then passes over crates that were loaded
  // before, which would otherwise give their experience twice.
  PayForOrder(player, ship, request.exchangeitem());
  for (OrderGoods& crate : ship.goods)
    if (!game::IsFilled(crate.state)) Load(player, crate);
  SailIfFull(player, ship);
  TellOrder(player, ship);
}

// A ship's rewards are paid as it leaves.
void CollectCrate(Player& player, const ws::OrderSlotCollectRequest& request,
                  ws::OrderSlotCollectResponse& reply) {
  reply.set_orderid(request.orderid());
  reply.set_slotindex(request.slotindex());
  // Looked up just for its checks: a wrong ship or crate is refused as such, and not with the
  // answer below.
  CrateOf(EditOrder(player, request.orderid(), OrderType::Train), request.slotindex());
  throw Refusal{NetWorkErrorCode::StateError, "nothing is left to collect"};
}

void ChangeCrate(Player& player, const ws::RefreshOrderSlotReq& request) {
  Order& ship = EditOrder(player, request.orderid(), OrderType::Train);
  OrderGoods& crate = OpenCrate(ship, request.slotid());
  PayItems(player, {{game::kDiamondKey, GameSettings().harborslotrefreshcost()}});
  OrderMaker make(player);
  make.Replace({.goods = {crate}});
  make.ChangeCrate(ship, crate);
  TellOrder(player, ship);
}

void BuyShip(Player& player, const ws::UnlockOrderReq& request, ws::UnlockOrderResp& reply) {
  reply.set_uniqueunitid(request.uniqueunitid());
  // The request names a building, and a ship can be bought at a harbor alone.
  if (GetBuilding(player, request.uniqueunitid()).unit != game::kHarbor)
    throw Refusal{NetWorkErrorCode::ParamError, "that is no harbor"};
  // Ships at sea count too, as they stay among the orders.
  const auto ships = std::ranges::count(player.Get<Orders>().all, OrderType::Train,
                                        [](const auto& entry) { return entry.second.type; });
  // The rows go by the number of the ship: who has two is shown the row of the third. No row means
  // that there are no more to buy.
  const game::UnlockOrderConfData* next = Data().trade.orderConfDataDic.Find(int(ships) + 1);
  if (!next || CountItem(player, game::kLevelKey) < next->level)
    throw Refusal{NetWorkErrorCode::ErrUnlock, "there is no further ship at this level"};
  PayItems(player, Sum(next->cost));
  TellOrder(player, AddOrder(player, OrderMaker(player).Ship()));
}

}  // namespace

// The index comes from the game's request, so it is checked against both ends here, for all
// callers.
OrderGoods& CrateOf(Order& ship, int index) {
  if (index < 0 || index >= std::ssize(ship.goods))
    throw Refusal{NetWorkErrorCode::ParamError, "there is no such crate"};
  return ship.goods[size_t(index)];
}

// Has to follow each change that may fill the last crate.
void SailIfFull(Player& player, Order& ship) {
  if (!ship.Needs().empty()) return;
  ThankHelpers(player, ship);
  // However large the buff, a tenth of the voyage remains. With 20 percent a voyage of 3600 takes
  // 3600 * 80 / 100 = 2880, and with 120 percent it takes 360, not less than nothing.
  const int sooner = std::min(PassBuff(player, int(game::BuffType::HarborSpeedUp)), 90);
  ship.state = OrderCommonState::Product;
  MakeWait(player, ship, OrderRulesOf(player).voyage * (100 - sooner) / 100);
  GiveRewards(player, ship.rewards);
  Did(player, {Verb::FinishedOrder, game::kHarbor});
}

FEATURE(Ships) {
  game.Answer("order.slot.place", LoadOne);
  game.Answer("order.slot.multi.place", LoadAll);
  game.Answer("order.slot.collect", CollectCrate);
  game.Answer("order.slot.refresh", ChangeCrate);
  game.Answer("order.unlock", BuyShip);
  game.Answer(
      "order.harbor.enter", +[](Player&, const ws::EnterHarborOrderPageReq&) {});

  // Throws at the start if the list is empty, rather than when a player first comes to the harbor.
  const game::DragonGiftDetail& chests = Data().activities.planeProgTask.detailList.at(0);
  // Progress comes from the FilledCrate deeds of Load and begins anew each day.
  AddTrack(game, {.key = "planeTask",
                  .cycle = kDays,
                  .stages = chests.rewardConfig,
                  .counts = {Verb::FilledCrate},
                  .id = chests.id});
}

}  // namespace server
