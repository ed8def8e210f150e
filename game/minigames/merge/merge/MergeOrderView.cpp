#include "game/minigames/merge/merge/MergeOrderView.h"

#include "engine/core/Random.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/merge/ChessDetailDialog.h"
#include "game/minigames/merge/merge/GuideManager.h"
#include "game/minigames/merge/merge/MergeBoardView.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

VIEW(OrderNeedItem, View, "Merge/OrderNeedItem")
VIEW(OrderRewardItem, View, "Merge/OrderRewardItem")
VIEW(MergeOrderView, View, "Merge/OrderView")

namespace {

constexpr int kCustomers[] = {1010110, 1010210, 1010310, 1020110, 1020210, 1020310,
                              1030110, 1030210, 1030310, 1040110, 1040210, 1040310};

MainGameController& Rules() { return Run::Get<MainGameController>(); }

std::string IconOf(int reward) {
  return reward == OrderModel::kScore    ? "star"
         : reward == OrderModel::kEnergy ? "energy"
                                         : ChessView::GetChessIconByChessId(reward);
}

// A picture that flies from one thing to another, faster and faster along a curve, and is gone.
void Fly(const std::string& sprite, Object& layer, const Vec3& from, const Vec3& to, float size,
         float delay) {
  constexpr float kSeconds = 0.82f;
  Box* box = Box::Create("flight", &layer, Vec2(size));
  Object* object = box->object;
  object->Add<Image>()->sprite = sprite;
  object->SetPosition(from);
  const Vec3 rise = Vec3(0, glm::length(to - from) * 0.25f, 0);
  const Vec3 first = from + rise, second = (from + to) * 0.5f + rise;
  Tween::Value<float>(object, 0, 1, kSeconds,
                      [=](float t) {
                        const float u = 1 - t;
                        object->SetPosition(u * u * u * from + 3 * u * u * t * first +
                                            3 * u * t * t * second + t * t * t * to);
                      },
                      {.ease = Ease::InQuad, .delay = delay, .onComplete = [object] { object->Destroy(); }});
}

}  // namespace

void OrderNeedItem::Init(int chessId, int need, int current) {
  look->SetCurrentState(current < need ? "NotEnough" : "Enough");
  img_icon->sprite = ChessView::GetChessIconByChessId(chessId);
  txt_progress->Set(fmt::format("{}/{}", current, need));
  btn_detail->onClick.Set([chessId] { ChessDetailDialog::ShowDialog(chessId); });
}

void OrderRewardItem::Init(OrderModel::Reward reward) {
  img_icon->sprite = IconOf(reward.id);
  txt_num->Set(fmt::format("x{}", reward.num));
}

void MergeOrderView::Init(const OrderModel& order) {
  orderModel_ = order;
  const int customer = kCustomers[Run::Get<Random>().Range(0, int(std::size(kCustomers)))];
  img_customerIcon->sprite = fmt::format("Avatar/{}.png", customer);
  img_check->object->SetActive(false);
  btn_claim->onClick.Set([this] { OnClaimClick(); });
  btn_claim->object->SetActive(false);
  Refresh();
}

void MergeOrderView::Refresh() {
  if (isPlayingAni_) return;
  needs->columns = std::min(2, int(orderModel_.items.size()));
  rewards->columns = int(orderModel_.rewards.size());
  needs.Show(orderModel_.items, [](OrderNeedItem& item, const OrderItemModel& need) {
    item.Init(need.chessId, need.need, Rules().GetChessNumTotal(need.chessId));
  });
  rewards.Show(orderModel_.rewards,
               [](OrderRewardItem& item, const OrderModel::Reward& reward) { item.Init(reward); });
  ToggleClaimButton(Rules().CheckCanClaim(orderModel_));
}

void MergeOrderView::ToggleClaimButton(bool canClaim) {
  Object* button = btn_claim->object;
  if (btn_claim->interactable == canClaim && button->ActiveSelf() == canClaim) return;
  claim_.Kill();
  btn_claim->interactable = canClaim;
  if (canClaim) {
    button->SetActive(true);
    button->SetLocalScale(Vec3(0, 1, 1));
    claim_ = Tween::Chain(button, {Tween::Scale(button, Vec3(1.3f, 1, 1), 0.23f, {.ease = Ease::Linear}),
                                   Tween::Scale(button, Vec3(0.97f, 1, 1), 0.13f, {.ease = Ease::Linear}),
                                   Tween::Scale(button, 1, 0.07f, {.ease = Ease::Linear})});
  } else {
    claim_ =
        Tween::Scale(button, Vec3(0, 1, 1), 0.3f, {.onComplete = [button] { button->SetActive(false); }});
  }
}

void MergeOrderView::OnClaimClick() {
  if (!isPlayingAni_ && Rules().CheckCanClaim(orderModel_)) Forget(PlayOrderClaimAni(Life()));
  Run::Get<GuideManager>().PlayNextGuide();
}

void MergeOrderView::FlyPieces() {
  const auto* board = object->Parent()->GetInChildren<MergeBoardView>();
  for (const auto& [chessId, pos] : Rules().Model().orderChessDataList)
    Fly(ChessView::GetChessIconByChessId(chessId), *object->Parent(),
        board->GetChessViewByChessPos(pos)->object->Position(), img_customerIcon->object->Position(),
        board->Places().ChessSize(), 0);
}

void MergeOrderView::FlyReward(int index) {
  const int id = orderModel_.rewards[size_t(index)].id;
  OrderRewardItem* item = rewards[index];
  const Ref<Object>& target = id == OrderModel::kScore ? scoreTarget : giftTarget;
  if (!item || !target || id == OrderModel::kEnergy) return;
  Fly(IconOf(id), *object->Parent(), item->img_icon->object->Position(), target->Position(), 90, 0.2f);
}

// The rules have done all of it when this begins.
Task<> MergeOrderView::PlayOrderClaimAni(std::stop_token stop) {
  isPlayingAni_ = true;
  Rules().OnOrderClaimClick();
  GameManager::SoundModule().PlayMergeSound(MergeAudioType::OrderClaim);
  FlyPieces();
  co_await Delay(0.82, stop);
  co_await Tween::Chain(
      object,
      {Tween::Scale(object, Vec3(0.9f, 0.85f, 1), 0.1f), Tween::Scale(object, Vec3(1.07f, 1.1f, 1), 0.13f),
       Tween::Scale(object, Vec3(0.97f, 0.97f, 1), 0.13f), Tween::Scale(object, 1, 0.13f)})
      .End(stop);
  ToggleClaimButton(false);
  img_check->object->SetActive(true);
  img_check->object->SetLocalScale(0);
  Tween::Scale(img_check->object, 1, 0.2f, {.ease = Ease::OutBack});
  GameManager::SoundModule().PlayMergeSound(MergeAudioType::OrderFinish);
  for (int i = 0; i < rewards->Count(); ++i) FlyReward(i);
  co_await Delay(1.1, stop);
  Publish(RefreshGamePlayData{});
  Publish(MergeScoreChangeEvent{false});

  // Out to the left, and back with the next customer.
  constexpr float kOut = -450;
  Box* box = Box::Of(object);
  const Vec2 rest = box->Position();
  const auto slide = [&](float x, float seconds) {
    return Tween::To<&Box::Position, &Box::SetPosition>(box, rest + Vec2(x, 0), seconds,
                                                        {.ease = Ease::Linear});
  };
  co_await Tween::Chain(object, {slide(13, 0.1f), slide(kOut, 0.2f)}).End(stop);
  isPlayingAni_ = false;
  Init(Rules().Model().orderModel);
  isPlayingAni_ = true;
  co_await Tween::Chain(object, {slide(13, 0.2f), slide(0, 0.1f)}, {}).End(stop);
  isPlayingAni_ = false;
  Refresh();
}

}  // namespace game
