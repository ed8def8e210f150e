/*
 * Keeps the bubbles over the home island's buildings in step with the game's state. They sit on
 * one canvas, made when first asked for, and are indexed by the instance id of the object they
 * hang over. A production push for one building plays or stops its work animation and rebuilds its
 * bubble of ready products; a state event looks again at stashes, finished constructions and
 * orders. Both paths end in Create, Get and Remove, which keep the index and the bubbles in
 * agreement, so a bubble should not be opened or destroyed around them.
 */
#include "game/home/BubbleModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/home/BubbleStateEvent.h"
#include "game/home/BubbleStates.h"
#include "game/home/BuildPerformance.h"
#include "game/home/Buildable.h"
#include "game/home/CameraPerspective.h"
#include "game/home/Construction.h"
#include "game/home/CountdownBubbles.h"
#include "game/home/PlayerUI.h"
#include "game/home/Selectable.h"
#include "game/home/StateBubbles.h"
#include "game/home/TheUI.h"
#include "game/map/BuildDataManager.h"
#include "game/player/BuildingInfo.h"
#include "game/player/ItemIds.h"
#include "game/player/ItemInfo.h"
#include "game/player/StashModule.h"
#include "game/player/UnlockControlModule.h"
#include "game/production/BeeAnim.h"
#include "game/production/BreedingPlantAnime.h"
#include "game/production/BuildProductAnimControl.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Game.h"
#include "game/shell/GameManager.h"
#include "game/tasks/GuideModule.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/trade/OrderManager.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr int kFreightStation = 6305;

// Null both for an id that the registry does not know and for a construction without an object, so
// callers need a single test.
Object* ObjectOf(Uid uid) {
  const Construction* construction = Run::Get<BuildDataManager>().GetConstruction(uid);
  return construction ? construction->object : nullptr;
}

// Speaks for a kind of building through its first unit; null when none is built.
Object* FirstOf(int unitId) {
  const auto units = Run::Get<BuildDataManager>().GetUnits(unitId);
  return units.empty() ? nullptr : ObjectOf(units.front()->uid);
}

// What the player sees of the work itself.
void ShowWork(Object& building, const UserProduct& product, bool isBusy) {
  // The building must carry a Craftable, since the result is used unchecked.
  const int unitId = building.Get<Craftable>()->unitId;
  // Types other than Till share one animation control. Till units split further: the bee farm has
  // its bees, the fish farm shows nothing here, and the rest animate by what stands in the output
  // slots.
  if (BuildDataManager::GetBuildTypeByUnitId(unitId) != BuildingType::Till)
    return BuildProductAnimControl::BuildingAnimationStatus(building, isBusy);
  if (unitId == kBeeFarm) {
    auto* bees = building.GetOrAdd<BeeAnim>();
    isBusy ? bees->PlayAnimation() : bees->StopAnimation();
  } else if (unitId != kFishFarm) {
    building.GetOrAdd<BreedingPlantAnime>()->RefreshAnimalAnimPlay(product.output);
  }
}

// Of something that catches fish, the fish is what the player wants to see.
int ShownItem(int unitId, int itemId) {
  // If item 12 on the fish farm has rewards that start with item 40, 40 is shown. With an empty
  // reward list, or in another building, it stays 12.
  const std::vector<ItemConf>& rewards = ItemInfo::GetItemRewardList(itemId);
  return unitId == kFishFarm && !rewards.empty() ? rewards.front().id : itemId;
}

}  // namespace

void BubbleModule::Init() {
  subscriptions_ += Subscribe<PushProductionList>(
      [this](const PushProductionList& event) { OnPushProductionList(event.uid); });
  subscriptions_ += Subscribe<BubbleStateEvent>([this](const BubbleStateEvent&) { PlayBubbleChange(); });
}

void BubbleModule::Destroy() {
  // Events stop first, so none of them can open a bubble while the canvas is being taken down.
  // With canvas_ back at null, a later call of Layer builds a new one.
  subscriptions_.End();
  if (canvas_) canvas_->Destroy();
  canvas_ = nullptr;
  bubbles_.clear();
}

// --- Bubbles over one thing ---

Object* BubbleModule::Layer(BubbleLayer layer) {
  if (!canvas_) {
    Canvas* canvas = Canvas::Create("BubbleCanvas");
    canvas->order = -2;  // under the home screen
    canvas_ = canvas->object;
    canvas_->Add<Group>();
    // One box for each layer, made in the order of the enum, because the lookup below uses the
    // layer's number as the child's index.
    for (int i = 0; i < int(BubbleLayer::Count); ++i) Box::Create("Layer", canvas_)->Stretch();
  }
  return canvas_->Children().At(int(layer));
}

void BubbleModule::Register(BubblePrefabBase& bubble, Object& target, std::string_view kind) {
  bubbles_[target.InstanceId()].push_back(&bubble);
  bubble.Attach(target, kind);
}

std::vector<BubblePrefabBase*> BubbleModule::Over(const Object& target) const {
  // The result is a copy, not a view of the index. RemoveAllBubbleFromObject relies on that: it
  // walks this list while Remove erases from bubbles_.
  std::vector<BubblePrefabBase*> all;
  if (const auto found = bubbles_.find(target.InstanceId()); found != bubbles_.end()) {
    for (const Ref<BubblePrefabBase>& bubble : found->second) {
      // A bubble can be gone while its entry is still there; such entries are passed over.
      if (bubble) all.push_back(bubble);
    }
  }
  return all;
}

void BubbleModule::Remove(BubblePrefabBase& bubble) {
  // Searches all targets, as the caller names only the bubble. The loop has to end after a hit:
  // erasing the emptied entry makes `place` invalid, and a bubble is registered under one target
  // only.
  for (auto place = bubbles_.begin(); place != bubbles_.end(); ++place) {
    if (std::erase(place->second, Ref<BubblePrefabBase>(&bubble)) == 0) continue;
    if (place->second.empty()) bubbles_.erase(place);
    break;
  }
  // Runs even if the index did not hold the bubble.
  bubble.object->Destroy();
}

void BubbleModule::RemoveAllBubbleFromObject(const Object& target) {
  for (BubblePrefabBase* bubble : Over(target)) Remove(*bubble);
}

void BubbleModule::RemoveAllBubbleFromObject(Uid building) {
  if (const Object* target = ObjectOf(building)) RemoveAllBubbleFromObject(*target);
}

// --- Constructions ---

void BubbleModule::SetBuildStateBubble(Uid uid, BuildState state, int tipState, bool first) {
  Object* building = ObjectOf(uid);
  if (!building) return;
  // A completed building keeps its bubbles at this point; what is shown is worked out anew for the
  // whole island. The other states strip the building first, and those without a branch below
  // leave it bare.
  if (state == BuildState::BuildComplete) return PlayBubbleChange();
  RemoveAllBubbleFromObject(*building);
  if (state == BuildState::BuildFinish) {
    // Only tipState 1 turns the switch on; 0, 2 and 3 all turn it off. Create may return null,
    // hence the test.
    if (auto* bubble = Create<BubbleBuildStatePrefab>(*building)) bubble->SetSwitchState(tipState == 1);
  } else if (state == BuildState::InBuilding) {
    // BubbleBuilding::Start hands isFirstShow to ShowFinishNowBtn, so it has to be set before
    // Start runs.
    if (auto* bubble = Create<BubbleBuilding>(*building)) bubble->isFirstShow = first;
  }
}

void BubbleModule::ShowFinishNowBtn(Uid uid, bool show) {
  const Object* building = ObjectOf(uid);
  if (auto* bubble = building ? Get<BubbleBuilding>(*building) : nullptr) bubble->ShowFinishNowBtn(show);
}

void BubbleModule::ShowBuildingInfo(Selectable& building) { Create<BubbleBuildShowPerfab>(*building.object); }

// Passed on through the event bus: each open BubbleBuilding listens and picks out its own building
// by id.
void BubbleModule::GetPushBuildTimeChange(const ws::PushBuildTimeChange& message) { Publish(message); }

bool BubbleModule::GetJumpBuildFromBubble(BuildingType type, bool jump) {
  // Judges by the bubbles on show, not by the records: a construction without one does not count
  // as waiting. The first match of each sort is kept.
  Object *finished = nullptr, *inBuilding = nullptr;
  for (const auto& [uid, record] : Run::Get<BuildDataManager>().builtConstructions) {
    Object* building = ObjectOf(uid);
    if (!building || BuildDataManager::GetBuildTypeByUnitId(record.unitId) != type) continue;
    if (!finished && Get<BubbleBuildStatePrefab>(*building)) finished = building;
    if (!inBuilding && Get<BubbleBuilding>(*building)) inBuilding = building;
  }
  // One that is finished comes before one still being built, wherever they stand in the registry.
  Object* waits = finished ? finished : inBuilding;
  if (waits && jump) {
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(*waits);
    Create<BubbleArrow>(*waits);
    GameManager::UIModule().CloseAll();
  }
  // True means that nothing waits. The answer is the same with and without `jump`.
  return !waits;
}

void BubbleModule::ShowBuildingBubbles(bool show) {
  if (!canvas_) return;
  // The bubbles stay alive and only turn transparent. Touches are switched along with that, or
  // unseen bubbles would still catch taps.
  canvas_->Get<Group>()->alpha = show ? 1.f : 0.f;
  canvas_->Get<Group>()->takesTouches = show;
}

// --- What the player could do ---

void BubbleModule::PlayBubbleChange() {
  auto& map = Run::Get<BuildDataManager>();
  const GuideModule& guide = GameManager::GuideModule();
  // Nothing is worked out before the main scene is loaded, nor during the guide, except where
  // IsInGuide agrees to 23 or 5.
  if (!map.isMainSceneLoaded || (guide.IsInGuide() && !guide.IsInGuide(23) && !guide.IsInGuide(5))) return;
  for (const auto& [unitId, type] :
       {std::pair(kProductStash, StashType::Product), {kCropStash, StashType::Crop}}) {
    if (Object* stash = FirstOf(unitId)) ShowStashTip(*stash, BubbleStates::OfStash(type));
  }
  GameManager::StashModule().CreateTmpBubble();
  for (const auto& [uid, record] : map.builtConstructions) {
    if (record.buildState != BuildState::BuildFinish) continue;
    const Object* building = ObjectOf(uid);
    auto* bubble = building ? Get<BubbleBuildStatePrefab>(*building) : nullptr;
    // Only updates a bubble that is already there; SetBuildStateBubble is what creates it.
    if (bubble) bubble->SetSwitchState(BuildingInfo::IsMaterialEnough(record.unitId));
  }
  ShowOrderTips();
}

// State 0 takes the bubble away, 2 shows it with true and 3 with false. An existing bubble is
// reused, so frequent refreshes do not open it again.
void BubbleModule::ShowStashTip(Object& stash, int tipState) {
  auto* bubble = Get<BubbleBuildCanUpgrade>(stash);
  if (tipState == 0) {
    if (bubble) Remove(*bubble);
    return;
  }
  if (!bubble) bubble = Create<BubbleBuildCanUpgrade>(stash);
  if (bubble) bubble->Show(tipState == 2);
}

void BubbleModule::ShowOrderTips() {
  const auto any = [](OrderType type, bool (*fits)(const ws::UserOrderInfo&)) {
    return std::ranges::any_of(GameManager::OrderManager().GetOrderList(type),
                               [&](const ws::UserOrderInfo* order) { return fits(*order); });
  };
  // The mark on the home screen is set before the building is looked up, so it is right even when
  // that building does not stand on the island. The bubble is touched only when its presence has
  // to change.
  const auto show = [&](OrderType type, int unitId, bool on) {
    if (PlayerUI* screen = Run::Get<TheUI>().Screen()) screen->SetOrderMarking(type, on);
    Object* building = FirstOf(unitId);
    if (!building) return;
    auto* bubble = Get<BubbleOrderState>(*building);
    if (on && !bubble) Create<BubbleOrderState>(*building);
    if (!on && bubble) Remove(*bubble);
  };
  show(OrderType::Plane, kFreightStation, any(OrderType::Plane, BubbleStates::IsCanSubmit));
  // While the harbor is locked, its mark and its bubble are both left alone.
  if (GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::Harbor))
    show(OrderType::Train, kHarbor, any(OrderType::Train, BubbleStates::IsCanLoad));
}

// --- Products ---

void BubbleModule::OnPushProductionList(Uid uid) {
  const auto& map = Run::Get<BuildDataManager>();
  Object* building = ObjectOf(uid);
  const UserProduct* product = GameManager::BuildTimeManager().GetProduct(uid);
  // Farmland plots go no further, and neither does a building that lacks an object or a product
  // record.
  if (!building || !product || map.IsPlowland(uid)) return;
  // Stops here for unfinished buildings; otherwise the clearing below would take away their
  // construction bubble.
  if (building->Get<Selectable>()->IsBuildingState() != BuildState::BuildComplete) return;

  const int unitId = building->Get<Craftable>()->unitId;
  const auto isMade = [](const ProductSlot& slot) { return slot.state == SlotStatus::InProduct; };
  // One slot in production is enough, whether it is in the output or still in the queue.
  const bool isBusy =
      std::ranges::any_of(product->output, isMade) || std::ranges::any_of(product->queue, isMade);
  ShowWork(*building, *product, isBusy);
  std::vector<int> ready;
  // Each shown item is listed once, in slot order: complete slots with 7, 7 and 9 give {7, 9}.
  // Comparing after ShownItem also merges different catches that share their first reward.
  for (const ProductSlot& slot : product->output) {
    const int item = ShownItem(unitId, slot.itemId);
    if (slot.state == SlotStatus::Complete && std::ranges::find(ready, item) == ready.end())
      ready.push_back(item);
  }
  auto* performance = building->GetOrAdd<BuildPerformance>();
  // Taken off before it may be added again, so repeated pushes for an idle building do not pile it
  // up.
  performance->RemoveFactorFreeState();
  RemoveAllBubbleFromObject(*building);
  if (!isBusy) performance->AddFactorFreeState();
  // With nothing ready the building stays without a bubble, and no task is told.
  if (ready.empty()) return;
  if (auto* bubble = Create<BubbleProductStatePrefab>(*building)) bubble->InitProductData(ready);
  Publish(PushUpdateTask{{TaskType::NewProductComplete}});
}

void BubbleModule::ShowTemporaryStore(bool hasRotted, int aboutToRot) {
  Object* store = FirstOf(kTemporaryStash);
  if (!store) return;
  RemoveAllBubbleFromObject(*store);
  // Rotten goods come before those about to rot: (true, 7) shows kRotItemKey, (false, 7) shows
  // item 7, and (false, 0) just leaves the store cleared.
  const int shown = hasRotted ? kRotItemKey : aboutToRot;
  if (shown == 0) return;
  if (auto* bubble = Create<BubbleProductStatePrefab>(*store)) bubble->InitProductData({shown});
}

}  // namespace game
