/*
 * Runs the page of the clans' league, with a ranking of the room and a global one. Opening it
 * draws what is known and asks for the ranking; each answer comes back as an event and draws the
 * page again through SetRankTypeRefreshPanel. Until the first answer isFresh_ is false and the
 * page shows itself as loading. After that SetRank chooses between locked, resting and ranked.
 * Countdowns that run out ask for the ranking again, which leads back to the same path.
 */
#include "game/events/leagues/GuildLeagueMatchDialog.h"

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ProgDataModule.h"
#include "game/events/leagues/LeagueMatchBase.h"
#include "game/events/leagues/LeagueRewardDialogs.h"
#include "game/guild/GuildModule.h"
#include "game/net/Underway.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

VIEW(GuildLeagueMatchDialog, View)
VIEW(GuildLeagueHistoryItem, View)
VIEW(GuildLeagueHistoryDialog, UI::Dialog)
VIEW(GuildLeagueRoomLevelItem, View)
VIEW(GuildLeagueRoomLevelDialog, UI::Dialog)
VIEW(TreasureChestBubbleItem, View)

namespace {

using enum LeagueMatchRangeType;

constexpr auto kLeague = LeagueMatchType::LaborUnion;

GuildLeagueModule& League() { return GameManager::GuildLeagueModule(); }
// A reference into the module's data, so each call sees what the last answer brought.
const GuildLeagueData& MatchData() { return League().GetGuildLeagueData(); }

}  // namespace

// --- The page ---

void GuildLeagueMatchDialog::Awake() {
  currentBut->onClick.Add([this] { OnClickContinue(); });
  goBtn->onClick.Add([] { LeagueMatchModule::OnClickGoBtnEvent(kLeague); });
  infoBtn->onClick.Add([this] { OnClickGuildLeagueInfoEvent(); });
  roomLevelBtn->onClick.Add(GuildLeagueRoomLevelDialog::ShowDialog);
  // Makes the handler for one tab. The tab that goes off is ignored, and so is one whose range is
  // already shown, which keeps ShowStart from drawing the page through its own switching of tabs.
  const auto follow = [this](LeagueMatchRangeType range) {
    return [this, range](bool on) {
      if (on && currentRangeType_ != range) SetRankTypeRefreshPanel(range);
    };
  };
  subscriptions_ += tabRoomLeague->onChanged.Subscribe(follow(RoomLeague));
  subscriptions_ += tabGlobalLeague->onChanged.Subscribe(follow(GlobalLeague));
  Listen<RefreshGuildLeagueMatchDialogEvent>([this] { AcceptLeagueMatchPanelEvent(); });
  // Points can change without a new ranking, so the page compares the two whenever progress moves.
  subscriptions_ += ProgressTracks().OnProgChange.Subscribe([this] { KeepPlacesAsNewAsTheChests(); });
}

// Asks for a new ranking when the league's progress and the clan's score in the room differ, say
// 120 against 100. It does so just for a visible page in a running season, and not while a request
// is under way, as several changes in a row would each send one.
void GuildLeagueMatchDialog::KeepPlacesAsNewAsTheChests() {
  const int points = ProgressTracks().GetProgDataItem(ProgKey::guildLeague).prog;
  if (object->Active() && MatchData().IsRunning(DateUtil::NewDate()) &&
      MatchData().GetSeasonData(RoomLeague).SelfRankInfo.score() != points &&
      !Underway::Has("guild.league.info"))
    GuildLeagueModule::SendGetGuildLeagueRankReq();
}

void GuildLeagueMatchDialog::ShowStart(LeagueMatchRangeType range) {
  // Set before the tabs are, because their handlers compare against it.
  currentRangeType_ = range;
  tabGlobalLeague->Set(range == GlobalLeague);
  tabRoomLeague->Set(range == RoomLeague);
  // Draws at once from the data at hand; the request below brings the page up to date.
  SetRankTypeRefreshPanel(range);
  GuildLeagueModule::SendGetGuildLeagueRankReq();
}

void GuildLeagueMatchDialog::SetRankTypeRefreshPanel(LeagueMatchRangeType range) {
  currentRangeType_ = range;
  SetLeagueInfo();
  SetRank();
}

void GuildLeagueMatchDialog::AcceptLeagueMatchPanelEvent() {
  // exchange returns the old value, so this is true for the first answer alone. The flag has to be
  // set before the drawing below, which would otherwise still show the page as loading.
  const bool isFirst = !std::exchange(isFresh_, true);
  SetRankTypeRefreshPanel(currentRangeType_);
  // The explanation opens by itself on the first answer, on a visible page, for a season not yet
  // marked as seen.
  if (!isFirst || !object->Active() ||
      !LeagueMatchModule::GetIsNewLeagueMatch(kLeague, MatchData().SeasonEndTime))
    return;
  OnClickGuildLeagueInfoEvent();
  // Marked after it was opened, with the season's end as its sign, so the same season doesn't
  // bring it up again.
  LeagueMatchModule::SetNewLeagueMatch(kLeague, MatchData().SeasonEndTime);
}

void GuildLeagueMatchDialog::SetLeagueInfo() {
  const GuildLeagueData& data = MatchData();
  guildLevelIcon->sprite = GuildLeagueModule::GetGuildLeagueRoomLevelIcon(data.RoomLevel);
  guildLevelText->Set(GuildLeagueModule::GetGuildLeagueRoomName(data.RoomLevel));
  tabRoomLeague->text = GuildLeagueModule::GetGuildLeagueRoomName(data.RoomLevel);
  if (data.IsRunning(DateUtil::NewDate())) {
    // When the season's time is up, the ranking is asked for again, and its answer draws the new
    // state.
    seasonTimeText->Until(data.SeasonEndTime, GuildLeagueModule::SendGetGuildLeagueRankReq);
  } else {
    // A countdown from an earlier drawing would otherwise go on and write over the dashes.
    seasonTimeText->Stop();
    seasonTimeText->Set(Phrase("--"));
  }
  // Rewards bring up the button even outside a clan. Without any, it takes a clan and a season
  // that is over. Before the first answer it stays hidden.
  const std::vector<ItemConf> rewards = data.GetSeasonAllRewards();
  // What somebody has won with a clan is theirs, also when they have left it.
  currentBut->object->SetActive(
      isFresh_ && (!rewards.empty() || (GuildModule::IsInClan() && data.IsOver(DateUtil::NewDate()))));
  continueTip->Set(LeagueMatchModule::GetContinueTip(rewards, data.GetSelfRank(currentRangeType_)));
}

// The first reason that applies wins: the level, then the missing clan, then the missing score.
// Empty means that nothing locks the page.
std::optional<Phrase> GuildLeagueMatchDialog::LockReason() const {
  const UnlockControlModule& levels = GameManager::UnlockControlModule();
  if (!levels.IsCanShow(int(kLeague)))
    return LanguageHelper::Format("leagueMatch_level_lockTip", LanguageHelper::Text("labor_league"),
                                  levels.LeagueUnlockLevel(int(kLeague)));
  if (!GuildModule::IsInClan()) return LanguageHelper::Text("guild_league_not_InClan_toast");
  // Here a global score of 0 still locks the page, whichever tab is open.
  if (League().CheckLeagueIsJoin() && MatchData().GetSeasonData(GlobalLeague).SelfRankInfo.score() == 0)
    return LanguageHelper::Text("guideLeague_join");
  return {};
}

void GuildLeagueMatchDialog::SetRank() {
  SetSelfItemShow();
  std::vector<GuildLeagueRankListItemModel> rows;
  // A countdown from the resting state must not write over the reason that may be set below.
  lockTip->Stop();
  // Comes before the other cases, since they would judge by data that no answer has confirmed.
  if (!isFresh_) {
    phase->SetCurrentState("Loading");
  } else if (const std::optional<Phrase> reason = LockReason()) {
    lockTip->Set(*reason);
    // The button is offered for a missing clan or score, but not while the level is too low.
    goBtn->object->SetActive(GameManager::UnlockControlModule().IsCanShow(int(kLeague)));
    phase->SetCurrentState("Locked");
  } else if (MatchData().IsResting(DateUtil::NewDate())) {
    // Tested after the lock, so a player without a clan reads that reason even between seasons.
    lockTip->key = "next_season_will_begin";
    goBtn->object->SetActive(false);
    // Here SeasonEndTime is the end of the rest, after which the ranking is asked for again.
    lockTip->Until(MatchData().SeasonEndTime, GuildLeagueModule::SendGetGuildLeagueRankReq);
    phase->SetCurrentState("Locked");
  } else {
    phase->SetCurrentState("Ranked");
    progRewardPanel->RefreshChestSlider(ProgKey::guildLeague);
    // Each row carries its range along, because both tabs share the one list.
    for (const ws::GuildLeagueRankInfo& info : MatchData().GetSeasonData(currentRangeType_).RankList)
      rows.push_back({info.guildinfo(), info.rank(), info.score(), currentRangeType_});
  }
  // Called in every state: while loading or locked, the empty list clears the rows of an earlier
  // drawing.
  ShowRanking(rankList, std::move(rows));
}

void GuildLeagueMatchDialog::SetSelfItemShow() {
  // The clan's own place also depends on the tab, as each range has its own.
  const ws::GuildLeagueRankInfo& self = MatchData().GetSeasonData(currentRangeType_).SelfRankInfo;
  selfItem->UpdateView({self.guildinfo(), self.rank(), self.score(), currentRangeType_}, true);
}

void GuildLeagueMatchDialog::OnClickContinue() {
  // Hidden right away, so a second tap can't claim again. The next answer decides in SetLeagueInfo
  // whether it returns.
  currentBut->object->SetActive(false);
  const bool hasRewards = !MatchData().GetSeasonAllRewards().empty();
  if (hasRewards) {
    // The ranking is asked for from the dialog's callback and not here, unlike in the case without
    // rewards.
    LeagueRewardDialog::ShowDialog(kLeague, GuildLeagueModule::SendGetGuildLeagueRankReq);
    GameManager::LeagueMatchModule().SendActivityLeagueRewardReq(kLeague);
  } else {
    // Nothing to claim: a new ranking is all that continuing needs.
    GuildLeagueModule::SendGetGuildLeagueRankReq();
  }
  GameManager::LeagueMatchModule().UpdateRedDot(kLeague);
}

void GuildLeagueMatchDialog::OnClickGuildLeagueInfoEvent() {
  // Beside its button: the season's time stays in sight.
  CommonBaseBubble::Open<LeagueMatchInfoBubble>(
      *infoBtn->object,
      {LanguageHelper::Text("guild_league_name"), LanguageHelper::Text("guild_league_desc"), nullptr},
      CommonBaseBubble::Side::Left);
}

// --- Earlier seasons ---

void GuildLeagueHistoryItem::RefreshData(const ws::RoomLevelRank& room) {
  rankIcon->sprite = GuildLeagueModule::GetGuildLeagueRoomLevelIcon(room.roomlevel());
  rankName->Set(GuildLeagueModule::GetGuildLeagueRoomName(room.roomlevel()));
  Text* places[] = {firstPlace, secondPlace, thirdPlace};
  // Places without a count in the answer read 0.
  for (Text* place : places) place->Set("0");
  // Rank 3 fills places[2]; a rank of 0 or 4 would lie outside the array and is passed over.
  for (const ws::RankCount& count : room.rankcounts())
    if (count.rank() >= 1 && count.rank() <= std::ssize(places))
      places[count.rank() - 1]->Set(std::to_string(count.rankcount()));
}

void GuildLeagueHistoryDialog::ShowDialog() { UI::Show<GuildLeagueHistoryDialog>(); }

void GuildLeagueHistoryDialog::ShowStart() {
  // Subscribed ahead of the request at the end, whose answer arrives through this event.
  Listen<RefreshGuildLeagueHistoryDialogEvent>([this](const RefreshGuildLeagueHistoryDialogEvent& history) {
    std::vector<ws::RoomLevelRank> rooms = history.RoomLevelRankList;
    // Sorts a copy from the highest level down; rooms of equal level keep the order of the answer.
    std::ranges::stable_sort(rooms, std::greater(), &ws::RoomLevelRank::roomlevel);
    // Chosen while `rooms` is still filled, as the next statement moves it.
    phase->SetCurrentState(rooms.empty() ? "Empty" : "Shown");
    rows.Show(std::move(rooms), &ws::RoomLevelRank::roomlevel,
              [](GuildLeagueHistoryItem& row, const ws::RoomLevelRank& room) { row.RefreshData(room); });
  });
  GuildLeagueModule::SendGetGuildLeagueHistoryReq();
}

// --- The rooms ---

void GuildLeagueRoomLevelDialog::ShowDialog() { UI::Show<GuildLeagueRoomLevelDialog>(); }

void GuildLeagueRoomLevelDialog::ShowStart() {
  std::vector<int> levels;
  // Counts from 1 through the highest level; with a highest level of 0 the list stays empty.
  for (int level = 1; level <= GuildLeagueModule::MaxRoomLevel(); ++level) levels.push_back(level);
  rooms.Show(std::move(levels), [](GuildLeagueRoomLevelItem& cell, int level) {
    cell.leagueRankIcon->sprite = GuildLeagueModule::GetGuildLeagueRoomLevelIcon(level);
    cell.leagueRankName->Set(GuildLeagueModule::GetGuildLeagueRoomName(level));
  });
}

void TreasureChestBubbleItem::RefreshData(std::string sprite, int number) {
  // The string is this method's own copy, so it can be moved instead of copied once more.
  icon->sprite = std::move(sprite);
  count->Set(std::to_string(number));
}

}  // namespace game
