/*
 * Shows the customer at the table and those waiting in line, and plays what happens when somebody
 * is served or called forward. A tap changes the rules first; the coroutines then only play the
 * outcome and read the rules' model again for the next customer. Both ways of serving go through
 * Thank, which flies the pieces over, stamps the check and starts Pay; after it the table goes on
 * in PlayNextCustomer, the line in PlayServedInLine. While isChanging_ is set, Refresh leaves the
 * table alone, and paying_ counts the customers whose thanks or rewards are still under way.
 */
#include "game/minigames/merge/merge/MergeOrderView.h"

#include "engine/ui/ViewBuilder.h"
#include "game/base/kits/StringKit.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/framework/GameObjectUtil.h"
#include "game/minigames/merge/merge/ChessDetailDialog.h"
#include "game/minigames/merge/merge/MergeBoardView.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/widgets/FitRow.h"

namespace game {

VIEW(OrderNeedItem, View)
VIEW(OrderRewardItem, View)
VIEW(MergeNextRewardItem, OrderRewardItem)
VIEW(MergeNextOrderItem, View)
VIEW(MergeRewardFlyItem, View)
VIEW(MergeOrderView, View)

namespace {

constexpr float kApart = 0.25f;  // seconds between two rewards

// Score and energy share their ids with the pieces: whatever is neither of the two is looked up as
// a piece, so wanted pieces can go through here as well.
std::string IconOf(int reward) {
  return reward == OrderModel::kScore    ? "smile"
         : reward == OrderModel::kEnergy ? "energy"
                                         : ChessView::GetChessIconByChessId(reward);
}

// Keeps the order of the rewards, since Pay pairs gift i with reward i.
MergeOrderView::Gifts GiftsOf(const auto& rewards) {
  MergeOrderView::Gifts gifts;
  for (int i = 0; i < rewards->Count(); ++i) gifts.emplace_back(rewards[i]);
  return gifts;
}

// Both steps count from the place read at the start: 13 along x, then to -450. The customer is
// left out there, so the caller has to bring it back or destroy it.
Tween SlideOut(Object& customer) {
  const Vec3 place = customer.LocalPosition();
  const auto slide = [&](float x, float seconds) {
    return Tween::Move(&customer, place + Vec3(x, 0, 0), seconds, {.ease = Ease::Linear});
  };
  return Tween::Chain(&customer, {slide(13, 0.1f), slide(-450, 0.2f)});
}

// A piece that flies from one thing to another, faster and faster along a curve, and is gone.
Tween Fly(const std::string& sprite, Object& layer, const Vec3& from, const Vec3& to, float size) {
  constexpr float kFlight = 0.6f;
  Object* object = Box::Create("flight", &layer, Vec2(size))->object;
  object->Add<Image>()->sprite = sprite;
  object->SetPosition(from);
  // The curve rises by a quarter of the distance: over 400 along x, the two middle points lie at 0
  // and 200, both 100 up.
  const Vec3 rise = Vec3(0, glm::length(to - from) * 0.25f, 0);
  Tween::Scale(object, 0.7f, kFlight, {.ease = Ease::InQuad});
  return GameObjectUtil::Fly(*object, from, from + rise, (from + to) * 0.5f + rise, to, kFlight,
                             {.ease = Ease::InQuad, .onComplete = [object] { object->Destroy(); }});
}

}  // namespace

std::string MergeOrderView::CustomerOf(int order) {
  return fmt::format("Avatar/{}.png", MergeRules().Model().faces.at(order));
}

void OrderNeedItem::Init(int chessId, int need, int current) {
  look->SetCurrentState(current < need ? "NotEnough" : "Enough");
  img_icon->sprite = ChessView::GetChessIconByChessId(chessId);
  txt_progress->Set(StringKit::OutOf(current, need));
  btn_detail->onClick.Set([chessId] { ChessDetailDialog::ShowDialog(chessId); });
}

void OrderRewardItem::Init(OrderModel::Reward reward) {
  img_icon->sprite = IconOf(reward.id);
  txt_num->Set(fmt::format("x{}", reward.num));
  // FlyReward scales the item to nothing when its reward leaves, so an item that is shown again
  // needs its size back.
  object->SetLocalScale(1);
}

void MergeNextRewardItem::Init(OrderModel::Reward reward) {
  OrderRewardItem::Init(reward);
  txt_num->Set(std::to_string(reward.num));
}

void MergeNextOrderItem::Init(const OrderModel& order) {
  img_customerIcon->sprite = MergeOrderView::CustomerOf(order.id);
  img_check->object->SetActive(MergeRules().CheckCanClaim(order));
  img_great->object->SetActive(OrderModel::IsGreatWish(order.id));
  sld_great->object->SetActive(OrderModel::IsGreatWish(order.id));
  sld_great->value = MergeRules().GetShare(order);
  std::vector<int> pieces;
  // One picture for each single piece: 2 of A and 1 of B become A, A, B. Places that are left over
  // are hidden below.
  for (const OrderItemModel& item : order.items) pieces.insert(pieces.end(), size_t(item.need), item.chessId);
  for (size_t i = 0; i < wants.size(); ++i) {
    wants[i]->object->SetActive(i < pieces.size());
    if (i < pieces.size()) wants[i]->sprite = IconOf(pieces[i]);
  }
  FitRow(*wantsRow, {.room = 200, .largest = 1});
  rewards->columns = int(order.rewards.size());
  rewards.Show(order.rewards,
               [](MergeNextRewardItem& item, const OrderModel::Reward& reward) { item.Init(reward); });
}

// The item destroys itself as the last step of the chain, so whoever waits for this must not touch
// it afterwards.
Tween MergeRewardFlyItem::PlayFlyAni(OrderModel::Reward reward, const Vec3& from, const Vec3& to) {
  image->sprite = IconOf(reward.id);
  numberText->Set(std::to_string(reward.num));
  object->SetPosition(from);
  effectStar->Burst();
  return Tween::Chain(object,
                      {ClearWay::Fly(object, Vec2(to), 0.7f), Tween::Call([this] { object->Destroy(); })});
}

void MergeOrderView::Init(const OrderModel& order) {
  orderModel_ = order;
  img_customerIcon->sprite = MergeOrderView::CustomerOf(order.id);
  img_check->object->SetActive(false);
  btn_serve->isHarmless = true;
  btn_serve->onClick.Set([this] { OnClaimClick(); });
  // Needed although Refresh follows: during a change of customers Refresh stops after the line,
  // and the new wishes would not appear.
  ShowItems();
  Refresh();
}

void MergeOrderView::Refresh() {
  ShowLine();
  // The line follows the rules at once, but the table keeps its customer until PlayNextCustomer
  // has swapped them, clears the flag and calls this again.
  if (isChanging_) return;
  orderModel_ = MergeRules().Model().orderModel;
  ShowItems();
  ToggleClaimButton(MergeRules().CheckCanClaim(orderModel_));
}

void MergeOrderView::ShowLine() {
  const std::vector<int>& orders = MergeRules().Model().line;
  // The first in the model's line is the one at the table: of 7, 8, 9 only 8 and 9 stand here. The
  // line must therefore hold at least one order.
  line.Show(std::vector(orders.begin() + 1, orders.end()), [this](MergeNextOrderItem& row, int order) {
    row.Init(OrderModel(order));
    row.btn_call->onClick.Set([this, shown = &row, order] { OnLineClick(*shown, order); });
  });
}

void MergeOrderView::ShowItems() {
  needs->columns = int(orderModel_.items.size());
  rewards->columns = int(orderModel_.rewards.size());
  needs.Show(orderModel_.items, &OrderItemModel::chessId,
             [](OrderNeedItem& item, const OrderItemModel& need) {
               item.Init(need.chessId, need.need, MergeRules().GetChessNumTotal(need.chessId));
             });
  rewards.Show(orderModel_.rewards,
               [](OrderRewardItem& item, const OrderModel::Reward& reward) { item.Init(reward); });
}

void MergeOrderView::ToggleClaimButton(bool canClaim) {
  constexpr float kMerge = 0.3f, kGrow = 0.3f, kShrink = 0.2f;
  // Only a change is animated, or each Refresh with the same answer would start the growing again.
  if (std::exchange(canClaim_, canClaim) == canClaim) return;
  Object* button = handIn.Get();
  // A shrinking that still ran would switch the button off at its end, even after it had been
  // called back.
  claim_.Kill();
  if (canClaim) {
    button->SetActive(true);
    button->SetLocalScale(0);
    // The last piece is still being made.
    claim_ =
        Tween::Chain(button, {Tween::Pause(kMerge), Tween::Scale(button, 1, kGrow, {.ease = Ease::OutBack})});
  } else {
    claim_ = Tween::Scale(button, 0, kShrink,
                          {.ease = Ease::InBack, .onComplete = [button] { button->SetActive(false); }});
  }
}

void MergeOrderView::OnClaimClick() {
  if (isChanging_ || !MergeRules().CheckCanClaim(orderModel_)) return;
  // Set before the rules are told, so that a Refresh from then on leaves orderModel_ as the order
  // that is being thanked for.
  isChanging_ = true;
  MergeRules().OnOrderClaimClick(orderModel_.id);
  Forget(PlayNextCustomer(true, Life()));
}

void MergeOrderView::OnLineClick(const MergeNextOrderItem& row, int order) {
  const OrderModel called(order);
  if (!MergeRules().CheckCanClaim(called)) {
    MergeRules().Call(order);
    // During a running change no second one is started: the loop in PlayNextCustomer compares the
    // table with the model after each swap and fetches whoever was called.
    if (!std::exchange(isChanging_, true)) Forget(PlayNextCustomer(false, Life()));
    return;
  }
  // The next one has the place at once, beneath the one who thanks and still takes the taps there.
  auto* served = Run::Get<Views>().Open<MergeNextOrderItem>(object->Parent());
  // Place and contents are taken before the rules are told, because afterwards a Refresh may show
  // somebody else in this row.
  served->object->SetPosition(row.object->Position());
  served->Init(called);
  MergeRules().OnOrderClaimClick(order);
  Forget(PlayServedInLine(served, called, Life()));
}

// All flights start together and last equally long, so the last one stands for all of them.
Tween MergeOrderView::FlyPieces(const Object& to) {
  const auto* board = object->Parent()->GetInChildren<MergeBoardView>();
  Tween flight;
  for (const auto& [chessId, pos] : MergeRules().Model().orderChessDataList)
    flight = Fly(ChessView::GetChessIconByChessId(chessId), *object->Parent(),
                 board->GetChessViewByChessPos(pos)->object->Position(), GameObjectUtil::MiddleOf(to),
                 board->Places().ChessSize());
  return flight;
}

Task<> MergeOrderView::FlyReward(OrderModel::Reward reward, float wait, Ref<OrderRewardItem> from,
                                 std::stop_token stop) {
  const Ref<Object> target = reward.id == OrderModel::kScore    ? scoreTarget
                             : reward.id == OrderModel::kEnergy ? energyTarget
                                                                : giftTarget;
  co_await Tween::Pause(wait).End(stop);
  // Item or target may be gone after the wait. Then this reward doesn't fly, but the task still
  // ends and Pay can finish its count.
  if (!from || !target) co_return;
  // Measured while the item still has its size; the flying copy then takes its place.
  const Vec3 place = GameObjectUtil::MiddleOf(*from->object);
  from->object->SetLocalScale(0);
  co_await Run::Get<Views>()
      .Open<MergeRewardFlyItem>(object->Parent())
      ->PlayFlyAni(reward, place, GameObjectUtil::MiddleOf(*target))
      .End(stop);
  Tween::PunchScale(target, Vec3(0.12f, 0.12f, 0), 0.4f, 2);
}

Task<> MergeOrderView::Pay(OrderModel order, Gifts gifts, std::stop_token stop) {
  std::vector<Task<>> flights;
  for (size_t i = 0; i < gifts.size(); ++i)
    flights.push_back(FlyReward(order.rewards[i], float(i) * kApart, gifts[i], stop));
  co_await WhenAll(std::move(flights));
  // Lowered before the events go out, so a listener that asks IsPaying no longer finds this
  // customer counted. Another one's rewards may still keep it true.
  --paying_;
  Publish(RefreshGamePlayData{});
  Publish(MergeScoreChangeEvent{false});
}

// Order and gifts are taken by value, because the caller's may change or end while this waits: the
// order in OnLineClick is a local, and Init replaces orderModel_.
Task<> MergeOrderView::Thank(Ref<Image> customer, Ref<Image> check, OrderModel order, Gifts gifts,
                             std::stop_token stop) {
  constexpr float kLarge = 1.8f, kStamp = 0.15f;
  // Raised here and not in Pay, so the flight of the pieces counts too. For somebody served in
  // line, who doesn't set isChanging_, this alone makes IsThanking true.
  ++paying_;
  GameManager::SoundModule().PlayMergeSound(MergeAudioType::OrderClaim);
  co_await FlyPieces(*customer->object).End(stop);
  check->object->SetActive(true);
  check->object->SetLocalScale(kLarge);
  GameManager::SoundModule().PlayMergeSound(MergeAudioType::OrderFinish);
  Tween::Scale(check->object, 1, kStamp, {.ease = Ease::InQuad});
  Tween::PunchScale(customer->object, Vec3(0.15f, 0.15f, 0), 0.4f, 2);
  // Not waited for, so the customer can leave while rewards are in the air. With three of them
  // they set off at 0, 0.25 and 0.5 seconds, and the pause below ends at 0.75, when no item is
  // needed any more.
  Forget(Pay(order, gifts, stop));
  co_await Tween::Pause(float(gifts.size()) * kApart).End(stop);
}

Task<> MergeOrderView::PlayServedInLine(Ref<MergeNextOrderItem> row, OrderModel order, std::stop_token stop) {
  co_await Thank(row->img_customerIcon, row->img_check, order, GiftsOf(row->rewards), stop);
  co_await SlideOut(*row->object).End(stop);
  // This row is the copy that OnLineClick opened, not one of the line's own, so it is removed
  // here.
  row->object->Destroy();
}

Task<> MergeOrderView::PlayNextCustomer(bool isServed, std::stop_token stop) {
  ToggleClaimButton(false);
  if (isServed) co_await Thank(img_customerIcon, img_check, orderModel_, GiftsOf(rewards), stop);
  Object* customer = first.Get();
  // Read before SlideOut moves the customer away, as both moves back need the resting place.
  const Vec3 rest = customer->LocalPosition();
  // Each round shows whoever is first when its Init runs. If B is called after A has been put in,
  // one more round brings B.
  do {
    co_await SlideOut(*customer).End(stop);
    Init(MergeRules().Model().orderModel);
    co_await Tween::Chain(customer,
                          {Tween::Move(customer, rest + Vec3(13, 0, 0), 0.2f, {.ease = Ease::Linear}),
                           Tween::Move(customer, rest, 0.1f, {.ease = Ease::Linear})})
        .End(stop);
  } while (orderModel_.id != MergeRules().Model().orderModel.id);  // somebody else was called meanwhile
  // Must come before Refresh, which would otherwise stop after the line and never bring the button
  // back.
  isChanging_ = false;
  Refresh();
}

}  // namespace game
