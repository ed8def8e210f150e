/*
 * Draws the page of one league: its head, the chest track, the ranking or the reason for a lock,
 * and the player's own row. ShowStart draws what is already known and asks the server for the
 * season; the answer comes back as RefreshLeagueMatch and draws the page again. The current league
 * and range decide which data MatchData and the rows read, so they are set before any refresh. An
 * empty ranking means loading until isAnswered_ is set, and a lock after that. The bubble about a
 * league is opened from the head, by a tap or once for a new season.
 */
#include "game/events/leagues/LeagueMatchBase.h"

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/leagues/GuildLeagueDialogs.h"
#include "game/events/leagues/LeagueRewardDialogs.h"
#include "game/guild/GuildModule.h"
#include "game/net/Underway.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/GamePlayScenes.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonDownDescBubble.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(LeagueMatchInfoBubble, View)
VIEW(LeagueInfoBase, View)
VIEW(LeagueMatchBase, View)

namespace {

using enum LeagueMatchRangeType;
using enum LeagueMatchType;

}  // namespace

// --- What a league is about ---

void LeagueMatchInfoBubble::SetBubbleData(const LeagueMatchInfoBubbleData& info) {
  clickMode = false;
  nameText->object->SetActive(!info.Title.empty());
  nameText->Set(info.Title);
  descText->Set(info.Des);
  action_ = info.Action;
  // Without an action the button is hidden, so OnClickGoBut can call the action without testing
  // it.
  goButton->object->SetActive(action_ != nullptr);
  goButton->onClick.Set([this] { OnClickGoBut(); });
}

void LeagueMatchInfoBubble::OnClickGoBut() {
  // Outside the main game the player only gets a message, and the bubble stays open.
  if (!Run::Get<GamePlayScenes>().GetIsMainGamePlay()) return Toast("CurrentlyParticipating");
  const std::function<void()> action = action_;  // it may close the window, and this bubble with it
  CloseBubble();
  action();
}

// --- The head ---

void LeagueInfoBase::Awake() {
  infoBtn->onClick.Add([this] { OnClickDetailBtnEvent(); });
  challengeBtn->onClick.Add([this] { OnClickChallengeEvent(); });
  roomLevelBtn->onClick.Add(GuildLeagueRoomLevelDialog::ShowDialog);
  goBtn->onClick.Add([this] { LeagueMatchModule::OnClickGoBtnEvent(leagueMatchType_); });
}

void LeagueInfoBase::RefreshView(const LeagueMatchData& matchData, LeagueMatchType matchType) {
  leagueMatchType_ = matchType;
  // Kept for ShowNewLeagueMatchBubble, which recognises a season by its end; RefreshView therefore
  // has to run before it.
  end_ = matchData.EndTimeStamps;
  const bool hasRooms = LeagueMatchModule::HasRooms(matchType);
  const bool isOfClans = matchType == LaborUnion;
  // The clans' league is tested first, so it keeps its own look and icon whatever HasRooms says of
  // it.
  leagueState->SetCurrentState(isOfClans ? "Clans" : hasRooms ? "Rooms" : "Global");
  leagueTitle->Set(LeagueMatchModule::GetLeagueMatchNameByMatchType(matchType));
  leagueIcon->sprite = isOfClans  ? GuildLeagueModule::GetGuildLeagueRoomLevelIcon(matchData.RoomLevel)
                       : hasRooms ? LeagueMatchModule::GetRoomIconByRoomLevel(matchData.RoomLevel)
                                  : LeagueMatchModule::GetLeagueMatchPath(matchType);
  tabRoomLeague->text =
      LeagueMatchModule::GetLeagueMatchRoomNameByMatchTypeAndRoomLevel(matchType, matchData.RoomLevel);
  goBtn->object->SetActive(LeagueMatchModule::GoActionOf(matchType) != nullptr);
  timeCountDown->object->SetActive(!matchData.IsYetToBegin());  // the page tells when it does
  if (!matchData.IsRunning()) {
    // A countdown left from an earlier refresh would otherwise go on beside the fixed text.
    timeCountDown->Stop();
    return timeCountDown->Set(LanguageHelper::Text("leagueMatch_timeOver_tip"));
  }
  // When time runs out the season is requested again, and its answer redraws the page. The type is
  // captured, so the request is for the league this countdown was started for.
  timeCountDown->Until(end_, [matchType] { LeagueMatchModule::SendLeagueMatchSeasonDataReq(matchType); });
}

void LeagueInfoBase::ShowNewLeagueMatchBubble() {
  if (!GameManager::UnlockControlModule().IsCanShow(int(leagueMatchType_)) ||
      !LeagueMatchModule::GetIsNewLeagueMatch(leagueMatchType_, end_))
    return;
  // What the last season has brought comes first.
  if (GameManager::UIModule().IsDialogOpen("LeagueRewardDialog")) return;
  OnClickDetailBtnEvent();
  // The season is marked only once the bubble has been opened. If the reward dialog held it back
  // above, the season stays new and a later answer tries again.
  LeagueMatchModule::SetNewLeagueMatch(leagueMatchType_, end_);
}

void LeagueInfoBase::OnClickDetailBtnEvent() {
  // The league's name and its places stay in sight: so the bubble lies beside its button, and needs no title.
  // As long as there are no places, it lies below and leaves the tabs free, too.
  const bool hasPlaces = LeagueMatches().CheckLeagueIsUnlock(leagueMatchType_);
  CommonBaseBubble::Open<LeagueMatchInfoBubble>(
      *infoBtn->object,
      {{},
       LeagueMatchModule::GetLeagueMatchDesByMatchType(leagueMatchType_),
       LeagueMatchModule::GoActionOf(leagueMatchType_)},
      hasPlaces ? CommonBaseBubble::Side::Left : CommonBaseBubble::Side::Down);
}

void LeagueInfoBase::OnClickChallengeEvent() {
  CommonBaseBubble::Open<AchievementDescBubble>(
      *challengeBtn->object, {LeagueMatchModule::GetLeagueMatchDesByMatchType(leagueMatchType_)},
      CommonBaseBubble::Side::Down);
}

// --- The page ---

void LeagueMatchBase::Awake() {
  currentBut->onClick.Add([this] { OnClickContinue(); });
  const auto follow = [this](LeagueMatchRangeType range) {
    return [this, range](bool on) {
      // Switching tabs also reports the one that goes off, which is ignored. The comparison keeps
      // ShowStart quiet: it sets the range before the toggles, so they neither refresh the page
      // nor change what is remembered.
      if (on && currentRangeType_ != range) SetRankTypeRefreshPanel(range);
    };
  };
  subscriptions_ += leagueInfoBase->tabRoomLeague->onChanged.Subscribe(follow(RoomLeague));
  subscriptions_ += leagueInfoBase->tabGlobalLeague->onChanged.Subscribe(follow(GlobalLeague));
  Listen<RefreshLeagueMatch>(
      [this](const RefreshLeagueMatch& ranking) { AcceptLeagueMatchPanelEvent(ranking.MatchType); });
  subscriptions_ += ProgressTracks().OnProgChange.Subscribe([this] { KeepPlacesAsNewAsTheChests(); });
}

// Runs at each change of progress. If the track has 120 points and the ranking still tells 100,
// the season is requested again; once the answer tells 120 as well, nothing more is sent. The
// check for a request under way keeps a run of quick changes from sending one each.
void LeagueMatchBase::KeepPlacesAsNewAsTheChests() {
  const int points = ProgressTracks().GetProgDataItem(ProgKey::guildLeague).prog;
  if (curMatchType_ == LaborUnion && object->Active() && MatchData().IsRunning() &&
      MatchData().LeagueMatchScore() != points && !Underway::Has("guild.league.info"))
    LeagueMatchModule::SendLeagueMatchSeasonDataReq(LaborUnion);
}

const LeagueMatchData& LeagueMatchBase::MatchData() const {
  return LeagueMatches().GetLeagueMatchData(curMatchType_);
}

void LeagueMatchBase::ShowStart(LeagueMatchType league) {
  curMatchType_ = league;
  // A league without rooms has only the global ranking. One with rooms opens on its room unless
  // the player last left it on the global tab.
  currentRangeType_ =
      leftOnGlobal_.contains(league) || !LeagueMatchModule::HasRooms(league) ? GlobalLeague : RoomLeague;
  leagueInfoBase->tabGlobalLeague->Set(currentRangeType_ == GlobalLeague);
  leagueInfoBase->tabRoomLeague->Set(currentRangeType_ == RoomLeague);
  // Must be reset before the refresh, or an empty list would be taken for a lock while the request
  // is still to be sent.
  isAnswered_ = false;
  RefreshDataAndPanel();
  LeagueMatchModule::SendLeagueMatchSeasonDataReq(curMatchType_);
}

void LeagueMatchBase::SetRankTypeRefreshPanel(LeagueMatchRangeType range) {
  currentRangeType_ = range;
  // Remembered by league, so going to another league and back keeps the chosen tab.
  if (range == GlobalLeague)
    leftOnGlobal_.insert(curMatchType_);
  else
    leftOnGlobal_.erase(curMatchType_);
  RefreshDataAndPanel();
}

// The page of the league that changes follows whichever the server reports.
void LeagueMatchBase::AcceptLeagueMatchPanelEvent(LeagueMatchType type) {
  const bool isRotation = LeagueMatchModule::TakesTurns(curMatchType_) && LeagueMatchModule::TakesTurns(type);
  // Answers for other leagues are ignored, and so is every answer while the page is hidden;
  // ShowStart asks anew when it opens.
  if (!object->Active() || (type != curMatchType_ && !isRotation)) return;
  // Set before the refresh, since MatchData looks up the league by this field.
  curMatchType_ = type;
  isAnswered_ = true;
  RefreshDataAndPanel();
  leagueInfoBase->ShowNewLeagueMatchBubble();
}

void LeagueMatchBase::RefreshDataAndPanel() {
  leagueInfoBase->RefreshView(MatchData(), curMatchType_);
  SetRank();
  continueTip->Set(LeagueMatchModule::GetContinueTip(MatchData().GetSeasonAllRewards(),
                                                     MatchData().GetSelfRank(currentRangeType_)));
}

// Writes the reason for a lock into lockTip and returns true, or returns false when the ranking
// can be shown. The first reason that applies wins, so a player below the level reads of the level
// even when there is no clan either.
bool LeagueMatchBase::TellLock() {
  lockTip->Stop();
  const auto because = [this](const Phrase& reason) {
    lockTip->Set(reason);
    return true;
  };
  const UnlockControlModule& levels = GameManager::UnlockControlModule();
  const Phrase name = LeagueMatchModule::GetLeagueMatchNameByMatchType(curMatchType_);
  if (!levels.IsCanShow(int(curMatchType_)))
    return because(LanguageHelper::Format("leagueMatch_level_lockTip", name,
                                          levels.LeagueUnlockLevel(int(curMatchType_))));
  const bool isOfClans = curMatchType_ == LaborUnion;
  if (isOfClans && !GuildModule::IsInClan())
    return because(LanguageHelper::Text("guild_league_not_InClan_toast"));
  if (MatchData().IsYetToBegin()) {
    // Before the season begins, EndTimeStamps is the moment the wait ends, so this counts down to
    // the start and then requests the season.
    lockTip->Until(MatchData().EndTimeStamps,
                   [this] { LeagueMatchModule::SendLeagueMatchSeasonDataReq(curMatchType_); });
    return true;
  }
  // A resting league skips this reason, so that the player isn't told to join in; whether it is
  // open decides next.
  if (!MatchData().IsResting && !LeagueMatches().CheckLeagueIsUnlock(curMatchType_))
    return because(isOfClans ? LanguageHelper::Text("guideLeague_join")
                             : LanguageHelper::Format("leagueMatch_NewlockTip", name));
  if (!MatchData().IsOpen) return because(LanguageHelper::Text("leagueMatch_ui_over"));
  // Only after an answer does an empty list mean that there is no ranking; before it, SetRank
  // shows it as loading.
  if (isAnswered_ && MatchData().GetSeasonData(currentRangeType_).RankList.empty())
    return because(LanguageHelper::Format("leagueMatch_NewlockTip", name));
  return false;
}

void LeagueMatchBase::SetRank() {
  const LeagueMatchData& season = MatchData();
  // TellLock also sets the tip, so it is called once here and its result kept. hasTrack reads
  // isLocked and must stay behind it in this declaration.
  const bool isLocked = TellLock(), isOfClans = curMatchType_ == LaborUnion,
             hasTrack = (isOfClans || curMatchType_ == Order) && !isLocked;
  // A season to be ended takes precedence over the chest track, even on a locked page.
  track->SetCurrentState(IsToBeEnded() ? "Over" : hasTrack ? "With" : "Without");
  if (hasTrack)
    progRewardPanel->RefreshChestSlider(isOfClans ? ProgKey::guildLeague : ProgKey::deliverLeague);
  SetSelfItemShow();

  const std::vector<LeaguePlace>& places = season.GetSeasonData(currentRangeType_).RankList;
  // Places can be empty here without a lock only while the answer is awaited, because TellLock has
  // taken the other case.
  phase->SetCurrentState(isLocked ? "Locked" : places.empty() ? "Loading" : "Ranked");
  std::vector<LeagueMatchRankListItemModel> rows;
  if (isLocked) {
    // Who isn't in yet sees what it is worth to play for.
    constexpr int kBestPlaces = 4;
    for (int rank = 1; rank <= kBestPlaces; ++rank)
      rows.push_back({LeaguePlace(rank), curMatchType_, currentRangeType_});
  } else {
    for (const LeaguePlace& place : places) rows.push_back({place, curMatchType_, currentRangeType_});
  }
  constexpr float kHeight = 100;
  rankList->cell = {rankList->GetBox().Size().x, kHeight};  // as wide as the list
  rankList.Show(std::move(rows), [](LeagueMatchRankListItem& row, const LeagueMatchRankListItemModel& model) {
    row.UpdateView(model, false);
  });
}

void LeagueMatchBase::SetSelfItemShow() {
  LeaguePlace self = MatchData().GetSeasonData(currentRangeType_).SelfRankInfo;
  // Where the ranking names no player, the row shows the player's own data. The clans' league is
  // left as it is, since its places belong to clans.
  if (curMatchType_ != LaborUnion && self.userInfo.userid().empty())
    self.userInfo = FriendsDataManager::MyInfo();
  selfItem->UpdateView({std::move(self), curMatchType_, currentRangeType_}, true);
}

// True in two cases: rewards of a season are waiting, which is enough even on a locked page, or
// the season is over but still open, has a global ranking, and the league is unlocked.
bool LeagueMatchBase::IsToBeEnded() const {
  const LeagueMatchData& data = MatchData();
  // What somebody has won with a clan is theirs, also when they have left it.
  return !data.GetSeasonAllRewards().empty() ||
         (data.IsOver() && data.IsOpen && !data.GetSeasonData(GlobalLeague).RankList.empty() &&
          GameManager::UnlockControlModule().IsCanShow(int(curMatchType_)));
}

void LeagueMatchBase::OnClickContinue() {
  // These states bridge the time until the next SetRank, which chooses them anew from the data.
  track->SetCurrentState("Without");
  phase->SetCurrentState("Loading");
  isAnswered_ = false;
  // The dialog is opened before the requests below go out, while the rewards just tested are still
  // those of the ended season.
  if (!MatchData().GetSeasonAllRewards().empty()) LeagueRewardDialog::ShowDialog(curMatchType_);
  LeagueMatches().SendActivityLeagueRewardReq(curMatchType_);
  LeagueMatchModule::SendLeagueMatchSeasonDataReq(curMatchType_);
  // Clears the badge at once instead of waiting for the server's next status.
  LeagueMatches().UpdateRedDot(curMatchType_);
}

}  // namespace game
