#include "game/shop/GiftButton.h"

#include "game/events/ProgDataModule.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/daily/DragonGiftDialog.h"

namespace game {

VIEW(GiftButton, View)
VIEW(DragonGiftButton, View)

void GiftButton::Awake() {
  button->onClick.Add([] { GameManager::RechargeStoreModule().ShowTimingGiftPackDialog(); });
}

void GiftButton::GiftCountdown(int64_t expireTime, int giftPackageId) {
  giftText->Until(expireTime, [giftPackageId] {
    GameManager::RechargeStoreModule().RemoveTriggerGiftPackageInfo(giftPackageId);
  });
}

bool DragonGiftButton::IsShown() {
  return GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::DragonGift) &&
         DragonGiftDialog::IsRunning();
}

void DragonGiftButton::Awake() { button->onClick.Add(DragonGiftDialog::ShowDialog); }

void DragonGiftButton::GiftCountdown() {
  const ProgDataModule& tracks = GameManager::ProgDataModule();
  object->SetActive(IsShown());
  redPoint->SetRedPointVisible(tracks.GetCanRewardIndex(ProgKey::dragon) != 0);
  giftText->Until(tracks.GetProgDataItem(ProgKey::dragon).endTime, [this] { object->SetActive(false); });
}

}  // namespace game
