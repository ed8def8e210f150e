/*
 * Shows one crate of a ship's order and handles taps on it. SetSlotData takes a copy of the slot,
 * and ShowSlotInfo draws everything from that copy. A tap on an offered crate opens the bubble,
 * and OnStowageClick then gets missing goods through OrderShortfall before the crate is filled.
 * The player's own crates also take a tap to thank a friend who has loaded one. IsOffered, which
 * each subclass answers from the slot's state, decides what can be loaded.
 */
#include "game/orders/TrainSlotBase.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/ItemCells.h"
#include "game/orders/HarborSlotBubble.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderShortfall.h"
#include "game/orders/Orders.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/social/SocialViews.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(TrainSlotSelf, View)
VIEW(TrainSlotOther, View)

// --- Any crate ---

void TrainSlotBase::SetSlotData(const ws::UserOrderInfo& ship, int index) {
  orderId_ = ship.orderid();
  indexSlot_ = index;
  slot_ = ship.slots(index);
  // The list of rewards may be shorter than that of the slots; a crate beyond its end gets an
  // empty reward.
  placeReward_ = index < ship.placerewardslot_size() ? ToItemConf(ship.placerewardslot(index)) : ItemConf();
  button->onClick.Set([this] { OnClickItem(); });
  box->onCall.Set([this](const std::string&) { ShowSlotInfo(); });  // the lid falls
  // While the goods are still falling in, the old look stays, and the animation's call draws the
  // new data.
  if (box->Playing() != "putinto") ShowSlotInfo();
}

void TrainSlotBase::ShowSlotInfo() {
  const OrderHelpState help = HelpStateOf(slot_);
  const bool isLoaded = IsFilled(StateOf(slot_));
  // A loaded crate counts as full whatever the player still owns: one that takes 5 shows 5 of 5,
  // even with none left in store.
  const int need = slot_.itemnum(),
            held = isLoaded ? need : GameManager::PlayerData().GetItemNum(slot_.itemid());
  const bool canLoad = IsOffered() && held >= need;
  // The first match wins, so a crate that a friend has filled looks helped and not merely loaded.
  look->SetCurrentState(help >= OrderHelpState::ReapHelp ? "Helped"
                        : isLoaded                       ? "Loaded"
                        : canLoad                        ? "Enough"
                                                         : "Open");
  requestTag->SetActive(help == OrderHelpState::RequestedHelp);
  itemIcon->sprite = ItemArt::GetItemSprite(slot_.itemid());
  // A need of 3 shows the first three icons; a need of 8 shows all five, and only the number tells
  // the rest.
  for (int i = 0; i < std::ssize(unitIcons); ++i) {
    unitIcons[size_t(i)]->sprite = itemIcon->sprite;
    unitIcons[size_t(i)]->object->SetActive(i < need);
  }
  numberText->Set(HeldOfNeeded(held, need));
  if (placeReward_.num > 0) rewardIcon->sprite = ItemArt::GetItemSprite(placeReward_.id);
  rewardText->Set(std::to_string(placeReward_.num));
  avatarIcon->sprite = FaceOf(slot_.userinfo());
  personNameText->Set(NicknameOf(slot_.userinfo()));
  if (canLoad && GameManager::TaskModule().IsTask(0)) Invoke(0.1f, [this] { TaskJumpArrow(); });
}

void TrainSlotBase::ShowLoaded() {
  // The state changes before the animation starts, so that its call already finds the crate
  // loaded.
  Load();
  box->Play("putinto");
}

// A task has led the player here: the first crate that they can load opens.
void TrainSlotBase::TaskJumpArrow() {
  TaskModule& tasks = GameManager::TaskModule();
  // Asked again after the delay, since another crate may have answered the task in the meantime.
  if (!tasks.IsTask(0)) return;
  OnClickItem();
  tasks.EndLeading();
}

void TrainSlotBase::OnClickItem() {
  if (IsOffered())
    HarborSlotBubble::Open(*object, *this,
                           {ToItemConf(slot_), orderId_, indexSlot_, HarborStowageState(slot_.state())});
}

// --- The player's own ---

void TrainSlotSelf::ShowSlotInfo() {
  TrainSlotBase::ShowSlotInfo();
  mailTag->object->SetActive(StateOf(slot_) == OrderCommonState::ReapHelp);
  mailTag->onClick.Set([this] { OnThankfulMail(); });
}

void TrainSlotSelf::OnClickItem() {
  // A filled crate can't be loaded, so the tap can only mean thanks; OnThankfulMail ignores it
  // unless a friend's help waits for them.
  if (!IsOffered()) return OnThankfulMail();
  TrainSlotBase::OnClickItem();
  GameManager::GuideModule().PlayNextGuide();
}

void TrainSlotSelf::OnStowageClick() {
  const ws::UserOrderInfo* ship = GameManager::OrderManager().GetOrderById(orderId_);
  // The purchase may outlast this view, so the callback holds a reference that it tests before
  // use.
  const auto send = [self = Ref(this)] {
    if (self) self->SendTrainSlot();
  };
  // When the order is gone, an empty function is passed and there is no way to ask friends.
  OrderShortfall::BuyFirst(
      {ToItemConf(slot_)}, send,
      ship ? GameManager::OrderHelpModule().WayToAsk(*ship, indexSlot_) : std::function<void()>());
}

void TrainSlotSelf::SendTrainSlot() {
  if (!IsOffered()) return;  // a friend was faster
  ShowLoaded();
  GameManager::OrderManager().OrderSlotPlace(orderId_, indexSlot_, true, object);
  onFilled.Raise();
}

void TrainSlotSelf::DealWithAskHelpUpdateLocalData() {
  // The order may have gone or have fewer slots by now; then the crate keeps what it shows.
  if (const ws::UserOrderInfo* ship = GameManager::OrderManager().GetOrderById(orderId_);
      ship && indexSlot_ < ship->slots_size())
    SetSlotData(*ship, indexSlot_);
}

void TrainSlotSelf::OnThankfulMail() {
  if (StateOf(slot_) != OrderCommonState::ReapHelp) return;
  EventTipMessage::ShowTipMessage(
      LanguageHelper::Format("order_help_send_thank_letter_tip", NicknameOf(slot_.userinfo())));
  // Also takes the slot out of ReapHelp, so a second tap sends no second gift.
  ShowLoaded();
  GameManager::OrderHelpModule().SendHelpFriendSendGift(orderId_, indexSlot_, OrderType::Train);
  onFilled.Raise();
}

// --- A friend's ---

void TrainSlotOther::OnStowageClick() {
  // The goods come from the helper's own store, and HelpHost reports them for the host's order. As
  // above, the view may be gone by then.
  OrderShortfall::BuyFirst({ToItemConf(slot_)}, [self = Ref(this)] {
    if (!self) return;
    self->box->Play("putinto");
    GameManager::OrderHelpModule().HelpHost(self->orderId_, self->indexSlot_, {ToItemConf(self->slot_)});
  });
}

}  // namespace game
