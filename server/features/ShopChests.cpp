// The chests with workers' cards. Whoever is on a card, it trains any of them.
#include "engine/core/Random.h"
#include "game/rules/ItemIds.h"
#include "game/rules/ShopRules.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"
#include "server/features/Shop.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

// Chests are opened for diamonds, singly or several at once, up to a daily limit for each kind.
// DrawCards picks workers at random and decides how many cards each draw brings. The reply lists
// them by worker, while the player is given their sum as one common item. The count of today is
// raised before the reply is filled, so that ChestStates already reports it.
struct WorkerChest {
  static constexpr auto kSheet = "shop_chests";
  int chestId = 0, price = 0, limit = 0, draws = 0;
  std::vector<int> odds;
  FIELDS(chestId, price, limit, draws, odds)
};

struct OpenedChests {
  std::map<int, DailyCount> byChest;
  FIELDS(byChest)
};

// Looks without adding an entry: a chest that was never opened counts as 0.
int OpenedToday(Player& player, int chest) {
  const auto& all = player.Get<OpenedChests>().byChest;
  return all.contains(chest) ? all.at(chest).Today() : 0;
}

ItemCounts DrawCards(const WorkerChest& chest, int chests) {
  engine::Random& random = engine::Run::Get<engine::Random>();
  const auto& workers = Data().npcs.npcInfo.npcDetail;
  ItemCounts cards;
  // Five chests of three draws make 15 draws. Draws of the same worker add up under one card.
  for (int left = chests * chest.draws; left > 0; --left) {
    const int worker = workers.at(size_t(random.Range(0, int(workers.size())))).id;
    // The odds are weights by place: the first is for one card, the second for two, and so on.
    cards[game::CardOfWorker(worker)] += 1 + random.Weighted(chest.odds);
  }
  return cards;
}

void OpenWorkerChests(Player& player, const ws::NPCChestReq& request, ws::NPCChestResp& reply) {
  const WorkerChest* chest = game::FindRow(Rows<WorkerChest>(), &WorkerChest::chestId, request.chestid());
  const int num = request.num();
  if (!chest || (num != 1 && num != game::kManyChests))
    throw Refusal{NetWorkErrorCode::ParamError, "chests are opened by ones and fives"};
  // The whole number has to fit: with 8 of 10 opened, five more are refused, but one is still
  // sold.
  if (OpenedToday(player, chest->chestId) + num > chest->limit)
    throw Refusal{NetWorkErrorCode::BuyError, "not that many are left today"};

  // A chest without a price is opened for nothing, but still counts towards the limit.
  if (chest->price > 0) PayItems(player, {{game::kDiamondKey, chest->price * num}});
  player.Edit<OpenedChests>().byChest[chest->chestId].Add(num);
  int total = 0;
  for (const auto& [card, count] : DrawCards(*chest, num)) {
    DescribeItem({card, count}, *reply.add_rewards());
    total += count;
  }
  // One reward for the total, as a card serves any worker, whoever is shown on it.
  GiveReward(player, game::kNpcCardKey, total);
  Did(player, {Verb::Opened, chest->chestId, num});
  *reply.mutable_chestlimitlist() = ChestStates(player).chestlimitlist();
}

void TellWorkerChests(Player& player) { player.Push("game.npc.chest.info", ChestStates(player)); }

}  // namespace

// Lists the chests of the table even if the player has opened none, with the end of the present
// day as the time when the counts start again.
ws::PushNpcChestInfo ChestStates(Player& player) {
  ws::PushNpcChestInfo message;
  for (const WorkerChest& chest : Rows<WorkerChest>()) {
    *message.add_chestlimitlist() = ws::NPCChestLimit({.chestid = chest.chestId,
                                                       .buynum = OpenedToday(player, chest.chestId),
                                                       .chestrefreshtime = kDays.End(kDays.Current())});
  }
  return message;
}

void ListChests(ws::PushGiftPackage& catalogue) {
  for (const WorkerChest& chest : Rows<WorkerChest>()) {
    ws::GiftPackageInfo& entry = *catalogue.add_giftpackagelist();
    entry.set_key(game::ChestKey(game::ChestId(chest.chestId)));
    entry.set_type(int(game::GiftPayType::Gem));
    entry.set_limit(chest.limit);
    // The price of one chest; OpenWorkerChests multiplies it by their number.
    DescribeItem({game::kDiamondKey, chest.price}, *entry.mutable_cost());
  }
}

FEATURE(ShopChests) {
  Rows<WorkerChest>();
  game.Answer("npc.chest.open", OpenWorkerChests);
  on.StateOf("worker chests", kDays, TellWorkerChests);
}

}  // namespace server
