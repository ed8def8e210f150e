// What players buy with gems because it is missing for something.
#include "engine/core/Run.h"
#include "game/player/ItemIds.h"
#include "game/protocol/game/production.pb.h"
#include "server/Service.h"
#include "server/content/Content.h"
#include "server/features/Items.h"

namespace server {
namespace {

// As the game reckons it: coins only in the amounts that are on offer.
ItemConf PriceOf(int item, int count) {
  const Content& content = engine::Run::Get<Content>();
  for (const game::ExchangeConfData& offer : content.payment.exchangeConfig.exchangeInfo) {
    const ItemConf* cost = offer.CostItem();
    if (offer.exchangeItemId != item || !cost || offer.exchangeItemNum < 1) continue;
    if (offer.exchangeItemNum == count) return *cost;
    if (item != game::kCoinKey) return {cost->id, cost->num / offer.exchangeItemNum * count};
  }
  const game::ItemConfData* goods = content.items.GetOrDefault(item);
  if (!goods || goods->diamondCost < 1)
    throw Refusal{game::NetWorkErrorCode::ParamError, fmt::format("{} of {} aren't sold", count, item)};
  return {game::kDiamondKey, goods->diamondCost * count};
}

void ExchangeResources(Player& player, const ws::ExchangeResourcesReq& request,
                       ws::ExchangeResourcesResp& reply) {
  constexpr int kMost = 10'000;  // of one item
  reply.set_gameplayid(request.gameplayid());
  ItemCounts price, goods;
  for (const ws::CommonItem& item : request.itemlist()) {
    if (item.itemnumber() < 1 || item.itemnumber() > kMost)
      throw Refusal{game::NetWorkErrorCode::ParamError, "nobody buys that many"};
    const ItemConf cost = PriceOf(item.itemid(), static_cast<int>(item.itemnumber()));
    price[cost.id] += cost.num;
    goods[item.itemid()] += static_cast<int>(item.itemnumber());
    *reply.add_itemlist() = item;
  }
  PayItems(player, price);
  GiveItems(player, goods);
}

}  // namespace

void AddExchange(Service& on) { on.Answer("resource.props.exchange", ExchangeResources); }

}  // namespace server
