/*
 * Binds the bubble classes to their prefabs and fills in what they show. Motion comes from tweens
 * that loop for ever, so no bubble here needs an update in each frame. BubbleBuildShowPerfab also
 * switches a colour change on its target in Start, which OnDestroy has to switch off again.
 */
#include "game/home/StateBubbles.h"

#include "engine/anim/Tween.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/home/BuildPerformance.h"
#include "game/home/Craftable.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/player/BuildingInfo.h"
#include "game/player/ItemArt.h"
#include "game/player/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/ui/SoundModule.h"

namespace game {

VIEW(BubbleBuildStatePrefab, View, "Bubble/BubbleBuildState")
VIEW(BubbleBuildShowPerfab, View, "Bubble/BubbleInfoShow")
VIEW(BubbleBuildCanUpgrade, View, "Bubble/BubbleBuildCanUpgrade")
WIDGET(BubbleProductItem)
VIEW(BubbleProductStatePrefab, View, "Bubble/BubbleProduct")
VIEW(BubbleOrderState, View, "Bubble/BubbleOrderState")
VIEW(BubbleArrow, View, "Bubble/BubbleArrow")

namespace {

// Breathes, so that the player sees it among the others.
void Pulse(Object* object) {
  // Half a second up to 1.12 and half a second back: one breath takes a second.
  Tween::Scale(object, 1.12f, 0.5f, {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

}  // namespace

void BubbleBuildStatePrefab::SetSwitchState(bool canFinish) {
  icon->object->SetActive(canFinish);
  if (canFinish) Pulse(onClickBtn->object);
}

void BubbleBuildShowPerfab::Start() {
  GameManager::SoundModule().PlaySound("Assets/halcyraartresource/Sound/Tab_Click.mp3", 1);
  const int unitId = Target()->Get<Craftable>()->unitId;
  // Relies on the order of BuildingType: whatever stands up to and including Community counts as a
  // home and shows its population.
  const bool isHome = BuildDataManager::GetBuildTypeByUnitId(unitId) <= BuildingType::Community;
  NameAuto->Set(ItemInfo::GetNameByUnitId(unitId));
  people->SetActive(isHome);
  if (isHome) {
    const int number = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
    PeopleAuto->Set(std::to_string(BuildingInfo::GetBuildPopulation(unitId, number)));
  }
  Target()->GetOrAdd<BuildPerformance>()->IsStartChangerColor(true);
}

void BubbleBuildShowPerfab::OnDestroy() {
  // The target may be gone before its bubble, and then there is no colour to reset.
  if (Target()) Target()->GetOrAdd<BuildPerformance>()->IsStartChangerColor(false);
}

void BubbleBuildCanUpgrade::Show(bool canUpgrade) {
  // Exactly one of the two signs is visible after each call.
  Upgrade->SetActive(canUpgrade);
  StashFull->SetActive(!canUpgrade);
}

void BubbleProductStatePrefab::InitProductData(std::vector<int> items) {
  Content.Show(std::move(items), [](BubbleProductItem& cell, int itemId) {
    cell.icon->sprite = ItemArt::GetItemSprite(itemId);
  });
}

void BubbleArrow::Start() {
  Box* box = Box::Of(arrow->object);
  // The goal is relative to where the prefab puts the arrow, so it swings between that place and
  // 30 units along y from it.
  Tween::To<&Box::Position, &Box::SetPosition>(
      box, box->Position() + Vec2(0, 30), 0.5f,
      {.ease = Ease::OutQuad, .loops = Tween::kForever, .alternate = true});
}

}  // namespace game
