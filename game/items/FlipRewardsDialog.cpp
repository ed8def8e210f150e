#include "game/items/FlipRewardsDialog.h"

#include "engine/ui/ViewBuilder.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/scene/camera/TheCamera.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(FlipRewardItem, View)
VIEW(FlipRewardsDialog, UI::Dialog)

void FlipRewardItem::RefreshData(int itemId, std::string itemNum) {
  if (std::string icon = ItemArt::GetCardIconByItemId(itemId); !icon.empty())
    cardIcon->sprite = std::move(icon);
  cardItemIcon->sprite = ItemArt::GetItemSprite(itemId);
  cardItemName->Set(ItemInfo::GetNameByUnitId(itemId));
  cardItemCount->Set(std::move(itemNum));
}

void FlipRewardItem::FlyIn(Vec2 from, float seconds) {
  constexpr float kSag = 120, kTilt = 25;
  const Vec3 start = object->ToLocal({from, 0}), rest = card->LocalPosition();
  card->SetActive(true);
  card->SetLocalPosition(start);
  card->SetLocalRotation(glm::angleAxis(glm::radians(kTilt), Vec3(0, 0, 1)));
  Tween::Turn(card, -kTilt, {0, 0, 1}, seconds);
  Tween::Chain(card,
               {Tween::Follow(card, Path({start, (start + rest) / 2.f - Vec3(0, kSag, 0), rest}), seconds),
                Tween::PunchPosition(card, {8, 0, 0}, 0.16f, 1)});
}

void FlipRewardItem::TurnOverCard() {
  Tween::Chain(
      card, {Tween::Scale(card, 1.12f, 0.3f),
             Tween::Scale(card, Vec3(0.02f, 1.12f, 1), 0.2f, {.ease = Ease::InSine}),
             Tween::Call([this] { ShowContent(); }), Tween::Scale(card, 1, 0.334f, {.ease = Ease::OutBack}),
             Tween::Call([this] { cardItemVFX->Burst(); })});
  Run::Get<TheCamera>().ShakeCamera(600);
}

void FlipRewardItem::ShowContent() {
  back->SetActive(false);
  content->SetActive(true);
}

void FlipRewardsDialog::ShowStart() {
  std::vector<Ref<FlipRewardItem>> cards;
  for (const auto [id, count] : dialogContext.CommonItems) {
    auto* card = Run::Get<Views>().Open<FlipRewardItem>(cardList->object);
    if (!card) break;
    card->RefreshData(id, std::to_string(count));
    cards.emplace_back(card);
  }
  Forget(Play(std::move(cards), Life()));
}

Task<> FlipRewardsDialog::Play(std::vector<Ref<FlipRewardItem>> cards, std::stop_token stop) {
  co_await Delay(intervalTime, stop);
  for (const Ref<FlipRewardItem>& card : cards) {
    co_await Delay(intervalTime, stop);
    card->FlyIn(Box::Of(okButton->object)->OnScreen().Center(), flightTime);
  }
  co_await Delay(0.32, stop);
  for (const Ref<FlipRewardItem>& card : cards) {
    co_await Delay(intervalTime, stop);
    card->TurnOverCard();
  }
  co_await Delay(1, stop);
  okButton->object->SetActive(true);
}

void FlipRewardsDialog::Dismiss() {
  if (okButton->object->ActiveSelf()) Close();
}

}  // namespace game
