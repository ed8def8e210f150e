#include "game/social/visit/FriendUI.h"
#include "engine/animation/Tween.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/SocializePanel.h"
#include "game/net/Underway.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/TradeModule.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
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
#include "game/social/friends/OpenDeeds.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/social/visit/Islander.h"
#include "game/tasks/TaskTargets.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/general/ClearWay.h"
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
  addFriendBtn->onClick.Add([this] { OnClickAddFriendBtn(); });
  moreList->OpenBy(*moreBtn);
  deleteBtn->onClick.Add([this] { OnClickDeleteBtn(); });
  orderHelpBtn->onClick.Add([this] { JumpOrderHelpBuild(); });
  followBtn->onClick.Add(
      [this] { GameManager::FriendsDataManager().SendFansChengReq(userInfo_, FansActionType::Follow); });
  unFollowBtn->onClick.Add(
      [this] { GameManager::FriendsDataManager().SendFansChengReq(userInfo_, FansActionType::UnFollow); });
  likeBtn->onClick.Add([this] { Like(); });
  Listen<EventFriendRefrsh>([this] {
    ShowHost();
    UpdateFollowBtn();
    ShowErrands();
    UpdateFriendPoint();
  });
  Listen<RefreshTradingPanel>([this] { ShowErrands(); });
  Listen<ws::GetSocialNotifyListResp>([this] { ShowErrands(); });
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
  CancelInvokes();  // the next host may ask for nothing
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

// --- What a guest can do for the host ---

namespace {

int PlaceFor(int item) {
  const int maker = BuildingInfo::GetBuildIdByItemId(item);
  return GameManager::VisitHomeModule().GetSpecialBuild(maker) ? maker : VisitHomeModule::kHost;
}

// An order of the host's for which the guest has all that is missing: they hand over each good under a sign,
// at the place where the host would make it.
const ws::UserOrderInfo* OrderToFill() {
  for (const ws::UserOrderInfo* order : GameManager::OrderHelpModule().GetHelpOrderList(OrderType::Plane))
    if (StateOf(*order) == OrderCommonState::RequestedHelp &&
        GameManager::PlayerData().CheckItemsIsEnough(ToItemConfs(order->slots())))
      return order;
  return nullptr;
}

}  // namespace

void FriendUI::HandOver(int64_t order, int item) {
  if (std::exchange(orderInHand_, order) != order) handedOver_.clear();
  handedOver_.insert(item);
  const ws::UserOrderInfo* known = GameManager::OrderHelpModule().GetHelpOrderById(order);
  const std::vector<ItemConf> goods = known ? ToItemConfs(known->slots()) : std::vector<ItemConf>();
  if (known &&
      std::ranges::all_of(goods, [this](const ItemConf& good) { return handedOver_.contains(good.id); })) {
    orderInHand_ = 0;
    GameManager::OrderHelpModule().HelpHost(order, 0, goods);
  }
  ShowErrands();
}

std::vector<FriendUI::Errand> FriendUI::Errands(const std::vector<Intimacy::Deed>& today) {
  const std::string& id = userInfo_.userid();
  const TradeModule& market = GameManager::TradeModule();
  const std::vector<TradingOtherData> stall = market.GetTradingOtherData();
  const auto goods = std::ranges::find(stall, OtherTradingItemState::Purchasable, &TradingOtherData::state);
  const bool mayBuy = goods != stall.end() && !market.IsBuyLimitReached();
  const bool isSending = Underway::Has("friend.help.submit");
  const ws::UserOrderInfo* order = planeAsks_ && !isSending ? OrderToFill() : nullptr;
  const auto hasPlace = [](const ItemConf& good) {
    return GameManager::VisitHomeModule().GetSpecialBuild(PlaceFor(good.id)) != nullptr;
  };
  if (order && !std::ranges::all_of(ToItemConfs(order->slots()), hasPlace)) order = nullptr;
  using enum SocialNotifyType;
  std::vector<Errand> errands{
      {kFreightStation, HelpOrder, planeAsks_ && !isSending && !order, "crate"},
      {kHarbor, HelpOrder, harborAsks_, "crate"},
      {VisitHomeModule::kHost, SendGift, OpenDeeds::Has(SendGift, id), "gift",
       [id] { GameManager::FriendsDataManager().GiveGift(id); }},
      {int(SpecialBuildingUnitId::CityHall), LikeFarm, likeBtn->object->ActiveSelf(), "thumb_up",
       [this] { Like(); }},
      {kTradingPost, BuyItem, mayBuy, mayBuy ? ItemArt::GetItemSprite(goods->itemId) : ""},
  };
  if (order)
    for (const ItemConf& good : ToItemConfs(order->slots()))
      if (order->orderid() != orderInHand_ || !handedOver_.contains(good.id))
        errands.insert(errands.begin(),
                       {PlaceFor(good.id),
                        HelpOrder,
                        true,
                        ItemArt::GetItemSprite(good.id),
                        [this, id = order->orderid(), item = good.id] { HandOver(id, item); },
                        {good}});
  const auto ofToday = [&](const Errand& errand) {
    return std::ranges::find(today, errand.deed, &Intimacy::Deed::type);
  };
  std::erase_if(errands, [&](const Errand& errand) { return ofToday(errand) == today.end(); });
  for (Errand& errand : errands)
    if (const auto deed = ofToday(errand); !deed->isDone) errand.gain = deed->gain;
  std::ranges::stable_sort(errands, std::greater(), &Errand::gain);
  return errands;
}

void FriendUI::ShowErrands() {
  const std::string& id = userInfo_.userid();
  // Some deed has counted: which ones still do?
  if (friendship->Show(id) && friendship->object->ActiveSelf())
    GameManager::SocialRecordModule().PullIntimacyNotify(1, UserNumber(id), Intimacy::NotifyInfoTypeList());
  std::vector<Errand> errands = Errands(Intimacy::DeedsOfToday(id));
  together->object->SetActive(friendship->object->ActiveSelf());
  together->Show(userInfo_);
  orderHelpPos_.clear();
  BubbleModule& bubbles = GameManager::BubbleModule();
  const std::set<int> before = std::exchange(signed_, {});
  for (Errand& errand : errands) {
    // One thing after the other at each place.
    auto* sign = errand.waits && signed_.insert(errand.building).second
                     ? bubbles.SetOrderHelpBubble(errand.building, true)
                     : nullptr;
    if (!sign) continue;
    if (errand.act)
      errand.act = [this, sign = Ref(sign), act = std::move(errand.act)] {
        if (sign) DoErrand(*sign, act);
      };
    // A like has a button of its own.
    if (errand.deed != SocialNotifyType::LikeFarm)
      orderHelpPos_.push_back({sign->Target(), errand.deed, errand.taken.empty() ? errand.act : nullptr});
    sign->Show(errand.picture, errand.gain, std::move(errand.act), errand.taken);
  }
  for (const int building : before)
    if (!signed_.contains(building)) bubbles.SetOrderHelpBubble(building, false);
  NameNextWay();
}

void FriendUI::NameNextWay() {
  orderHelpBtn->object->SetActive(!orderHelpPos_.empty());
  if (!orderHelpPos_.empty())
    errandName->Set(Intimacy::NameOf(orderHelpPos_[jumpIndex_ % orderHelpPos_.size()].deed));
}

void FriendUI::SetOrderHelpBuildPos(bool planeIsOn, bool harborIsOn) {
  planeAsks_ = planeIsOn;
  harborAsks_ = harborIsOn;
  ShowErrands();
}

void FriendUI::JumpOrderHelpBuild() {
  if (orderHelpPos_.empty()) return;
  const NextErrand next = orderHelpPos_[jumpIndex_ % orderHelpPos_.size()];
  if (next.act) return next.act();
  ++jumpIndex_;
  TaskTargets::Show(next.place);
  NameNextWay();
}

void FriendUI::DoErrand(const BubbleOrderHelpTip& sign, const std::function<void()>& act) {
  constexpr float kOnArrival = 0.5f;  // its size
  ClearWay::Send(*sign.icon, avatarIcon->GetBox().OnScreen().Center(), kOnArrival);
  Celebration::Announce({.thing = sign.Target()});
  jumpIndex_ = 0;  // the button names the next one as soon as this is done
  act();
}

void FriendUI::Like() {
  if (!likeBtn->object->ActiveSelf()) return;
  FriendsDataManager::FriendLike(userInfo_.userid());
  Islander::Thank(userInfo_.userid());
  Intimacy::TellDeed(userInfo_.userid(),
                     LanguageHelper::Format("Social_notify_SelfLikeFarm", NicknameOf(userInfo_)), true);
  ++likeCount_;
  ShowLikes(true);
  Tween::PunchScale(likeNum->object, Vec3(0.3f), 0.4f);
  ShowErrands();
}

// --- Arriving ---

void FriendUI::TellVisit() {
  if (GameManager::FriendsDataManager().IsFriendById(userInfo_.userid()))
    Intimacy::TellDeed(userInfo_.userid(),
                       LanguageHelper::Format("Social_notify_SelfVisitFarm", NicknameOf(userInfo_)), true);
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
