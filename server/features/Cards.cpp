// The cards of the expedition's albums, and the treasure chests that hold them. Cards are counted like any
// item, until their season comes round again and begins without them.
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Items.h"
#include "server/features/Tracks.h"

namespace server {
namespace {

using game::ItemType;

bool IsCard(int item) { return game::TypeOfItem(item) == ItemType::IsLandCard; }

const std::vector<game::ThemeInfo>& Themes() { return Data().cards.themeInfos; }
// The seasons come round again and again, also before and after those that the game is told of.
const game::ThemeInfo& SeasonAt(int number) {
  // Only main themes are seasons; the albums are themes as well and would upset the count.
  std::vector<const game::ThemeInfo*> seasons;
  for (const game::ThemeInfo& theme : Themes())
    if (theme.themeType == game::ThemeType::Main) seasons.push_back(&theme);
  const int count = int(seasons.size());
  // Seasons are numbered from 1, and adding count keeps the index from being negative. With four
  // seasons, numbers 1 and 5 both give the first, and number 0 gives (-1 + 4) % 4 = 3, the last.
  return *seasons.at(size_t(((number - 1) % count + count) % count));
}
// The cards of all albums of that season.
std::vector<int> CardsOf(const game::ThemeInfo& season) {
  std::vector<int> cards;
  for (const game::ThemeInfo& theme : Themes())
    if (std::ranges::count(season.subThemeId, theme.themeId) > 0)
      cards.insert(cards.end(), theme.cardIds.begin(), theme.cardIds.end());
  return cards;
}
std::string TrackOf(const game::ThemeInfo& theme) { return fmt::format("themeCard_{}", theme.themeId); }

// By the odds that the chest shows. Its rows are the common, the rare and the epic cards.
int DrawCard(const game::ShowRule& rule) {
  // Indexed by stars: 1 and 2 are common, 3 and 4 rare, 5 epic. The entry for 0 only fills the
  // place, since the stars are clamped to 1 to 5.
  constexpr int kRowByStars[] = {0, 0, 0, 1, 1, 2};
  engine::Random& random = engine::Run::Get<engine::Random>();
  std::vector<int> odds, cards;
  for (const game::ShowProbabilityItem& row : rule.showProbability) odds.push_back(row.probability);
  const int row = random.Weighted(odds);
  // Takes the season that runs when the chest is opened, so a chest that was kept from an earlier
  // season gives cards of the present one.
  for (const int id : CardsOf(SeasonAt(kSeasons.Current()))) {
    const game::CardConfig* card = game::FindRow(Data().items.cardInfo, &game::CardConfig::id, id);
    if (kRowByStars[std::clamp(card->star, 1, 5)] == row) cards.push_back(id);
  }
  return cards.at(size_t(random.Range(0, int(cards.size()))));
}

// Turns chests into single cards: two chests with a rewardCount of 3 make six draws. Each draw is
// independent of the others, so the same card may come up more than once.
std::vector<ItemConf> OpenTreasureChests(Player& player, ItemConf chests) {
  const game::ChestItem* chest =
      game::FindRow(Data().items.chestConfig.chestList, &game::ChestItem::chestId, chests.id);
  // An unknown chest is an error in the server's own data or calls, hence no Refusal as for a bad
  // request.
  if (!chest) throw std::logic_error(fmt::format("there is no chest {}", chests.id));
  std::vector<ItemConf> cards;
  for (int left = chests.num * chest->showRule.rewardCount; left > 0; --left)
    cards.push_back({DrawCard(chest->showRule), 1});
  Did(player, {Verb::Opened, chests.id, chests.num});
  return cards;
}

// The message holds the whole number that the player has now, not the change.
void DescribeCard(Player& player, int card, ws::ThemeCard& message) {
  message.set_id(card);
  message.set_cnt(CountItem(player, card));
}

// Spending counts as well as earning, as the game must also hear of cards that were taken away.
void TellChanges(Player& player, DeedList deeds) {
  ws::ThemeCardInfo info;
  for (const Deed& deed : deeds) {
    if ((deed.verb == Verb::Earned || deed.verb == Verb::Spent) && IsCard(deed.what))
      DescribeCard(player, deed.what, *info.add_changecardlist());
  }
  if (info.changecardlist_size() > 0) player.Push("game.theme.card.change", info);
}

// The first of each kind moves its album on, and the season.
void CountNewCards(Player& player, DeedList deeds) {
  for (const Deed& deed : deeds) {
    // A card is new if all that the player has of it came with this deed. Earning 1 with none
    // before gives 1 and 1, so it counts; earning 1 with two before gives 3 against 1, so it
    // doesn't.
    if (deed.verb != Verb::Earned || !IsCard(deed.what) || CountItem(player, deed.what) != deed.count)
      continue;
    for (const game::ThemeInfo& album : Themes()) {
      if (std::ranges::count(album.cardIds, deed.what) == 0) continue;
      AdvanceTrack(player, TrackOf(album), 1);
      // The season is the theme that lists the album in its subThemeId. An album that no season
      // lists moves only its own track.
      const auto season = std::ranges::find_if(Themes(), [&](const game::ThemeInfo& theme) {
        return std::ranges::count(theme.subThemeId, album.themeId) > 0;
      });
      if (season != Themes().end()) AdvanceTrack(player, TrackOf(*season), 1);
    }
  }
}

// Takes away the cards of the seasons that have begun since the last one the player saw, including
// the one beginning now. Going from season 3 to 5 clears the cards of 4 and 5 that were kept from
// their earlier turns, while those of 3 stay. With a last of 0 nothing is taken.
void TakeOldCards(Player& player, int last) {
  if (last == 0) return;
  // Keyed by card and assigned, not added up: if the loop meets a card in two seasons, it is still
  // paid only once.
  ItemCounts old;
  // Looks back twelve seasons at most, which bounds the work after a long absence: from season 3
  // to 40 it starts at 28 and goes through 13.
  for (int season = std::max(last + 1, kSeasons.Current() - 12); season <= kSeasons.Current(); ++season)
    for (const int card : CardsOf(SeasonAt(season)))
      if (const int count = CountItem(player, card)) old[card] = count;
  if (!old.empty()) PayItems(player, old);
}

// A season and its albums begin anew together, each time that it is their turn.
void AddTracks(Service& game) {
  // A theme id that is listed twice is taken once here, so that its track isn't added again.
  std::vector<const game::ThemeInfo*> seasons;
  for (const game::ThemeInfo& theme : Themes())
    if (theme.themeType == game::ThemeType::Main &&
        std::ranges::none_of(seasons, [&](auto* other) { return other->themeId == theme.themeId; }))
      seasons.push_back(&theme);
  // The cycle spans one round of all seasons. With four of them, the second (turn 1) starts with
  // season 2 and again with season 6. The only stage is made from the first entry of the theme's
  // rewardList, which therefore must not be empty.
  const auto add = [&](const game::ThemeInfo& theme, int turn) {
    AddTrack(game, {.key = TrackOf(theme),
                    .cycle = {kSeasons.length * std::ssize(seasons), kSeasons.Start(turn + 1)},
                    .stages = {{.prog = theme.rewardList.front().prog,
                                .rewardList = theme.rewardList.front().rewardList}}});
  };
  // An album gets the same turn as its season, so both start over at the same moment.
  for (int turn = 0; turn < std::ssize(seasons); ++turn) {
    add(*seasons[size_t(turn)], turn);
    for (const game::ThemeInfo& theme : Themes())
      if (std::ranges::count(seasons[size_t(turn)]->subThemeId, theme.themeId) > 0) add(theme, turn);
  }
}

// Cards with a count of 0 are left out of the snapshot, whereas TellChanges does send a 0 when the
// last one is spent.
void AddCards(Player& player, ws::GetUserAssetResp& state) {
  for (const auto& [item, count] : AllItems(player))
    if (IsCard(item) && count > 0) DescribeCard(player, item, *state.add_themecardlist());
}

}  // namespace

FEATURE(Cards) {
  on.Reward(ItemType::TreasureChest, OpenTreasureChests);
  AddTracks(game);
  on.NewPeriod("cards", kSeasons, TakeOldCards);
  on.Deeds(TellChanges);
  on.Deeds(CountNewCards);
  on.Snapshot(AddCards);
}

}  // namespace server
