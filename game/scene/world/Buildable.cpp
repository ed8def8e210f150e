/*
 * Holding a building and constructing it are two separate courses here. StartBuild and FinishBuild
 * enclose the holding; in between, moves and turns run through Stand, which shifts the object,
 * colours it, marks what blocks it and redraws the cells. RestorePositionAndRotate goes round
 * Stand and only puts the object back. Construction follows the state kept in Selectable:
 * IsChangeBuildState copies it to the record and picks scaffold and bubble by it. The finish time
 * is kept here, in the record and on the bubble, so changes belong in SetBuildFinishTime.
 */
#include "game/scene/world/Buildable.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/MapManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/MapGridEditCtrl.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/CountdownBubbles.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Placing.h"
#include "game/scene/world/Plant.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/ui/general/Celebration.h"

namespace game {
namespace {

BuildingType TypeOf(const Craftable& unit) { return BuildDataManager::GetBuildTypeByUnitId(unit.unitId); }

}  // namespace

// An id from a visited island may equal one of the player's own, so the island is asked before the
// registry. Callers have to test for null.
BuiltConstructionData* Buildable::Record() const {
  return Craft().island == OnIsland::Own ? Run::Get<BuildDataManager>().GetBuiltConstructionData(Craft().uid)
                                         : nullptr;
}

// Added at the first use, so an object to which nothing happens carries none.
BuildPerformance& Buildable::Performance() const { return *object->GetOrAdd<BuildPerformance>(); }

// --- Placing ---

void Buildable::StartBuild() {
  // A second call ends here; otherwise it would add another Placing, and FinishBuild removes just
  // one.
  if (std::exchange(placing_, true)) return;
  object->Get<Selectable>()->SetEnabled(false);
  Performance().IsStartBuild(true);
  object->Add<Placing>();
}

void Buildable::FinishBuild() {
  // Without a StartBuild before it this does nothing, so the Placing fetched below is the one
  // added there.
  if (!std::exchange(placing_, false)) return;
  // Has to come before the removal, since SetOnDragMode finds the Placing on the object and does
  // nothing without it.
  SetOnDragMode(false);
  Placing* placing = object->Get<Placing>();
  placing->Settle();
  object->Remove(placing);
  // An empty list takes the marks off whatever was in the way last.
  MarkInTheWay({});
  GameManager::MapManager().Grid().RemovePlaneForBuilding();
  GameManager::MapManager().Grid().SetMapLineShowOfClose(false);
  object->Get<Selectable>()->SetEnabled(true);
  Performance().IsStartBuild(false);
}

void Buildable::SetOnDragMode(bool drag) {
  if (auto* placing = object->Get<Placing>()) placing->SetDragged(drag);
}

void Buildable::SetBuildPositionTemporary(Vec3 position) {
  if (placing_) FindAutoPosition(position);
}

void Buildable::RotateManually() {
  // Keeps the cell and wraps the direction: 3 becomes 0.
  if (placing_) Stand(GridUtil::GetCellPositionFromGridCellIndex(Craft().Cell()), (Craft().Dir() + 1) % 4);
}

void Buildable::Stand(Vec3 position, int dir) {
  const Craftable& unit = Craft();
  // It stays as high as it hangs: grass would come up and go again under what touches the ground.
  const Vec3 lifted(0, object->Position().y - Placement::kMapHeight, 0);
  // The offset keeps the present height: an object 1.5 above kMapHeight is passed (0, 1.5, 0). The
  // move comes first, because the check and the cells below read cell and direction back from the
  // object.
  Placement::UpdateObjectPosition(*object, Placement::GetBuildBoundsById(unit.unitId), position, dir, lifted);
  Performance().ChangeColor(CheckIfCanBuild());
  // Plants get the colour, but neither marks on their neighbours nor the plane of cells.
  if (TypeOf(unit) == BuildingType::Plant) return;
  MarkInTheWay(GameManager::UserResourceManager().InTheWayOf(unit));
  MapGridEditCtrl& grid = GameManager::MapManager().Grid();
  grid.UpdataGridMapPlane(Placement::GetCells(unit.unitId, unit.Cell(), unit.Dir()), unit.unitId);
  grid.SetMapLineShowOfClose(true);
}

void Buildable::MarkInTheWay(const std::vector<Object*>& things) {
  // The old marks go before the new ones are set, so a thing in both lists ends up marked. An old
  // reference may be empty by now and is passed over.
  for (const Ref<Object>& before : std::exchange(inTheWay_, {things.begin(), things.end()}))
    if (before) before->GetOrAdd<BuildPerformance>()->SetInTheWay(false);
  for (Object* thing : things) thing->GetOrAdd<BuildPerformance>()->SetInTheWay(true);
}

bool Buildable::CheckIfCanBuild() const {
  const Craftable& unit = Craft();
  // For an admin or a plant the overlap isn't even asked about.
  return Run::Get<GameManager>().GetIsAdmin() || TypeOf(unit) == BuildingType::Plant ||
         !Run::Get<Placement>().CheckBuildIsOverLay(unit.unitId, unit.Cell(), unit.Dir());
}

void Buildable::SetRestorePositionAndRotate() {
  restorePosition_ = object->Position();
  restoreDir_ = Craft().Dir();
}

void Buildable::RestorePositionAndRotate() {
  // A stored position of exactly zero means that nothing was stored. The stored place isn't
  // cleared, so it can be gone back to again.
  if (restorePosition_ != Vec3(0))
    Placement::UpdateObjectPosition(*object, Craft().unitId, restorePosition_, restoreDir_);
}

// --- Construction ---

void Buildable::SetBuildFinishTime(int64_t finish, int64_t start) {
  // The exchange hands back the old time. The bubble is told only if the time differs, while the
  // record is written either way.
  const bool hasMoved = std::exchange(finishTime, finish) != finish;
  if (start != 0) startTime = start;
  if (BuiltConstructionData* record = Record()) record->finishTime = finish;
  if (auto* bubble = hasMoved ? GameManager::BubbleModule().Get<BubbleBuilding>(*object) : nullptr)
    bubble->FollowTime();
}

void Buildable::IsChangeBuildState() {
  BubbleModule& bubbles = GameManager::BubbleModule();
  const Craftable& unit = Craft();
  if (unit.island != OnIsland::Own) return;
  const BuildState state = object->Get<Selectable>()->IsBuildingState();
  // Written before the branches, because OnBuilding may set BuildComplete straight away, and this
  // older state must not overwrite that.
  if (BuiltConstructionData* record = Record()) record->buildState = state;
  // A moment later, when the server has heard of it too.
  Invoke(1, [] { Publish(PushUpdateTask{{TaskType::NewBuildComplete, TaskType::NewBuild}}); });
  if (state == BuildState::InBuilding) {
    bubbles.SetBuildStateBubble(unit.uid, state, 0, false);
    OnBuilding();
  } else if (state == BuildState::BuildFinish) {
    Performance().DestroyTempObjectForBuilding();
    bubbles.SetBuildStateBubble(unit.uid, state, BuildingInfo::IsMaterialEnough(unit.unitId), false);
  } else if (state == BuildState::BuildComplete) {
    Performance().DestroyTempObjectForBuilding();
    bubbles.RemoveAllBubbleFromObject(unit.uid);
  }
}

void Buildable::OnBuilding() {
  // A unit that takes no time skips scaffold and BuildFinish and is complete at once.
  if (BuildingInfo::GetBuildTimeById(Craft().unitId, 1) == 0)
    object->Get<Selectable>()->SetIsBuildingState(BuildState::BuildComplete);
  else
    Performance().CreateTempObjectForBuilding();
}

void Buildable::SetBuildingComplete() {
  const int unitId = Craft().unitId;
  Selectable& selectable = *object->Get<Selectable>();
  // Being finished already ends it here, so a repeated call neither sets the state back nor
  // publishes NextGuide twice.
  if (BuildDataManager::IsTypeIsRoad(BuildingType::Garnish, unitId) ||
      selectable.IsBuildingState() == BuildState::BuildFinish ||
      selectable.IsBuildingState() == BuildState::BuildComplete)
    return;
  const bool takesTime = BuildingInfo::GetBuildTimeById(unitId, 1) != 0;
  // What took time stops at BuildFinish and waits for the player; the rest goes straight to
  // BuildComplete.
  selectable.SetIsBuildingState(takesTime ? BuildState::BuildFinish : BuildState::BuildComplete);
  if (Run::Get<Situation>().IsInGuide()) Publish(NextGuide{unitId});
}

void Buildable::HandleFirshBuildAction() {
  const BuildingType type = TypeOf(Craft());
  // Relies on the order of BuildingType: the types listed after Special get no hop, like garnish
  // and plowland.
  if (type == BuildingType::Garnish || type > BuildingType::Special || Craft().unitId == kPlowland) return;
  Performance().PlayBuildFinishState();
  if (type == BuildingType::Factory || type == BuildingType::Till) Performance().AddFactorFreeState();
}

void Buildable::Celebrate(Phrase text) const {
  // Further copies cost more than the first.
  const int unitId = Craft().unitId, copy = GameManager::UserResourceManager().GetBuildCompleteBuildNum(
                                         unitId, BuildState::BuildComplete);
  // Both cost lists for this copy are joined, as the size of the celebration goes by the whole
  // price.
  std::vector<ItemConf> price = BuildingInfo::GetBuildCostById(unitId, copy);
  std::ranges::copy(BuildingInfo::GetBuildCostAfterById(unitId, copy), std::back_inserter(price));
  // Of hedges and benches many are put up one after the other, and what they are can be seen. For a building
  // the player has waited, and often saved.
  using enum Celebration::Size;
  // The greater of two sizes, so the enum must run from small to large. A factory with a price
  // worth Small still gets Medium; a garnish worth Small stays Small and is shown without words.
  const Celebration::Size size =
      std::max(Celebration::SizeFor(price), TypeOf(Craft()) == BuildingType::Garnish ? Small : Medium);
  const bool isTold = size != Small;
  // The name goes on a line above the text, but an empty text stays empty and gets no name either.
  if (isTold && !text.Str().empty()) text = ItemInfo::GetNameByUnitId(unitId) + "\n" + std::move(text);
  Celebration::Announce({.text = isTold ? std::move(text) : Phrase(),
                         .picture = ItemArt::GetItemSprite(Craft().unitId),
                         .size = size,
                         .thing = object});
}

void Buildable::RefreshFactoryBuildState() const {
  const Craftable& unit = Craft();
  // With an id of 0 there is nothing to ask for yet. For a complete building InitComponents sends
  // the same message once the id is set.
  if (unit.uid != 0 && (TypeOf(unit) == BuildingType::Factory || TypeOf(unit) == BuildingType::Till))
    Publish(PushProductionList{unit.uid});
}

}  // namespace game
