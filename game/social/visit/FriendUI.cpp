/*
 * Runs the screen over a visited island. Start wires the buttons, SetFriendInfo fills in the host,
 * ShowUI shows or hides the whole, and Welcome starts the part that waits for the clouds to clear.
 * The handlers read userInfo_ when they are pressed, so the same buttons serve one host after
 * another. What must not outlast the visit is held in room_ and shown_, and OnDisable ends both.
 */
#include "game/social/visit/FriendUI.h"
#include "engine/animation/Tween.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/SocializePanel.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/TradeModule.h"
#include "game/player/CommonItems.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/SocialRules.h"
#include "game/scene/hud/BasePanelUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/feed/MessageBoardDialog.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/social/visit/Islander.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(FriendUI, BasePanelUI)
VIEW(MsgBoardBubble, View)

void FriendUI::Start() {
  // Leaving is a task that runs on by itself; the button doesn't wait for it.
  backBtn->onClick.Add([] { Forget(GameManager::VisitHomeModule().ExitPerson()); });
  btn_avatar->onClick.Add([this] { VisitUserHomeDialog::ShowDialog(userInfo_); });
  friendBtn->onClick.Add([] { FriendDialog::ShowDialog(FriendPageType::CurrentFriend, true); });
  chatBtn->onClick.Add(ChatHomeBtn::OnClickChatBtn);
  msgBoardBtn->onClick.Add(MessageBoardDialog::ShowDialog);
  addFriendBtn->onClick.Add([this] { OnClickAddFriendBtn(); });
  moreList->OpenBy(*moreBtn);
  deleteBtn->onClick.Add([this] { OnClickDeleteBtn(); });
  orderHelpBtn->onClick.Add([this] { Errands().JumpOrderHelpBuild(); });
  followBtn->onClick.Add(
      [this] { GameManager::FriendsDataManager().SendFansChengReq(userInfo_, FansActionType::Follow); });
  unFollowBtn->onClick.Add(
      [this] { GameManager::FriendsDataManager().SendFansChengReq(userInfo_, FansActionType::UnFollow); });
  likeBtn->onClick.Add([this] { Like(); });
  friendPoint->Follow(
      [] { return Waiting{.toCollect = GameManager::FriendsDataManager().redPoint, .isDot = true}; });
  // Any change among friends may touch the host's name, the follow and friend buttons, or what can
  // still be done here, so all three are drawn again.
  Listen<EventFriendRefrsh>([this] {
    ShowHost();
    UpdateFollowBtn();
    ShowErrands();
  });
  Listen<RefreshTradingPanel>([this] { ShowErrands(); });
  Listen<OrderHelpPanelChange>([this] { ShowErrands(); });
  Listen<ws::GetSocialNotifyListResp>([this] { ShowErrands(); });
}

void FriendUI::SetFriendInfo(const ws::UserInfo& user, const ws::FriendLikeInfo& likes,
                             const ws::UserLevelInfo& level) {
  // Must be stored first: the methods called below read the host from it. For the same reason
  // likeCount_ is set before ShowLikes prints it.
  userInfo_ = user;
  Errands().StartOver();
  likeCount_ = likes.likecount();
  ShowHost();
  levelText->Set(std::to_string(level.userlevel()));
  ShowLikes(likes.iflike());
  // Sets the button anew for this host, since a request to the one before may have left it turned
  // off.
  addFriendBtn->SetInteractable(!GameManager::FriendsDataManager().HasAsked(user.userid()),
                                LanguageHelper::Text("friend_add_friend_toast"));
  msgBoardBtn->object->SetActive(MsgBoardIsOpen());
  ShowErrands();
}

void FriendUI::ShowHost() {
  avatarIcon->sprite = FaceOf(userInfo_);
  nameText->Set(NicknameOf(userInfo_));
}

void FriendUI::ShowUI(bool isFriend) {
  object->SetActive(isFriend);
  if (!isFriend) return;
  UpdateFollowBtn();
  // Ends what an earlier call began before starting it again, so two calls in a row don't hold it
  // twice. When the screen is hidden, this is left to OnDisable.
  room_.End();
  room_ += Run::Get<TheUI>().PopulationLevelAnim();
}

void FriendUI::Welcome() {
  // Stops an arrival that is still waiting, so that calling this again doesn't tell of two visits
  // or open two bubbles.
  shown_.Stop();
  Forget(SetMsgBoardBubble(shown_.Token()));
}

void FriendUI::OnDisable() {
  room_.End();
  // A guest who leaves before the clouds clear gets no bubble for an island they have already
  // left.
  shown_.Stop();
  CancelInvokes();  // the next host may ask for nothing
}

bool FriendUI::MsgBoardIsOpen() const {
  // Goes by the host's level, not the player's own. The islands of system visits have no board at
  // all.
  return GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::OrderHelp,
                                                             userInfo_.level()) &&
         !GameManager::VisitHomeModule().IsSystemVisit();
}

// The button and the counter take turns: one is shown exactly when the other is hidden.
void FriendUI::ShowLikes(bool isLiked) {
  likeBtn->object->SetActive(!isLiked);
  likeCounter->SetActive(isLiked);
  likeNum->Set(std::to_string(likeCount_));
}

void FriendUI::UpdateFollowBtn() {
  const FriendsDataManager& friends = GameManager::FriendsDataManager();
  const std::string& id = userInfo_.userid();
  // A system friend can't be followed, befriended or removed, so all four buttons are hidden for
  // one. For a player, either the button to befriend or the one for more is shown, never both.
  const bool isPlayer = !friends.CheckSystemFriend(UserNumber(id));
  followBtn->object->SetActive(isPlayer && !friends.IsFollowerById(id));
  unFollowBtn->object->SetActive(isPlayer && friends.IsFollowerById(id));
  addFriendBtn->object->SetActive(isPlayer && !friends.CheckIsCurFriend(id));
  moreBtn->object->SetActive(isPlayer && friends.CheckIsCurFriend(id));
  if (!moreBtn->object->ActiveSelf()) moreList->CloseBubble();
}

void FriendUI::OnClickAddFriendBtn() {
  GameManager::FriendsDataManager().AskForFriendship(userInfo_.userid(), [self = Ref(this)] {
    // The screen may be gone when the callback runs, so it is reached through a Ref.
    if (self) self->addFriendBtn->interactable = false;
  });
}

void FriendUI::OnClickDeleteBtn() {
  // The id is copied when the question is asked, so the answer can't remove a different host.
  // Agreeing also ends the visit.
  FriendTipsDialog::ShowDialog(FriendPageType::CurrentFriend, [id = userInfo_.userid()] {
    GameManager::FriendsDataManager().DeleteFriend(id);
    Forget(GameManager::VisitHomeModule().ExitPerson());
  });
}

// --- What a guest can do for the host ---

void FriendUI::ShowErrands() {
  const std::string& id = userInfo_.userid();
  // Some deed has counted: which ones still do?
  if (friendship->Show(id) && friendship->object->ActiveSelf())
    GameManager::SocialRecordModule().PullIntimacyNotify(1, UserNumber(id), Intimacy::NotifyInfoTypeList());
  // Takes over whether the meter is shown, so it has to come after friendship->Show above.
  together->object->SetActive(friendship->object->ActiveSelf());
  together->Show(userInfo_);
  Errands().Show();
}

void FriendUI::SetOrderHelpBuildPos(bool planeIsOn, bool harborIsOn) {
  // Both flags are set before the redraw, so the errands are shown once with the new pair.
  Errands().asksForPlane = planeIsOn;
  Errands().asksForShip = harborIsOn;
  ShowErrands();
}

void FriendUI::Like() {
  // ShowLikes(true) hides this button, so a second call stops here and the like is neither sent
  // nor counted twice.
  if (!likeBtn->object->ActiveSelf()) return;
  FriendsDataManager::FriendLike(userInfo_.userid());
  Islander::Thank(userInfo_.userid());
  Intimacy::TellDeed(userInfo_.userid(),
                     LanguageHelper::Format("Social_notify_SelfLikeFarm", NicknameOf(userInfo_)), true);
  // Counted here without waiting for an answer: a host with 41 likes shows 42 at once.
  ++likeCount_;
  ShowLikes(true);
  Tween::PunchScale(likeNum->object, Vec3(0.3f), 0.4f);
  ShowErrands();
}

// --- Arriving ---

void FriendUI::TellVisit() {
  // A visit is told as a deed just for friends; a stranger's island can be visited without it.
  if (GameManager::FriendsDataManager().IsFriendById(userInfo_.userid()))
    Intimacy::TellDeed(userInfo_.userid(),
                       LanguageHelper::Format("Social_notify_SelfVisitFarm", NicknameOf(userInfo_)), true);
}

Task<> FriendUI::SetMsgBoardBubble(std::stop_token stop) {
  // Both waits take the stop token, so leaving the island also ends the task while it is still
  // waiting.
  co_await Delay(1, stop);
  // Bubbles lie over the clouds, and a large island takes longer than that.
  while (Run::Get<TheUI>().GetCloudUI().IsCovering()) co_await NextFrame(stop);
  // Comes before the tests for the bubble, so the visit counts even when there is no post to show
  // or the guest is busy.
  TellVisit();
  // Fetched after the waits, so it holds the posts known by now, and the reference isn't kept
  // across a pause in which the list could change.
  const std::vector<ws::MsgInfo>& posts =
      GameManager::SocialMessageBoardModule().GetVisitMsgOrDefault(userInfo_.userid());
  // Also judged after the waits: a guest who has opened the chat or another screen meanwhile isn't
  // interrupted.
  const bool isFree = GameManager::UIModule().IsIslandInFront() && !Run::Get<TheUI>().IsChatOpen();
  if (posts.empty() || !msgBoardBtn->object->Active() || !isFree) co_return;
  CommonBaseBubble::Open<MsgBoardBubble>(*msgBoardBtn->object, posts.front());
}

void MsgBoardBubble::SetBubbleData(const ws::MsgInfo& post) {
  // Name and face are those of the post's sender, who need not be the host.
  nickName->Set(NicknameOf(post.sender()));
  content->Set(post.content());
  icon->sprite = FaceOf(post.sender());
}

}  // namespace game
