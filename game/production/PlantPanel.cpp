/*
 * Shows the seeds in a strip, tells about the one that is pressed and starts sowing when it is
 * dragged out. Each button passes its pointer events on, to the panel for pressing and sowing and
 * to the list for leafing. PlantPanel::Drag decides between the two while the pointer moves. Show
 * has to run before a button gets events, because it sets the panel they go to.
 */
#include "game/production/PlantPanel.h"

#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/map/BuildManager.h"
#include "game/player/ItemArt.h"
#include "game/player/ItemInfo.h"
#include "game/player/LevelInfo.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

WIDGET(PlantButton)
VIEW(PlantPanel, UIFrame, "Edit/Prefabs/PlantEdit")

// --- A seed ---

void PlantButton::Show(int itemId, PlantPanel& panel) {
  itemId_ = itemId;
  panel_ = &panel;
  const int level = LevelInfo::GetUnlockLevelNum(itemId);
  // A crop that unlocks at exactly the player's level is open.
  isLocked_ = level > GameManager::PlayerData().Level();
  object->name = ItemInfo::GetItemNameById(itemId);
  plantSprite->sprite = ItemArt::GetItemSprite(itemId);
  plantSprite->grey = isLocked_;
  plantBg->skin = isLocked_ ? "cell/locked" : "cell";
  const std::vector<ItemConf>& cost = ItemInfo::GetItemCostList(itemId);
  priceText->Set(cost.empty() ? "" : std::to_string(cost.front().num));
  priceText->object->SetActive(!isLocked_);
  levelText->Set(LanguageHelper::Format("building_unlocklevel", level));
  levelText->object->SetActive(isLocked_);
}

void PlantButton::OnPointerDown(const PointerEvent&) {
  // A locked seed shows no details, but its release still reaches the panel.
  if (!isLocked_) panel_->Press(itemId_);
}
void PlantButton::OnPointerUp(const PointerEvent&) { panel_->Release(); }
// The list gets the beginning and the end of each drag, because it isn't known yet at the start
// whether the player leafs or sows.
void PlantButton::OnBeginDrag(const PointerEvent& event) { panel_->seeds->OnBeginDrag(event); }
void PlantButton::OnDrag(const PointerEvent& event) {
  // A locked seed can only move the strip. For others, the list gets the movement until the panel
  // takes the drag over.
  if (isLocked_ || !panel_->Drag(itemId_, event.position)) panel_->seeds->OnDrag(event);
}
void PlantButton::OnEndDrag(const PointerEvent& event) { panel_->seeds->OnEndDrag(event); }

// --- The strip ---

void PlantPanel::ShowFrame(Soil& soil) {
  UIModule& ui = GameManager::UIModule();
  if (!ui.HasShowMainUiFrameOpen()) ui.ShowUIFrame<PlantPanel>(Ref<Soil>(&soil));
}

std::vector<int> PlantPanel::Seeds() {
  std::vector<std::pair<int, int>> crops;  // level and item
  for (const ItemConfData& item :
       GameManager::ConfigModule().newConfigTable.itemConfigData->productConfig.detailList) {
    if (item.type == ItemUseingType::AgriculturalPdt && ItemArt::IfExistSpriteAndPrefab(item.id))
      crops.emplace_back(LevelInfo::GetUnlockLevelNum(item.id), item.id);
  }
  // Stable, so crops of the same level keep the order of the configuration.
  std::ranges::stable_sort(crops, {}, &std::pair<int, int>::first);
  std::vector<int> seeds;
  for (const auto& [level, item] : crops) {
    seeds.push_back(item);
    // Stops after adding the first locked crop: levels 1, 3, 5 and 7 give 1, 3 and 5 to a player
    // of level 3.
    if (level > GameManager::PlayerData().Level()) break;
  }
  return seeds;
}

void PlantPanel::ShowStart() {
  PlantBaseDialog::ShowStart();
  info->SetActive(false);
  seeds.Show(Seeds(), [this](PlantButton& seed, int itemId) { seed.Show(itemId, *this); });
}

void PlantPanel::Press(int itemId) {
  info->SetActive(true);
  nameTitleText->Set(ItemInfo::GetNameByUnitId(itemId));
  const std::vector<ItemConf>& cost = ItemInfo::GetItemCostList(itemId);
  priceDetailText->Set(cost.empty() ? "0" : std::to_string(cost.back().num));
  const int seconds = GameManager::BuffModule().GetItemProductTime(itemId);
  // 59 is shown as seconds alone, 60 as 1 and 0, and 125 as 2 and 5.
  timeDetailText->Set(seconds < 60 ? LanguageHelper::Format("time_s", seconds)
                                   : LanguageHelper::Format("time_ms", seconds / 60, seconds % 60));
  inventoryText->Set(LanguageHelper::Format("owned", GameManager::PlayerData().GetItemNum(itemId)));
}

bool PlantPanel::Drag(int itemId, Vec2 pointer) {
  constexpr int kFitting = 5;
  // Once sowing has begun, it goes on even if the pointer comes back over the strip.
  if (drag_.IsActive()) return true;
  // Up to 5 seeds fit, so there is nothing to leaf through and any drag sows at once. From 6 on,
  // sowing begins only when the pointer has left the mask.
  if (seeds->Count() > kFitting && Box::Of(maskBg)->Contains(pointer)) return false;
  info->SetActive(false);
  // Set before the drag begins, so that the seed is known from its first moment.
  Run::Get<BuildManager>().plantingUnitId = itemId;
  drag_.Begin(FieldDrag::Kind::Planting, ItemArt::GetItemSprite(itemId));
  return true;
}

void PlantPanel::Release() {
  info->SetActive(false);
  // Also reached after a press without a drag; the window closes only if End returns true.
  if (drag_.End()) Close();
}

}  // namespace game
