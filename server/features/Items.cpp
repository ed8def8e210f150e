/*
 * Holds what a player owns as one count for each item, level and stars among them, and is where
 * these counts are given and taken. GiveItems and PayItems change them, tell the game the new
 * balances and report what was earned or spent. Stars that come in through GiveItems may raise the
 * level, which gives rewards in turn. The helpers for counts and prices keep sums within the
 * allowed range.
 */
#include "server/features/Items.h"

#include "engine/core/Lookup.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Mail.h"
#include "server/features/Pace.h"
#include "server/features/Rewards.h"
#include "server/features/Unlocks.h"

namespace server {

namespace {

constexpr int kNotEnough = game::NetWorkErrorCode::ResourceError;

struct Items {
  ItemCounts counts;
  Items() {
    for (const ItemConf& item : Data().startItems) counts[item.id] = item.num;
  }
  FIELDS(counts)
};

void AddEntry(google::protobuf::RepeatedPtrField<ws::CommonItemInfo>& list, int item, int count) {
  *list.Add() = ws::CommonItemInfo({.itemid = item, .itemcnt = count});
}

// Goes up one level at a time until the stars no longer suffice. Stars aren't used up: with 250 of
// them and levels 2, 3 and 4 at 100, 200 and 300, a player at level 1 ends at 3. At the last level
// there is no next one, and nothing happens.
void RaiseLevel(Player& player) {
  const game::UserBaseConfig& levels = Data().levels;
  for (;;) {
    const int level = CountItem(player, game::kLevelKey) + 1;
    const game::LevelConfData* next = levels.GetOrDefault(level);
    if (!next || CountItem(player, game::kExpKey) < next->exp) return;
    BeforePaceChanges(player);  // a boost may be for some levels only
    // Written before the rewards are given, so that whatever reads the level meanwhile finds the
    // new one.
    player.Edit<Items>().counts[game::kLevelKey] = level;
    Did(player, {Verb::Earned, game::kLevelKey});
    ws::PushMaterialInfo shown;  // the game counts them by their totals
    for (const auto& [item, count] : GiveRewards(player, next->rewards))
      AddEntry(*shown.mutable_materiallist(), item, count);
    ws::PushUserUpgradeInfo info;
    for (const int item : {game::kLevelKey, game::kExpKey}) {
      *info.add_itemlist() = ws::CommonItem({.itemid = item, .itemnumber = CountItem(player, item)});
    }
    info.set_seq(level);
    player.Push("game.user.upgrade.info", info);
    player.Push("game.material.info", shown);
    TellUnlocks(player, level);
  }
}

// Whoever has gathered stars at the last level finds new ones some day. They go on with the next of them, and
// the other stars are paid as they were there: nobody rises by ten levels at once and finds nothing to reach.
void MeetNewLevels(Player& player, int) {
  const game::LevelConfData* next = Data().levels.GetOrDefault(CountItem(player, game::kLevelKey) + 1);
  // With 1300 stars and the next level at 1000, 300 are spare and get paid by mail. The 1000 left
  // are just enough, so the next gain of stars raises the level.
  const int spare = next ? CountItem(player, game::kExpKey) - next->exp : 0;
  if (spare <= 0) return;
  player.Edit<Items>().counts[game::kExpKey] -= spare;
  const game::ItemConf coins = game::WorthAt(game::kLastLevel, game::ItemConf{game::kExpKey, spare});
  SendMail(player, "new_levels", {{coins.id, coins.num}});
}

}  // namespace

const ItemCounts& AllItems(Player& player) { return player.Get<Items>().counts; }

// Takes 64 bits so that a sum or product can be checked before it is narrowed. Zero is a valid
// count.
int ValidCount(int64_t count) {
  if (count < 0 || count > game::kMostCount)
    throw Refusal{game::NetWorkErrorCode::ParamError, fmt::format("{} is no count", count)};
  return static_cast<int>(count);
}

// An item with a price below 1 isn't for sale. The product is made in 64 bits, so a large count is
// refused instead of overflowing.
int GemPrice(int item, int count) {
  const game::ItemConfData* goods = Data().items.GetOrDefault(item);
  if (!goods || goods->diamondCost < 1)
    throw Refusal{game::NetWorkErrorCode::ParamError, fmt::format("{} of {} aren't sold", count, item)};
  return ValidCount(int64_t{goods->diamondCost} * count);
}

// Refuses a sum above the limit, where CountUp stops at it.
void AddCount(ItemCounts& counts, int item, int64_t count) {
  counts[item] = ValidCount(int64_t{counts[item]} + ValidCount(count));
}

void CountUp(int& count, int more) {
  count = int(std::min<int64_t>(int64_t{count} + more, game::kMostCount));
}

// Items listed twice are added up: 3 and 4 of the same one, taken twice, make 14.
ItemCounts Sum(const std::vector<game::ItemConf>& items, int times) {
  ItemCounts counts;
  for (const game::ItemConf& item : items) AddCount(counts, item.id, int64_t{item.num} * times);
  return counts;
}

// Reads without making an entry for an item that the player never had.
int CountItem(Player& player, int item) {
  const ItemCounts& counts = player.Get<Items>().counts;
  return engine::ValueOr(counts, item);
}

void GiveItems(Player& player, const ItemCounts& gains) {
  ws::UserResourceChange change({.sourceevent = player.event});
  for (const auto& [item, count] : gains) {
    int& held = player.Edit<Items>().counts[item];
    // What goes beyond the limit is lost without a refusal. The balance shows the capped count,
    // while the change names the whole gain.
    held = std::min(held + ValidCount(count), game::kMostCount);
    AddEntry(*change.mutable_balance(), item, held);
    if (count > 0) AddEntry(*change.mutable_changes(), item, count);
    Did(player, {Verb::Earned, item, count});
  }
  if (!gains.empty()) player.Push("game.resource.change", change);
  // Comes after the push, so the game knows the new stars before it hears of a level.
  if (gains.contains(game::kExpKey)) RaiseLevel(player);
}

void PayItems(Player& player, const ItemCounts& cost) {
  ws::UserResourceChange change({.sourceevent = player.event});
  for (const auto& [item, count] : cost) {
    int& left = player.Edit<Items>().counts[item];
    if (left < ValidCount(count)) throw Refusal{kNotEnough, fmt::format("not enough of {}", item)};
    // The balance is what remains: from 10, a cost of 3 leaves 7.
    AddEntry(*change.mutable_balance(), item, left -= count);
    AddEntry(*change.mutable_cost(), item, count);
    Did(player, {Verb::Spent, item, count});
  }
  player.Push("game.resource.change", change);
}

void AddItems(Player& player, ws::GetUserAssetResp& state) {
  game::WriteItems(player.Get<Items>().counts, *state.mutable_resourcelist());
  // Level and stars are ordinary items and are in the list above as well.
  state.mutable_levelinfo()->set_userlevel(CountItem(player, game::kLevelKey));
  state.mutable_levelinfo()->set_userexp(CountItem(player, game::kExpKey));
}

FEATURE(Items) {
  on.Snapshot(AddItems);
  on.NewPeriod("levels", kDays, MeetNewLevels);
}

}  // namespace server
