/*
 * Shows another player's page, which arrives in two halves: the player and the clan are requested
 * separately, and both come back through the same event. The id in dialogContext says whose page
 * this is, and an answer for another id is dropped. The buttons don't wait for either half, since
 * they depend on what FriendsDataManager knows locally, and they are drawn again when friendships
 * change.
 */
#include "game/social/profile/VisitUserHomeDialog.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/SocializePanel.h"
#include "game/guild/clan/GuildCheckOutGuildDialog.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/SocialFwd.h"
#include "game/rules/SocialRules.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/friends/IntimacyDialog.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(VisitUserHomeDialog, UI::Dialog)

void VisitUserHomeDialog::ShowDialog(const ws::UserInfo& user) {
  // The player's own id is tested first, then system friends. A system friend who is chosen during
  // a visit to a friend opens nothing.
  VisitHomeModule& visit = GameManager::VisitHomeModule();
  if (user.userid() == Run::Get<GameManager>().MyUserId())
    UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo);
  else if (!GameManager::FriendsDataManager().CheckSystemFriend(UserNumber(user.userid())))
    UI::Show<VisitUserHomeDialog>(user);
  else if (!visit.IsVisitingFriend())
    visit.CallOnPerson(user);
}

void VisitUserHomeDialog::ShowStart() {
  // Listens before the requests go out. The event can carry either half, so each is tested by
  // itself.
  Listen<RefreshVisitUserHomePanelInfo>([this](const RefreshVisitUserHomePanelInfo& half) {
    if (half.VisitUserSelfInfo) ShowPlayer(*half.VisitUserSelfInfo);
    if (half.GuildInfo) ShowClan(*half.GuildInfo);
  });
  Listen<EventFriendRefrsh>([this] { ShowButtons(); });
  BindButtons();
  ShowButtons();
  card->object->SetActive(false);
  // The clan is emptied here because ShowClan returns early for a player without one, and nothing
  // later would clear the card.
  card->ShowClan("", {}, "");
  if (dialogContext.userid().empty()) return;
  VisitHomeModule::GetFriendBaseInfo(dialogContext.userid());
  VisitHomeModule::GetFriendUserInfo(dialogContext.userid());
}

void VisitUserHomeDialog::BindButtons() {
  visitBtn->onClick.Add([this] { GameManager::VisitHomeModule().CallOnPerson(dialogContext); });
  chatBtn->onClick.Add([this] { SocializePanel::ChatWith(dialogContext); });
  befriendBtn->onClick.Add([this] {
    // The button is turned off when the callback runs, not at the press. The page may be closed by
    // then, hence the Ref.
    GameManager::FriendsDataManager().AskForFriendship(dialogContext.userid(), [self = Ref(this)] {
      if (self) self->befriendBtn->interactable = false;
    });
  });
  moreList->OpenBy(*moreBtn);
  deleteBtn->onClick.Add([this] {
    // Holds its own copy of the id, so the player who was on the page when the question was asked
    // is the one removed. The removal goes ahead even if the page has gone; just the closing
    // depends on it.
    const auto part = [self = Ref(this), id = dialogContext.userid()] {
      GameManager::FriendsDataManager().DeleteFriend(id);
      Toast("friend_delete_toast");
      if (self) self->Close();
    };
    FriendTipsDialog::ShowDialog(FriendPageType::CurrentFriend, part);
  });
  followBtn->onClick.Add(
      [this] { GameManager::FriendsDataManager().SendFansChengReq(dialogContext, FansActionType::Follow); });
  unFollowBtn->onClick.Add([this] {
    GameManager::FriendsDataManager().SendFansChengReq(dialogContext, FansActionType::UnFollow);
  });
  intimacyBtn->onClick.Add([this] {
    // Copied before Close, so that opening the next dialog doesn't rely on this one's context.
    const std::string id = dialogContext.userid();
    Close();
    IntimacyDialog::ShowDialog(id);
  });
  inviteBtn->onClick.Add([this] {
    GuildModule::InviteToClan(dialogContext.userid());
    // Hidden at once, so that the same press can't be repeated. A later clan answer decides again
    // in ShowClan.
    inviteBtn->object->SetActive(false);
  });
  // Does nothing until ShowClan has stored a clan, so a player without one has no clan page to
  // open.
  card->clanBtn->onClick.Add([this] {
    if (!clanId_.empty()) GuildCheckOutGuildDialog::ShowDialog(clanId_);
  });
}

void VisitUserHomeDialog::ShowButtons() {
  const FriendsDataManager& friends = GameManager::FriendsDataManager();
  const std::string& id = dialogContext.userid();
  const bool isFriend = friends.IsFriendById(id);
  // IsFollowerById is true here when the player follows the other one: it hides the follow button
  // and shows the one to unfollow.
  const int intimacy = friends.GetIntimacyByFriendId(id);
  befriendBtn->object->SetActive(!isFriend);
  befriendBtn->SetInteractable(!friends.HasAsked(id), LanguageHelper::Text("friend_add_friend_toast"));
  deleteBtn->object->SetActive(isFriend);
  chatBtn->object->SetActive(isFriend);
  // The list has something to offer when there is a friendship to end or a player to unfollow.
  // Once neither holds, the button goes and its open bubble is closed with it.
  moreBtn->object->SetActive(isFriend || friends.IsFollowerById(id));
  if (!moreBtn->object->ActiveSelf()) moreList->CloseBubble();
  followBtn->object->SetActive(!friends.IsFollowerById(id));
  unFollowBtn->object->SetActive(friends.IsFollowerById(id));
  intimacyBtn->object->SetActive(isFriend && intimacy >= 1);
  intimacyIcon->sprite = Intimacy::GetIntimacyIcon(Intimacy::GetIntimacyConfByCount(intimacy));
}

void VisitUserHomeDialog::ShowPlayer(const ws::VisitUserSelfInfoResp& page) {
  // A bot of a league stands for a real player.
  if (std::to_string(page.botid()) == dialogContext.userid()) {
    // From here on the page belongs to the real player. If it was opened for id 9001 and the
    // answer has botid 9001 with user 52, the context becomes 52, and the check below lets the
    // same answer through.
    dialogContext = page.userinfo();
    // Asked again with the new id, because ShowStart asked for the bot and ShowClan drops answers
    // that don't match the context.
    VisitHomeModule::GetFriendUserInfo(dialogContext.userid());
    ShowButtons();
  }
  if (page.userinfo().userid() != dialogContext.userid()) return;
  loadingPanel->SetActive(false);
  card->object->SetActive(true);
  card->ShowPlayer(page);
}

void VisitUserHomeDialog::ShowClan(const sdk::UserInfo& user) {
  if (user.userid() != dialogContext.userid()) return;
  // An invitation needs all three: the other has no clan, the player's role may invite, and the
  // two are friends.
  inviteBtn->object->SetActive(!user.has_groupinfo() && GuildModule::May(RolePowerType::GroupInvite) &&
                               GameManager::FriendsDataManager().IsFriendById(user.userid()));
  if (!user.has_groupinfo()) return;
  clanId_ = user.groupinfo().groupid();
  card->ShowClan(
      user.groupinfo().groupname(),
      GuildModule::GetGuildMemberRoleLanguageKey(GroupConvert::ServerDataToLocal(user.opuser()).roleLevel),
      user.groupinfo().faceurl());
}

}  // namespace game
