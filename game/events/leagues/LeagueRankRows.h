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

struct LeagueMatchRankListItemModel {
  LeaguePlace place;
  LeagueMatchType MatchType = LeagueMatchType::None;
  LeagueMatchRangeType RangeType = LeagueMatchRangeType::RoomLeague;
};

inline engine::Topic TopicOf(const LeagueMatchRankListItemModel& row) {
  return {row.place.userInfo.userid(), row.place.GuildInfoData.guildid()};
}

class LeagueMatchRankListItem : public View {
 public:
  Part<StateRoot> stateRoot;  // Rank1, Rank2, Rank3, Normal, Own
  Part<Button> button;
  Part<Text> txt_rank, txt_name, txt_score;
  Cells<LeagueRankRewardItemBase> rewardItemParent;
  Part<Image> img_avator, leagueIcon, friendMark;
  Part<Object> player;             // with their picture
  Part<GuildAvatarBox> avatarBox;  // of a clan, in its place
  Part<Text> memberCount;
  FIELDS(stateRoot, button, txt_rank, txt_name, txt_score, rewardItemParent, img_avator, leagueIcon,
         friendMark, player, avatarBox, memberCount)

  void Awake() override;
  // `isSelf`: the player's own row, below the list.
  void UpdateView(const LeagueMatchRankListItemModel& model, bool isSelf);

 private:
  void OnClickEvent();

  LeaguePlace place_;
};

}  // namespace game
