/*
 * Shows one berth and takes its ship from loading to departure. SetHarborItemState works out the
 * berth's state from the list of ships and its index, then fills in crates, a countdown, an offer
 * or a lock. OneStowage loads what the player has, or goes through OrderShortfall to
 * SendOneStowage; a ship that gets full by either way ends up in PlayRewardAndShipAnim. They share
 * sailing_: while it isn't No, the berth is neither redrawn nor loaded by its button. It has to be
 * No again before onChange is raised, or the redraw that follows would skip this berth.
 */
#include "game/orders/HarborItem.h"

#include "engine/ui/LastPicture.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/ExtensionPopupDialog.h"
#include "game/items/ItemCells.h"
#include "game/net/Underway.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderManager.h"
#include "game/orders/OrderShortfall.h"
#include "game/orders/TrainVisibilityController.h"
#include "game/orders/TrainWindowModule.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/general/UGMAnimUtil.h"
#include "game/ui/tips/EventTipMessage.h"
#include "game/ui/widgets/FitRow.h"

namespace game {

VIEW(HarborItem, View)

namespace {

using enum HarBorOrderState;

// In seconds. A crate closes after its goods have fallen in.
constexpr float kComesIn = 0.5f, kBetweenLoads = 0.15f, kCloses = 0.5f, kBetweenCrates = 0.12f;

// Why the player can't buy that ship yet, the first one being 1, while the one before it isn't theirs either.
Phrase WhyLater(int ship) {
  Phrase reasons = LanguageHelper::Text("harbor_unlock_before");
  const UnlockOrderConfData* terms = Prices::GetUnlockOrderByCount(ship);
  // Without terms for that ship only the first reason is given. A level equal to the one in the
  // terms is enough, so the second line is left out then too.
  if (terms && GameManager::PlayerData().Level() < terms->level)
    reasons += "\n" + LanguageHelper::Format("unlock_lv", terms->level);
  return reasons;
}

Phrase StillMissing(const std::vector<ItemConf>& goods) {
  return LanguageHelper::Format("harbor_still_missing", ListOf(goods));
}

// Looks at one crate alone, not at what the others want, so the answer holds only until another
// crate is loaded. LoadWhatIsThere therefore asks again before each one.
bool CanLoad(const ws::OrderSlotInfo& crate) {
  return !IsFilled(StateOf(crate)) && MissingResources::Of(std::vector{ToItemConf(crate)}).empty();
}

}  // namespace

// With two ships on the player's own page, berths 0 and 1 hold them, berth 2 is CanUnLock and
// berth 3 NoUnLock. On a friend's page berth 2 is NoUnLock already, and a ship counts as NoSend
// even when it is at sea.
HarBorOrderState HarborItem::GetHarBorOrderState(const OrderList& ships, int index, HarborPanelType page) {
  const bool isOwn = page == HarborPanelType::Self;
  if (index >= std::ssize(ships)) return isOwn && index == std::ssize(ships) ? CanUnLock : NoUnLock;
  const ws::UserOrderInfo& order = *ships[size_t(index)];
  return isOwn && IsAtSea(order) ? Send : NoSend;
}

void HarborItem::Awake() {
  oneStowageButton->onClick.Add([this] { OneStowage(); });
  trainDelivery->onOver.Add([this] { EndFreshData(); });
  trainDelivery->onBought.Add([this] { EndFreshData(); });
  unlockBtn->busyWhile = [] { return Underway::Has("order.unlock"); };
  // Busy only for a full ship that is still being loaded: as long as a crate is open, the button
  // can be used for the rest.
  oneStowageButton->busyWhile = [this] {
    return Order() && IsFull(*Order()) && OrderManager::IsBeingLoaded(orderId_);
  };
  unlockBtn->onClick.Add([this] {
    const int coins = GameManager::OrderManager().GetUnlockCostAndLevel().coins;
    // The answer may come after the berth is gone, hence the Ref. The price isn't passed on:
    // UnlockTrain reads it again.
    const auto unlock = [self = Ref(this)](int, bool isSure) {
      if (self && isSure) self->UnlockTrain();
    };
    ExtensionPopupDialog::ShowDialog(LanguageHelper::Format("expand_cost", coins), index_, unlock);
  });
}

// Looked up by id each time, as the order may be gone or replaced between two steps. OneStowage
// checks for null before it calls Needs and LoadWhatIsThere, which don't.
const ws::UserOrderInfo* HarborItem::Order() const {
  return GameManager::OrderManager().GetOrderById(orderId_);
}

// --- What is shown ---

void HarborItem::SetHarborItemState(const OrderList& ships, int index, HarborPanelType page) {
  // A redraw now would disturb the crates and the ship in mid-animation. Nothing is lost by
  // leaving: the animation raises onChange at its end.
  if (SendAnimPlayState()) return;
  index_ = index;
  page_ = page;
  const HarBorOrderState state = GetHarBorOrderState(ships, index, page);
  const std::optional<HarBorOrderState> before = std::exchange(state_, state);
  look->SetCurrentState(state);
  const bool hasJustArrived = state == NoSend && before && before != NoSend;
  if (state != before) ship->Play(state != NoSend ? "outIdle" : hasJustArrived ? "gointo" : "pragmatic");
  if (hasJustArrived)
    Celebration::Announce({.place = Box::Of(ship->object->Parent())->OnScreen().Center(), .after = kComesIn});

  if (state == CanUnLock) return ShowOffer();
  if (state == NoUnLock)
    return ShowLocked(page == HarborPanelType::Self ? WhyLater(index + 1)
                                                    : LanguageHelper::Text("Friend_not_unlock_ship"));
  // Only Send and NoSend get here, and GetHarBorOrderState gives those just for an index within
  // the list.
  const ws::UserOrderInfo& order = *ships[size_t(index)];
  orderId_ = order.orderid();
  if (state == Send) return trainDelivery->SetTimeNum(order);
  // A ship may be in before the server has said what to load.
  const bool areFirstCrates = before && crates_.empty();
  ShowCrates(order, hasJustArrived || areFirstCrates);
}

// Crates are added and removed at the end of the row, so that crate i stands for slot i.
// LoadWhatIsThere and SendOneStowage rely on that.
void HarborItem::ShowCrates(const ws::UserOrderInfo& order, bool popUp) {
  const bool isOwn = page_ == HarborPanelType::Self;
  while (std::ssize(crates_) > order.slots_size()) {
    crates_.back()->object->DestroyNow();
    crates_.pop_back();
  }
  while (std::ssize(crates_) < order.slots_size()) {
    Object* made = Run::Get<Views>().Open(isOwn ? "TrainSlotSelf" : "TrainSlotOther", trainList->object);
    made->name = fmt::format("crate{}", crates_.size());
    // SendOneStowage sets sailing_ before it loads its crates, so a crate that reports itself
    // filled then can't start the departure a second time.
    crates_.emplace_back(made->Get<TrainSlotBase>())->onFilled.Add([this] {
      if (!SendAnimPlayState() && Order() && IsFull(*Order())) Forget(PlayRewardAndShipAnim({}, Life()));
    });
  }
  FitRow(*trainList, {.room = 900, .farthest = 60});
  for (int i = 0; i < order.slots_size(); ++i) {
    TrainSlotBase* crate = crates_[size_t(i)];
    crate->SetSlotData(order, i);
    if (!popUp) continue;
    crate->box->Play("outIdle");
    // They come one after another: crate 0 after 0.15 s, crate 2 after 0.15 + 2 * 0.12 = 0.39 s.
    // With three crates the button follows at 0.51 s.
    crate->Invoke(kBetweenLoads + kBetweenCrates * float(i), [crate] { crate->box->Play("gointo"); });
  }
  oneStowageButton->object->SetActive(isOwn && order.slots_size() > 0);
  if (popUp)
    UGMAnimUtil::PopIn(*oneStowageButton->object, kBetweenLoads + kBetweenCrates * float(order.slots_size()));
  oneStowageButton->text = LanguageHelper::Text(IsFull(order) ? "harbor_send_off" : "harbor_load_all");
  std::vector<ItemConf> loaded;
  for (const ws::OrderSlotInfo& crate : order.slots())
    if (CanLoad(crate)) loaded.push_back(ToItemConf(crate));
  claim->Show(loaded, {.order = order.orderid()});
  // A full ship has no crate left to load but can still be sent off, hence both conditions.
  const bool hasWork = IsFull(order) || !loaded.empty();
  oneStowageButton->costs = hasWork;
  oneStowageButton->grey = !hasWork;
}

// Below the level the berth looks locked, while state_ stays CanUnLock. The next redraw comes
// through here again and finds out whether the level has been reached.
void HarborItem::ShowOffer() {
  const auto [coins, level] = GameManager::OrderManager().GetUnlockCostAndLevel();
  if (GameManager::PlayerData().Level() < level)
    return ShowLocked(LanguageHelper::Format("unlock_lv", level));
  priceText->Set(std::to_string(coins));
}

void HarborItem::ShowLocked(Phrase why) {
  // Needed for ShowOffer, which gets here with the look already set to CanUnLock.
  look->SetCurrentState(NoUnLock);
  lockedText->Set(std::move(why));
}

// --- Loading and leaving ---

void HarborItem::OneStowage() {
  if (SendAnimPlayState() || !Order()) return;
  const std::vector<ItemConf> needs = Needs(), missing = MissingResources::Of(needs);
  // With goods for one of three crates, that one is loaded and the message names what was missing
  // before. If no crate can be loaded, or nothing is missing, it goes on to BuyWithRequest.
  if (!missing.empty() && LoadWhatIsThere()) return EventTipMessage::ShowTipMessage(StillMissing(missing));
  const auto send = [self = Ref(this)](const std::vector<ItemConf>& bought) {
    if (self) self->SendOneStowage(bought);
  };
  // Friends fill one crate of a ship.
  const auto open =
      std::ranges::find_if(Order()->slots(), [](const auto& crate) { return !IsFilled(StateOf(crate)); });
  // When all crates are filled this is one past the last slot. It is used only if goods are
  // missing, and then there is an open crate.
  const int slot = int(open - Order()->slots().begin());
  OrderShortfall::BuyWithRequest(
      needs, send,
      missing.empty() ? std::function<void()>() : GameManager::OrderHelpModule().WayToAsk(*Order(), slot));
}

std::vector<ItemConf> HarborItem::Needs() const {
  std::vector<ItemConf> needs;
  for (const ws::OrderSlotInfo& crate : Order()->slots())
    if (!IsFilled(StateOf(crate))) needs.push_back(ToItemConf(crate));
  return needs;
}

bool HarborItem::LoadWhatIsThere() {
  bool hasLoaded = false;
  // The order may have changed since the crates were last shown, so neither count can be trusted
  // to cover the other.
  for (int i = 0; i < std::min(Order()->slots_size(), int(crates_.size())); ++i) {
    if (!CanLoad(Order()->slots(i))) continue;
    crates_[size_t(i)]->OnStowageClick();
    hasLoaded = true;
  }
  return hasLoaded;
}

// All is counted and sent at once, so that nothing depends on how long the window stays.
void HarborItem::SendOneStowage(const std::vector<ItemConf>& bought) {
  // Buying may have taken a while, and the ship may have left or its order may be gone by now.
  if (state_ != NoSend || !Order()) return;
  sailing_ = Sailing::Soon;
  Crates closing;
  for (int i = 0; i < std::min(Order()->slots_size(), int(crates_.size())); ++i) {
    // Crates that are filled already are left out, so that only those loaded here are seen
    // closing.
    if (IsFilled(StateOf(Order()->slots(i)))) continue;
    closing.push_back(crates_[size_t(i)]);
    GameManager::OrderManager().OrderSlotPlace(orderId_, i, false, closing.back()->object);
    closing.back()->Load();
  }
  GameManager::OrderManager().OrderSlotOneSend(orderId_, bought);
  Forget(PlayRewardAndShipAnim(closing, Life()));
}

// The crates are passed by value because the coroutine lives on after its caller has returned.
// Three of them take 3 * 0.15 s, and with the 0.5 s for closing the order is looked at again after
// 0.95 s.
Task<> HarborItem::PlayRewardAndShipAnim(Crates closing, std::stop_token stop) {
  sailing_ = Sailing::Soon;
  oneStowageButton->object->SetActive(false);
  for (const Ref<TrainSlotBase>& crate : closing) {
    co_await Delay(kBetweenLoads, stop);
    crate->ShowLoaded();
  }
  GameManager::GuideModule().PlayNextGuide();
  co_await Delay(kCloses, stop);

  // The server may have refused by now.
  if (Order() && IsFull(*Order())) {
    Tween last;
    for (const Ref<TrainSlotBase>& crate : Crates(crates_)) {
      last = TakeAboard(*crate);
      co_await Delay(kBetweenCrates, stop);
    }
    co_await last.End(stop);
    ship->Play("goout");
    // Set by hand, since SetHarborItemState does nothing while the ship leaves. The next redraw
    // then finds Send unchanged and doesn't cut off "goout" with "outIdle".
    state_ = Send;
    RunShip();
    co_await Delay(1, stop);
    co_await WindowMotion::AllCame(stop);  // its cards come first, and the berth's next page lies behind them
  }
  // This is also where a ship ends up that isn't full after all: it stays, and the redraw shows
  // its crates as the order has them.
  sailing_ = Sailing::No;
  onChange.Raise();
}

void HarborItem::RunShip() {
  // Both the animation and a closing window may call this. Only Soon gets through, and turning it
  // into Now keeps the ship from setting off twice.
  if (sailing_ != Sailing::Soon || !Order() || !IsFull(*Order())) return;
  sailing_ = Sailing::Now;
  GameManager::TrainWindowModule().RunShip(*Order(), [board = Ref(trainDelivery->object)] {
    if (board) Tween::PunchScale(board, Vec3(0.1f), 0.4f, 3);
  });
}

Tween HarborItem::TakeAboard(TrainSlotBase& crate) {
  constexpr float kAboard = 0.3f, kDips = 0.12f;  // their size, and how far
  // Place and picture are taken before "outIdle" changes the box. From there on the picture flies,
  // not the crate itself.
  const Vec2 quay = Box::Of(crate.box->object)->OnScreen().Center();
  Object* last = LastPicture::Take(*crate.box->object);
  crate.box->Play("outIdle");
  if (!last) return {};
  last->SetParent(&ClearWay::Sky());
  last->SetLocalPosition(ClearWay::Sky().ToLocal({quay, 0}));
  const auto arrive = [last, boat = Ref(ship->object)] {
    last->Destroy();
    if (boat) ClearWay::Answer(*boat, kDips);
  };
  return Tween::Chain(
      last, {ClearWay::Fly(last, Box::Of(ship->object)->OnScreen().Center(), kAboard), Tween::Call(arrive)});
}

// --- Coming back, and coming new ---

void HarborItem::EndFreshData() {
  // The voyage ends before onChange, which makes the berths read the orders again.
  GameManager::OrderManager().EndVoyage(orderId_);
  TrainVisibilityController::SendRefreshTrainNumber();
  onChange.Raise();
}

void HarborItem::UnlockTrain() {
  OrderManager& orders = GameManager::OrderManager();
  // Nothing is unlocked unless the payment goes through.
  if (MissingResources::Pay({{kCoinKey, orders.GetUnlockCostAndLevel().coins}}))
    orders.UnlockNextOrder(orders.GetOrderBuildingUid(OrderType::Train));
}

}  // namespace game
