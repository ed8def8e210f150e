/*
 * Keeps a row of cards in step with the home screen's orders. Events and a change of lesson only
 * mark the panel as stale; Update then calls RefreshItemList, which sends off cards whose order is
 * no longer listed, opens new ones and fills in the rest. A card that leaves is dropped from
 * cards_ at once but stays a child of the panel until its animation ends, so the two counts may
 * differ. Each card sends its order or opens the bubble when tapped, and may carry the tutorial's
 * arrow.
 */
#include "game/orders/HomeOrderPanel.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Group.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Seen.h"
#include "game/orders/HomeOrderBubble.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/hud/HomeEntry.h"
#include "game/shell/GameManager.h"
#include "game/tasks/FollowedHint.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"

namespace game {

VIEW(HomeOrderItem, View)
VIEW(HomeOrderPanel, View)

namespace {

constexpr float kDuration = 0.4f;  // in seconds
constexpr std::string_view kArrow = "orderArrow";

// Long enough to read the fairy's words on the cards, in seconds.
constexpr float kReading = 8;

bool IsAboutCards(int lesson) { return lesson == GuideTypeGetTrading || lesson == GuideTypeSubTrading; }

int Held(const ItemConf& goods) { return GameManager::PlayerData().GetItemNum(goods.id); }

}  // namespace

// --- A card ---

void HomeOrderItem::AddArrow(Object& target) {
  // Cards are refreshed often, and this keeps a second arrow from being put on the same button.
  if (target.Find(kArrow)) return;
  Box* holder = Box::Create(kArrow, &target);
  holder->Stretch();
  TaskArrows::AddTaskArrow(*holder->object)->stays = true;
}

void HomeOrderItem::DestroyArrow(Object& target) {
  if (Object* holder = target.Find(kArrow)) holder->DestroyNow();
}

void HomeOrderItem::SetData(const ws::UserOrderInfo& order) {
  orderId_ = order.orderid();
  button->onClick.Set([this] { OnClickBubble(); });
  // The handlers keep the id and not the order, which may be gone by the time they run.
  button->busyWhile = [this] { return OrderManager::IsReplaced(orderId_); };
  coinCountText->Set(std::to_string(CountOf(kCoinKey, order.orderreward())));
  const bool isReady = OrderManager::IsMeetCondition(order);
  look->SetCurrentState(isReady ? "EnoughAnim" : "Empty");
  button->costs = isReady;
  button->SetAbout(orderId_);

  // The ring is about the last of them, and so about something that is missing.
  std::vector<ItemConf> goods = ToItemConfs(order.slots());
  if (goods.empty()) return;
  // Goods that are held in full move to the front. If 3 of one and 2 of another are needed, and 1
  // and 2 are held, the second goes first and the ring shows 100 * 1 / 3, about 33.
  std::ranges::stable_partition(goods, [](const ItemConf& one) { return Held(one) >= one.num; });
  ringProcess->InitTargetProcess(100 * float(Held(goods.back())) / float(std::max(1, goods.back().num)));
  // "Two" stands for two or more; goods beyond the second aren't shown on the card.
  kinds->SetCurrentState(goods.size() == 1 ? "One" : "Two");
  oneIcon->sprite = towItemIcon1->sprite = ItemArt::GetItemSprite(goods[0].id);
  for (Text* count : {oneCount.Get(), towItemCount1.Get()}) count->Set(std::to_string(goods[0].num));
  if (goods.size() < 2) return;
  towItemIcon2->sprite = ItemArt::GetItemSprite(goods[1].id);
  towItemCount2->Set(std::to_string(goods[1].num));
}

void HomeOrderItem::Update() {
  constexpr float kPale = 0.55f;
  // All of it looks as its button does, which lies below the goods.
  float& alpha = animNode->GetOrAdd<Group>()->alpha;
  const float step = Run::Get<Clock>().FrameTime() / kDuration;
  // Moves towards the target by one step at most. A full change would take 0.4 s, so going from 1
  // to 0.55 takes 0.18 s.
  alpha = std::clamp(Run::Get<Seen>().IsWaiting(*button) ? kPale : 1, alpha - step, alpha + step);
  // A card that is on its way out and can't be seen any more doesn't have to finish its animation.
  if (phase_ != Phase::Here && IsFaded(*object)) object->Destroy();
}

void HomeOrderItem::SlideIn() {
  Box* node = Box::Of(animNode);
  // It starts one and a half of its own heights away and slides back to its place.
  node->SetPosition({0, -1.5f * node->Size().y});
  Tween::To<&Box::Position, &Box::SetPosition>(node, Vec2(0), kDuration, {.ease = Ease::OutBack});
}

void HomeOrderItem::DestroyAnim() {
  // Touches are cut off before the animation starts, so that a card on its way out can't be tapped
  // again.
  phase_ = Phase::Ticked;
  animNode->GetOrAdd<Group>()->takesTouches = false;
  object->Add<Blocker>();
  constexpr float kLeaps = 0.1f, kShrinks = 0.35f, kStays = 0.6f, kGoes = 0.2f;
  std::vector<Tween> steps{Tween::Scale(animNode, 1.15f, kLeaps, {.ease = Ease::OutQuad}),
                           Tween::Scale(animNode, 0, kShrinks, {.ease = Ease::InOutQuad})};
  // One that was thrown away is still there, and waits: nothing follows it so soon.
  if (!GameManager::OrderManager().GetOrderById(orderId_)) {
    const auto tick = [this] {
      animNode->SetActive(false);
      sent->SetActive(true);
      sent->SetLocalScale(0);
    };
    // For an order that was sent, the tick grows and stays for a while. The place turns Empty 0.1
    // + 0.35 + 0.4 + 0.6 = 1.45 s after the start, not earlier, so that the tick can be seen.
    std::ranges::move(
        std::vector{Tween::Call(tick), Tween::Scale(sent, 1, kDuration, {.ease = Ease::OutBack}),
                    Tween::Pause(kStays), Tween::Call([this] { phase_ = Phase::Empty; }),
                    Tween::Scale(sent, 0, kGoes)},
        std::back_inserter(steps));
  }
  steps.push_back(Tween::Call([this] { CloseUp(); }));
  Tween::Chain(object, std::move(steps));
}

void HomeOrderItem::CloseUp() {
  phase_ = Phase::Closing;
  sent->SetActive(false);
  Box* place = Box::Of(object);
  // The width ends below zero to swallow the gap to the next card as well. With a spacing of 20 it
  // goes to -20, and the neighbours don't jump when the object is destroyed.
  const Vec2 gone(-object->Parent()->Get<Layout>()->spacing.x, place->Size().y);
  Tween::To<&Box::Size, &Box::SetSize>(
      place, gone, kDuration, {.ease = Ease::InOutQuad, .onComplete = [this] { object->Destroy(); }});
}

// Tells whether this card now carries the lesson. SetData has to run first, since the look it sets
// decides which of the two lessons fits.
bool HomeOrderItem::TriggerGuide() {
  const GuideModule& guide = GameManager::GuideModule();
  NewGuideModule& lessons = GameManager::NewGuideModule();
  const bool isReady = look->CurrentStateName() == "EnoughAnim";
  const GuideType lesson = isReady ? GuideTypeSubTrading : GuideTypeGetTrading;
  // The fairy teaches one thing at a time, and nothing twice.
  const bool isBusy = lessons.IsinNewGuide() ? !IsAboutCards(lessons.GetCurrentGuideType())
                                             : Run::Get<FollowedHint>().IsRecent();
  if (isBusy || !guide.IsGuideUnDo(lesson)) {
    DestroyArrow(*button->object);
    return false;
  }
  // The lesson is running and its arrow is here already, so there is nothing to start.
  if (lessons.IsinNewGuide(lesson) && button->object->Find(kArrow)) return true;
  // A player who has sent an order before this lesson learns to bake first.
  if ((isReady && guide.IsGuideUnDo(GuideTypeGetTrading)) || guide.IsGuideUnDo(GuideTypeForTradingNew) ||
      guide.IsGuideUnDo(GuideTypeForBreadNew) || !lessons.TriggerGuide(lesson))
    return false;
  AddArrow(*button->object);
  return true;
}

void HomeOrderItem::OnClickBubble() {
  DestroyArrow(*button->object);
  const ws::UserOrderInfo* order = GameManager::OrderManager().GetOrderById(orderId_);
  if (!order) return;
  if (OrderManager::IsMeetCondition(*order)) {
    downVfx->Burst();
    // Sending ends here without the bubble. The lessons are ended before AutoPlayGuide, so that it
    // doesn't go on with one that has just been learned.
    GameManager::OrderManager().SubmitPlaneOrder(orderId_, {}, purse);
    // Whoever sends an order knows all that these lessons teach, whichever of them is on.
    for (const GuideType lesson : {GuideTypeForTradingNew, GuideTypeGetTrading, GuideTypeSubTrading})
      GameManager::NewGuideModule().EndGuide(lesson, false);
    GameManager::NewGuideModule().AutoPlayGuide();
    return;
  }
  // Taking in goods may already complete the order, so the condition is tested a second time
  // before the bubble opens.
  OrderManager::TakeInFor({order});
  if (OrderManager::IsMeetCondition(*order)) return;  // the player sees it, and the next tap sends them
  auto* bubble = CommonBaseBubble::CreateBubble<HomeOrderBubble>(*animNode);
  GameManager::NewGuideModule().InterruptGuide(GuideTypeGetTrading);  // her words lie where it opens
  bubble->SetBubbleData(*order);
  GameManager::BubbleModule().AddMainUiBubble(*bubble->object);
}

// --- All of them ---

OrderList HomeOrderPanel::ActiveOrders() {
  OrderList orders = GameManager::OrderManager().GetOrderList(OrderType::Plane);
  std::erase_if(orders, [](const auto* order) { return !IsHomeOrder(order->diff()) || Waits(*order); });
  // The min lets the list only shrink: a plain resize could add null orders when there is more
  // room than orders.
  orders.resize(std::min(orders.size(), HomeEntry::Room()));
  return orders;
}

void HomeOrderPanel::Awake() {
  // The events only set a mark, so that several in one frame lead to a single refresh.
  Listen<ws::UserOrderInfo>([this] { isStale_ = true; });
  Listen<ShowUnlockedTrainCount>([this] { isStale_ = true; });  // the whole state has come
  Listen<PlayerDataChangeEvent>([this] { isStale_ = true; });
}

void HomeOrderPanel::Update() {
  const int lesson = GameManager::NewGuideModule().GetCurrentGuideType();
  // Runs before EndWhatWasRead, which goes by lesson_. The mark may also stay from an earlier
  // frame, as it isn't cleared until the game scene is there.
  isStale_ |= std::exchange(lesson_, lesson) != lesson;
  EndWhatWasRead();
  if (isStale_ && Run::Get<GameManager>().IsInGameScene()) RefreshItemList();
}

// Who has read the fairy's words and does something else knows them by now.
void HomeOrderPanel::EndWhatWasRead() {
  if (!IsAboutCards(lesson_) || !GameManager::NewGuideModule().IsRead()) return;
  // The time is kept for each lesson and not reset when another comes between: 5 s now and 3 s
  // later make the 8.
  float& seconds = read_[lesson_];
  seconds += Run::Get<Clock>().FrameTime();
  if (seconds < kReading) return;
  GameManager::NewGuideModule().EndGuide(lesson_);
  GameManager::NewGuideModule().AutoPlayGuide();
}

Object* HomeOrderPanel::EmptyPlace() const {
  // Expects a HomeOrderItem on each child of the panel, those that are leaving included.
  for (Object* place : object->Children())
    if (place->Get<HomeOrderItem>()->IsEmpty()) return place;
  return nullptr;
}

void HomeOrderPanel::RefreshItemList() {
  // Cleared first, because the loop below may set it again to have another try in a later frame.
  isStale_ = false;
  const OrderList orders = ActiveOrders();
  std::erase_if(cards_, [&](const auto& entry) {
    if (std::ranges::count(orders, entry.first, &ws::UserOrderInfo::orderid) > 0) return false;
    entry.second->DestroyAnim();
    return true;
  });

  bool isGuiding = false;
  for (const ws::UserOrderInfo* order : orders) {
    const bool isNew = !cards_.contains(order->orderid());
    if (isNew) {
      Object* place = EmptyPlace();
      // With three orders and three children, one of them still showing its tick, there is no
      // place yet and the new card waits. With two children it is opened at once.
      isStale_ |= !place && object->Children().Count() >= int(orders.size());  // one is just leaving
      // Once one new order waits, those after it wait too. Cards that exist are still brought up
      // to date.
      if (isStale_) continue;
      auto* card = Run::Get<Views>().Open<HomeOrderItem>(object);
      if (place) {
        // The new card takes over the place in the row before the old one is destroyed, so the
        // others don't move.
        card->object->SetSiblingIndex(place->SiblingIndex());
        place->DestroyNow();
      }
      card->SlideIn();
      cards_[order->orderid()] = card;
    }
    HomeOrderItem& card = *cards_[order->orderid()];
    card.SetData(*order);
    // The first card that carries the lesson ends the search: those after it aren't asked, and
    // don't get an arrow from this pass.
    isGuiding = isGuiding || card.TriggerGuide();
  }
  // Her words leave with the card that they are about, and come back with the next.
  if (!isGuiding && IsAboutCards(GameManager::NewGuideModule().GetCurrentGuideType()))
    GameManager::NewGuideModule().AutoPlayGuide();
}

}  // namespace game
