// One line of a ranking: a player or a clan, and what the place brings.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Cells.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ItemConf.h"
#include "game/events/LeagueMatchModule.h"
#include "game/guild/clan/GuildAvatarBox.h"

namespace game {

// A reward. A tap on a chest tells what may be in it.
class LeagueRankRewardItemBase : public View {
 public:
  Part<Button> button;
  Part<Image> rewardIcon;
  Part<Text> rewardCount;
  FIELDS(button, rewardIcon, rewardCount)

  void RefreshData(ItemConf reward, bool isSelf);
  void Awake() override;

 private:
  void OnClickEvent();

  ItemConf reward_;
  bool isSelf_ = false;
};

class RankListItemBase : public View {
 public:
  Part<StateRoot> stateRoot;  // Rank1, Rank2, Rank3, Normal, Own
  Part<Button> button;
  Part<Text> txt_rank, txt_name, txt_score;
  Cells<LeagueRankRewardItemBase> rewardItemParent;
  FIELDS(stateRoot, button, txt_rank, txt_name, txt_score, rewardItemParent)

  void Awake() override;

 protected:
  // "--" for no rank.
  void ShowPlace(int rank, int score, const std::vector<ItemConf>& rewards, bool isSelf);
  virtual void OnClickEvent() {}
};

// As wide as the list.
template <class Row, class Model>
void ShowRanking(const List<Row>& list, std::vector<Model> models) {
  constexpr float kHeight = 100;
  list->cell = {list->GetBox().Size().x, kHeight};
  list.Show(std::move(models), [](Row& row, const Model& model) { row.UpdateView(model, false); });
}

struct LeagueMatchRankListItemModel {
  ws::UserInfo userInfo;
  int Rank = 0, Score = 0;
  LeagueMatchType MatchType = LeagueMatchType::None;
  LeagueMatchRangeType RangeType = LeagueMatchRangeType::RoomLeague;
};

inline engine::Topic TopicOf(const LeagueMatchRankListItemModel& row) { return row.userInfo.userid(); }

class LeagueMatchRankListItem : public RankListItemBase {
 public:
  Part<Image> img_avator, leagueIcon, friendMark;
  FIELDS_OF(RankListItemBase, img_avator, leagueIcon, friendMark)

  // `isSelf`: the player's own row, below the list.
  void UpdateView(const LeagueMatchRankListItemModel& model, bool isSelf);

 private:
  void OnClickEvent() override;

  ws::UserInfo user_;
};

struct GuildLeagueRankListItemModel {
  ws::GuildInfo GuildInfoData;
  int Rank = 0, Score = 0;
  LeagueMatchRangeType RangeType = LeagueMatchRangeType::RoomLeague;
};

inline engine::Topic TopicOf(const GuildLeagueRankListItemModel& row) { return row.GuildInfoData.guildid(); }

class GuildLeagueRankListItem : public RankListItemBase {
 public:
  Part<GuildAvatarBox> avatarBox;
  Part<Text> memberCount;
  FIELDS_OF(RankListItemBase, avatarBox, memberCount)

  void UpdateView(const GuildLeagueRankListItemModel& model, bool isSelf);

 private:
  void OnClickEvent() override;

  std::string guildId_;
};

}  // namespace game
