/*
 * Draws one user's face and name, and draws them again when the dispatcher reports a new record.
 * Setup keeps a copy in user_, and FollowUser refers to that member, so the one subscription made
 * in Awake serves whichever user is set later.
 */
#include "game/guild/views/UserWidgets.h"

#include "game/guild/bridge/VMTransfer.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/socialsdk/SocialController.h"
#include "game/ui/general/Shine.h"

namespace game {

VIEW(UserHeadFrame, View)
WIDGET(UserNameText)

namespace {

// Calls `setup` with the new record whenever that of the widget's user has changed.
template <class Widget>
Subscription FollowUser(Widget& widget, const LocalUser& user) {
  // Both references point into the widget, so the subscription has to end with it. The callers
  // keep it in a member of the widget.
  return SocialController::Instance().socialSdkMsgDispatcher.onUserInfoUpdate.Subscribe(
      [&widget, &user](const EventUserInfoUpdate& event) {
        if (const LocalUser* changed = event.TryGetLocalUser(user.userID)) widget.Setup(LocalUser(*changed));
      });
}

}  // namespace

void UserHeadFrame::Awake() { subscriptions_ += FollowUser(*this, user_); }

void UserHeadFrame::Setup(const LocalUser& user) {
  user_ = user;
  headImg->sprite = FaceOf(user);
  // Hidden without an avf, so that a reused widget doesn't show the last user's frame.
  frameImg->object->SetActive(!user.avf.empty());
  ImageUtil::SetWebSpriteAuto(*frameImg, user.avf);
}

void UserHeadFrame::OnClickAvatarBoxEvent() const {
  if (!user_.IsSelf() && UserNumber(user_.userID) != 0)
    VisitUserHomeDialog::ShowDialog(VMTransfer::Transfer(user_));
}

void UserNameText::Awake() {
  changes_ += FollowUser(*this, user_);
  changes_ += GameManager::FriendsDataManager().RecommendPlayerTriger.Subscribe([this] { UpdateName(); });
}

void UserNameText::Setup(const LocalUser& user) {
  user_ = user;
  UpdateName();
}

// What the game server calls them goes before what the social server does.
void UserNameText::UpdateName() {
  // The signal of FriendsDataManager can come before Setup has named a user.
  if (user_.userID.empty()) return Set({});
  const Phrase name =
      GameManager::FriendsDataManager().GetNameByFriendId(user_.userID).value_or(user_.DisplayName());
  // The last second still counts: a bpTag of 1000 colours the name at server time 1000, but not at
  // 1001.
  const bool hasPass = user_.bpTag >= SocialSdk::Get().getServerTimestampFunc();
  Set(hasPass ? Phrase::Colored("#B5791C", name) : name);
}

}  // namespace game
