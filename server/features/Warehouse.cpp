/*
 * Splits what the player gains between their warehouses and a temporary store, where goods rot
 * piece by piece. StoreGoods fills the room that RoomIn finds and passes the rest on; MoveToStores
 * brings goods back when there is room. Changes of amount in the temporary store go through
 * ChangeTemporaryGoods, which keeps each kind's clock and tells the game. Rot runs every second,
 * and KeepForNow, when the player enters, puts off what is already due.
 */
#include "server/features/Warehouse.h"

#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Pace.h"

namespace server {

namespace {

using game::NetWorkErrorCode;
using game::StashType;

struct TemporaryStore {
  // One clock for the whole kind, not one for each piece.
  struct Goods {
    int num = 0;
    Moment rotsAt = 0;  // the next of them; 0: never
    FIELDS(num, rotsAt)
  };
  std::map<int, Goods> goods;  // by item
  FIELDS(goods)
};

game::ItemUseingType UseOf(int item) {
  const game::ItemConfData* row = Data().items.GetOrDefault(item);
  return row ? row->type : game::ItemUseingType::Default;
}
StashType StoreOf(int item) { return game::StashOf(item, UseOf(item)); }

int RoomIn(Player& player, StashType store) {
  const int level = CountItem(player, game::GetStashKeyByStashType(store));
  const game::StorageConfData* row = Data().warehouses.Find(int(store), level);
  // Without a row for this level there is no room. Every piece takes up one place, and a store
  // that holds more than its capacity has room for 0, not less.
  int room = row ? PaceOf(player).Capacity(row->capacity) : 0;
  for (const auto& [item, count] : AllItems(player)) room -= StoreOf(item) == store ? count : 0;
  return std::max(0, room);
}

// --- The temporary store ---

// Adds them, or takes them when there are fewer than none.
void ChangeTemporaryGoods(Player& player, const ItemCounts& changes) {
  for (const auto& [item, count] : changes) {
    auto& all = player.Edit<TemporaryStore>().goods;
    TemporaryStore::Goods& goods = all[item];
    if ((goods.num += count) < 0)
      throw Refusal{NetWorkErrorCode::ResourceError, fmt::format("not enough of {} in the store", item)};
    // What has rotted gets no clock, so Rot passes it over.
    const int rotTime =
        item == game::kRotItemKey ? 0 : Data().warehouses.tmpStoreConfig.RotTime(UseOf(item), goods.num);
    // A running clock is left alone, so adding more doesn't put off the next loss. It starts only
    // from 0: for new goods, or after Rot has cleared it.
    if (goods.rotsAt == 0 && rotTime > 0) goods.rotsAt = Now() + rotTime;
    if (goods.num == 0) all.erase(item);
  }
  TellTemporaryStore(player);
}

// One of each kind whose time has come, however long ago that was.
void Rot(Player& player) {
  ItemCounts changes;
  for (const auto& [item, goods] : player.Get<TemporaryStore>().goods) {
    if (goods.rotsAt > 0 && goods.rotsAt <= Now()) changes[item] = -1;
  }
  if (changes.empty()) return;
  // Cleared first, so that ChangeTemporaryGoods starts a new clock from now for the pieces that
  // are left.
  for (const auto& [item, count] : changes) player.Edit<TemporaryStore>().goods[item].rotsAt = 0;
  // The size is taken before the new key goes in, as the right side of an assignment is evaluated
  // first: three kinds that lose a piece make 3 rotten ones, not 4.
  changes[game::kRotItemKey] = static_cast<int>(changes.size());
  ChangeTemporaryGoods(player, changes);
}

// What was due while the player was away rots a moment later: they may have moved it in time, and say so
// first.
void KeepForNow(Player& player) {
  const Moment soon = Now() + kUnderWay;
  for (auto& [item, goods] : player.Edit<TemporaryStore>().goods)
    if (goods.rotsAt > 0) goods.rotsAt = std::max(goods.rotsAt, soon);
}

// --- Requests ---

void SellGoods(Player& player, const ws::SellStoreItemsReq& request) {
  const game::ItemConfData* item = Data().items.GetOrDefault(request.itemid());
  // A number below 0 becomes 0 and is refused below; a huge one is cut to what an int can hold.
  const int number = static_cast<int>(std::clamp<int64_t>(request.number(), 0, INT32_MAX));
  if (!item || item->sellList.empty() || number < 1)
    throw Refusal{NetWorkErrorCode::StateError, "this can't be sold"};
  if (request.storetype() == int(StashType::TemporarilyStash))
    ChangeTemporaryGoods(player, {{item->id, -number}});
  else
    PayItems(player, {{item->id, number}});
  GiveItems(player, Sum(item->sellList, number));
  Did(player, {Verb::Sold, item->id, number});
}

void EnlargeStore(Player& player, const ws::UpgradeStoreReq& request) {
  const int levelItem = game::GetStashKeyByStashType(StashType(request.storetype()));
  // The store's level is how many of the level item the player has, so the next row is that count
  // plus one, and the upgrade gives one more.
  const game::StorageConfData* next =
      Data().warehouses.Find(request.storetype(), CountItem(player, levelItem) + 1);
  if (!levelItem || !next) throw Refusal{NetWorkErrorCode::StateError, "it can't become larger"};
  PayItems(player, Sum(next->cost));
  GiveItems(player, {{levelItem, 1}});
  Did(player, {Verb::Enlarged, levelItem});
}

void MoveToStores(Player& player, const ws::TmpItemToStoreReq& request) {
  ItemCounts taken, given;
  std::map<StashType, int> room;
  for (const ws::CommonItemInfo& item : request.items()) {
    if (item.itemcnt() < 1) throw Refusal{NetWorkErrorCode::StateError, "nothing to move"};
    const StashType store = StoreOf(item.itemid());
    // Room is looked up once for each store and then used up, so items that share a store can't
    // each claim all of it.
    const auto [left, isNew] = room.try_emplace(store, 0);
    if (isNew) left->second = RoomIn(player, store);
    if ((left->second -= item.itemcnt()) < 0)
      throw Refusal{NetWorkErrorCode::StateError, "there is no room for it"};
    taken[item.itemid()] -= item.itemcnt();
    given[item.itemid()] += item.itemcnt();
  }
  ChangeTemporaryGoods(player, taken);
  GiveItems(player, given);
}

}  // namespace

void StoreGoods(Player& player, const ItemCounts& gains) {
  ItemCounts fits, overflow;
  std::map<StashType, int> room;
  for (const auto& [item, count] : gains) {
    const StashType store = StoreOf(item);
    // Only the growing stores have a limit here; anything else is given in full.
    if (std::ranges::find(game::kGrowingStashes, store) == game::kGrowingStashes.end()) {
      fits[item] = count;
      continue;
    }
    const auto [left, isNew] = room.try_emplace(store, 0);
    if (isNew) left->second = RoomIn(player, store);
    // With room for 3, a harvest of 5 puts 3 here and 2 in the temporary store. The next item of
    // the same store then finds room for 0.
    const int placed = std::min(count, left->second);
    left->second -= placed;
    fits[item] = placed;  // also none: the game has counted them already, and has to hear that
    if (placed < count) overflow[item] = count - placed;
  }
  if (!overflow.empty()) ChangeTemporaryGoods(player, overflow);
  GiveItems(player, fits);
}

ItemCounts TemporaryGoods(Player& player) {
  ItemCounts counts;
  for (const auto& [item, goods] : player.Get<TemporaryStore>().goods) counts[item] = goods.num;
  return counts;
}

void TakeTemporaryGoods(Player& player, const ItemCounts& cost) {
  ItemCounts taken;
  // Costs are counted upwards, changes of the store downwards, hence the sign.
  for (const auto& [item, count] : cost) taken[item] = -ValidCount(count);
  ChangeTemporaryGoods(player, taken);
}

void TellTemporaryStore(Player& player) {
  ws::PushTmpStoreInfo info;
  for (const auto& [item, goods] : player.Get<TemporaryStore>().goods)
    *info.add_temporarystore() =
        ws::CommonItemInfo({.itemid = item, .itemcnt = goods.num, .expiretime = goods.rotsAt});
  player.Push("game.tmp.store.info", info);
}

FEATURE(Warehouse) {
  game.OnEnter(KeepForNow);
  game.EverySecond(Rot);
  game.Answer("building.store.sell", SellGoods);
  game.Answer("building.store.upgrade", EnlargeStore);
  game.Answer("building.store.item.transfer", MoveToStores);
  on.State(TellTemporaryStore);
}

}  // namespace server
