/*
 * Shows what a season has brought and hands it to Keep as a gain. Each reward window reads the
 * season in ShowStart, fills its lists, and lets GainOf part the plain rewards from what a chest
 * among them held. That reading has to come before the season's rewards are cleared, which the
 * windows with a single list do in CloseStart. The last window only shows two texts.
 */
#include "game/events/leagues/LeagueRewardDialogs.h"

#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigEnums.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/RewardDialogs.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(LeagueRewardDialog, UI::Dialog)
VIEW(CommonLeagueRewardDialog, UI::Dialog)
VIEW(GuildLeagueRewardDialog, UI::Dialog)
VIEW(LeagueMatchTipDialog, UI::Dialog)

namespace {

using enum LeagueMatchRangeType;

void ShowAll(List<CommonRewardItem> list, const std::vector<ItemConf>& rewards) {
  FitRewardRow(*list, rewards.size());
  list.Show(rewards, &CommonRewardItem::SetRewardItemInfo);
}

// What the window shows flies, and then a chest among it opens. The server has counted all of it.
//   ranked: what the place brings; all: the same with what is in its chest
ResourcesAddEvent GainOf(const std::vector<ItemConf>& ranked, std::vector<ItemConf> all) {
  // Without a chest, `all` isn't used and the gain has no callback. With several, the first gives
  // its id to the window that opens afterwards.
  const auto isChest = [](const ItemConf& item) { return TypeOfItem(item.id) == ItemType::TreasureChest; };
  ResourcesAddEvent gain{.itemList = ranked, .addData = AddData::Done};
  std::erase_if(gain.itemList, isChest);
  const auto chest = std::ranges::find_if(ranked, isChest);
  if (chest == ranked.end()) return gain;
  // What remains of `all` is the chest's content. With 50 coins and a chest ranked, and 80 coins,
  // that chest and 3 gems in all, 30 coins and 3 gems are left; the chest falls to 0 and is
  // dropped. An id ranked twice is taken twice from the first entry that has it.
  for (const ItemConf& reward : ranked)
    if (const auto same = std::ranges::find(all, reward.id, &ItemConf::id); same != all.end())
      same->num -= reward.num;
  std::erase_if(all, [](const ItemConf& item) { return item.num <= 0; });
  // The id and the list are captured as copies, because the callback can run after this function's
  // own variables are gone.
  gain.webSendCallBack = [all, id = chest->id] { CommonGetRewardDialog::ShowDialog(all, id); };
  return gain;
}

}  // namespace

// --- Of a whole season ---

void LeagueRewardDialog::ShowDialog(LeagueMatchType matchType) { UI::Show<LeagueRewardDialog>({matchType}); }

void LeagueRewardDialog::ShowStart() {
  const LeagueMatchType type = dialogContext.MatchType;
  titleText->Set(
      LanguageHelper::Format("league_reward_title", LeagueMatchModule::GetLeagueMatchNameByMatchType(type)));
  const LeagueMatchData& season = LeagueMatches().GetLeagueMatchData(type);
  std::vector<ItemConf> won;
  // Fills the half of the window for one range and adds its rewards to `won`. A rank that brings
  // nothing hides its half.
  const auto show = [&](LeagueMatchRangeType range, Text& title, const char* key, Object& part,
                        List<CommonRewardItem> list) {
    const int rank = season.GetSelfRank(range);
    const std::vector<ItemConf> rewards = LeagueMatches().GetRewardListByRank(type, range, rank);
    part.SetActive(!rewards.empty());
    title.Set(LanguageHelper::Format(key, rank));
    ShowAll(list, rewards);
    won.insert(won.end(), rewards.begin(), rewards.end());
  };
  show(RoomLeague, *roomRankText, "roomRankText", *roomRewardGameObject, roomRewards);
  show(GlobalLeague, *globalRankText, "globalRankText", *globalRewardGameObject, globalRewards);
  // Has to follow both calls above: only then does `won` hold the room's rewards and the global
  // ones, so that neither is taken for a chest's content.
  Keep(GainOf(won, season.GetSeasonAllRewards()), *object);
}

// --- One list ---

void LeagueRewardDialogBase::ShowStart() {
  const LeagueMatchData& season = LeagueMatches().GetLeagueMatchData(dialogContext.MatchType);
  titleText->Set(LanguageHelper::Text("guild_league_reward_title"));
  // The rank told is the one in the room, for any league.
  rewardDesc->Set(LanguageHelper::Format(Description(), season.GetSelfRank(RoomLeague)));
  leagueRankIcon->sprite = GuildLeagueModule::GetGuildLeagueRoomLevelIcon(dialogContext.RoomLevel);
  ShowAll(rewards, dialogContext.RewardList);
  // The caller's list says what the place brings, while the season supplies the total that
  // includes the chest's content.
  Keep(GainOf(dialogContext.RewardList, season.GetSeasonAllRewards()), *rewards->object);
}

// The rewards are cleared before the callback runs, so the callback can no longer read them from
// the season. It is tested first because calling an empty std::function throws, and
// CommonLeagueRewardDialog passes none.
void LeagueRewardDialogBase::CloseStart() {
  PrizeDialog::CloseStart();
  LeagueMatches().ClearSeasonRewards(dialogContext.MatchType);
  if (dialogContext.CallbackAction) dialogContext.CallbackAction();
}

void CommonLeagueRewardDialog::ShowDialog(LeagueMatchType matchType, int roomLevel,
                                          std::vector<ItemConf> rewardList) {
  UI::Show<CommonLeagueRewardDialog>({roomLevel, std::move(rewardList), matchType});
}

void GuildLeagueRewardDialog::ShowDialog(int roomLevel, std::vector<ItemConf> rewardList,
                                         std::function<void()> action) {
  // The values follow the order of the context's fields. The league is fixed to the clans' one, so
  // closing clears the rewards held by the guild league module.
  UI::Show<GuildLeagueRewardDialog>(
      {roomLevel, std::move(rewardList), LeagueMatchType::LaborUnion, std::move(action)});
}

// --- Words alone ---

void LeagueMatchTipDialog::ShowDialog(Phrase title, Phrase content) {
  UI::Show<LeagueMatchTipDialog>({std::move(title), std::move(content)});
}
void LeagueMatchTipDialog::ShowStart() {
  title->Set(dialogContext.Title);
  content->Set(dialogContext.Content);
}

}  // namespace game
