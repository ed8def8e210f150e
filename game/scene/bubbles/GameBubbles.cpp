#include "game/scene/bubbles/GameBubbles.h"
#include "engine/core/Run.h"
#include "game/config/records/ActivityLandConfig.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {

VIEW(BubbleGoFish, View)
VIEW(BubbleIsLandInfo, View)
VIEW(BubblePowerPrice, View)
VIEW(BubbleIsLandStatePrefab, View)

void BubbleIsLandInfo::InitData(const IslandGoodsData& goods) { nameText->Set(IslandConfig::NameOf(goods)); }

void BubbleIsLandStatePrefab::InitData(const IslandGoodsData& goods, std::function<void()> clear) {
  GameManager::GuideModule().PlayNextGuide();
  tapped_ = Run::Get<PlayerControlsMouse>().PressPosition();
  power_ = goods.needEnergy;
  powerIcon->SetActive(power_ != 0);
  giftIcon->SetActive(power_ == 0);
  Update();
  onClickBtn->onClick.Set([this, clear = std::move(clear)] {
    GameManager::GuideModule().PlayNextGuide();
    clear();
    Close();
  });
}

void BubbleIsLandStatePrefab::Update() {
  countText->Set(power_ != 0 ? std::to_string(power_ * GameManager::IslandModule().IslandMultiply()) : "");
}

std::vector<Rect> BubbleIsLandStatePrefab::Spared() const { return {FingerAt(tapped_)}; }

// It stays beside the buttons of the screen: one of them changes what it says.
void BubbleIsLandStatePrefab::OnClickTarget(bool onIt) {
  if (!onIt && Run::Get<PlayerControlsMouse>().MetIsland() && !GameManager::GuideModule().IsInGuide())
    Close();
}

}  // namespace game
