// What players buy with gems because it is missing for something.
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Items.h"
#include "server/features/PlayData.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

// The price as the game reckons it: material coins and what is offered singly by the piece, other offers only
// as a whole. Who reaches a new level meanwhile gets what they were shown.
ItemConf ExchangePrice(int level, int item, int count) {
  for (; level > 0; --level)
    for (const game::ExchangeConfData& offer : Data().payment.exchangeConfig.exchangeInfo) {
      const ItemConf goods = offer.GoodsAt(level), *cost = offer.CostItem();
      if (goods.id != item || !cost || goods.num < 1) continue;
      if (item == game::kMaterialCoinKey || goods.num == 1)
        return {cost->id, ValidCount(int64_t{cost->num} / goods.num * count)};
      if (goods.num == count) return *cost;
    }
  return {game::kDiamondKey, GemPrice(item, count)};
}

// Props of the tile-match game are kept with it. Of these the reply tells how many the player has, also when
// it refuses.
bool IsProp(int item) { return game::TypeOfItem(item) == game::ItemType::GameplayItem; }
void TellProps(Player& player, ws::ExchangeResourcesResp& reply) {
  for (ws::CommonItem& item : *reply.mutable_itemlist()) {
    if (!IsProp(item.itemid())) continue;
    reply.set_gameplayid(kTileMatch);
    item.set_itemnumber(PlayNumber(player, kTileMatch, std::to_string(item.itemid())));
  }
}

void ExchangeResources(Player& player, const ws::ExchangeResourcesReq& request,
                       ws::ExchangeResourcesResp& reply) {
  constexpr int kMostKinds = 100;  // nobody lacks more at once, and each takes time
  if (request.itemlist_size() > kMostKinds)
    throw Refusal{game::NetWorkErrorCode::ParamError, "nobody buys so many things at once"};
  reply.set_gameplayid(request.gameplayid());
  *reply.mutable_itemlist() = request.itemlist();
  TellProps(player, reply);
  ItemCounts price, goods, props;
  for (const ws::CommonItem& item : request.itemlist()) {
    AddCount(IsProp(item.itemid()) ? props : goods, item.itemid(), item.itemnumber());
    if (item.itemnumber() < 1) throw Refusal{game::NetWorkErrorCode::ParamError, "nobody buys that many"};
    const ItemConf cost = ExchangePrice(CountItem(player, game::kLevelKey), item.itemid(), item.itemnumber());
    AddCount(price, cost.id, cost.num);
  }
  PayItems(player, price);
  GiveItems(player, goods);
  GiveRewards(player, props);
  TellProps(player, reply);
}

}  // namespace

FEATURE(Exchange) { game.Answer("resource.props.exchange", ExchangeResources); }

}  // namespace server
