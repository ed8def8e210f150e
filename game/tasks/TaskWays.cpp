// Where each type of condition can be met, and the way there.
#include "game/config/language/LanguageHelper.h"
#include "game/events/LeagueMatchModule.h"
#include "game/map/MapConstruction.h"
#include "game/map/PeopleGoal.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/npc/ui/NpcDevelopmentDialog.h"
#include "game/orders/OrderBoard.h"
#include "game/orders/OrderManager.h"
#include "game/orders/OrderPromises.h"
#include "game/orders/OrderSigns.h"
#include "game/orders/PlaneDialog.h"
#include "game/player/MissingResources.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/production/fields/PlantBaseDialog.h"
#include "game/rules/ItemIds.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskSources.h"
#include "game/tasks/TaskTargets.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

using Unit = SpecialBuildingUnitId;

// The jumps below leave on this module what the next dialog is to point at: the item from LeadTo,
// and the flags isTask and TaskArrowIsNoVerify. They are set before the dialog opens or the
// building is tapped, and after PerformTask has ended the former leading, so both orders have to
// stay.
TaskModule& Tasks() { return GameManager::TaskModule(); }

Object* FirstOf(Unit unit) { return TaskTargets::FirstOf(int(unit)); }

void TapFirst(int unitId) { TaskTargets::ShowAndTap(TaskTargets::FirstOf(unitId)); }

// --- Fields and workshops ---

void Harvest(Soil& plot) {
  TaskTargets::Show(plot.object);
  Tasks().isTask = true;
  PlantBaseDialog::ShowFrame("HarvestDialog", &plot);
}

// What stands on the plot decides. Ripe opens the harvest, whatever `crop` is; still growing just
// shows the plot; empty opens the planting panel. A null plot does nothing, and a crop of 0 opens
// the panel without an arrow.
void PlantOn(Soil* plot, int crop) {
  if (!plot) return;
  // What is ripe has to make room first, whatever it is.
  if (plot->plant && plot->plant->CanHarvest(true)) return Harvest(*plot);
  // The flag is true while something still grows, as no panel follows then and the view of the
  // plot is where the way ends.
  TaskTargets::Show(plot->object, bool(plot->plant));
  if (!plot->plant) {
    if (crop > 0) Tasks().LeadTo(crop);
    PlantBaseDialog::ShowFrame("PlantPanel", plot);
  }
}

// Somebody needs the crop: what stands there already brings it soonest.
void OnPlant(int crop) { PlantOn(TaskChecks::GetPlantCompletePlot(crop), crop); }

// For a building that the player doesn't have: they are told why, and then led to building it. The
// callers return right after, so no arrow is left for an item that can't be made yet.
void BuildFirst(int unitId, std::string_view why = "task_build_nonexistent") {
  Toast(why);
  Tasks().JumpToBuildUnit(unitId);
}

// With an arrow on the item, unless that is 0.
void OnProduct(int unitId, int itemId) {
  Object* building = TaskTargets::FirstOf(unitId);
  if (!building) return BuildFirst(unitId);
  if (itemId > 0) Tasks().LeadTo(itemId);
  TaskTargets::ShowAndTap(building);
}

// A condition may name just the item, with a unitid of 0; then its maker is looked up. An item
// whose maker is kPlowland goes to the fields, and another to its building. For a crop without a
// unitid the lookup gives kPlowland, so OnPlant follows.
void NeedJumoAll(const TaskCondition& wish) {
  const int itemId = wish.condneedid();
  const int unitId = wish.unitid() ? wish.unitid() : ItemJumps::GetItemInfoUID(itemId);
  unitId == kPlowland ? OnPlant(itemId) : OnProduct(unitId, itemId);
}

// The sowing itself counts: what stands there already is only in its way.
void JumpToPlant(const TaskCondition& wish) {
  // The plot is sought without a crop, and the wished one goes to PlantOn as the item for the
  // arrow. OnPlant differs: it seeks the plot by the crop itself.
  constexpr int kNoCrop = 0;
  PlantOn(TaskChecks::GetPlantCompletePlot(kNoCrop), wish.condneedid());
}
void JumpToProduct(const TaskCondition& wish) { OnProduct(wish.unitid(), wish.condneedid()); }
void JumpToCowPasture(const TaskCondition& wish) { OnProduct(kCowPasture, wish.condneedid()); }

// A condneedid of 0 stands for whatever crop there is, so the way ends at the fields without an
// arrow.
void JumpToAnyHarvest(const TaskCondition& wish) {
  if (wish.condneedid()) return NeedJumoAll(wish);
  TaskJumps::JumpToUnit(kPlowland);
}

// With a condneedid of 0 every product counts, and the bakery stands in for all workshops. Its 0
// for the item means no arrow; without a bakery OnProduct leads to building one.
void JumpToAnyProduct(const TaskCondition& wish) {
  wish.condneedid() ? NeedJumoAll(wish) : OnProduct(kBakery, 0);
}

void JumpToBuildByItemId(const TaskCondition& wish) {
  // An item can have several makers. The first in the list of which at least one is finished gets
  // the jump; if none is, the first of the list is to be built. With makers A and B and only B
  // built, the way leads to B; with neither, to A.
  const std::vector<int>& makers = Run::Get<ItemSources>().GetItemSourceIds(wish.condneedid());
  // Without a maker there is nowhere to go, so the title of the task is shown as a tip instead.
  if (makers.empty()) return EventTipMessage::ShowTipMessage(TaskTitles::GetTaskTitle(wish));
  const auto maker = std::ranges::find_if(makers, [](int unitId) {
    return GameManager::UserResourceManager().GetBuildCompleteBuildNum(unitId, BuildState::BuildComplete) > 0;
  });
  if (maker == makers.end()) return BuildFirst(makers.front(), "bp_not_build_toast");
  TaskJumps::JumpToUnit(*maker, true);
}

void JumpToBuildingAndOpenDialog(const TaskCondition& wish) {
  const bool isPlot = wish.unitid() == kPlowland;
  Object* building = TaskTargets::FirstOf(wish.unitid());
  // Show is false when there is no such building, and nothing may be flagged or tapped then.
  if (!TaskTargets::Show(building, isPlot)) return;
  // A field gets no flags, since its tap isn't meant to point at a product.
  if (!isPlot) Tasks().isTask = Tasks().TaskArrowIsNoVerify = true;
  TaskTargets::Tap(building);
}

// The nearest gain comes first: a ripe plant, then finished goods in a workshop, and the fields
// when there is neither. A uid of 0 from ProductIsComplete means that nothing is finished.
void JumpToCompleteProductAndPlant() {
  if (const Plant* ripe = TaskChecks::PlanIsCanHarvest()) return Harvest(*ripe->soil);
  const auto [uid, itemId] = TaskChecks::ProductIsComplete();
  if (!uid) {
    TaskTargets::Tap(TaskTargets::FirstOf(kPlowland));
    return;
  }
  Tasks().LeadTo(itemId);
  TaskTargets::ShowAndTap(TaskTargets::Of(uid));
}

// Ingredients come before the building, because the recipe can't be started without them. If it
// takes 3 of an item and 1 is in stock, the list isn't empty and the player is led to that item.
// With all at hand, the way goes to the very building in uniqueunitid, or to building one of type
// unitid if that is gone.
void SkipOnlyProduct(const TaskCondition& hint) {
  const std::vector<ItemConf> missing = MissingResources::Of(ItemInfo::GetItemCostList(hint.condneedid()));
  if (!missing.empty()) return ItemJumps::GetItemJump(missing);
  Object* building = TaskTargets::Of(hint.uniqueunitid());
  if (!building) return BuildFirst(hint.unitid());
  Tasks().LeadToRecipe(hint.condneedid());
  TaskTargets::ShowAndTap(building);
}

void SkipOnlyPlat(const TaskCondition& hint) {
  // What stands there ripe needn't be grown first.
  const bool isRipe = std::ranges::any_of(Soil::GetSoils(), [&](const Soil* plot) {
    return plot->plant && plot->plant->unitId == hint.condneedid() && plot->plant->CanHarvest(true);
  });
  // Null when every plot is taken. The next line then leaves for OnPlant, so below it `empty`
  // always points to a plot.
  Soil* empty = Soil::BestSeen([](const Soil& plot) { return !plot.plant; });
  if (isRipe || !empty) return OnPlant(hint.condneedid());
  // An OnlyPlant hint with a count of 0 is content with whatever is sown, so no crop gets the
  // arrow. The type is checked too because JumpToAnimals also calls this, for feed, where the crop
  // matters even if the count is 0.
  const bool isAny = TypeOf(hint) == TaskType::OnlyPlant && hint.condneednum() == 0;
  if (!isAny) Tasks().LeadTo(hint.condneedid());
  TaskTargets::Show(empty->object);
  PlantBaseDialog::ShowFrame("PlantPanel", empty);
}

// The kind of item is asked first, as Power goes to the league match and not to a building. For
// the rest uniqueunitid names the place; if that is gone, the maker of the item is to be built. A
// field is handed on to OnPlant, and other places are tapped.
void SkipOnlyHarvest(const TaskCondition& hint) {
  const ItemType type = TypeOfItem(hint.condneedid());
  if (type == ItemType::Power)
    return GameManager::LeagueMatchModule().OnClickGoBtnEvent(LeagueMatchType::IsLand);
  Object* place = TaskTargets::Of(hint.uniqueunitid());
  if (!place) return BuildFirst(ItemJumps::GetItemInfoUID(hint.condneedid()));
  if (place->Get<Soil>())
    return OnPlant(hint.condneedid());  // of all that are ripe, the one that is seen best
  // Currency isn't an item that could be pointed at, so 0 goes in its place.
  Tasks().LeadTo(type == ItemType::Currency ? 0 : hint.condneedid());
  TaskTargets::ShowAndTap(place);
}

// The feed is looked at before the animals: with kPlowland as its unit the condition asks for a
// crop. Otherwise uniqueunitid tells a certain pen from the general task, where it is 0 and the
// type of building is enough.
void JumpToAnimals(const TaskCondition& wish) {
  if (wish.unitid() == kPlowland)
    return SkipOnlyPlat(wish);  // what grows already isn't enough for their feed
  // The task of a day names no pen.
  wish.uniqueunitid() ? SkipOnlyProduct(wish) : JumpToProduct(wish);
}

// --- Building and land ---

void JumpToStore(const TaskCondition& wish) {
  // Two kinds of call: a factory task without a unitid opens the store at the factories as a
  // group, while every other one opens it at the unit that it names.
  const bool isAnyFactory = TypeOf(wish) == TaskType::ForFactoryBuilding && !wish.unitid();
  isAnyFactory ? Tasks().JumpToBuildUI(BuildingType::Factory) : Tasks().JumpToBuildUI(wish.unitid());
}

void JumpToDecorations() { Tasks().JumpToBuildUI(kTree); }

void JumpToSite(const TaskCondition& wish) { TaskTargets::Show(TaskTargets::Of(wish.uniqueunitid()), true); }

void JumpToFinished(const TaskCondition& wish) {
  // The building may no longer be found by its uniqueunitid. Then one of the same type that is
  // still unfinished is shown instead.
  Object* finished = TaskTargets::Of(wish.uniqueunitid());
  TaskTargets::Show(finished ? finished : TaskTargets::UnfinishedOf(wish.condneedid()), true);
}

void TellOfCoins(int unitId) {
  EventTipMessage::ShowTipMessage(
      LanguageHelper::Format("task_coins_for", TaskTitles::GetNeedIdName(unitId)));
}

// To a home that is on its way, or to the first of these in the store that the player can pay. False without
// any.
bool JumpToHome(const std::vector<int>& homes) {
  // A home that is already begun goes before a purchase, and is shown even if `homes` is empty.
  if (const int begun = TaskChecks::GetBuildingIdByTenement(); begun > 0)
    return TaskTargets::Show(TaskTargets::UnfinishedOf(begun), true);
  if (homes.empty()) return false;
  const int next = TaskChecks::GetCanBuildIdNoRestrict(homes);
  // Without a home that can be paid, the store still opens, at the first of the list, and the tip
  // says that coins are wanted for it. That also counts as a jump, so the caller gets true and
  // stops there.
  Tasks().JumpToBuildUI(next > 0 ? next : homes.front());
  if (next <= 0) TellOfCoins(homes.front());
  return true;
}

void JumpPopulationUpTip() {
  const std::optional<PeopleGoal> goal = PeopleGoal::Next();
  // When no further goal exists, room for 1 more person is asked for, so that HomesFor still has a
  // number to work with. The result isn't needed: without homes there is no other way to try.
  JumpToHome(PeopleGoal::HomesFor(goal ? goal->Lacking() : 1));
}

void JumpToBuildingBuild(const TaskCondition& wish) {
  const int unitId = wish.condneedid();
  // Land goes first. If this has led to an area, the store must stay closed, or it would cover the
  // view of that area.
  if (GameManager::AreaModule().JumpToAreaOf(unitId)) return;
  Tasks().JumpToBuildUnit(unitId);
}

void JumpExpandMap() {
  // Land that is cleared already comes before a plot that is still to be opened. With neither, the
  // view stays where it is.
  if (Object* cleared = TaskSources::ClearedPlot())
    TaskTargets::Show(cleared, true);
  else if (const MapConstruction* plot = TaskJumps::GetMapConstruction())
    TaskTargets::Show(plot->object, true);
}

void JumpArea(const TaskCondition& wish) {
  if (const AreaSelectable* area = GameManager::AreaModule().GetArea(wish.condneedid()))
    AreaModule::PointAt(*area);
}

// --- Orders, the market and the warehouses ---

void JumpToTrade() {
  // The station is shown first, and then its dialog opens on the order that pays best. isTask is
  // set in between, and is true just when a plane order is ready.
  TaskJumps::JumpToUnit(kFreightStation);
  Tasks().isTask = OrderSigns::IsReady(OrderType::Plane);
  PlaneDialog::ShowDialog(OrderPanelType::Self, OrderBoard::BestPaid());
}

// What is saved for can be built once there are people for it, and orders have brought coins and level.
void JumpToGoal(const TaskCondition& wish) {
  // The obstacles are taken in turn: people, land, coins and level. The first that still stands
  // decides where to go, and when none does, the building itself is opened in the store. If people
  // are lacking but JumpToHome finds no home, the next obstacle is tried.
  const int unitId = wish.condneedid();
  if (const int lacking = PeopleGoal::LackingFor(unitId);
      lacking > 0 && JumpToHome(PeopleGoal::HomesFor(lacking)))
    return;
  if (GameManager::AreaModule().JumpToAreaOf(unitId)) return;  // it says its price
  if (!TaskTitles::LacksCoins(wish)) return Tasks().JumpToBuildUnit(unitId);
  JumpToTrade();
  // The tip about coins is for a sum that isn't complete. With 300 of 500 it appears; with 500 of
  // 500 the orders open without it, since LacksCoins can also be true for the level.
  if (wish.condprogress() < wish.condneednum()) TellOfCoins(unitId);
}

// A friend has filled one, and waits for a thank-you.
void JumpToHelpedOrder() {
  TaskJumps::JumpToUnit(kFreightStation);
  const OrderList orders = GameManager::OrderManager().GetOrderList(OrderType::Plane);
  const auto helped = std::ranges::find_if(
      orders, [](const auto* order) { return HelpStateOf(*order) == OrderHelpState::ReapHelp; });
  // With no such order left, 0 goes in as its id and the dialog opens all the same.
  PlaneDialog::ShowDialog(OrderPanelType::Self, helped == orders.end() ? 0 : (*helped)->orderid());
}

void JumpToHarbor() {
  Tasks().isTask = OrderSigns::IsReady(OrderType::Train);
  TaskJumps::JumpToHarborBuild();
}

void JumpGetCurrency(const TaskCondition& wish) {
  // Material coins are earned at the harbour, and other money by orders at the station.
  wish.condneedid() == kMaterialCoinKey ? JumpToHarbor() : JumpToTrade();
}

void JumpToMarket() {
  // The 0 says that the market opens without an arrow on a certain item.
  Tasks().LeadTo(0);
  TaskJumps::JumpToTradeReward();
}

void JumpToAdBuild() { TaskTargets::Show(FirstOf(Unit::AdvertisingCenter), true); }

void EnlargeStash(StashType type) { Tasks().JumpToStashUpgrades(type); }

void JumpToRottenGoods() {
  Tasks().LeadTo(kRotItemKey);
  TaskJumps::JumpStash(StashType::TemporarilyStash);
}

// Nothing is opened for this one: the player just reads how many gems are asked for.
void TellOfGems(const TaskCondition& wish) {
  EventTipMessage::ShowTipMessage(LanguageHelper::Format("TaskTypeCostGemMsg", wish.condneednum()));
}

// --- People ---

void JumpToVisitor(const TaskCondition& wish) { Tasks().JumpToNpcBubble(wish.condneedid()); }

void JumpToNpcDevelopment(const TaskCondition& wish) {
  // Either may be missing. Without the figure nothing is shown and no arrow is set, and without a
  // bubble the figure is shown alone.
  const auto [figure, bubble] = TaskSources::Npc(wish.condneedid());
  if (TaskTargets::Show(figure) && bubble) Tasks().AddArrow(*bubble);
}

// The arrow goes to that friend, or to any with whom it can be done.
void JumpToFriendUI(const TaskCondition& wish) {
  // What is led to depends on the type: for a returned gift the friend's own number, otherwise the
  // type of the condition, by which a fitting row can be found.
  Tasks().LeadTo(TypeOf(wish) == TaskType::ReturnGift ? wish.condneedid() : wish.condtype());
  // What would come anew could move the row that the arrow points at.
  FriendDialog::ShowDialog(FriendPageType::CurrentFriend, false);
}

// To what the player has promised to a friend, and with all of it to them. Else to any friend.
void JumpToHelp(const TaskCondition& wish) {
  // A condneedid of 0 means that no friend is named. Otherwise it is the friend's number, and the
  // goods promised to them have to be complete before the visit, or the player would arrive with
  // too little.
  if (wish.condneedid() == 0) return JumpToFriendUI(wish);
  const std::string host = std::to_string(wish.condneedid());
  const std::vector<ItemConf> missing = MissingResources::Of(OrderPromises::GoodsFor(host));
  if (!missing.empty()) return ItemJumps::GetItemJump(missing);
  GameManager::VisitHomeModule().CallOnPerson(
      GameManager::FriendsDataManager().GetUserInfoEx(host).userinfo(), VisitMode::TradingPostHelp);
}

void JumpToGift(const TaskCondition& wish) {
  Object* gift = TaskSources::GiftBox(wish.condneedid());
  // The gift may have been taken since the task was listed; then nothing moves.
  if (!gift) return;
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(gift->Position() + Vec3(0, 5, 0));
  constexpr float kHeight = 80;  // the hand would hide the gift
  GameManager::BubbleModule().CreateGuideBubble(*gift, kHeight);
}

void JumpToThief() { Tasks().RecallNpc(); }

// --- Pastimes ---

void JumpToNewPlace(const TaskCondition& wish) { TapFirst(wish.condneedid()); }

void JumpUserHome() {
  TaskTargets::Show(FirstOf(Unit::CityHall));
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement);
}

// --- All of them ---

using Way = void (*)(const TaskCondition& wish);

// A way that is the same whatever the task's condition names.
template <auto jump, auto... to>
void Just(const TaskCondition&) {
  // Target and arguments are template parameters, so each use is a plain function that fits into
  // Way without an object to hold them. Just<TapFirst, kPlowland> ignores the condition and calls
  // TapFirst(kPlowland).
  jump(to...);
}

// Null for a type that leads nowhere.
Way WayOf(TaskType type) {
  using enum TaskType;
  // One way together with all the types that take it, so types that lead to the same place share a
  // row.
  struct Row {
    Way way;
    std::initializer_list<TaskType> types;
  };
  // A new type needs an entry here, or tapping its task leads nowhere. The rows are searched from
  // the top and the first match wins, so a type entered twice would take the upper row.
  static constexpr Row kRows[] = {
      {NeedJumoAll, {ForPlaneNeed, ForTrainNeed, ProduceAndHarvest, ProduceAndHarvestBuild}},
      {JumpToAnyProduct, {GetProduce}},
      {JumpToAnyHarvest, {HarvestCrops}},
      {JumpToPlant, {Plant}},
      {JumpToProduct, {ProduceCount}},
      {JumpToAnimals, {FeedCount}},
      {JumpToCowPasture, {ZoonProduce}},
      {JumpToBuildByItemId, {Produce}},
      {JumpToBuildingAndOpenDialog, {ForProductFinish}},
      {Just<JumpToCompleteProductAndPlant>, {ProduceAndCollectCount}},
      {Just<TapFirst, kPlowland>, {ProduceAndHarvestCrop}},
      {Just<TapFirst, kBakery>, {ProduceAndHarvestProduct}},
      {SkipOnlyProduct, {OnlyProduct}},
      {SkipOnlyPlat, {OnlyPlant}},
      {SkipOnlyHarvest, {NewProductComplete}},

      {JumpToStore, {ForFactoryBuilding, ForTenementBuilding, ForCommunityBuilding}},
      {Just<JumpToDecorations>, {SpendCoinPayGarnish}},
      {JumpToBuildingBuild, {Build, BuildCount, StartBuild}},
      {JumpToGoal, {NewBuild}},
      {JumpToSite, {ForBuildingFinish}},
      {JumpToFinished, {NewBuildComplete}},
      {Just<JumpPopulationUpTip>, {PopulationUpTip}},
      {Just<JumpExpandMap>, {MapExpandTip}},
      {JumpArea, {AreaUnlock}},

      {Just<JumpToTrade>, {ForPlaneFinish, FinishOrderCount, FinishTradeOrder}},
      {Just<JumpToHelpedOrder>, {FreightStationSendNote}},
      {Just<JumpToHarbor>, {ForTrainFinish, ForTrainReward, NumberOfFreightersDispatched, FillHarborSlot}},
      {Just<TaskJumps::JumpToHarborBuild>, {DispatchHarbor, PortSendNote}},
      {JumpGetCurrency, {GetCoin}},
      {Just<JumpToMarket>, {TradeTip, TradeOnShelfCount, ReceiveTrading}},
      {Just<JumpToMarket>, {ProductTradingAdd, CropTradingAdd, TradingAddCount, TradingSellCount}},
      {Just<JumpToAdBuild>, {BuyAdCenterCount}},
      {Just<EnlargeStash, StashType::Crop>, {StoreLvUpTip}},
      {Just<EnlargeStash, StashType::Product>, {CargoStoreLvUpTip}},
      {Just<TaskJumps::JumpStash, StashType::Crop>, {CropFullStashTask}},
      {Just<TaskJumps::JumpStash, StashType::Product>, {ProductFullStashTask}},
      {Just<JumpToRottenGoods>, {TemporaryStashSell}},
      {TellOfGems, {SpendGem}},

      {JumpToVisitor, {NpcOrder, ProductNpcOrderTask, CropNpcOrderTask}},
      {Just<NpcDevelopmentDialog::ShowDialog, NpcDevelopmentType::Npc, 0>, {NpcUnlock}},
      {JumpToNpcDevelopment, {NpcConversationTask}},
      {JumpToFriendUI, {SendGiftCount, ReturnGift}},
      {JumpToHelp, {HelpFriend}},
      {JumpToGift, {GetFriendGift}},
      {Just<JumpToThief>, {RecallNpc}},
      {Just<TapFirst, int(Unit::LaborUnion)>, {JoinGuild}},
      {JumpToNewPlace, {NewPlace}},

      {Just<JumpUserHome>, {AchievementTask}},
      {Just<TapFirst, int(Unit::Mushroom)>, {MushroomRewardTask}},
      {Just<TaskJumps::JumpFish>, {FishCatch, FishCatchType}},
      {Just<TaskJumps::JumpPlayGame>, {ParticipatePlay, HuaRongDaoLevel, MatchLevel, MergeCount}},
      {Just<TaskJumps::JumpTurntable>, {TurntableCount}},
  };
  for (const Row& row : kRows) {
    if (std::ranges::count(row.types, type)) return row.way;
  }
  return nullptr;
}

}  // namespace

// The condition comes by value, so the way has a copy of its own even if the list of tasks changes
// while it runs. The former arrow and guide are ended before the way is called, because it sets
// new ones that would otherwise be cleared too. A type without a way still gets this far.
void TaskJumps::PerformTask(TaskCondition condition) {
  EndLeading();
  GameManager::SoftGuideModule().DestroyCurrentSoftGuide();
  FollowOnly();
  if (const Way way = WayOf(TypeOf(condition))) way(condition);
}

}  // namespace game
