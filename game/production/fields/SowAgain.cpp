#include "game/production/fields/SowAgain.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/map/edit/BuildManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"

namespace game {

void SowAgain::Offer(int crop) {
  if (crop == 0 || GameManager::GuideModule().IsInGuide()) return;
  auto* offer = Run::Get<World>().FindByType<SowAgain>();
  if (!offer) offer = Object::Create("SowAgain")->Add<SowAgain>();
  offer->crop_ = crop;
  offer->Rest();
}

void SowAgain::Rest() {
  constexpr float kSeconds = 6;
  CancelInvokes();
  Invoke(kSeconds, [this] { object->Destroy(); });
}

void SowAgain::Update() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  if (pointer.WasPressed() && IsMeant()) {
    CancelInvokes();
    cameraHold_ += Run::Get<TheCamera>().SetCameraStatic();
    isMeant_ = true;
  }
  // A tap still shows all seeds, and whoever holds a plot moves it.
  if (isMeant_ && pointer.GetIsMove() && Run::Get<OpenThings>().IsEmpty()) {
    Run::Get<BuildManager>().plantingUnitId = crop_;
    drag_.Begin(FieldDrag::Kind::Planting, ItemArt::GetItemSprite(crop_), pointer.PressPosition());
  }
  drag_.Move(pointer.Way(), Run::Get<Clock>().FrameTime());
  if (!isMeant_ || (pointer.IsHeld() && !PlayerControlsMouse::IsDoubleTouch())) return;
  isMeant_ = false;
  drag_.Drop();
  cameraHold_.End();
  Rest();
}

bool SowAgain::IsMeant() const {
  const SelectableBase* pressed = Run::Get<PlayerControlsMouse>().GetCurSelectObject();
  const auto* plot = pressed ? pressed->object->Get<Soil>() : nullptr;
  return plot && !plot->plant && Run::Get<PlayerControlsMouse>().MetIsland() &&
         GameManager::UIModule().IfInMainScene() && Run::Get<OpenThings>().IsEmpty() &&
         GameManager::PlayerData().CheckItemsIsEnough(ItemInfo::GetItemCostList(crop_));
}

}  // namespace game
