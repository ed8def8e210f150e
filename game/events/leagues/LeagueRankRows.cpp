#include "game/events/leagues/LeagueRankRows.h"

#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigEnums.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/GuildLeagueModule.h"
#include "game/guild/GuildModule.h"
#include "game/guild/clan/GuildCheckOutGuildDialog.h"
#include "game/items/IsLandCardBubble.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/socialsdk/friends/FriendDB.h"

namespace game {

VIEW(LeagueRankRewardItemBase, View)
VIEW(LeagueMatchRankListItem, View)
VIEW(GuildLeagueRankListItem, View)

// --- A reward ---

void LeagueRankRewardItemBase::Awake() {
  button->onClick.Add([this] { OnClickEvent(); });
}

void LeagueRankRewardItemBase::RefreshData(ItemConf reward, bool isSelf) {
  reward_ = reward;
  isSelf_ = isSelf;
  const bool isChest = TypeOfItem(reward.id) == ItemType::TreasureChest;
  rewardIcon->sprite = ItemArt::GetItemSprite(reward.id);
  rewardCount->Set(fmt::format("{}{}", isChest ? "x" : "", reward.num));
  button->interactable = isChest;
}

void LeagueRankRewardItemBase::OnClickEvent() {
  using enum CommonBaseBubble::Side;
  CommonBaseBubble::Open<IsLandCardBubble>(*object, reward_.id, isSelf_ ? Up : Down);
}

// --- What all rows share ---

void RankListItemBase::Awake() {
  button->onClick.Add([this] { OnClickEvent(); });
}

void RankListItemBase::ShowPlace(int rank, int score, const std::vector<ItemConf>& rewards, bool isSelf) {
  constexpr int kLastListed = 100;
  stateRoot->SetCurrentState(rank >= 1 && rank <= 3 ? fmt::format("Rank{}", rank)
                             : isSelf               ? "Own"
                                                    : "Normal");
  txt_rank->Set(rank <= 0            ? "--"
                : rank > kLastListed ? fmt::format("{}+", kLastListed)
                                     : std::to_string(rank));
  txt_score->Set(std::to_string(score));
  rewardItemParent.Show(rewards, [isSelf](LeagueRankRewardItemBase& cell, ItemConf reward) {
    cell.RefreshData(reward, isSelf);
  });
}

// --- Players ---

void LeagueMatchRankListItem::UpdateView(const LeagueMatchRankListItemModel& model, bool isSelf) {
  user_ = model.userInfo;
  const LeagueMatchModule& leagues = GameManager::LeagueMatchModule();
  ShowPlace(model.Rank, model.Score,
            leagues.GetRewardListByRank(model.MatchType, model.RangeType, model.Rank), isSelf);
  const bool isAboutPlace = user_.userid().empty();  // whoever may have it
  img_avator->sprite = isAboutPlace ? "trophy" : FaceOf(user_);
  friendMark->object->SetActive(!isAboutPlace && FriendDB::IsFriend(user_.userid()));
  txt_name->Set(isAboutPlace ? LanguageHelper::Format("league_place_brings", model.Rank)
                             : Phrase(NicknameOf(user_)));
  leagueIcon->sprite = LeagueMatchModule::GetLeagueMatchPath(model.MatchType);
  for (Object* part : {leagueIcon->object, txt_score->object}) part->SetActive(!isAboutPlace);
  if (!isSelf)
    GameManager::GoldenPassModule().SetBpGoldenName(*txt_name,
                                                    FriendsDataManager::GetUserExData(user_).goldenName);
}

void LeagueMatchRankListItem::OnClickEvent() {
  if (!user_.userid().empty()) VisitUserHomeDialog::ShowDialog(user_);
}

// --- Clans ---

void GuildLeagueRankListItem::UpdateView(const GuildLeagueRankListItemModel& model, bool isSelf) {
  const ws::GuildInfo& clan = model.GuildInfoData;
  guildId_ = clan.guildid();
  ShowPlace(model.Rank, model.Score,
            GameManager::GuildLeagueModule().GetRewardListByRank(model.RangeType, model.Rank), isSelf);
  avatarBox->SetGuildAvatar(clan.faceurl());
  txt_name->Set(guildId_.empty() ? "--" : clan.guildname());
  memberCount->Set(guildId_.empty() ? "" : fmt::format("{}/{}", clan.membercount(), kClanMemberLimit));
}

void GuildLeagueRankListItem::OnClickEvent() {
  if (GuildModule::IsInClan() && !guildId_.empty()) GuildCheckOutGuildDialog::ShowDialog(guildId_);
}

}  // namespace game
