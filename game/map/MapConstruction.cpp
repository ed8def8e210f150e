/*
 * Shows a plot of land that the player can open up, and takes the taps on it. CreateMapPrefab
 * builds the object with stakes, scaffolding and trees; the other two Create methods get one from
 * the pool and pass it to Register, which enters the player's own plots in MapLockModule.
 * UpdateMapData is the one place that matches parts and bubbles to the state. Taps lead from Lock
 * to the expansion dialog and from ToBeConfirmed to the reward, and do nothing on a friend's
 * island.
 */
#include "game/map/MapConstruction.h"

#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "game/art/ModelView.h"
#include "game/art/kit/Dice.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/PoolManager.h"
#include "game/map/plots/MapExDialog.h"
#include "game/map/plots/MapLockLightGroup.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/plots/MapLockedCloudGroup.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/rules/GridUtil.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/CountdownBubbles.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/shell/GameManager.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// What grows there: a plot always has the same. 0 is one of the woods, 9 open land.
int ModelOf(int plotId) {
  constexpr int kRandom[] = {0, 0, 11, 0, 11, 0, 0, 0, 0, 9, 11},
                kTrees[] = {4, 7, 2, 10, 6, 5, 3, 2, 8, 4, 5, 2, 9}, kStumps[] = {11, 11, 1, 11, 9, 11};
  // The plot's id is the seed, so the draws repeat each time. Changing the tables or the order of
  // draws would change the look of existing plots.
  Dice dice(std::to_string(plotId));
  const int drawn = dice.Pick(kRandom);
  // The first draw picks a group, the second a model in it: 0 goes on to kTrees, 9 to kStumps, and
  // 11 is used as it is. Seven of the eleven entries in kRandom are 0, so woods prevail.
  return drawn == 0 ? dice.Pick(kTrees) : drawn == 9 ? dice.Pick(kStumps) : drawn;
}

}  // namespace

// --- Making them ---

MapConstruction* MapConstruction::CreateMapPrefab(int plotId, int state, int finishTime) {
  Object* plot = Object::Create(std::to_string(plotId), GameManager::InitGameModule().mapSence);
  plot->SetPosition(GridUtil::GetCellPositionFromGridCellIndex(MapLockModule::GetUnlockedPos(plotId)));
  // A flat box over the whole plot, so that bare ground can be tapped too.
  plot->Add<BoxCollider>(Vec3(kSide, 0.2f, kSide), Vec3(0));
  auto* site = plot->Add<MapConstruction>();
  site->mapId = plotId;
  site->line_ = ModelView::Make("plot_stakes", plot);
  site->line_->name = "Line";
  site->unlocking_ = ModelView::Make("TempBuilding3X3", plot);
  site->unlocking_->SetLocalScale(0.75f);
  site->trees_ = ModelView::Make(fmt::format("LockedGrid{}", ModelOf(plotId)), plot);
  // Has to follow the making of all three parts, as it goes through the children present now.
  for (Object* part : plot->Children()) part->SetLocalPosition(Vec3(0));
  // These two rise above the ground and get boxes of their own size; the stakes get none.
  for (Object* part : {site->unlocking_.Get(), site->trees_.Get()}) {
    const Bounds size = part->Get<ModelView>()->Size();
    part->Add<BoxCollider>(size.Size(), size.Center());
  }
  site->SetLineState(false);
  site->UpdateMapData(state, finishTime);
  return site;
}

void MapConstruction::CreateUnlockedMap(int plotId, const PlotInfo& info, bool isFriend) {
  if (info.state != MapUnLockState::Lock) MapLockedCloudGroup::SendOperatorCloudEvent(std::to_string(plotId));
  MapConstruction* site = Run::Get<PoolManager>().GetObjectFromPool(PoolManager::kMapLock, plotId,
                                                                    int(info.state), info.finishTime);
  // A plot of the player's own that is already open needs no entry in MapLockModule, and
  // UpdateMapData has hidden it.
  if (isFriend || info.state != MapUnLockState::UnLocked) Register(site, isFriend);
}

void MapConstruction::CreatelockedMap(int plotId, bool isFriend) {
  Register(
      Run::Get<PoolManager>().GetObjectFromPool(PoolManager::kMapLock, plotId, int(MapUnLockState::Lock), 0),
      isFriend);
}

void MapConstruction::Register(MapConstruction* site, bool isFriend) {
  if (!site) return;
  // Must be set before UpdateMapData, which reads it to decide on bubbles.
  site->isFriend_ = isFriend;
  site->UpdateMapData(site->mapState, site->finishTime);  // only the own ones have bubbles
  if (isFriend) return site->SetLineState(false);
  MapLockModule& land = GameManager::MapLockModule();
  land.unlockPrefabs[site->mapId] = site;
  land.AddLine(*site);
}

// --- States ---

void MapConstruction::UpdateMapData(int state, int finish) {
  mapState = state;
  finishTime = finish;
  const auto shown = MapUnLockState(state);
  // UnLocked hides the whole plot. UnLocking shows scaffolding among the trees, Lock the trees
  // alone, and ToBeConfirmed neither, so that the ground is already cleared when the player
  // confirms.
  object->SetActive(shown != MapUnLockState::UnLocked);
  unlocking_->SetActive(shown == MapUnLockState::UnLocking);
  trees_->SetActive(shown != MapUnLockState::ToBeConfirmed);
  BubbleModule& bubbles = GameManager::BubbleModule();
  // Bubbles of the earlier state go first. As Register calls this again for the same state, they
  // would otherwise pile up.
  bubbles.RemoveAllBubbleFromObject(*object);
  if (isFriend_) return;
  // This bubble ends the unlocking by itself when its countdown is over.
  if (shown == MapUnLockState::UnLocking) bubbles.Create<BubbleMapUnLocking>(*object);
  if (shown == MapUnLockState::ToBeConfirmed)
    bubbles.Create<BubbleBuildStatePrefab>(*object)->SetSwitchState(true);
}

void MapConstruction::SetLineState(bool on) { line_->SetActive(on); }

// --- Taps ---

float MapConstruction::DistanceAlong(const Ray& ray, const RayHit& hit) const {
  // The plot's own ground box counts with its real distance; hits on other colliders, such as
  // those of the trees, are left to the base class.
  return hit.collider->object == object ? hit.distance : SelectableBase::DistanceAlong(ray, hit);
}

void MapConstruction::OnShortClickEvent() {
  SelectableBase::OnShortClickEvent();
  if (isFriend_ || !IsCanShortClick()) return;
  if (MapUnLockState(mapState) == MapUnLockState::Lock) OnClickForUnLock();
  if (MapUnLockState(mapState) == MapUnLockState::ToBeConfirmed) OnClickForComplete();
}

void MapConstruction::OnClickForUnLock() {
  if (GameManager::MapLockModule().CheckMapIsCanUnLock(MapLockModule::GetUnlockedPos(mapId)))
    MapExDialog::ShowDialog(mapId);
  else
    Toast("expansion_unavailable_toast");
}

void MapConstruction::OnClickForComplete() {
  const int plot = mapId;
  MapLockModule& land = GameManager::MapLockModule();
  // The reward goes by this number and not by the plot's id. It is read before FinishUnlockMap,
  // which closes the unlocking it belongs to.
  const int number = land.NextPlot();
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = MapLockModule::GetRewardList(number), .startObject = object});
  land.FinishUnlockMap(plot);
  MapLockLightGroup::SendClearMapLight(plot);
  MapLockedCloudGroup::SendOperatorCloudEvent(std::to_string(plot));
  Celebration::Announce({.text = LanguageHelper::Text("expansion_done"),
                         .picture = "shovel",
                         .size = Celebration::SizeOf(Celebration::Deed::Land),
                         .thing = object});
}

}  // namespace game
