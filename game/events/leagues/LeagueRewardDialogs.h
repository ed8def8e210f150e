// What a season has brought, and the small windows about leagues.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/events/LeagueMatchModule.h"
#include "game/items/ItemCells.h"
#include "game/items/PrizeDialog.h"

namespace game {

struct LeagueRewardDialogContext {
  LeagueMatchType MatchType = LeagueMatchType::None;
};

// Of any league, the clans' one too. It shows the season that has ended at the moment it opens.
class LeagueRewardDialog : public UI::PrizeDialogWith<LeagueRewardDialogContext> {
 public:
  static void ShowDialog(LeagueMatchType matchType);

  Part<Text> titleText, roomRankText, globalRankText;
  Part<Object> roomRewardGameObject, globalRewardGameObject;
  List<CommonRewardItem> roomRewards, globalRewards;
  FIELDS(titleText, roomRankText, globalRankText, roomRewardGameObject, globalRewardGameObject, roomRewards,
         globalRewards)

  bool IfOpenShowDialogMask() const override { return false; }  // it lies on the leagues
  void ShowStart() override;
};

struct LeagueRewardDialogBaseContext {
  int RoomLevel = 1;
  std::vector<ItemConf> RewardList;
  LeagueMatchType MatchType = LeagueMatchType::None;
  std::function<void()> CallbackAction;
};

// One list of rewards, with the room's medal.
class LeagueRewardDialogBase : public UI::PrizeDialogWith<LeagueRewardDialogBaseContext> {
 public:
  Part<Image> leagueRankIcon;
  Part<Text> titleText, rewardDesc;
  List<CommonRewardItem> rewards;
  FIELDS(leagueRankIcon, titleText, rewardDesc, rewards)

  void ShowStart() override;
  void CloseStart() override;

 protected:
  virtual std::string_view Description() const = 0;  // the key of a text with a place for the rank
};

// No player meets it: only the developers' panel opens it.
class CommonLeagueRewardDialog : public LeagueRewardDialogBase {
 public:
  static void ShowDialog(LeagueMatchType matchType, int roomLevel, std::vector<ItemConf> rewardList);

 protected:
  std::string_view Description() const override { return "common_league_reward_des"; }
};

// No player meets it: only the developers' panel opens it.
class GuildLeagueRewardDialog : public LeagueRewardDialogBase {
 public:
  static void ShowDialog(int roomLevel, std::vector<ItemConf> rewardList, std::function<void()> action);

 protected:
  std::string_view Description() const override { return "guild_league_reward_des"; }
};

struct LeagueMatchTipDialogContext {
  Phrase Title, Content;
};

// No player meets it: only the developers' panel opens it.
class LeagueMatchTipDialog : public UI::DialogWith<LeagueMatchTipDialogContext> {
 public:
  static void ShowDialog(Phrase title, Phrase content);

  Part<Text> title, content;
  FIELDS(title, content)

  void ShowStart() override;
};

}  // namespace game
