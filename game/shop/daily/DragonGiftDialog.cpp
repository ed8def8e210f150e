#include "game/shop/daily/DragonGiftDialog.h"

#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/PaymentConfig.h"
#include "game/events/ProgDataModule.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/PriceButton.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(DragonGiftItem, View)
VIEW(DragonGiftDialog, UI::Dialog)

namespace {

constexpr ProgKey kTrack = ProgKey::dragon;
constexpr float kStagger = 50;  // every second step stands higher

const ProgDataItem& Track() { return GameManager::ProgDataModule().GetProgDataItem(kTrack); }

}  // namespace

void DragonGiftItem::Awake() {
  draw->onClick.Add([this] { OnClickDraw(); });
}

void DragonGiftItem::SetData(const DragonGiftRewardConfig& step) {
  step_ = step;
  const SkuConfData* sold = step.goodsId > 0 ? Prices::GetSkuConfById(step.goodsId) : nullptr;
  draw->text = sold ? RechargeStoreModule::GetSkuPrice(sold->sku) : LanguageHelper::Text("free");
  if (const std::vector<ItemConf>& rewards = sold ? sold->itemList : step.rewardList; !rewards.empty()) {
    icon->sprite = ItemArt::GetItemSprite(rewards.front().id);
    count->Set(fmt::format("x{}", rewards.front().num));
  }
  look->SetCurrentState(Track().StateOf(step.prog) == ProgState::Claimed            ? "Claimed"
                        : GameManager::ProgDataModule().IsCanGet(kTrack, step.prog) ? "Ready"
                                                                                    : "Waiting");
  Box::Of(card.Get())->SetPosition({0, step.prog % 2 == 1 ? kStagger : -kStagger});
}

void DragonGiftItem::OnClickDraw() const {
  ProgDataModule& tracks = GameManager::ProgDataModule();
  const DragonGiftRewardConfig step = step_;
  const ProgState state = Track().StateOf(step.prog);
  const bool isNext = tracks.IsCanGet(kTrack, step.prog);
  if (state == ProgState::Claimed) return;
  if (isNext && state == ProgState::Claimable) {
    const auto claim = [&] {
      tracks.SendProgClaimReq(step.prog, Track().sid, kTrack);
      tracks.SetProgClaim(step.prog, Track().sid, kTrack);
    };
    CloverChestAnimDialog::ShowDialog({.rewardList = step.rewardList, .isBoxEnabled = false, .claim = claim});
  } else if (isNext && step.goodsId > 0) {
    SayThereIsNoStore();
  } else {
    Toast("PleasePurchasePackage");
  }
}

bool DragonGiftDialog::IsRunning() {
  return DateUtil::NewDate() < Track().endTime && GameManager::ProgDataModule().GetDragonGiftDetail(kTrack);
}

void DragonGiftDialog::ShowDialog() {
  if (IsRunning()) UI::Show<DragonGiftDialog>();
}

void DragonGiftDialog::ShowStart() {
  ProgDataModule& tracks = GameManager::ProgDataModule();
  UpdateDragonGiftItems();
  if (const int next = tracks.CanGetIndex(kTrack); next > 0) steps->ScrollTo(next - 1);
  subscriptions_ += tracks.OnProgChange.Subscribe([this] { UpdateDragonGiftItems(); });
  if (IsRunning()) timeLeft->Until(Track().endTime, [this] { Close(); });
}

void DragonGiftDialog::UpdateDragonGiftItems() {
  const DragonGiftDetail* detail = GameManager::ProgDataModule().GetDragonGiftDetail(kTrack);
  if (!detail) return;
  steps.Show(detail->rewardConfig,
             [](DragonGiftItem& item, const DragonGiftRewardConfig& step) { item.SetData(step); });
}

}  // namespace game
