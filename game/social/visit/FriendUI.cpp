#include "game/social/visit/FriendUI.h"
#include "engine/animation/Tween.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/SocializePanel.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/scene/hud/BasePanelUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/feed/MessageBoardDialog.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/tasks/TaskTargets.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(FriendUI, BasePanelUI)
VIEW(MsgBoardBubble, View)

void FriendUI::Start() {
  backBtn->onClick.Add([] { Forget(GameManager::VisitHomeModule().ExitPerson()); });
  btn_avatar->onClick.Add([this] { VisitUserHomeDialog::ShowDialog(userInfo_); });
  friendBtn->onClick.Add([] { FriendDialog::ShowDialog(FriendPageType::CurrentFriend, true); });
  chatBtn->onClick.Add(ChatHomeBtn::OnClickChatBtn);
  msgBoardBtn->onClick.Add(MessageBoardDialog::ShowDialog);
  giftBtn->onClick.Add([this] { GameManager::FriendsDataManager().GiveGift(userInfo_.userid()); });
  addFriendBtn->onClick.Add([this] { OnClickAddFriendBtn(); });
  moreList->OpenBy(*moreBtn);
  deleteBtn->onClick.Add([this] { OnClickDeleteBtn(); });
  orderHelpBtn->onClick.Add([this] { JumpOrderHelpBuild(); });
  followBtn->onClick.Add(
      [this] { GameManager::FriendsDataManager().SendFansChengReq(userInfo_, FansActionType::Follow); });
  unFollowBtn->onClick.Add(
      [this] { GameManager::FriendsDataManager().SendFansChengReq(userInfo_, FansActionType::UnFollow); });
  likeBtn->onClick.Add([this] {
    FriendsDataManager::FriendLike(userInfo_.userid());
    if (const Phrase gain = Intimacy::GainText(SocialNotifyType::LikeFarm, userInfo_.userid()); !gain.empty())
      EventTipMessage::ShowTipMessage(
          LanguageHelper::Format("Social_notify_SelfLikeFarm", NicknameOf(userInfo_)) + gain);
    ++likeCount_;
    ShowLikes(true);
    Tween::PunchScale(likeNum->object, Vec3(0.3f), 0.4f);
  });
  Listen<EventFriendRefrsh>([this] {
    ShowHost();
    UpdateFollowBtn();
    UpdateGains();
    UpdateFriendPoint();
  });
}

void FriendUI::SetFriendInfo(const ws::UserInfo& user, const ws::FriendLikeInfo& likes,
                             const ws::UserLevelInfo& level) {
  userInfo_ = user;
  jumpIndex_ = 0;
  likeCount_ = likes.likecount();
  ShowHost();
  levelText->Set(std::to_string(level.userlevel()));
  ShowLikes(likes.iflike());
  addFriendBtn->SetInteractable(!GameManager::FriendsDataManager().HasAsked(user.userid()),
                                LanguageHelper::Text("friend_add_friend_toast"));
  msgBoardBtn->object->SetActive(MsgBoardIsOpen());
  SetOrderHelpBuildPos(false, false);
}

void FriendUI::ShowHost() {
  avatarIcon->sprite = FaceOf(userInfo_);
  nameText->Set(NicknameOf(userInfo_));
}

void FriendUI::ShowUI(bool isFriend) {
  object->SetActive(isFriend);
  if (!isFriend) return;
  UpdateFollowBtn();
  UpdateGains();
  UpdateFriendPoint();
  room_.End();
  room_ += Run::Get<TheUI>().PopulationLevelAnim();
}

void FriendUI::Welcome() {
  shown_.Stop();
  Forget(SetMsgBoardBubble(shown_.Token()));
}

void FriendUI::OnDisable() {
  room_.End();
  shown_.Stop();
}

bool FriendUI::MsgBoardIsOpen() const {
  return GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::OrderHelp,
                                                             userInfo_.level()) &&
         !GameManager::VisitHomeModule().IsSystemVisit();
}

void FriendUI::ShowLikes(bool isLiked) {
  likeBtn->object->SetActive(!isLiked);
  likeCounter->SetActive(isLiked);
  likeNum->Set(std::to_string(likeCount_));
}

void FriendUI::UpdateFollowBtn() {
  const FriendsDataManager& friends = GameManager::FriendsDataManager();
  const std::string& id = userInfo_.userid();
  const bool isPlayer = !friends.CheckSystemFriend(UserNumber(id));
  followBtn->object->SetActive(isPlayer && !friends.IsFollowerById(id));
  unFollowBtn->object->SetActive(isPlayer && friends.IsFollowerById(id));
  addFriendBtn->object->SetActive(isPlayer && !friends.CheckIsCurFriend(id));
  moreBtn->object->SetActive(isPlayer && friends.CheckIsCurFriend(id));
  if (!moreBtn->object->ActiveSelf()) moreList->CloseBubble();
}

void FriendUI::UpdateGains() {
  const std::string& id = userInfo_.userid();
  for (const auto& [label, deed] : {std::pair{helpGain.Get(), SocialNotifyType::HelpOrder},
                                    {giftGain.Get(), SocialNotifyType::SendGift},
                                    {likeGain.Get(), SocialNotifyType::LikeFarm}}) {
    const int gain = Intimacy::GainBy(deed, id);
    label->object->SetActive(gain > 0);
    label->Set(fmt::format("+{}", gain));
  }
  const FriendsDataManager& friends = GameManager::FriendsDataManager();
  giftBtn->object->SetActive(friends.IsFriendById(id) && !friends.CheckSystemFriend(UserNumber(id)));
  giftBtn->SetInteractable(!friends.GetFriendItemDataById(id).SendLimitGift,
                           LanguageHelper::Text("gift_one_friend"));
}

void FriendUI::UpdateFriendPoint() {
  friendPoint->SetRedPointVisible(GameManager::FriendsDataManager().redPoint);
}

void FriendUI::OnClickAddFriendBtn() {
  GameManager::FriendsDataManager().AskForFriendship(userInfo_.userid(), [self = Ref(this)] {
    if (self) self->addFriendBtn->interactable = false;
  });
}

void FriendUI::OnClickDeleteBtn() {
  FriendTipsDialog::ShowDialog(FriendPageType::CurrentFriend, [id = userInfo_.userid()] {
    GameManager::FriendsDataManager().DeleteFriend(id);
    Forget(GameManager::VisitHomeModule().ExitPerson());
  });
}

// --- Help with orders ---

void FriendUI::SetOrderHelpBuildPos(bool planeIsOn, bool harborIsOn) {
  orderHelpPos_.clear();
  if (GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::OrderHelp)) {
    for (const auto& [isOn, unitId] : {std::pair{planeIsOn, kFreightStation}, {harborIsOn, kHarbor}}) {
      Object* building = GameManager::VisitHomeModule().GetSpecialBuild(unitId);
      if (isOn && building) orderHelpPos_.emplace_back(building);
    }
  }
  orderHelpBtn->object->SetActive(!orderHelpPos_.empty());
}

void FriendUI::JumpOrderHelpBuild() {
  if (orderHelpPos_.empty()) return;
  const Ref<Object> building = orderHelpPos_[jumpIndex_++ % orderHelpPos_.size()];
  TaskTargets::Show(building, false, [building] { TaskTargets::Tap(building); });
}

// --- Arriving ---

// The server alone knows whether it counts: who has just been there was hardly away.
void FriendUI::TellVisit() const {
  FriendsDataManager& friends = GameManager::FriendsDataManager();
  const std::string id = userInfo_.userid();
  if (!friends.IsFriendById(id)) return;
  friends.AddUserInfoTrigger([id, host = NicknameOf(userInfo_), before = friends.GetIntimacyByFriendId(id)] {
    if (GameManager::FriendsDataManager().GetIntimacyByFriendId(id) > before)
      EventTipMessage::ShowTipMessage(LanguageHelper::Format("Social_notify_SelfVisitFarm", host) +
                                      Intimacy::GainText(SocialNotifyType::VisitFarm, id));
  });
  friends.QueryUserInfosForType({id}, QueryUserInfoType::friendInfo);
}

Task<> FriendUI::SetMsgBoardBubble(std::stop_token stop) {
  co_await Delay(1, stop);
  // Bubbles lie over the clouds, and a large island takes longer than that.
  while (Run::Get<TheUI>().GetCloudUI().IsCovering()) co_await NextFrame(stop);
  TellVisit();
  const std::vector<ws::MsgInfo>& posts =
      GameManager::SocialMessageBoardModule().GetVisitMsgOrDefault(userInfo_.userid());
  const bool isFree = GameManager::UIModule().IsIslandInFront() && !Run::Get<TheUI>().IsChatOpen();
  if (posts.empty() || !msgBoardBtn->object->Active() || !isFree) co_return;
  CommonBaseBubble::Open<MsgBoardBubble>(*msgBoardBtn->object, posts.front());
}

void MsgBoardBubble::SetBubbleData(const ws::MsgInfo& post) {
  nickName->Set(NicknameOf(post.sender()));
  content->Set(post.content());
  icon->sprite = FaceOf(post.sender());
}

}  // namespace game
