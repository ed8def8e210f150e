/*
 * Collects what a guest can do for the host, hangs a sign over each place where something waits,
 * and leads one button through those signs. Show rebuilds everything from Find, so signed_ and
 * ways_ match the latest state. Tapping a sign runs Do for errands that have an act of their own,
 * and the button raises that same click. next_ counts on through ways_ and wraps around; finishing
 * an errand sets it back to the most rewarding one.
 */
#include "game/social/visit/GuestErrands.h"

#include "engine/core/Run.h"
#include "game/net/Underway.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/TradeModule.h"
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

FriendUI& GuestErrands::Panel() const { return *object->Get<FriendUI>(); }

std::vector<GuestErrands::Errand> GuestErrands::Find() {
  const std::string& id = Panel().Host().userid();
  const std::vector<Intimacy::Deed> today = Intimacy::DeedsOfToday(id);
  const TradeModule& market = GameManager::TradeModule();
  const std::vector<TradingOtherData> stall = market.GetTradingOtherData();
  // The first offer still for sale. goods points into stall and may be its end, so it is read
  // further down only under mayBuy.
  const auto goods = std::ranges::find(stall, OtherTradingItemState::Purchasable, &TradingOtherData::state);
  const bool mayBuy = goods != stall.end() && !market.IsBuyLimitReached();
  const bool isSending = Underway::Has("friend.help.submit");
  const ws::UserOrderInfo* order = GameManager::OrderHelpModule().OrderToHelpWith();
  using enum SocialNotifyType;
  std::vector<Errand> errands{
      {.building = kFreightStation,
       .deed = HelpOrder,
       .waits = asksForPlane && !isSending,
       .picture = "crate",
       .goods = order ? ToItemConfs(order->slots()) : std::vector<ItemConf>(),
       .canBeDone = order != nullptr},
      {.building = kHarbor,
       .deed = HelpOrder,
       .waits = asksForShip,
       .picture = "crate",
       .goods = GameManager::OrderHelpModule().CrateToHelpWith()},
      {VisitHomeModule::kHost, SendGift, OpenDeeds::Has(SendGift, id), "gift",
       [id] { GameManager::FriendsDataManager().GiveGift(id); }},
      {int(SpecialBuildingUnitId::CityHall), LikeFarm, Panel().likeBtn->object->ActiveSelf(), "thumb_up",
       [this] { Panel().Like(); }},
  };
  if (mayBuy)
    errands.push_back({.building = kTradingPost,
                       .deed = BuyItem,
                       .waits = true,
                       .picture = ItemArt::GetItemSprite(goods->itemId),
                       .goods = {{goods->itemId, goods->sellSum}}});
  // What no longer counts today is dropped whether it waits or not, before gains are worked out
  // and sorted.
  std::erase_if(errands, [&](const Errand& errand) {
    return std::ranges::count(today, errand.deed, &Intimacy::Deed::type) == 0;
  });
  for (Errand& errand : errands) errand.gain = Intimacy::GainBy(errand.deed, id, errand.goods);
  // Equal gains keep the order of the list above: 5, 8, 5 becomes 8, 5, 5 with the earlier 5 still
  // ahead. The order matters in Show, where the first waiting errand of a building gets its sign.
  std::ranges::stable_sort(errands, std::greater(), &Errand::gain);
  return errands;
}

void GuestErrands::Show() {
  std::vector<Errand> errands = Find();
  ways_.clear();
  BubbleModule& bubbles = GameManager::BubbleModule();
  // The former set is kept to take down signs that have no successor: with {1, 2} before and {2,
  // 3} now, building 1 loses its sign at the end.
  const std::set<int> before = std::exchange(signed_, {});
  for (Errand& errand : errands) {
    // One thing after the other at each place.
    auto* sign = errand.waits && signed_.insert(errand.building).second
                     ? bubbles.SetOrderHelpBubble(errand.building, true)
                     : nullptr;
    if (!sign) continue;
    // An errand without an act stays null here, so that the sign can tell the two kinds apart.
    if (errand.act)
      errand.act = [this, sign = Ref(sign), act = std::move(errand.act)] {
        if (sign) Do(*sign, act);
      };
    // A like has a button of its own.
    if (errand.canBeDone && errand.deed != SocialNotifyType::LikeFarm) ways_.push_back({sign, errand.deed});
    sign->Show(errand.picture, errand.gain, std::move(errand.act));
  }
  for (const int building : before)
    if (!signed_.contains(building)) bubbles.SetOrderHelpBubble(building, false);
  NameNext();
}

void GuestErrands::NameNext() {
  // Next divides by the size of ways_, so emptiness is tested before it is called.
  Panel().orderHelpBtn->object->SetActive(!ways_.empty());
  if (!ways_.empty()) Panel().errandName->Set(Intimacy::NameOf(Next().deed));
}

void GuestErrands::JumpOrderHelpBuild() {
  if (ways_.empty()) return;
  const Ref<BubbleOrderHelpTip> sign = Next().sign;
  // A present is given from anywhere.
  if (sign && Next().deed != SocialNotifyType::SendGift) TaskTargets::Show(sign->Target());
  // Moved on before the click, because the click may run Do, whose StartOver must have the last
  // word; the other way round, the button would skip the best errand.
  ++next_;
  if (sign) sign->onClickBtn->onClick.Raise();
  NameNext();
}

void GuestErrands::Do(const BubbleOrderHelpTip& sign, const std::function<void()>& act) {
  constexpr float kOnArrival = 0.5f;  // its size
  ClearWay::Send(*sign.icon, *Panel().avatarIcon->object, kOnArrival);
  Celebration::Announce({.thing = sign.Target()});
  StartOver();  // the button names the next one as soon as this is done
  act();
}

}  // namespace game
