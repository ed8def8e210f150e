// The page of one league, of players or of clans: its places, the season's end, the chests of its track, and
// what an ended season has brought.
#pragma once
#include <set>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/ProgRewardPanel.h"
#include "game/events/leagues/LeagueRankRows.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

// Explains a league, and leads to its points.
struct LeagueMatchInfoBubbleData {
  Phrase Title, Des;             // the title may be empty
  std::function<void()> Action;  // may be empty
};
class LeagueMatchInfoBubble : public CommonBaseBubble {
 public:
  static constexpr Side kUsualSide = Side::Down;

  Part<Text> nameText, descText;
  Part<Button> goButton;
  FIELDS(nameText, descText, goButton)

  void SetBubbleData(const LeagueMatchInfoBubbleData& info);

 private:
  void OnClickGoBut();

  std::function<void()> action_;
};

// The head of a league's page.
class LeagueInfoBase : public View {
 public:
  Part<StateRoot> leagueState;  // Rooms, Clans, Global
  Part<Text> leagueTitle;
  Part<Toggle> tabRoomLeague, tabGlobalLeague;
  Part<Button> challengeBtn;  // the medal
  Part<Image> leagueIcon;
  Part<CountdownText> timeCountDown;
  Part<Button> infoBtn, goBtn, roomLevelBtn;
  FIELDS(leagueState, leagueTitle, tabRoomLeague, tabGlobalLeague, challengeBtn, leagueIcon, timeCountDown,
         infoBtn, goBtn, roomLevelBtn)

  void Awake() override;
  void RefreshView(const LeagueMatchData& matchData, LeagueMatchType matchType);
  // Once for each season and device, by itself.
  void ShowNewLeagueMatchBubble();
  void OnClickDetailBtnEvent();
  // What brings points.
  void OnClickChallengeEvent();

 private:
  LeagueMatchType leagueMatchType_ = LeagueMatchType::None;
  int64_t end_ = 0;
};

class LeagueMatchBase : public View {
 public:
  Part<StateRoot> phase;  // Loading, Locked, Ranked
  Part<StateRoot> track;  // Without, With its chests, Over
  Part<LeagueInfoBase> leagueInfoBase;
  List<LeagueMatchRankListItem> rankList;
  Part<LeagueMatchRankListItem> selfItem;
  Part<CountdownText> lockTip;
  Part<Text> continueTip;
  Part<Button> currentBut;
  Part<ProgRewardPanel> progRewardPanel;
  FIELDS(phase, track, leagueInfoBase, rankList, selfItem, lockTip, continueTip, currentBut, progRewardPanel)

  void Awake() override;
  void ShowStart(LeagueMatchType league);
  void SetRankTypeRefreshPanel(LeagueMatchRangeType range);
  // Shows what the ended season has brought, and claims it.
  void OnClickContinue();

 private:
  const LeagueMatchData& MatchData() const;
  void AcceptLeagueMatchPanelEvent(LeagueMatchType type);
  void RefreshDataAndPanel();
  void SetRank();
  void SetSelfItemShow();
  // Its season is over, and the player hasn't gone on yet.
  bool IsToBeEnded() const;
  // Says why there is nothing to rank. False when there is.
  bool TellLock();
  // Members of a clan score while the player looks: both tell the same points.
  void KeepPlacesAsNewAsTheChests();

  LeagueMatchType curMatchType_ = LeagueMatchType::None;
  LeagueMatchRangeType currentRangeType_ = LeagueMatchRangeType::RoomLeague;
  std::set<LeagueMatchType> leftOnGlobal_;  // those that show the ranking of all when they are chosen again
  bool isAnswered_ = false;                 // the server has told the ranking since it was asked
};

}  // namespace game
