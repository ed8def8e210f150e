// The cards of the album, and the treasure chests that hold them. Cards are counted like any item.
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Items.h"

namespace server {
namespace {

using game::ItemType;

const game::ItemConfig& Catalogue() { return engine::Run::Get<Content>().items; }
bool IsCard(int item) { return game::TypeOfItem(item) == ItemType::IsLandCard; }

// By the odds that the chest shows. Its rows are the common, the rare and the epic cards.
int DrawCard(const game::ShowRule& rule) {
  constexpr int kRowByStars[] = {0, 0, 0, 1, 1, 2};
  engine::Random& random = engine::Run::Get<engine::Random>();
  std::vector<int> odds, cards;
  for (const game::ShowProbabilityItem& row : rule.showProbability) odds.push_back(row.probability);
  const int row = random.Weighted(odds);
  for (const game::CardConfig& card : Catalogue().cardInfo)
    if (kRowByStars[std::clamp(card.star, 1, 5)] == row) cards.push_back(card.id);
  return cards.at(size_t(random.Range(0, int(cards.size()))));
}

std::vector<ItemConf> OpenChests(Player& player, ItemConf chests) {
  const game::ChestItem* chest =
      game::FindRow(Catalogue().chestConfig.chestList, &game::ChestItem::chestId, chests.id);
  if (!chest) throw std::logic_error(fmt::format("there is no chest {}", chests.id));
  std::vector<ItemConf> cards;
  for (int left = chests.num * chest->showRule.rewardCount; left > 0; --left)
    cards.push_back({DrawCard(chest->showRule), 1});
  Did(player, {Verb::Opened, chests.id, chests.num});
  return cards;
}

void Describe(Player& player, int card, ws::ThemeCard& message) {
  message.set_id(card);
  message.set_cnt(CountItem(player, card));
}

void TellChanges(Player& player, DeedList deeds) {
  ws::ThemeCardInfo info;
  for (const Deed& deed : deeds) {
    if ((deed.verb == Verb::Earned || deed.verb == Verb::Spent) && IsCard(deed.what))
      Describe(player, deed.what, *info.add_changecardlist());
  }
  if (info.changecardlist_size() > 0) player.Push("game.theme.card.change", info);
}

void AddCards(Player& player, ws::GetUserAssetResp& state) {
  for (const auto& [item, count] : AllItems(player))
    if (IsCard(item) && count > 0) Describe(player, item, *state.add_themecardlist());
}

}  // namespace

FEATURE(Cards) {
  on.Reward(ItemType::TreasureChest, OpenChests);
  on.Deeds(TellChanges);
  on.Snapshot(AddCards);
}

}  // namespace server
