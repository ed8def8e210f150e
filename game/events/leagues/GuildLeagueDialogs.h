// The clans' league: the list of its rooms, and how often the clan was among the first three.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/GuildLeagueModule.h"
#include "game/ui/Dialog.h"

namespace game {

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
