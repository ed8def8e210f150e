// Chests that are opened with clovers. The mysterious ones take turns, and open once in each turn.
#include "engine/core/Random.h"
#include "game/config/records/FeatureConfig.h"
#include "game/protocol/Game.h"
#include "game/protocol/ItemLists.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/SocialRules.h"
#include "server/Calendar.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Items.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

// The turn's number decides which mysterious chest is offered and whether a player has opened it
// already, and its end is the refresh time that the client is told.
constexpr Cycle kTurns{2 * kDay};

struct CloverOffer {
  static constexpr auto kSheet = "clover_offers";
  int chest = 0, price = 0;
  std::string key;
  bool mysterious = false;
  FIELDS(chest, price, key, mysterious)
};

// One number is enough for all mysterious chests, because a turn offers at most one of them. It
// needs no reset: once the turn has passed, the stored number no longer matches.
struct MysteryOpened {
  int turn = 0;
  FIELDS(turn)
};

// The ordinary offers come first, in the order of the sheet, and then the mysterious one whose
// turn it is. With three of them, turn 7 picks index 7 % 3 = 1, the second.
std::vector<CloverOffer> OnOffer() {
  std::vector<CloverOffer> offers, mysteries;
  for (const CloverOffer& offer : Rows<CloverOffer>())
    (offer.mysterious ? mysteries : offers).push_back(offer);
  // Without any mysterious row the remainder would divide by zero, hence the check.
  if (!mysteries.empty()) offers.push_back(mysteries[size_t(kTurns.Current()) % mysteries.size()]);
  return offers;
}

bool IsUsedUp(Player& player, const CloverOffer& offer) {
  return offer.mysterious && player.Get<MysteryOpened>().turn == kTurns.Current();
}

void TellCloverChests(Player& player) {
  using enum game::CloverChestType;
  ws::PushCloverChestInfo info({.mysterychestrefreshtime = kTurns.End(kTurns.Current())});
  for (const CloverOffer& offer : OnOffer()) {
    ws::CloverExchangeBox& box = *info.add_cloverchestinfolist();
    box.set_chestid(offer.chest);
    box.set_chestkey(offer.key);
    box.set_chesttype(int(offer.mysterious ? MysteriousChest : NormalChest));
    box.set_limit(IsUsedUp(player, offer));
    box.mutable_cost()->set_itemid(game::kCloverKey);
    box.mutable_cost()->set_itemcnt(offer.price);
  }
  player.Push("game.clover.chest.info", info);
}

// One thing from each of the chest's rows.
ItemCounts DrawFromChest(int chest) {
  ItemCounts drawn;
  for (const game::ProbilityRewardConfData& row : Data().cloverChests.cloverChestList) {
    // A row without rewards has to be skipped, as no index into it would be valid.
    if (row.rewardId != chest || row.rewards.empty()) continue;
    std::vector<int> rates;
    for (const game::ItemRateConf& reward : row.rewards) rates.push_back(reward.rate);
    // The rates were gathered in the order of the rewards, so the index drawn from them fits both
    // lists.
    const game::ItemRateConf& reward =
        row.rewards[size_t(engine::Run::Get<engine::Random>().Weighted(rates))];
    AddCount(drawn, reward.id, reward.num);
  }
  return drawn;
}

void OpenCloverChest(Player& player, const ws::CloverExchangeBoxReq& request,
                     ws::CloverExchangeBoxResp& reply) {
  // The list has to stay in a local variable, since the offer found below points into it.
  const std::vector<CloverOffer> offers = OnOffer();
  const CloverOffer* offer = game::FindRow(offers, &CloverOffer::chest, request.chestid());
  // Only what is on offer now is searched, so a mysterious chest of another turn is refused just
  // like an unknown number.
  if (!offer || IsUsedUp(player, *offer))
    throw Refusal{game::NetWorkErrorCode::StateError, "that chest isn't offered"};
  PayItems(player, {{game::kCloverKey, offer->price}});
  // This follows the payment, so that a payment that throws doesn't use up the turn.
  if (offer->mysterious) player.Edit<MysteryOpened>().turn = kTurns.Current();
  reply.set_limit(offer->mysterious);
  game::WriteItems(GiveRewards(player, DrawFromChest(offer->chest)), *reply.mutable_rewards());
}

}  // namespace

FEATURE(CloverChests) {
  Rows<CloverOffer>();
  game.Answer("resource.clover.box", OpenCloverChest);
  on.StateOf("clover chests", kTurns, TellCloverChests);
}

}  // namespace server
