/*
 * Fills the card of one player from the local stores and binds its buttons. UpdateInfoContext
 * copies the record into user_ and repaints the card, the clan by ShowClan. It runs at the start,
 * when a query for this user is answered, and when the dispatcher reports a change of them. The
 * buttons read user_ at the tap, so they act on the latest record.
 */
#include "game/guild/views/PlayerInfoDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/guild/chat/ChatField.h"
#include "game/guild/views/CommonMsgDialog.h"
#include "game/protocol/Social.h"
#include "game/rules/ChatConst.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/profile/ProfileEditors.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/groups/GroupRoleUtil.h"
#include "game/socialsdk/users/User.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(PlayerInfoDialog, UI::Dialog)

namespace {

void Copy(const std::string& text) {
  // The notice depends on what the copying function returns, so a failed copy stays silent.
  if (SocialSdk::Get().copyToClipboardFunc(text)) Toast("copy_success");
}

}  // namespace

void PlayerInfoDialog::ShowStart() {
  if (dialogContext.UserID.empty()) return Close();
  // What is known locally is shown at once, and the server's answer repaints it. The subscription
  // is made before the query, so that an early answer isn't missed.
  UpdateInfoContext();
  subscriptions_ +=
      SocialSdk::UserMod().listener.onUserInfoQuery.Subscribe([this](const sdk::UserInfo& told) {
        if (told.userid() == user_.userID) UpdateInfoContext();
      });
  if (!user_.IsSelf()) SocialSdk::UserMod().QueryUserInfo(user_.userID);

  idBtn->onClick.Add([this] { Copy(user_.userID); });
  clanName->onClick.Add([this] { Copy(clanName->text); });
  befriendBtn->onClick.Add([this] {
    // The callback can come after the card has gone. The Ref is null then, and nothing is closed.
    GameManager::FriendsDataManager().AskForFriendship(user_.userID, [self = Ref(this)] {
      if (self) self->Close();
    });
  });
  chatBtn->onClick.Add([this] {
    // Copied before Close, as user_ belongs to the window that is going.
    const LocalUser partner = user_;
    Close();
    ChatDialog::ShowDialog(partner.DisplayName(), partner.userID, "", ChatConst::SingleChatType);
  });
  deleteBtn->onClick.Add([this] {
    // The id is held by value, so a confirmed deletion goes through even if the card was closed
    // under the question. Only closing the card needs it to be still there.
    CommonMsgDialog::Ask(LanguageHelper::Text("delete_friend_msg"), [self = Ref(this), id = user_.userID] {
      GameManager::FriendsDataManager().DeleteFriend(id);
      if (self) self->Close();
    });
  });
  visitBtn->onClick.Add([this] { VisitUserHomeDialog::ShowDialog(VMTransfer::Transfer(user_)); });
  renameBtn->onClick.Add([this] { SetNameDialog::ShowDialog(user_.nickname); });
  avatarBtn->onClick.Add([this] { SetAvatarDialog::ShowDialog(user_.faceURL); });
  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onUserInfoUpdate.Subscribe(
      [this](const EventUserInfoUpdate& event) {
        if (event.TryGetLocalUser(user_.userID)) UpdateInfoContext();
      });
}

void PlayerInfoDialog::UpdateInfoContext() {
  user_ = UserDB::GetUserInfo(dialogContext.UserID);
  // The player themselves is tested first, so their own card never reaches the test for friends.
  relation->SetCurrentState(user_.IsSelf()                     ? "Own"
                            : FriendDB::IsFriend(user_.userID) ? "Friend"
                                                               : "Stranger");
  befriendBtn->SetInteractable(!GameManager::FriendsDataManager().HasAsked(user_.userID),
                               LanguageHelper::Text("friend_add_friend_toast"));
  playerView->Setup(user_);
  userName->Set(user_.DisplayName());
  idBtn->text = "ID:" + user_.userID;
  ShowClan();
}

void PlayerInfoDialog::ShowClan() {
  const std::string clanId = UserDBCache::GetUserInfoEx(user_.userID).value_or(LocalUserEx()).clanID;
  const auto clan = GuildModule::GetGroupInfo(clanId);
  // Roles in the player's own clan come from ClanHandler, those in other clans from GroupDB.
  // Either may have none.
  const auto role = clanId == GuildModule::GroupID() ? ClanHandler::GetMemberRoleData(user_.userID)
                                                     : GroupDB::GetGroupRole(clanId, user_.userID);
  clanIcon->object->SetActive(clan.has_value());
  clanName->object->SetActive(clan.has_value());
  noClan->SetActive(!clan);
  // Set before the return below, so that a repaint for somebody who has left their clan clears the
  // old role. The icon and the name are hidden instead.
  roleName->Set(clan && role ? GroupRoleUtil::GetRoleName(*role) : Phrase());
  if (!clan) return;
  clanIcon->SetGuildAvatar(clan->faceURL);
  clanName->text = clan->groupName;
}

}  // namespace game
