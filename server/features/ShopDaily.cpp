// The goods of the day: a few of the pool for gems, others for each player and each day.
#include "engine/core/Random.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"
#include "server/features/Shop.h"

namespace server {
namespace {

// Once a day Restock draws a shelf from the offers that the player's level allows and stores it
// with the player. DailyGoods shows that shelf, and a purchase names both a place on it and the
// item expected there. The last shelf is kept beside the new one, so a purchase can still refer to
// what the player saw before the day changed.
constexpr size_t kGoodsOfTheDay = 8;

struct DailyOffer {
  static constexpr auto kSheet = "shop_daily";
  ItemConf item;
  int price = 0, limit = 0, level = 0;
  FIELDS(item, price, limit, level)
};

// Holds copies of the offers, so that amounts and prices stay for the day even if the player rises
// a level.
struct DailyShelf {
  struct Slot {
    DailyOffer offer;
    int bought = 0;
    FIELDS(offer, bought)
  };
  std::vector<Slot> slots;
  FIELDS(slots)
};

void DescribeSlot(const DailyShelf::Slot& slot, int place, ws::GemShopItem& message) {
  DescribeItem(slot.offer.item, *message.mutable_item());
  message.set_price(slot.offer.price);
  message.set_limit(slot.offer.limit);
  message.set_buynum(slot.bought);
  message.set_slotid(place);
}

void TellGoods(Player& player) { player.Push("game.gem.shop.info", DailyGoods(player)); }

void Restock(Player& player, int) {
  const int level = CountItem(player, game::kLevelKey);
  std::vector<DailyShelf::Slot> pool;
  for (DailyOffer offer : Rows<DailyOffer>()) {
    // Changes the loop's own copy and not the table: the amount is fitted to the player's level.
    offer.item = game::WorthAt(level, offer.item);
    if (offer.level <= level) pool.push_back({offer});
  }
  // Has to come before the shelf is cleared, or there would be nothing left to keep.
  player.Keep<DailyShelf>();
  std::vector<DailyShelf::Slot>& slots = player.Edit<DailyShelf>().slots;
  slots.clear();
  // No offer is drawn twice. If the pool has fewer than eight, all of them are taken.
  std::ranges::sample(pool, std::back_inserter(slots), kGoodsOfTheDay, engine::Run::Get<engine::Random>());
  TellGoods(player);
}

void BuyDailyGoods(Player& player, const ws::GemShopReq& request, ws::GemShopResp& reply) {
  // A negative place turns into a huge number here, and so fails the check of the size below.
  const auto place = size_t(request.slotid());
  // The item has to match as well as the place, so that nobody gets other goods than they chose.
  DailyShelf* shelf = player.EditSeen<DailyShelf>([&](const DailyShelf& shelf) {
    return place < shelf.slots.size() && shelf.slots[place].offer.item.id == request.itemid();
  });
  if (!shelf) throw Refusal{game::NetWorkErrorCode::ParamError, "that isn't on the shelf"};
  DailyShelf::Slot& slot = shelf->slots[place];
  if (slot.bought >= slot.offer.limit) throw Refusal{game::NetWorkErrorCode::BuyError, "that is sold out"};

  PayItems(player, {{game::kDiamondKey, slot.offer.price}});
  GiveReward(player, slot.offer.item.id, slot.offer.item.num);
  ++slot.bought;
  // Places are those of the present shelf. After a purchase from the last one, the reply would put
  // old goods in a new place, so it names none.
  if (shelf == &player.Get<DailyShelf>()) DescribeSlot(slot, request.slotid(), *reply.mutable_item());
}

}  // namespace

ws::PushGemShopInfo DailyGoods(Player& player) {
  ws::PushGemShopInfo message;
  // Places count from 0, as BuyDailyGoods expects them back.
  for (int place = 0; const DailyShelf::Slot& slot : player.Get<DailyShelf>().slots)
    DescribeSlot(slot, place++, *message.add_itemlist());
  message.set_refreshtime(kDays.End(kDays.Current()));
  return message;
}

FEATURE(ShopDaily) {
  Rows<DailyOffer>();
  game.Answer("shop.daily.gem", BuyDailyGoods);
  on.NewPeriod("daily goods", kDays, Restock);
  on.State(TellGoods);
}

}  // namespace server
