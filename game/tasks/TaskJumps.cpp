/*
 * Leads the player to a place or a window: TaskTargets finds the building and brings it into view,
 * and a dialog opens either at once or through the `arrived` callback. For the build store, isTask
 * and arrowInfo are set before the dialog is shown. GetMapConstruction stands apart, as it only
 * picks a plot and moves nothing.
 */
#include "game/tasks/TaskJumps.h"

#include "engine/core/Log.h"
#include "game/map/BuildDataManager.h"
#include "game/map/MapConstruction.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/npc/NpcModule.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/TradingDialog.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/rules/ItemIds.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/shell/GameManager.h"
#include "game/tasks/FollowedHint.h"
#include "game/tasks/TaskSources.h"
#include "game/tasks/TaskTargets.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

void TaskJumps::FollowOnly() {
  Run::Get<FollowedHint>().Note();
  GameManager::NewGuideModule().GiveWay();
}

// --- The camera alone ---

void TaskJumps::JumpToBuilding(IVec3 cell, bool guide, std::function<void()> arrived) {
  TaskTargets::Show(GameManager::UserResourceManager().GetConstructionAsset(cell), guide, std::move(arrived));
}

bool TaskJumps::JumpToUnit(int unitId, bool guide, std::function<void()> arrived) {
  return TaskTargets::Show(TaskTargets::FirstOf(unitId), guide, std::move(arrived));
}

// The nearest below the first land, or to its right where that is no further out.
MapConstruction* TaskJumps::GetMapConstruction() {
  // A plot at x = 73 falls in neither group below, since both comparisons with kRight are strict.
  constexpr int kLeft = 30, kRight = 73, kBottom = 41, kTop = 82;
  struct Site {
    MapConstruction* plot = nullptr;
    IVec3 cell{0};
  };
  std::vector<Site> sites;
  for (const auto& [id, plot] : GameManager::MapLockModule().canUnlockPrefabs) {
    if (plot) sites.push_back({plot, MapLockModule::GetUnlockedPos(id)});
  }
  if (sites.empty()) {
    LogError("GetMapConstruction is null");
    return nullptr;
  }

  Site below, right;
  for (const Site& site : sites) {
    const bool isBelow = site.cell.z < kBottom && site.cell.x > kLeft && site.cell.x < kRight;
    // The highest z wins, as it is the closest to kBottom: of plots at z 30 and 36, the one at 36
    // stays.
    if (isBelow && (!below.plot || site.cell.z > below.cell.z)) below = site;
  }
  // Pairs compare x first, so the smaller x wins; at equal x the negated z favours the higher
  // plot: (75, -60) comes before (75, -50).
  const auto distance = [](const Site& site) { return std::pair(site.cell.x, -site.cell.z); };
  for (const Site& site : sites) {
    const bool isRight = site.cell.x > kRight && site.cell.z < kTop && site.cell.z > below.cell.z;
    if (isRight && (!right.plot || distance(site) < distance(right))) right = site;
  }
  // The comparison needs a plot from both groups; otherwise the first one collected is taken.
  if (!below.plot || !right.plot) return sites.front().plot;
  // The gaps to the two edges decide: a right plot at x 76 is 3 away and a lower one at z 36 is 5
  // away, so the right one is taken. It also wins a tie.
  return right.cell.x - kRight <= kBottom - below.cell.z ? right.plot : below.plot;
}

// --- Building ---

void TaskJumps::JumpToBuildUI(BuildingType type) {
  // The store may be open on another kind of building.
  GameManager::UIModule().CloseDialog("BuildStoreDialog");
  isTask = true;
  FollowOnly();
  BuildStoreDialog::ShowDialog(type);
}

void TaskJumps::JumpToBuildUI(int unitId) {
  arrowInfo = unitId;
  JumpToBuildUI(BuildDataManager::GetBuildTypeByUnitId(unitId));
}

void TaskJumps::JumpToBuildUnit(int unitId) {
  // A false from Show, as when there is no unfinished one, is what opens the store.
  if (!TaskTargets::Show(TaskTargets::UnfinishedOf(unitId), true)) JumpToBuildUI(unitId);
}

// --- Windows ---

void TaskJumps::JumpStash(StashType type) {
  JumpToUnit(type == StashType::Crop      ? kCropStash
             : type == StashType::Product ? kProductStash
                                          : kTemporaryStash);
  StashDialog::ShowDialog(type);
}

void TaskJumps::JumpToStashUpgrades(StashType type) {
  LeadTo(0);
  JumpStash(type);
}

void TaskJumps::JumpToHarborBuild() {
  JumpToUnit(kHarbor);
  HarborDialog::ShowDialog(HarborPanelType::Self);
}

void TaskJumps::JumpToTradeReward() {
  JumpToUnit(kTradingPost, false, [] { TradingDialog::ShowDialog(); });
}

void TaskJumps::JumpPlayGame() {
  JumpToUnit(int(SpecialBuildingUnitId::GameRoom));
  GameplayMainDialog::ShowDialog();
}

void TaskJumps::JumpTurntable() {
  constexpr int kWheel = int(SpecialBuildingUnitId::Turntable);
  // The wheel is looked up anew on arrival, so no pointer to it is held while the camera moves.
  JumpToUnit(kWheel, false, [] { TaskTargets::Tap(TaskTargets::FirstOf(kWheel)); });
}

void TaskJumps::JumpFish() { GoFishPanel::ShowGoFishedButton(); }

// --- People ---

void TaskJumps::JumpToNpcBubble(int npcTaskId) {
  const auto [figure, bubble] = TaskSources::NpcOfTask(npcTaskId);
  // Without a bubble to point at, the camera stays where it is.
  if (!bubble) return;
  AddArrow(*bubble);
  TaskTargets::Show(figure);
}

void TaskJumps::RecallNpc() {
  Object* tower = TaskTargets::FirstOf(int(SpecialBuildingUnitId::CropStealingHalt));
  // Show answers false for a missing tower, which also keeps the dereference below from a null
  // pointer.
  if (!TaskTargets::Show(tower)) return;
  if (const auto* loot = GameManager::BubbleModule().Get<BubbleProductStatePrefab>(*tower))
    AddArrow(*loot->object);
}

}  // namespace game
