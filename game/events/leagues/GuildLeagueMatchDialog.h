// The page of the clans' league in the window of the leagues, the list of its rooms, and how often the clan
// was among the first three.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/ProgRewardPanel.h"
#include "game/events/leagues/LeagueRankRows.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class GuildLeagueMatchDialog : public View {
 public:
  Part<StateRoot> phase;  // Loading, Locked, Ranked
  Part<Image> guildLevelIcon;
  Part<Text> guildLevelText, continueTip;
  Part<CountdownText> seasonTimeText, lockTip;
  Part<Toggle> tabRoomLeague, tabGlobalLeague;
  Part<Button> infoBtn, roomLevelBtn, currentBut;
  Part<Button> goBtn;  // to where the lock is opened
  List<GuildLeagueRankListItem> rankList;
  Part<GuildLeagueRankListItem> selfItem;
  Part<ProgRewardPanel> progRewardPanel;
  FIELDS(phase, guildLevelIcon, guildLevelText, continueTip, seasonTimeText, lockTip, tabRoomLeague,
         tabGlobalLeague, infoBtn, roomLevelBtn, currentBut, goBtn, rankList, selfItem, progRewardPanel)

  void Awake() override;
  void ShowStart(LeagueMatchRangeType range);
  void SetRankTypeRefreshPanel(LeagueMatchRangeType range);
  void OnClickContinue();
  void OnClickGuildLeagueInfoEvent();

 private:
  void AcceptLeagueMatchPanelEvent();
  void SetLeagueInfo();
  void SetRank();
  void SetSelfItemShow();
  // Members score while the player looks: both tell the same points.
  void KeepPlacesAsNewAsTheChests();
  // Why there is nothing to rank; nothing when there is.
  std::optional<Phrase> LockReason() const;

  LeagueMatchRangeType currentRangeType_ = LeagueMatchRangeType::RoomLeague;
  bool isFresh_ = false;  // the server has answered
};

class GuildLeagueHistoryItem : public View {
 public:
  Part<Image> rankIcon;
  Part<Text> rankName, firstPlace, secondPlace, thirdPlace;
  FIELDS(rankIcon, rankName, firstPlace, secondPlace, thirdPlace)

  void RefreshData(const ws::RoomLevelRank& room);
};

class GuildLeagueHistoryDialog : public UI::Dialog {
 public:
  static void ShowDialog();

  Part<StateRoot> phase;  // Loading, Empty, Shown
  List<GuildLeagueHistoryItem> rows;
  FIELDS(phase, rows)

  void ShowStart() override;
};

class GuildLeagueRoomLevelItem : public View {
 public:
  Part<Image> leagueRankIcon;
  Part<Text> leagueRankName;
  FIELDS(leagueRankIcon, leagueRankName)
};

class GuildLeagueRoomLevelDialog : public UI::Dialog {
 public:
  static void ShowDialog();

  List<GuildLeagueRoomLevelItem> rooms;
  FIELDS(rooms)

  void ShowStart() override;
};

// So many of a thing, in a chest's bubble.
class TreasureChestBubbleItem : public View {
 public:
  Part<Image> icon;
  Part<Text> count;
  FIELDS(icon, count)

  void RefreshData(std::string sprite, int number);
};

}  // namespace game
