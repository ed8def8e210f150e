#include "game/tasks/TaskJumps.h"

#include "engine/core/Log.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/LeagueMatchModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/MapConstruction.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/minigames/hub/fishing/GoFishPanel.h"
#include "game/npc/NpcModule.h"
#include "game/npc/ui/NpcDevelopmentDialog.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/TradingDialog.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/production/fields/PlantBaseDialog.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/GameBubbles.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/tasks/TaskChecks.h"
#include "game/tasks/TaskSources.h"
#include "game/tasks/TaskTitles.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

using Unit = SpecialBuildingUnitId;

// --- Finding. Null when there is none ---

Object* ObjectOf(Uid uid) {
  const Construction* building = Run::Get<BuildDataManager>().GetConstruction(uid);
  return building ? building->object : nullptr;
}

Object* FirstOf(int unitId) {
  const std::vector<Uid> uids = Run::Get<BuildDataManager>().GetFactoriesUniqueID(unitId);
  return uids.empty() ? nullptr : ObjectOf(uids.front());
}

Object* FirstOf(Unit unit) { return FirstOf(int(unit)); }

Object* UnfinishedOf(int unitId) {
  if (unitId == kPlowland) return nullptr;
  for (const BuiltConstructionData* unit : Run::Get<BuildDataManager>().GetUnits(unitId)) {
    if (unit->buildState != BuildState::BuildComplete) return ObjectOf(unit->uid);
  }
  return nullptr;
}

// --- Showing. Each returns false, and does nothing, for null ---

bool Show(Object* target, bool guide = false, std::function<void()> arrived = nullptr) {
  if (!target) return false;
  auto& camera = Run::Get<CameraPerspective>();
  camera.FocusCameraOnGameObject(*target, {.onComplete = arrived});
  if (guide) GameManager::BubbleModule().CreateGuideBubble(*target);
  // The camera tells nobody when it is there already.
  if (arrived && !camera.GetCameraMove()) arrived();
  return true;
}

bool Tap(Object* building) {
  Selectable* selectable = building ? building->Get<Selectable>() : nullptr;
  if (selectable) selectable->OnShortClick();
  return selectable;
}

bool ShowAndTap(Object* building) { return Show(building) && Tap(building); }

// --- Ways that leave no word for a window ---

void JumpToBuildByItemId(const TaskCondition& condition) {
  const std::vector<int>& makers = Run::Get<ItemSources>().GetItemSourceIds(condition.condneedid());
  if (makers.empty()) return EventTipMessage::ShowTipMessage(TaskTitles::GetTaskTitle(condition));
  for (const int unitId : makers) {
    if (GameManager::UserResourceManager().GetBuildCompleteBuildNum(unitId, BuildState::BuildComplete) > 0) {
      Show(FirstOf(unitId), true);
      return;
    }
  }
  Toast("bp_not_build_toast");
}

void JumpArea(int areaId) {
  if (AreaSelectable* area = GameManager::AreaModule().GetArea(areaId))
    Show(area->object, !area->IsInGuide());
}

void JumpToGift(int giftId) {
  Object* gift = TaskSources::GiftBox(giftId);
  if (!gift) return;
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(gift->Position() + Vec3(0, 5, 0));
  GameManager::BubbleModule().CreateGuideBubble(*gift, 150);
}

}  // namespace

void TaskJumps::PerformTask(TaskCondition condition) {
  EndLeading();
  const int id = condition.condneedid(), unitId = condition.unitid();
  switch (const TaskType type = TypeOf(condition)) {
    using enum TaskType;
    // Fields and workshops
    case ForPlaneNeed:
    case ForTrainNeed:
    case ProduceAndHarvest:
    case ProduceAndHarvestBuild:
      return NeedJumoAll(condition);
    case GetProduce:
      return id ? NeedJumoAll(condition) : OnProduct(kBakery, 0);
    case HarvestCrops:
      if (id) return NeedJumoAll(condition);
      Show(FirstOf(kPlowland));
      return;
    case Plant:
      return OnPlant(id);
    case ProduceCount:
    case FeedCount:
      return OnProduct(unitId, id);
    case ZoonProduce:
      return OnProduct(kCowPasture, id);
    case Produce:
      return JumpToBuildByItemId(condition);
    case ForProductFinish:
      return JumpToBuildingAndOpenDialog(unitId);
    case ProduceAndCollectCount:
      return JumpToCompleteProductAndPlant();
    case ProduceAndHarvestCrop:
      ShowAndTap(FirstOf(kPlowland));
      return;
    case ProduceAndHarvestProduct:
      ShowAndTap(FirstOf(kBakery));
      return;
    case OnlyProduct:
      return SkipOnlyProduct(condition);
    case OnlyPlant:
      return SkipOnlyPlat(condition);
    case NewProductComplete:
      return SkipOnlyHarvest(condition);

    // Building and land
    case ForFactoryBuilding:
    case ForTenementBuilding:
    case ForCommunityBuilding:
      return type == ForFactoryBuilding && !unitId ? JumpToBuildUI(BuildingType::Factory)
                                                   : JumpToBuildUI(unitId);
    case Build:
    case BuildCount:
    case StartBuild:
    case NewBuild:
      if (!GameManager::AreaModule().JumpToAreaOf(id)) JumpToBuildUnit(id);
      return;
    case ForBuildingFinish:
      Show(ObjectOf(condition.uniqueunitid()), true);
      return;
    case NewBuildComplete: {
      Object* finished = ObjectOf(condition.uniqueunitid());
      Show(finished ? finished : UnfinishedOf(id), true);
      return;
    }
    case SpendCoinPayGarnish:
      arrowInfo = kTree;
      return JumpToBuildUI(BuildingType::Garnish);
    case PopulationUpTip:
      return JumpPopulationUpTip();
    case MapExpandTip:
      if (const MapConstruction* plot = GetMapConstruction()) Show(plot->object, true);
      return;
    case AreaUnlock:
      return JumpArea(id);

    // Orders, the market and the warehouses
    case ForPlaneFinish:
    case FinishOrderCount:
    case FinishTradeOrder:
      return JumpToTrade();
    case FreightStationSendNote:
      Show(FirstOf(kFreightStation));
      return PlaneDialog::ShowDialog(OrderPanelType::Self);
    case ForTrainFinish:
    case ForTrainReward:
    case NumberOfFreightersDispatched:
    case FillHarborSlot:
      return JumpToHarbor();
    case DispatchHarbor:
    case PortSendNote:
      return JumpToHarborBuild();
    case GetCoin:
      return id == kMaterialCoinKey ? JumpToHarbor() : JumpToTrade();
    case TradeTip:
    case TradeOnShelfCount:
    case ReceiveTrading:
    case ProductTradingAdd:
    case CropTradingAdd:
    case TradingAddCount:
    case TradingSellCount:
      LeadTo(0);
      return JumpToTradeReward();
    case BuyAdCenterCount:
      Show(FirstOf(Unit::AdvertisingCenter), true);
      return;
    case StoreLvUpTip:
      return JumpToStashUpgrades(StashType::Crop);
    case CargoStoreLvUpTip:
      return JumpToStashUpgrades(StashType::Product);
    case CropFullStashTask:
      return JumpStash(StashType::Crop);
    case ProductFullStashTask:
      return JumpStash(StashType::Product);
    case TemporaryStashSell:
      LeadTo(kRotItemKey);
      return JumpStash(StashType::TemporarilyStash);
    case SpendGem:
      return EventTipMessage::ShowTipMessage(
          LanguageHelper::Format("TaskTypeCostGemMsg", condition.condneednum()));

    // People
    case NpcOrder:
    case ProductNpcOrderTask:
    case CropNpcOrderTask:
      return JumpToNpcBubble(id);
    case NpcUnlock:
      return NpcDevelopmentDialog::ShowDialog(NpcDevelopmentType::Npc, 0);
    case NpcConversationTask:
      return JumpToNpcDevelopment(id);
    case SendGiftCount:
    case HelpFriend:
      return JumpToFriendUI(int(type));
    case ReturnGift:
      return JumpToFriendUI(id);
    case GetFriendGift:
      return JumpToGift(id);
    case RecallNpc:
      return this->RecallNpc();
    case JoinGuild:
      ShowAndTap(FirstOf(Unit::LaborUnion));
      return;

    // Pastimes
    case AchievementTask:
      Show(FirstOf(Unit::CityHall));
      return UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement);
    case MushroomRewardTask:
      ShowAndTap(FirstOf(Unit::Mushroom));
      return;
    case FishCatch:
    case FishCatchType:
      return JumpFish();
    case ParticipatePlay:
    case HuaRongDaoLevel:
    case MatchLevel:
    case MergeCount:
      return JumpPlayGame();
    case TurntableCount:
      return JumpTurntable();
    default:
      return;
  }
}

// --- The camera alone ---

void TaskJumps::JumpToBuilding(IVec3 cell, bool guide, std::function<void()> arrived) {
  Show(GameManager::UserResourceManager().GetConstructionAsset(cell), guide, std::move(arrived));
}

bool TaskJumps::JumpToUnit(int unitId, bool guide, std::function<void()> arrived) {
  return Show(FirstOf(unitId), guide, std::move(arrived));
}

// The nearest below the first land, or to its right where that is no further out.
MapConstruction* TaskJumps::GetMapConstruction() {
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
    if (isBelow && (!below.plot || site.cell.z > below.cell.z)) below = site;
  }
  const auto distance = [](const Site& site) { return std::pair(site.cell.x, -site.cell.z); };
  for (const Site& site : sites) {
    const bool isRight = site.cell.x > kRight && site.cell.z < kTop && site.cell.z > below.cell.z;
    if (isRight && (!right.plot || distance(site) < distance(right))) right = site;
  }
  if (!below.plot || !right.plot) return sites.front().plot;
  return right.cell.x - kRight <= kBottom - below.cell.z ? right.plot : below.plot;
}

// --- Fields and workshops ---

void TaskJumps::NeedJumoAll(const TaskCondition& condition) {
  const int itemId = condition.condneedid();
  const int unitId = condition.unitid() ? condition.unitid() : ItemJumps::GetItemInfoUID(itemId);
  unitId == kPlowland ? OnPlant(itemId) : OnProduct(unitId, itemId);
}

void TaskJumps::OnPlant(int crop) {
  Soil* plot = TaskChecks::GetPlantCompletePlot(crop);
  if (!plot) return;
  const bool growsIt = plot->plant && plot->plant->unitId == crop;
  const bool isRipe = growsIt && plot->plant->CanHarvest(true);
  Show(plot->object, growsIt && !isRipe);
  if (isRipe) {
    isTask = true;
    PlantBaseDialog::ShowFrame("HarvestDialog", plot);
  } else if (!plot->plant) {
    if (crop > 0) LeadTo(crop);
    PlantBaseDialog::ShowFrame("PlantPanel", plot);
  }
}

void TaskJumps::OnProduct(int unitId, int itemId) {
  Object* building = FirstOf(unitId);
  if (!building) return Toast("task_build_nonexistent");
  if (itemId > 0) LeadTo(itemId);
  ShowAndTap(building);
}

void TaskJumps::JumpToBuildingAndOpenDialog(int unitId) {
  Object* building = FirstOf(unitId);
  if (!Show(building, unitId == kPlowland)) return;
  if (unitId != kPlowland) isTask = TaskArrowIsNoVerify = true;
  Tap(building);
}

void TaskJumps::JumpToCompleteProductAndPlant() {
  if (const Plant* ripe = TaskChecks::PlanIsCanHarvest()) {
    Show(ripe->object);
    isTask = true;
    return PlantBaseDialog::ShowFrame("HarvestDialog", ripe->soil);
  }
  const auto [uid, itemId] = TaskChecks::ProductIsComplete();
  if (!uid) {
    Tap(FirstOf(kPlowland));
    return;
  }
  LeadTo(itemId);
  ShowAndTap(ObjectOf(uid));
}

void TaskJumps::SkipOnlyProduct(const TaskCondition& hint) {
  Object* building = ObjectOf(hint.uniqueunitid());
  if (!building) return Toast("task_build_nonexistent");
  productToMake_ = hint.condneedid();
  ShowAndTap(building);
}

void TaskJumps::SkipOnlyPlat(const TaskCondition& hint) {
  const auto& plots = Soil::GetSoils();
  const auto empty = std::ranges::find_if(plots, [](const Soil* plot) { return !plot->plant; });
  Soil* plot = empty == plots.end() ? nullptr : *empty;
  if (hint.condneedid() > 0 && hint.condneednum() > 0) LeadTo(hint.condneedid());
  if (plot) Show(plot->object);
  PlantBaseDialog::ShowFrame("PlantPanel", plot);
}

void TaskJumps::SkipOnlyHarvest(const TaskCondition& hint) {
  const ItemType type = TypeOfItem(hint.condneedid());
  if (type == ItemType::Power)
    return GameManager::LeagueMatchModule().OnClickGoBtnEvent(LeagueMatchType::IsLand);
  Object* place = ObjectOf(hint.uniqueunitid());
  if (!place) return Toast("task_build_nonexistent");
  LeadTo(type == ItemType::Currency ? 0 : hint.condneedid());
  ShowAndTap(place);
}

// --- Building ---

void TaskJumps::JumpToBuildUI(BuildingType type) {
  // It may be open on another kind.
  GameManager::UIModule().CloseDialog("BuildStoreDialog");
  isTask = true;
  BuildStoreDialog::ShowDialog(type);
}

void TaskJumps::JumpToBuildUI(int unitId) {
  arrowInfo = unitId;
  JumpToBuildUI(BuildDataManager::GetBuildTypeByUnitId(unitId));
}

void TaskJumps::JumpToBuildUnit(int unitId) {
  if (!Show(UnfinishedOf(unitId), true)) JumpToBuildUI(unitId);
}

void TaskJumps::JumpPopulationUpTip() {
  if (const int begun = TaskChecks::GetBuildingIdByTenement(); begun > 0)
    Show(UnfinishedOf(begun), true);
  else if (const int home = TaskChecks::GetCanBuildIdNoRestrict(); home > 0)
    JumpToBuildUI(home);
}

// --- Windows ---

void TaskJumps::JumpStash(StashType type) {
  Show(FirstOf(type == StashType::Crop      ? kCropStash
               : type == StashType::Product ? kProductStash
                                            : kTemporaryStash));
  StashDialog::ShowDialog(type);
}

void TaskJumps::JumpToStashUpgrades(StashType type) {
  LeadTo(0);
  JumpStash(type);
}

void TaskJumps::JumpToTrade() {
  isTask = TaskChecks::FreightStationTaskIsComplete();
  PlaneDialog::ShowDialog(OrderPanelType::Self);
}

void TaskJumps::JumpToHarbor() {
  isTask = TaskChecks::HarborTaskIsComplete();
  JumpToHarborBuild();
}

void TaskJumps::JumpToHarborBuild() {
  Show(FirstOf(kHarbor));
  HarborDialog::ShowDialog(HarborPanelType::Self);
}

void TaskJumps::JumpToTradeReward() {
  Show(FirstOf(Unit::GlobalTradingPost), false, [] { TradingDialog::ShowDialog(); });
}

void TaskJumps::JumpPlayGame() {
  Show(FirstOf(Unit::GameRoom));
  GameplayMainDialog::ShowDialog();
}

void TaskJumps::JumpTurntable() {
  Show(FirstOf(Unit::Turntable), false, [] { Tap(FirstOf(Unit::Turntable)); });
}

void TaskJumps::JumpFish() {
  const Object* angler = GameManager::NPCModule().GetNpcObject();
  if (auto* bubble = angler ? GameManager::BubbleModule().Get<BubbleGoFish>(*angler) : nullptr)
    bubble->Toggle(false);
  GoFishPanel::ShowGoFishedButton();
}

// --- People ---

void TaskJumps::JumpToFriendUI(int arrowId) {
  LeadTo(arrowId);
  // What would come anew could move the row that the arrow points at.
  FriendDialog::ShowDialog(FriendPageType::CurrentFriend, false);
}

void TaskJumps::JumpToNpcBubble(int npcTaskId) {
  const auto [figure, bubble] = TaskSources::NpcOfTask(npcTaskId);
  if (!bubble) return;
  AddArrow(*bubble);
  Show(figure);
}

void TaskJumps::JumpToNpcDevelopment(int npcId) {
  const auto [figure, bubble] = TaskSources::Npc(npcId);
  if (Show(figure) && bubble) AddArrow(*bubble, {0, 60});
}

void TaskJumps::RecallNpc() {
  Object* tower = FirstOf(Unit::CropStealingHalt);
  if (!Show(tower)) return;
  if (const auto* loot = GameManager::BubbleModule().Get<BubbleProductStatePrefab>(*tower))
    AddArrow(*loot->object);
}

}  // namespace game
