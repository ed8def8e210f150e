// What players buy with gems because it is missing for something.
#include "engine/core/Run.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Items.h"

namespace server {
namespace {

// As the game reckons it: material coins and what is offered singly by the piece, other offers only as a
// whole.
ItemConf PriceOf(int item, int count) {
  const Content& content = engine::Run::Get<Content>();
  for (const game::ExchangeConfData& offer : content.payment.exchangeConfig.exchangeInfo) {
    const ItemConf* cost = offer.CostItem();
    if (offer.exchangeItemId != item || !cost || offer.exchangeItemNum < 1) continue;
    if (item == game::kMaterialCoinKey || offer.exchangeItemNum == 1)
      return {cost->id, ValidCount(int64_t{cost->num} / offer.exchangeItemNum * count)};
    if (offer.exchangeItemNum == count) return *cost;
  }
  const game::ItemConfData* goods = content.items.GetOrDefault(item);
  if (!goods || goods->diamondCost < 1)
    throw Refusal{game::NetWorkErrorCode::ParamError, fmt::format("{} of {} aren't sold", count, item)};
  return {game::kDiamondKey, ValidCount(int64_t{goods->diamondCost} * count)};
}

void ExchangeResources(Player& player, const ws::ExchangeResourcesReq& request,
                       ws::ExchangeResourcesResp& reply) {
  constexpr int kMost = 10'000;  // of one item
  reply.set_gameplayid(request.gameplayid());
  ItemCounts price, goods;
  for (const ws::CommonItem& item : request.itemlist()) {
    AddCount(goods, item.itemid(), item.itemnumber());
    if (item.itemnumber() < 1 || goods[item.itemid()] > kMost)
      throw Refusal{game::NetWorkErrorCode::ParamError, "nobody buys that many"};
    const ItemConf cost = PriceOf(item.itemid(), item.itemnumber());
    AddCount(price, cost.id, cost.num);
    *reply.add_itemlist() = item;
  }
  PayItems(player, price);
  GiveItems(player, goods);
}

}  // namespace

FEATURE(Exchange) { game.Answer("resource.props.exchange", ExchangeResources); }

}  // namespace server
