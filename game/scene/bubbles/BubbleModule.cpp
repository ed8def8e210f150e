/*
 * Turns the state of buildings, production and tutorials into bubbles over things, and leaves
 * their placing to BubbleCanvas. Events subscribed to in Init carry little or nothing, so the
 * handlers look up the present state, find the object by its uid and swap its bubble for the
 * fitting one. The canvases are shared state in canvases_: CanvasOf makes one when it is first
 * asked for, while the queries skip those that don't exist yet. Arrows have a canvas of their own,
 * which lets them outlive a change of the other bubbles over the same thing.
 */
#include "game/scene/bubbles/BubbleModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/production/looks/WorkLooks.h"
#include "game/protocol/game/island.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleStateEvent.h"
#include "game/scene/bubbles/CountdownBubbles.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/bubbles/StateBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/BegunWork.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

// In the order of BubblePlace. The home screen has the order -1.
constexpr struct {
  std::string_view name;
  int order;
} kCanvases[] = {{"BubbleCanvas", UILayerConst::IslandBubbles},
                 {"VisitBubbleCanvas", UILayerConst::IslandBubbles},
                 {"IsLandBubbleCanvas", UILayerConst::IslandBubbles},
                 {"GuideBubbleCanvas", UILayerConst::IslandBubbles}};

// Null when no construction is registered under the uid, so callers must check before they use it.
Object* ObjectOf(Uid uid) {
  // States may come before their buildings stand, which is nothing to warn of.
  const Construction* building = ValueOr(Run::Get<BuildDataManager>().constructions, uid);
  return building ? building->object : nullptr;
}

// Each kind once, in the order of the slots. Of something that catches fish, the player wants to see the
// fish.
std::vector<int> ReadyItems(int unitId, std::vector<ProductSlot> slots) {
  // Sorts the by-value copy, so the product's own output keeps its order.
  std::ranges::stable_sort(slots, {}, &ProductSlot::slotId);
  std::vector<int> items;
  for (const ProductSlot& slot : slots) {
    if (slot.state != SlotStatus::Complete) continue;
    const std::vector<ItemConf>& rewards = ItemInfo::GetItemRewardList(slot.itemId);
    // An empty reward list falls back to the slot's own item. Doubles are dropped after this
    // choice: complete slots 3, 1 and 2 with items 7, 5 and 7 give {5, 7}.
    const int item = unitId == kFishFarm && !rewards.empty() ? rewards.front().id : slot.itemId;
    if (std::ranges::find(items, item) == items.end()) items.push_back(item);
  }
  return items;
}

}  // namespace

void BubbleModule::Init() {
  subscriptions_ += Subscribe<PushProductionList>(
      [this](const PushProductionList& event) { OnPushProductionList(event.uid); });
  subscriptions_ += Subscribe<BubbleStateEvent>([this](const auto&) { PlayBubbleChange(); });
}

void BubbleModule::Destroy() {
  // The member is emptied before anything closes, so code that runs during CloseAll finds no
  // half-closed canvas in it.
  for (BubbleCanvas* canvas : std::exchange(canvases_, {})) {
    if (!canvas) continue;
    canvas->CloseAll();
    canvas->object->Destroy();
  }
}

// --- Canvases ---

BubbleCanvas& BubbleModule::CanvasOf(BubblePlace place) {
  // The place is the index into both kCanvases and canvases_, so a new place needs an entry in
  // each. The order of the arrows' canvas is set anew on every call for it, not when the
  // tutorial's state changes.
  const auto [name, order] = kCanvases[size_t(place)];
  Ref<BubbleCanvas>& canvas = canvases_[size_t(place)];
  if (!canvas) canvas = BubbleCanvas::Create(name, order);
  // Only a tutorial that darkens the screen needs its arrows above all else.
  if (place == BubblePlace::Guide)
    canvas->object->Get<Canvas>()->order =
        Run::Get<Situation>().IsInGuide() ? UILayerConst::HighLayer : UILayerConst::IslandBubbles;
  return *canvas;
}

// The home and visit canvases are shown in turn, never both by this call. Outside the main game
// play the visit canvas is left as it was.
void BubbleModule::ShowOwnBubbles(bool show) {
  areOwnShown_ = show;
  CanvasOf(BubblePlace::Home).SetShown(show);
  if (Run::Get<GamePlayScenes>().GetIsMainGamePlay()) CanvasOf(BubblePlace::Visit).SetShown(!show);
}

void BubbleModule::ClearVisitBubbleCanvas() { CanvasOf(BubblePlace::Visit).CloseAll(); }

// --- Bubbles over one thing ---

std::vector<BubblePrefabBase*> BubbleModule::Over(const Object& target) const {
  // The result is a list of the caller's own, so bubbles may be closed while looping over it.
  const auto* anchor = target.GetExact<BubbleAnchor>();
  return anchor ? anchor->Bubbles() : std::vector<BubblePrefabBase*>();
}

std::vector<Rect> BubbleModule::SignPlaces() const {
  std::vector<Rect> places;
  for (const BubbleCanvas* canvas : canvases_)
    if (canvas) canvas->AddSigns(places);
  return places;
}

// Reads the slot directly, since CanvasOf would create a canvas just to find it empty.
std::vector<const Object*> BubbleModule::PointedAt() const {
  const BubbleCanvas* arrows = canvases_[size_t(BubblePlace::Guide)];
  return arrows ? arrows->Targets() : std::vector<const Object*>();
}

// Canvases are asked in the order of BubblePlace, and the first that has a sign there wins.
Object* BubbleModule::ThingSignedAt(Vec2 point) const {
  for (const BubbleCanvas* canvas : canvases_)
    if (Object* thing = canvas ? canvas->ThingSignedAt(point) : nullptr) return thing;
  return nullptr;
}

// With null for `kept` all go but the arrows, which must stay when a building merely changes its
// state.
void BubbleModule::RemoveOthers(const Object& target, const BubblePrefabBase* kept) {
  const BubbleCanvas* arrows = canvases_[size_t(BubblePlace::Guide)];
  for (BubblePrefabBase* bubble : Over(target)) {
    if (bubble != kept && !(arrows && arrows->Holds(*bubble))) bubble->Close();
  }
}

void BubbleModule::RemoveAllBubbleFromObject(Uid building) {
  if (const Object* target = ObjectOf(building)) RemoveAllBubbleFromObject(*target);
}

// --- Arrows ---

BubblePrefabBase* BubbleModule::CreateGuideBubble(Object& target, float raised) {
  // A NewGuideBubbleArrow takes precedence: the plain arrow is then refused and the caller gets
  // null.
  if (Get<NewGuideBubbleArrow>(target)) return nullptr;
  auto* arrow = Create<BubbleArrow>(target, BubblePlace::Guide);
  if (arrow) arrow->offset.y += raised;
  return arrow;
}

// Replaces a plain arrow over the target. The offset is set outright here, whereas
// CreateGuideBubble adds to the one the arrow has.
BubblePrefabBase* BubbleModule::CreateNewGuideBubble(Object& target, Vec2 offset) {
  Remove<BubbleArrow>(target);
  auto* arrow = Create<NewGuideBubbleArrow>(target, BubblePlace::Guide);
  if (arrow) arrow->offset = offset;
  return arrow;
}

// True means that no building of the type waits, so there was nothing to jump to. A finished one
// is preferred to one in building, wherever they come in the map: with A in building and B
// finished, the camera goes to B and the result is false. Without `jump` it only answers.
bool BubbleModule::GetJumpBuildFromBubble(BuildingType type, bool jump) {
  Object *finished = nullptr, *inBuilding = nullptr;
  for (const auto& [uid, record] : Run::Get<BuildDataManager>().builtConstructions) {
    Object* building = ObjectOf(uid);
    if (!building || BuildDataManager::GetBuildTypeByUnitId(record.unitId) != type) continue;
    if (!finished && Get<BubbleBuildStatePrefab>(*building)) finished = building;
    if (!inBuilding && Get<BubbleBuilding>(*building)) inBuilding = building;
  }
  Object* waits = finished ? finished : inBuilding;
  if (waits && jump) {
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(*waits);
    CreateGuideBubble(*waits);
    GameManager::UIModule().CloseAll();
  }
  return !waits;
}

// --- Constructions ---

void BubbleModule::SetBuildStateBubble(Uid uid, BuildState state, int tipState, bool first) {
  // What tipState means depends on the state: a complete building picks its bubble by it, a
  // finished one only compares it with kReady, and the rest ignore it.
  Object* building = ObjectOf(uid);
  if (!building) return;
  if (state == BuildState::BuildComplete) return DealWithBuildTipState(*building, tipState);
  if (state == BuildState::BuildFinish) {
    return KeepOnly<BubbleBuildStatePrefab>(*building, true)->SetSwitchState(tipState == BubbleTip::kReady);
  }
  // Clearing comes first, so a building in any remaining state ends with no state bubble, and one
  // in building gets a fresh one.
  RemoveAllBubbleFromObject(*building);
  if (state != BuildState::InBuilding) return;
  Create<BubbleBuilding>(*building)->isFirstShow = first;
}

// The upgrade and full tips come before the building's own sign and share one bubble, told apart
// by the flag. A unit without an entry in signs_, or whose entry has no `show`, loses its bubbles.
void BubbleModule::DealWithBuildTipState(Object& building, int tipState) {
  if (tipState == BubbleTip::kCanUpgrade || tipState == BubbleTip::kFull) {
    return KeepOnly<BubbleBuildCanUpgrade>(building, true)->Show(tipState == BubbleTip::kCanUpgrade);
  }
  const auto sign = std::ranges::find(signs_, building.Get<Craftable>()->unitId, &BuildingSign::unitId);
  if (sign != signs_.end() && sign->show)
    sign->show(building, tipState == BubbleTip::kReady);
  else
    RemoveAllBubbleFromObject(building);
}

void BubbleModule::ShowReady(Object& building, bool isReady, std::string_view picture) {
  if (auto* bubble = KeepOnly<BubbleOrderStatePrefab>(building, isReady))
    bubble->bubbleIcon->sprite = picture;
}

// Does nothing unless the building has its BubbleBuilding already; it never opens one.
void BubbleModule::ShowFinishNowBtn(Uid uid, bool show) {
  const Object* building = ObjectOf(uid);
  if (auto* bubble = building ? Get<BubbleBuilding>(*building) : nullptr) bubble->ShowFinishNowBtn(show);
}

void BubbleModule::ShowBuildingInfo(Selectable& building, bool showName) {
  const BubblePlace place = IsVisiting() ? BubblePlace::Visit : BubblePlace::Home;
  Create<BubbleBuildShowPerfab>(*building.object, place)->SetData(showName);
}

// The building is sought through VisitHomeModule, not by uid among the player's constructions.
// Null if it isn't there.
BubbleOrderHelpTip* BubbleModule::SetOrderHelpBubble(int unitId, bool on) {
  Object* building = GameManager::VisitHomeModule().GetSpecialBuild(unitId);
  return building ? Keep<BubbleOrderHelpTip>(*building, on, BubblePlace::Visit) : nullptr;
}

void BubbleModule::GetPushBuildTimeChange(const ws::PushBuildTimeChange& message) {
  for (const ws::BuildTime& time : message.buildfinishlist()) {
    // Times that have passed are skipped: a finish at 1500 with the clock at 1200 leaves 300 and
    // is set, one at 1200 leaves 0 and is not.
    const int64_t left = time.buildfinishtime() - DateUtil::NewDate();
    const Object* building = ObjectOf(time.uniqueunitid());
    if (!building || left <= 0) continue;
    LogInfo("{} Reset finish time, new time is {}", time.uniqueunitid(), left);
    building->Get<Buildable>()->SetBuildFinishTime(time.buildfinishtime(), 0);
  }
  // Sent on after the loop, so that listeners meet the new finish times, and sent even if every
  // entry was skipped.
  Publish(message);
}

// Refreshes all building bubbles from the present state. Before the scene and its buildings are
// ready there is nothing to hang them on, so it gives up. For each sign only the first unit of its
// kind is looked at.
void BubbleModule::PlayBubbleChange() {
  if (!Run::Get<Situation>().isMainSceneLoaded || !Run::Get<Situation>().isInitBuild)
    return LogInfo("还未初始化建筑");
  if (GameManager::GuideModule().HidesSigns()) return;
  const auto& map = Run::Get<BuildDataManager>();
  for (const BuildingSign& sign : signs_) {
    const auto units = map.GetUnits(sign.unitId);
    // One that is still being built keeps the bubble that says so.
    if (!units.empty() && units.front()->buildState == BuildState::BuildComplete)
      SetBuildStateBubble(units.front()->uid, BuildState::BuildComplete, sign.tip(), false);
  }
  for (const auto& [uid, record] : map.builtConstructions) {
    if (record.buildState != BuildState::BuildFinish) continue;
    // Only logged: the call below then finds no object and returns.
    if (!map.constructions.contains(uid)) LogError("建筑 {} 未找到", uid);
    SetBuildStateBubble(uid, record.buildState, BuildingInfo::IsMaterialEnough(record.unitId), false);
  }
}

// --- Products ---

void BubbleModule::OnPushProductionList(Uid uid) {
  const UserProduct* product = GameManager::BuildTimeManager().GetProduct(uid);
  if (!product) return;
  // The uid is captured by value because the bubble keeps this function long after the handler has
  // returned.
  const auto takeIn = [uid](Object& from) { GameManager::productModule().TakeInAll(uid, from); };
  Object* building = ObjectOf(uid);
  if (!building) {
    // A uid without a building at home may belong to the island. That path ends here and tells the
    // tasks nothing.
    const IslandModule& island = GameManager::IslandModule();
    if (Object* there = island.GetConstruction(island.GenerateId(uid)))
      ShowProducts(*there, ReadyItems(0, product->output), takeIn, BubblePlace::IsLand);
    return;
  }
  if (building->Get<Selectable>()->IsBuildingState() != BuildState::BuildComplete) return;
  const int unitId = building->Get<Craftable>()->unitId;
  const std::vector<int> ready = ReadyItems(unitId, product->output);
  // A crop shows by itself that it is ripe.
  if (unitId != kPlowland) {
    ShowWork(*building, *product);
    ShowProducts(*building, ready, takeIn);
  }
  // Published for crops too, and even when no slot is ready.
  Publish(PushUpdateTask{{TaskType::NewProductComplete}});
  if (BegunWork::Item()) Publish(PushUpdateTask{{TaskType::NewProduct}});  // it may have waited for that
}

void BubbleModule::ShowProducts(Object& building, std::vector<int> items,
                                std::function<void(Object& from)> takeIn, BubblePlace place) {
  // An empty list means no product bubble. Emptiness is tested before the items are moved away.
  if (auto* bubble = KeepOnly<BubbleProductStatePrefab>(building, !items.empty(), place))
    bubble->InitProductData(std::move(items), std::move(takeIn));
}

}  // namespace game
