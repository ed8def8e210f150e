#include "game/events/leagues/LeagueMatchBase.h"

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/leagues/LeagueRewardDialogs.h"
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

bool IsOver(const LeagueMatchData& data) { return data.EndTimeStamps <= DateUtil::NewDate(); }

}  // namespace

// --- What a league is about ---

void LeagueMatchInfoBubble::SetBubbleData(const LeagueMatchInfoBubbleData& info) {
  clickMode = false;
  nameText->object->SetActive(!info.Title.empty());
  nameText->Set(info.Title);
  descText->Set(info.Des);
  action_ = info.Action;
  goButton->object->SetActive(action_ != nullptr);
  goButton->onClick.Set([this] { OnClickGoBut(); });
}

void LeagueMatchInfoBubble::OnClickGoBut() {
  if (!Run::Get<GamePlayScenes>().GetIsMainGamePlay()) return Toast("CurrentlyParticipating");
  const std::function<void()> action = action_;  // it may close the window, and this bubble with it
  CloseBubble();
  action();
}

// --- The head ---

void LeagueInfoBase::Awake() {
  infoBtn->onClick.Add([this] { OnClickDetailBtnEvent(); });
  challengeBtn->onClick.Add([this] { OnClickChallengeEvent(); });
  goBtn->onClick.Add([this] { LeagueMatchModule::OnClickGoBtnEvent(leagueMatchType_); });
}

void LeagueInfoBase::RefreshView(const LeagueMatchData& matchData, LeagueMatchType matchType) {
  leagueMatchType_ = matchType;
  end_ = matchData.EndTimeStamps;
  const bool hasRooms =
      LeagueMatchModule::GetLeagueMatchCycleType(matchType) != LeagueMatchCycleType::GameResident;
  leagueState->SetCurrentState(hasRooms ? "Rooms" : "Global");
  leagueTitle->Set(LeagueMatchModule::GetLeagueMatchNameByMatchType(matchType));
  leagueIcon->sprite = hasRooms ? LeagueMatchModule::GetRoomIconByRoomLevel(matchData.RoomLevel)
                                : LeagueMatchModule::GetLeagueMatchPath(matchType);
  tabRoomLeague->text =
      LeagueMatchModule::GetLeagueMatchRoomNameByMatchTypeAndRoomLevel(matchType, matchData.RoomLevel);
  goBtn->object->SetActive(LeagueMatchModule::GoActionOf(matchType) != nullptr);
  if (IsOver(matchData)) {
    timeCountDown->Stop();
    return timeCountDown->Set(LanguageHelper::Text("leagueMatch_timeOver_tip"));
  }
  timeCountDown->Until(end_, [matchType] { LeagueMatchModule::SendLeagueMatchSeasonDataReq(matchType); });
}

void LeagueInfoBase::ShowNewLeagueMatchBubble() {
  if (!GameManager::UnlockControlModule().IsCanShow(int(leagueMatchType_)) ||
      !LeagueMatchModule::GetIsNewLeagueMatch(leagueMatchType_, end_))
    return;
  // What the last season has brought comes first.
  if (GameManager::UIModule().IsDialogOpen("LeagueRewardDialog")) return;
  OnClickDetailBtnEvent();
  LeagueMatchModule::SetNewLeagueMatch(leagueMatchType_, end_);
}

void LeagueInfoBase::OnClickDetailBtnEvent() {
  // The league's name and its places stay in sight: so the bubble lies beside its button, and needs no title.
  CommonBaseBubble::Open<LeagueMatchInfoBubble>(
      *infoBtn->object,
      {{},
       LeagueMatchModule::GetLeagueMatchDesByMatchType(leagueMatchType_),
       LeagueMatchModule::GoActionOf(leagueMatchType_)},
      CommonBaseBubble::Side::Left);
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
      if (on && currentRangeType_ != range) SetRankTypeRefreshPanel(range);
    };
  };
  subscriptions_ += leagueInfoBase->tabRoomLeague->onChanged.Subscribe(follow(RoomLeague));
  subscriptions_ += leagueInfoBase->tabGlobalLeague->onChanged.Subscribe(follow(GlobalLeague));
  Listen<RefreshLeagueMatch>(
      [this](const RefreshLeagueMatch& ranking) { AcceptLeagueMatchPanelEvent(ranking.MatchType); });
}

const LeagueMatchData& LeagueMatchBase::MatchData() const {
  return LeagueMatches().GetLeagueMatchData(curMatchType_);
}

void LeagueMatchBase::ShowStart(const LeagueEntranceDialogContext& context) {
  context_ = context;
  curMatchType_ = context.MatchType;
  currentRangeType_ = leftOnGlobal_.contains(curMatchType_) ? GlobalLeague : context.RangeType;
  leagueInfoBase->tabGlobalLeague->Set(currentRangeType_ == GlobalLeague);
  leagueInfoBase->tabRoomLeague->Set(currentRangeType_ == RoomLeague);
  isAnswered_ = false;
  RefreshDataAndPanel();
  LeagueMatchModule::SendLeagueMatchSeasonDataReq(curMatchType_);
}

void LeagueMatchBase::SetRankTypeRefreshPanel(LeagueMatchRangeType range) {
  currentRangeType_ = range;
  if (range == GlobalLeague)
    leftOnGlobal_.insert(curMatchType_);
  else
    leftOnGlobal_.erase(curMatchType_);
  RefreshDataAndPanel();
}

// The page of the league that changes follows whichever the server reports.
void LeagueMatchBase::AcceptLeagueMatchPanelEvent(LeagueMatchType type) {
  const bool isRotation = context_.CycleType == LeagueMatchCycleType::Rotation &&
                          LeagueMatchModule::GetLeagueMatchCycleType(type) == LeagueMatchCycleType::Rotation;
  if (!object->Active() || (type != curMatchType_ && !isRotation)) return;
  curMatchType_ = type;
  isAnswered_ = true;
  RefreshDataAndPanel();
  leagueInfoBase->ShowNewLeagueMatchBubble();
}

void LeagueMatchBase::RefreshDataAndPanel() {
  leagueInfoBase->RefreshView(MatchData(), curMatchType_);
  SetRank();
  SetCurrentBut();
}

std::optional<Phrase> LeagueMatchBase::LockReason() const {
  const UnlockControlModule& levels = GameManager::UnlockControlModule();
  const Phrase name = LeagueMatchModule::GetLeagueMatchNameByMatchType(curMatchType_);
  if (!levels.IsCanShow(int(curMatchType_)))
    return LanguageHelper::Format("leagueMatch_level_lockTip", name,
                                  levels.LeagueUnlockLevel(int(curMatchType_)));
  if (!LeagueMatches().CheckLeagueIsUnlock(curMatchType_))
    return LanguageHelper::Format("leagueMatch_NewlockTip", name);
  if (!MatchData().IsOpen) return LanguageHelper::Text("leagueMatch_ui_over");
  if (isAnswered_ && MatchData().GetSeasonData(currentRangeType_).RankList.empty())
    return LanguageHelper::Format("leagueMatch_NewlockTip", name);
  return {};
}

void LeagueMatchBase::SetRank() {
  const std::optional<Phrase> reason = LockReason();
  const bool hasTrack = curMatchType_ == LeagueMatchType::Order && !reason;
  track->SetCurrentState(IsToBeEnded() ? "Over" : hasTrack ? "With" : "Without");
  if (hasTrack) progRewardPanel->RefreshChestSlider(ProgKey::deliverLeague);
  SetSelfItemShow();

  const auto& places = MatchData().GetSeasonData(currentRangeType_).RankList;
  if (reason) lockTip->Set(*reason);
  phase->SetCurrentState(reason ? "Locked" : places.empty() ? "Loading" : "Ranked");
  std::vector<LeagueMatchRankListItemModel> rows;
  if (reason) {
    // Who isn't in yet sees what it is worth to play for.
    constexpr int kBestPlaces = 4;
    for (int rank = 1; rank <= kBestPlaces; ++rank)
      rows.push_back({{}, rank, 0, curMatchType_, currentRangeType_});
  } else {
    for (const ws::PersonalLeagueRankInfo& info : places)
      rows.push_back({info.userinfo(), info.rank(), info.score(), curMatchType_, currentRangeType_});
  }
  ShowRanking(rankList, std::move(rows));
}

void LeagueMatchBase::SetSelfItemShow() {
  const ws::PersonalLeagueRankInfo& self = MatchData().GetSeasonData(currentRangeType_).SelfRankInfo;
  const ws::UserInfo user = self.userinfo().userid().empty() ? FriendsDataManager::MyInfo() : self.userinfo();
  selfItem->UpdateView({user, self.rank(), self.score(), curMatchType_, currentRangeType_}, true);
}

bool LeagueMatchBase::IsToBeEnded() const {
  const LeagueMatchData& data = MatchData();
  return IsOver(data) && data.IsOpen && !data.GetSeasonData(GlobalLeague).RankList.empty() &&
         GameManager::UnlockControlModule().IsCanShow(int(curMatchType_));
}

void LeagueMatchBase::SetCurrentBut() {
  const LeagueMatchData& data = MatchData();
  continueTip->Set(
      LeagueMatchModule::GetContinueTip(data.GetSeasonAllRewards(), data.GetSelfRank(currentRangeType_)));
}

void LeagueMatchBase::OnClickContinue() {
  track->SetCurrentState("Without");
  phase->SetCurrentState("Loading");
  isAnswered_ = false;
  if (!MatchData().GetSeasonAllRewards().empty()) LeagueRewardDialog::ShowDialog(curMatchType_);
  LeagueMatches().SendActivityLeagueRewardReq(curMatchType_);
  LeagueMatchModule::SendLeagueMatchSeasonDataReq(curMatchType_);
  LeagueMatches().UpdateRedDot(curMatchType_);
}

}  // namespace game
