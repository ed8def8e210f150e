#include "game/social/visit/GuestErrands.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "game/net/Underway.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/TradeModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/friends/OpenDeeds.h"
#include "game/social/visit/FriendUI.h"
#include "game/tasks/TaskTargets.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/general/ClearWay.h"

namespace game {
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

FriendUI& GuestErrands::Panel() const { return *object->Get<FriendUI>(); }

void GuestErrands::HandOver(int64_t order, int item) {
  if (std::exchange(orderInHand_, order) != order) handedOver_.clear();
  handedOver_.insert(item);
  const ws::UserOrderInfo* known = GameManager::OrderHelpModule().GetHelpOrderById(order);
  const std::vector<ItemConf> goods = known ? ToItemConfs(known->slots()) : std::vector<ItemConf>();
  if (known &&
      std::ranges::all_of(goods, [this](const ItemConf& good) { return handedOver_.contains(good.id); })) {
    orderInHand_ = 0;
    GameManager::OrderHelpModule().HelpHost(order, 0, goods);
  }
  Show();
}

std::vector<GuestErrands::Errand> GuestErrands::Find() {
  const std::string& id = Panel().Host().userid();
  const std::vector<Intimacy::Deed> today = Intimacy::DeedsOfToday(id);
  const TradeModule& market = GameManager::TradeModule();
  const std::vector<TradingOtherData> stall = market.GetTradingOtherData();
  const auto goods = std::ranges::find(stall, OtherTradingItemState::Purchasable, &TradingOtherData::state);
  const bool mayBuy = goods != stall.end() && !market.IsBuyLimitReached();
  const bool isSending = Underway::Has("friend.help.submit");
  const ws::UserOrderInfo* order = asksForPlane && !isSending ? OrderToFill() : nullptr;
  const auto hasPlace = [](const ItemConf& good) {
    return GameManager::VisitHomeModule().GetSpecialBuild(PlaceFor(good.id)) != nullptr;
  };
  if (order && !std::ranges::all_of(ToItemConfs(order->slots()), hasPlace)) order = nullptr;
  using enum SocialNotifyType;
  std::vector<Errand> errands{
      {kFreightStation, HelpOrder, asksForPlane && !isSending && !order, "crate"},
      {kHarbor, HelpOrder, asksForShip, "crate"},
      {VisitHomeModule::kHost, SendGift, OpenDeeds::Has(SendGift, id), "gift",
       [id] { GameManager::FriendsDataManager().GiveGift(id); }},
      {int(SpecialBuildingUnitId::CityHall), LikeFarm, Panel().likeBtn->object->ActiveSelf(), "thumb_up",
       [this] { Panel().Like(); }},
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

void GuestErrands::Show() {
  std::vector<Errand> errands = Find();
  ways_.clear();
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
        if (sign) Do(*sign, act);
      };
    // A like has a button of its own.
    if (errand.deed != SocialNotifyType::LikeFarm)
      ways_.push_back({sign->Target(), errand.deed, errand.taken.empty() ? errand.act : nullptr});
    sign->Show(errand.picture, errand.gain, std::move(errand.act), errand.taken);
  }
  for (const int building : before)
    if (!signed_.contains(building)) bubbles.SetOrderHelpBubble(building, false);
  NameNext();
}

void GuestErrands::NameNext() {
  Panel().orderHelpBtn->object->SetActive(!ways_.empty());
  if (!ways_.empty()) Panel().errandName->Set(Intimacy::NameOf(Next().deed));
}

void GuestErrands::JumpOrderHelpBuild() {
  if (ways_.empty()) return;
  if (const std::function<void()> act = Next().act) return act();
  TaskTargets::Show(Next().place);
  // Else the button would seem dead to whoever is there already.
  if (const auto* sign = GameManager::BubbleModule().Get<BubbleOrderHelpTip>(*Next().place))
    Tween::PunchScale(sign->icon->object, Vec3(0.3f), 0.4f);
  ++next_;
  NameNext();
}

void GuestErrands::Do(const BubbleOrderHelpTip& sign, const std::function<void()>& act) {
  constexpr float kOnArrival = 0.5f;  // its size
  ClearWay::Send(*sign.icon, Panel().avatarIcon->GetBox().OnScreen().Center(), kOnArrival);
  Celebration::Announce({.thing = sign.Target()});
  StartOver();  // the button names the next one as soon as this is done
  act();
}

}  // namespace game
