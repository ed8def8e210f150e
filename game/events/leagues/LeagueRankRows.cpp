/*
 * Fills one line of a ranking from a place, a league and a range, and answers taps on it.
 * UpdateView keeps its own copy of the place, and a reward cell its own copy of the item, so a
 * later tap acts on what was last shown. One row serves players, clans and, when neither id is
 * set, a place without a holder; these cases decide which parts are visible.
 */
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
  // Only a chest takes taps, so OnClickEvent needs no check of its own. Two chests read "x2", two
  // of anything else "2".
  button->interactable = isChest;
}

void LeagueRankRewardItemBase::OnClickEvent() {
  using enum CommonBaseBubble::Side;
  // The player's own row lies at the bottom, so its bubble opens upwards.
  CommonBaseBubble::Open<IsLandCardBubble>(*object, reward_.id, isSelf_ ? Up : Down);
}

// --- A row ---

void LeagueMatchRankListItem::Awake() {
  button->onClick.Add([this] { OnClickEvent(); });
}

void LeagueMatchRankListItem::UpdateView(const LeagueMatchRankListItemModel& model, bool isSelf) {
  constexpr int kLastListed = 100;
  // The names are bound to the row's own copy, not to the model, which need not outlive this call.
  const auto& [user, clan, rank, score] = place_ = model.place;
  const bool isOfClans = model.MatchType == LeagueMatchType::LaborUnion;
  // The player's own row is excepted: even with both ids empty it keeps its icon and score.
  const bool isAboutPlace =
      !isSelf && user.userid().empty() && clan.guildid().empty();  // whoever may have it
  // The first three ranks go before `isSelf`: the player's own row at rank 2 looks like "Rank2",
  // not "Own".
  stateRoot->SetCurrentState(rank >= 1 && rank <= 3 ? fmt::format("Rank{}", rank)
                             : isSelf               ? "Own"
                                                    : "Normal");
  // Rank 0 reads "--", 100 reads "100" and 101 reads "100+". The rewards below are still looked up
  // with the uncapped rank.
  txt_rank->Set(rank <= 0            ? "--"
                : rank > kLastListed ? fmt::format("{}+", kLastListed)
                                     : std::to_string(rank));
  txt_score->Set(std::to_string(score));
  leagueIcon->sprite = LeagueMatchModule::GetLeagueMatchPath(model.MatchType);
  for (Object* part : {leagueIcon->object, txt_score->object}) part->SetActive(!isAboutPlace);
  rewardItemParent.Show(
      LeagueMatches().GetRewardListByRank(model.MatchType, model.RangeType, rank),
      [isSelf](LeagueRankRewardItemBase& cell, ItemConf reward) { cell.RefreshData(reward, isSelf); });

  img_avator->sprite = FaceOf(user);
  friendMark->object->SetActive(FriendDB::IsFriend(user.userid()));
  player->SetActive(!isAboutPlace && !isOfClans);
  avatarBox->object->SetActive(!isAboutPlace && isOfClans);
  avatarBox->SetGuildAvatar(clan.faceurl());
  memberCount->object->SetActive(!clan.guildid().empty());
  memberCount->Set(fmt::format("{}/{}", clan.membercount(), kClanMemberLimit));
  txt_name->Set(isAboutPlace             ? LanguageHelper::Format("league_place_brings", rank)
                : !isOfClans             ? Phrase(NicknameOf(user))
                : clan.guildid().empty() ? Phrase("--")
                                         : Phrase(clan.guildname()));
  if (!isSelf && !isOfClans)
    GameManager::GoldenPassModule().SetBpGoldenName(*txt_name,
                                                    FriendsDataManager::GetUserExData(user).goldenName);
}

// A row without ids opens nothing. A clan opens only for a player who is in a clan.
void LeagueMatchRankListItem::OnClickEvent() {
  if (!place_.userInfo.userid().empty()) VisitUserHomeDialog::ShowDialog(place_.userInfo);
  const std::string& clan = place_.GuildInfoData.guildid();
  if (GuildModule::IsInClan() && !clan.empty()) GuildCheckOutGuildDialog::ShowDialog(clan);
}

}  // namespace game
