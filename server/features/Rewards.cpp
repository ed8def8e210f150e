/*
 * Turns rewards into what the player really gets. A reward goes to the giver registered for its
 * item or its type, and what that returns is unpacked again until it yields itself; goods left at
 * the end are stored in a single call. WorthFor and OpenChests only work out lists, to show or to
 * pass on.
 */
#include "server/features/Rewards.h"

#include "engine/core/Lookup.h"
#include "game/rules/Worth.h"
#include "server/Hooks.h"
#include "server/features/Warehouse.h"

namespace server {
namespace {

using game::ItemConf;

// A giver for the very item goes before one for its type.
Hooks::Giver GiverOf(const Hooks& hooks, int item) {
  if (const auto* own = engine::FindValue(hooks.itemGivers, item)) return *own;
  return engine::ValueOr(hooks.typeGivers, game::TypeOfItem(item));
}

struct Outcome {
  std::vector<ItemConf> got, toStore;
};

void UnpackReward(Player& player, ItemConf reward, Outcome& outcome) {
  if (reward.num < 0) throw std::logic_error(fmt::format("a reward takes {} away", reward.id));
  if (reward.num == 0) return;
  reward = game::WorthAt(CountItem(player, game::kLevelKey), reward);
  const Hooks::Giver give = GiverOf(player.realm.Shared<Hooks>(), reward.id);
  const std::vector<ItemConf> contents = give ? give(player, reward) : std::vector{reward};
  // An empty answer means that the giver has done all itself: the reward is reported as got, but
  // not stored.
  if (contents.empty()) outcome.got.push_back(reward);
  for (const ItemConf& item : contents) {
    // An item that comes back as itself ends the recursion; unpacking it again would call the same
    // giver without end.
    if (item.id != reward.id) {
      UnpackReward(player, item, outcome);
    } else {
      outcome.got.push_back(item);
      outcome.toStore.push_back(item);
    }
  }
}

}  // namespace

ItemCounts GiveRewards(Player& player, const ItemCounts& rewards) {
  Outcome outcome;
  for (const auto& [item, count] : rewards) UnpackReward(player, {item, count}, outcome);
  // All at once: the game shows the changes of one push as what a chest held.
  StoreGoods(player, Sum(outcome.toStore));
  return Sum(outcome.got);
}

std::vector<ItemConf> WorthFor(Player& player, const std::vector<ItemConf>& rewards, int levelThen) {
  const int level = CountItem(player, game::kLevelKey);
  // A levelThen of 0 stands for the level of now.
  return game::WorthAt(levelThen && level < game::kLastLevel ? levelThen : level, rewards);
}

std::vector<ItemConf> OpenChests(Player& player, const std::vector<ItemConf>& rewards) {
  std::vector<ItemConf> opened;
  for (const ItemConf& reward : rewards) {
    // Opens one layer: a chest inside a chest stays in the list as it is.
    const bool isChest = game::TypeOfItem(reward.id) == game::ItemType::TreasureChest;
    const Hooks::Giver open = isChest ? GiverOf(player.realm.Shared<Hooks>(), reward.id) : nullptr;
    const std::vector<ItemConf> contents = open ? open(player, reward) : std::vector{reward};
    opened.insert(opened.end(), contents.begin(), contents.end());
  }
  return opened;
}

}  // namespace server
