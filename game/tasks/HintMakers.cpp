/*
 * Turns the state of the farm, its orders and its people into hints, one task type per call of
 * CreateTaskByType. Simple yes-or-no hints come from a table, and the others have a maker that
 * picks a target and fills in progress. Results go into the shared hints_, either through
 * AddNewTask or straight into TaskConditionInfos. The makers prefer what is in named_, the hints
 * the player has read, so that advice doesn't change under their eyes. Some also look at hints
 * made earlier in the same list, so the order of the calls affects the outcome.
 */
#include "game/tasks/HintMakers.h"

#include <ranges>
#include <set>

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/events/AchievementsDataManager.h"
#include "game/events/ProgDataModule.h"
#include "game/guild/GuildModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/PeopleGoal.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/store/BuildOffer.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/orders/OrderManager.h"
#include "game/orders/OrderSigns.h"
#include "game/orders/TradeModule.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/decorations/DecorationHandbookInfoModule.h"
#include "game/production/looks/ProductAnimator.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/rules/Worth.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/SpecialTaps.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/SocialViews.h"
#include "game/tasks/BegunWork.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskChecks.h"
#include "game/tasks/TaskSources.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"

namespace game {

namespace {

using Feature = UnlockModuleType;

constexpr int kTaskContinuedTime = 30;                              // seconds
constexpr float kTradingMaxValue = 0.8f, kNpcOrderMaxValue = 0.9f;  // of a warehouse's room
constexpr StashType kCrops = StashType::Crop, kGoods = StashType::Product;
constexpr BuildingType kBuildings[] = {BuildingType::Till, BuildingType::Factory, BuildingType::Special,
                                       BuildingType::Tenement, BuildingType::Community};

auto Orders(OrderType type) { return GameManager::OrderManager().GetOrderList(type); }

float FillOf(StashType type) {
  // 80 pieces in a room for 100 give 0.8, and the result can exceed 1. The lower bound of 1
  // prevents a division by zero.
  return float(GameManager::PlayerData().GetNewProductNum(type)) /
         float(std::max(1, GameManager::StashModule().GetCurLevelMaxCapacity(type)));
}

// Neither the market nor a visitor can make room in it.
bool IsHopelesslyFull(StashType type) {
  return FillOf(type) >= 1 && !TaskChecks::IsCreateTradingAdd() &&
         TaskChecks::IsCreateNpcOrderTask(type) <= 0;
}

// A friend has helped with an order of that type, and wasn't thanked yet.
bool IsCanSendNote(OrderType type) {
  const auto isHelped = [](const auto& part) {
    return OrderCommonState(part.state()) == OrderCommonState::ReapHelp;
  };
  // A plane order carries the state itself, while other orders carry it in their slots, so the
  // same test runs on one level or the other.
  return IsOpen(Feature::OrderHelp) && std::ranges::any_of(Orders(type), [&](const ws::UserOrderInfo* order) {
           return type == OrderType::Plane ? isHelped(*order) : std::ranges::any_of(order->slots(), isHelped);
         });
}

// One stands in a closed area: behind a fence that a higher level opens, or paid for already. A decoration in
// ruins is repaired for much less than another one costs.
bool WaitsInArea(int unitId) {
  const bool isDecoration = BuildDataManager::IsGarnishId(unitId);
  return std::ranges::any_of(GameManager::AreaModule().ListArea(), [=](const MapArea& area) {
    // At level 5 a workshop in an area of level 8 waits, whatever the area's state. At level 8 it
    // waits only if that state has left Default. For a decoration, being in the area is enough.
    const bool isYetToCome = GameManager::PlayerData().Level() < area.Level();
    return area.Has(unitId) && (isDecoration || isYetToCome || area.state != BuildState::Default);
  });
}

// A worker uses a station from the level on that takes it.
bool IsIdleStation(int unitId) {
  return BuildDataManager::GetBuildTypeByUnitId(unitId) == BuildingType::Special &&
         !GameManager::NpcDevelopmentModule().WhoNeeds(unitId);
}

// Nobody is led to what a later lesson is to show them.
bool IsTaughtLater(GuideType lesson) { return GameManager::GuideModule().IsGuideUnDo(lesson); }

// No hint asks for another building while one is on its way, nor while one of that kind has room for more
// work.
bool MayBeAskedFor(int unitId, const NeededItems& now, const TaskChecks::Sites& sites) {
  return !(unitId == kPlowland && IsTaughtLater(GuideTypeForBuildLandNew)) && !WaitsInArea(unitId) &&
         !IsIdleStation(unitId) && !TaskChecks::IsUnderWay(unitId, sites) && !now.GetProductUid(unitId);
}

// Nobody saves for a home: it is a step on the way to what takes more people. Nor for more of the same, which
// is for whoever has no room for their work.
bool IsNew(int unitId, const TaskChecks::Sites& sites) {
  if (WaitsInArea(unitId) || IsIdleStation(unitId)) return false;
  // Decorations are decided here and never reach the test for owned copies below; what counts for
  // them is whether they were collected.
  if (BuildDataManager::IsGarnishId(unitId))
    return BuildingInfo::CheckGarnishActivityTime(unitId) &&
           !GameManager::DecorationHandbookInfoModule().IsCollected(unitId);
  // This rests on the numeric order of BuildingType: only kinds with a value above Community pass.
  // Renumbering that enum would change what players save for.
  return BuildDataManager::GetBuildTypeByUnitId(unitId) > BuildingType::Community &&
         GameManager::UserResourceManager().GetOwnBuildNum(unitId) == 0 &&
         !GameManager::UserResourceManager().MissingNpcs(unitId) && !TaskChecks::IsUnderWay(unitId, sites);
}

// What the player saves for, kept on the device.
struct BuildGoals {
  int next = 0, dream = 0;  // 0: none
  FIELDS(next, dream)
  bool operator==(const BuildGoals&) const = default;
};

// What a building is for, the most useful first. Stations help those who make the goods, and a home is for
// what lacks people, and so comes after what has them.
enum class Use { NewGoods, MoreOfTheSame, Help, People, Beauty };
// The values of Use are compared as numbers in NextBuilding and Savings, so their order is their
// priority. A workshop kind changes from NewGoods to MoreOfTheSame as soon as one is owned.
Use UseOf(int unitId) {
  switch (BuildDataManager::GetBuildTypeByUnitId(unitId)) {
    case BuildingType::Till:
    case BuildingType::Factory:
      return GameManager::UserResourceManager().GetOwnBuildNum(unitId) > 0 ? Use::MoreOfTheSame
                                                                           : Use::NewGoods;
    case BuildingType::Tenement:
    case BuildingType::Community:
      return Use::People;
    default:
      return BuildDataManager::IsGarnishId(unitId) ? Use::Beauty : Use::Help;
  }
}

// What the next copy costs, in coins.
int PriceOf(int unitId) {
  const int copy = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
  // Only the coins in the cost count; a building that is paid for with other items alone has price
  // 0.
  const ItemConf* coins = FindRow(BuildingInfo::GetBuildCostById(unitId, copy), &ItemConf::id, kCoinKey);
  return coins ? coins->num : 0;
}

// The workshop or pen that can be built next, also one more of a kind; 0 for none. Some open at a later
// level.
int NextWorkshop(const TaskChecks::Sites& sites) {
  std::pair<std::pair<int, int>, int> next;  // its level and its price
  for (const BuildingConfData& kind : BuildingInfo::GetAllBuildConf()) {
    const bool isWorkshop =
        kind.buildingType == BuildingType::Till || kind.buildingType == BuildingType::Factory;
    const int owned = GameManager::UserResourceManager().GetOwnBuildNum(kind.id);
    if (!isWorkshop || kind.id == kPlowland || owned >= BuildingInfo::GetBuildCountById(kind.id) ||
        WaitsInArea(kind.id) || TaskChecks::IsUnderWay(kind.id, sites))
      continue;
    const std::pair place(BuildOffer(kind.id).level, PriceOf(kind.id));
    // A zero id means that nothing was found yet. Pairs compare the level first and then the
    // price, so level 12 for 900 coins beats level 13 for 200.
    if (!next.second || place < next.first) next = {place, kind.id};
  }
  return next.second;
}

// --- What is ready ---

int UnitAt(Uid uid) {
  const BuiltConstructionData* unit = Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
  return unit ? unit->unitId : 0;
}

// --- Those without a target ---

struct PlainHint {
  TaskType kind;
  bool (*isDue)();
};

// The lambdas capture nothing, so they convert to plain function pointers. A row needs no case in
// the switch of CreateTaskByType, which searches this table first.
constexpr PlainHint kPlainHints[] = {
    {TaskType::FreightStationSendNote, [] { return IsCanSendNote(OrderType::Plane); }},
    {TaskType::PortSendNote, [] { return IsCanSendNote(OrderType::Train); }},
    {TaskType::ForTrainReward,
     [] { return GameManager::ProgDataModule().GetCanRewardIndex(ProgKey::planeTask) > 0; }},
    {TaskType::ReceiveTrading,
     [] { return IsOpen(Feature::GlobalTradingPost) && GameManager::TradeModule().GetTradeIsBubble(); }},
    {TaskType::CropFullStashTask, [] { return IsHopelesslyFull(kCrops); }},
    {TaskType::ProductFullStashTask, [] { return IsHopelesslyFull(kGoods); }},
    {TaskType::TemporaryStashSell,
     [] { return GameManager::StashModule().GetTemporarilyItemNum(kRotItemKey) > 0; }},
    {TaskType::RecallNpc, [] { return TaskSources::HasThiefToRecall(); }},
    {TaskType::MushroomRewardTask, [] { return GameManager::CollectModule().HasMushroomReward(); }},
};

// The result points into `promised` and doesn't own the orders, so that vector must neither grow
// nor go away while the pointers are in use. Ids that the order manager doesn't find are left out.
NeededItems::Orders OrdersOf(const ws::PushNewTaskInfo& wish,
                             const std::vector<ws::UserOrderInfo>& promised) {
  NeededItems::Orders orders;
  for (const ws::UserOrderInfo& order : promised) orders.push_back(&order);
  for (const int64_t id : wish.targetorderid()) {
    if (const ws::UserOrderInfo* order = GameManager::OrderManager().GetOrderById(id))
      orders.push_back(order);
  }
  return orders;
}

}  // namespace

// OrdersOf reads promised_ here. Members are initialised in the order of their declaration, so
// promised_ has to be declared ahead of targets_.
HintMakers::HintMakers(TaskHints& hints, const std::vector<TaskCondition>& named)
    : hints_(hints), named_(named), targets_(OrdersOf(*hints.pushNewTaskInfo_, promised_)) {}

void HintMakers::CreateTaskByType(TaskType kind) {
  const auto plain = std::ranges::find(kPlainHints, kind, &PlainHint::kind);
  if (plain != std::end(kPlainHints)) {
    // These hints have no target of their own, so the number of the type stands in for it. A kind
    // from the table ends here even if it isn't due.
    if (plain->isDue()) Add(kind, int(kind));
    return;
  }
  switch (kind) {
    using enum TaskType;
    case NewProduct:
      return CreateProductTask();
    case NewProductComplete:
      return CreateHarvestTask();
    case NewBuild:
      return CreateBuildTask();
    case NewBuildComplete:
      return CreateBuildCompleteTask();
    case AreaUnlock:
      return CreateAreaUnlockTask();
    case NewOrderComplete:
      return CreateOrderTask();
    case StoreLvUpTip:
    case CargoStoreLvUpTip:
      // Either reason is enough: the extension can be paid, or the warehouse is more than 80
      // percent full. In the second case AddRoom shows how much of the cost is there.
      if (TaskChecks::CanPayRoom(kind) || FillOf(kind == StoreLvUpTip ? kCrops : kGoods) > kTradingMaxValue)
        AddRoom(kind, kind);
      return;
    case CropTradingAdd:
      return CreateTradingAddTask(kind, kCrops);
    case ProductTradingAdd:
      return CreateTradingAddTask(kind, kGoods);
    case CropNpcOrderTask:
      return CreateNpcOrderTask(kind, kCrops);
    case ProductNpcOrderTask:
      return CreateNpcOrderTask(kind, kGoods);
    case NpcConversationTask:
      if (const int npcId = TaskSources::NpcWithTip()) Add(kind, npcId);
      return;
    case NpcUnlock:
      return CreateNpcUnlockTask();
    case NewSendGift:
      return CreateSendGift();
    case HelpFriend:
      return CreatePromiseTask();
    case GetFriendGift:
      if (const std::optional<int> gift = TaskSources::FirstGift()) Add(kind, *gift);
      return;
    case JoinGuild:
      return CreateAddLaborUnionTask();
    case NewPlace:
      if (const int building = SpecialTaps::NewPlace()) Add(kind, building, building);
      return;
    case FishCatch:
      return CreateFishTask();
    case AchievementTask:
      if (GameManager::AchievementsDataManager().GetRedPointNum() > 0)
        Add(kind, 0, int(SpecialBuildingUnitId::CityHall));
      return;
    default:
      return;
  }
}

// --- The farm ---

void HintMakers::CreateProductTask() {
  std::vector<TaskCondition>& hints = hints_.TaskConditionInfos;
  // Without target orders only the goals are skipped; begun work and hungry animals are still
  // looked at below.
  if (targets_.empty()) {
    LogInfo("任务目标订单为空");
  } else {
    // They outlive the visit: whoever comes back reads the goal that they know.
    constexpr auto kGoals = "HintGoals";
    LocalDataModule& kept = GameManager::LocalDataModule();
    auto goals = kept.Read<NeededItems::Goals>(kGoals);
    std::ranges::move(needed_.CreateProductTask(goals), std::back_inserter(hints));
    kept.Write(kGoals, goals);
  }
  // This comes after the goals because it may remove one of them and put its own hint for the same
  // item at the end.
  CreateBegunTask();
  // The lesson itself may wait out of sight: then this leads there.
  const bool isTaught =
      !IsTaughtLater(GuideTypeForCowNew) || GameManager::NewGuideModule().IsinNewGuide(GuideTypeForCowNew);
  // Until the lesson is taught, only hints that the player has read get through. The number asked
  // for may fall but not rise: if 3 was read, 5 now due stays 3, and 2 now due becomes 2.
  for (TaskCondition& hint : needed_.HungryAnimals()) {
    if (!isTaught && !IsNamed(TypeOf(hint), hint.condneedid())) continue;
    // New feed makes no number grow that the player has read.
    for (const TaskCondition& before : named_)
      if (TypeOf(before) == TaskType::FeedCount && before.condneedid() == hint.condneedid())
        hint.set_condneednum(std::min(hint.condneednum(), before.condneednum()));
    const auto isSame = [&](const TaskCondition& other) {
      return TypeOf(other) == TypeOf(hint) && other.condneedid() == hint.condneedid();
    };
    // A hint with the same type and target may already come from the goals, and then that one
    // stands.
    if (std::ranges::none_of(hints, isSame)) hints.push_back(std::move(hint));
  }
}

void HintMakers::CreateBegunTask() {
  const int item = BegunWork::Item();
  if (item == 0) return;
  const int maker = ItemJumps::GetItemInfoUID(item);
  const Uid free = needed_.GetProductUid(maker);
  const std::vector<ItemConf> missing = MissingResources::Of(ItemInfo::GetItemCostList(item));
  // With everything at hand, the work needs a free maker. With something missing, it goes on only
  // if the first step towards it can be taken now. Otherwise the list stays untouched.
  if (missing.empty() ? !free : !ItemJumps::FirstStep(missing).isNow) return;
  std::vector<TaskCondition>& hints = hints_.TaskConditionInfos;
  // The hint for this item is removed before the next test. So if nothing is missing but the item
  // may not be made, it disappears from the list without a replacement.
  std::erase_if(hints, [item](const TaskCondition& hint) {
    return TypeOf(hint) == TaskType::OnlyProduct && hint.condneedid() == item;
  });
  if (missing.empty() && !NeededItems::OfAll().MayBeMade(item)) return;
  hints.push_back(HintTo(TaskType::OnlyProduct, item, maker, free));
  hints.back().set_condneednum(1);
}

BuildTimeQueries::ProductCompleteInfo HintMakers::MostWanted(
    const std::vector<BuildTimeQueries::ProductCompleteInfo>& ready) const {
  // The empty result stands for nothing found; CreateHarvestTask recognises it by its uid.
  if (ready.empty()) return {};
  // False sorts before true, so each condition is negated to put what fulfils it first. A good
  // that the player has read of beats one from the feed mill, which beats one that is lacking,
  // which beats an animal's. On a full tie the first in the list wins.
  return *std::ranges::min_element(ready, {}, [&](const auto& good) {
    const int unitId = UnitAt(good.uid);
    return std::tuple(!IsNamed(TaskType::NewProductComplete, good.itemId), unitId != kFeedMill,
                      !needed_.IsLacking(good.itemId), !ProductAnimator::IsAnimal(unitId));
  });
}

void HintMakers::CreateHarvestTask() {
  const std::vector<Soil*> plots = Soil::GetSoils();
  std::vector<BuildTimeQueries::ProductCompleteInfo> ripe;
  for (const Soil* plot : plots)
    if (plot->plant && plot->plant->CanHarvest(true)) ripe.push_back({plot->GetUid(), plot->plant->unitId});
  const auto good = MostWanted(GameManager::BuildTimeManager().FinishedGoods());
  // The ripe plots have to be at least a quarter of all, or the crop gives way to the finished
  // good. Of 20 plots, 4 ripe ones are too few (16 < 20), while 5 are enough. A crop that the
  // player has read of stays in any case, and so does one without a finished good beside it.
  auto crop = MostWanted(ripe);
  // A few plots that were left over are no news beside the bread.
  if (good.uid && ripe.size() * 4 < plots.size() && !IsNamed(TaskType::NewProductComplete, crop.itemId))
    crop = good;
  // Some crop is nearly always ripe, and nobody would hear of the bread.
  if (crop.uid != good.uid) Add(TaskType::NewProductComplete, crop.itemId, crop.itemId, crop.uid);
  // If the crop gave way above, both uids are equal, so the line before added nothing and the good
  // appears once.
  if (good.uid) Add(TaskType::NewProductComplete, good.itemId, good.itemId, good.uid);
}

int HintMakers::NextBuilding() const {
  // A building that an AreaUnlock hint in the list already leads to is left out.
  // CreateAreaUnlockTask does the reverse, so whichever hint comes first stands alone.
  const int inArea = TaskSources::GetBuildIdByAreaId(TargetOf(TaskType::AreaUnlock));
  const std::vector<int> unlocked = LevelInfo::GetUnLockAllBuild();
  const std::optional<PeopleGoal> goal = PeopleGoal::Next();
  const std::vector<int> homes = PeopleGoal::HomesFor(goal ? goal->Lacking() : 0);
  // New goods come before what the player has read of. Before all others comes the cows' feed: the lesson's
  // doesn't last.
  std::multimap<std::tuple<bool, bool, Use, bool, int>, int> ranked;
  // A multimap keeps equal keys in the order of insertion. These loops therefore settle ties:
  // first by the order in kBuildings, then by that of the unlocked list.
  for (const BuildingType type : kBuildings)
    for (const int unitId : unlocked) {
      const BuildingConfData* building = BuildingInfo::GetBuildConfById(unitId);
      if (!building || building->buildingType != type || unitId == inArea ||
          !MayBeAskedFor(unitId, needed_, sites_))
        continue;
      const Use use = UseOf(unitId);
      const bool isHome = use == Use::People;
      // While a goal lacks people, only homes that serve it are considered. Without a goal any
      // home may be.
      if (isHome && goal && std::ranges::count(homes, unitId) == 0) continue;
      // The smallest key comes first, and false is smaller than true. A kind that makes new goods
      // beats a named second copy, but among new goods the named one leads. Price matters only
      // between homes: 300 coins come before 500, while the 0 of all others leaves them equal.
      ranked.emplace(std::tuple(use != Use::NewGoods, !IsNamed(TaskType::NewBuild, unitId), use,
                                unitId != kFeedMill, isHome ? PriceOf(unitId) : 0),
                     unitId);
    }
  const auto units = ranked | std::views::values;
  return BuildingInfo::GetCanBuildAllBuild({units.begin(), units.end()});
}

void HintMakers::CreateBuildTask() {
  const int next = NextBuilding();
  const std::vector<Saving> savings = Savings();
  // A home is a step on the way to what lacks people. If that is saved for, its own hint leads to a home and
  // tells the price as well: nobody builds homes for a workshop that is far off unawares.
  const bool isHome = next && UseOf(next) == Use::People;
  const std::optional<PeopleGoal> goal = isHome ? PeopleGoal::Next() : std::nullopt;
  // For a home the aim is the building that lacks its people. If that one is among the savings,
  // isAlone is false and the home gets no hint of its own.
  const int aim = goal && goal->unitId ? goal->unitId : next;
  const bool isAlone = next && std::ranges::count(savings, aim, &Saving::unitId) == 0;
  const bool comesFirst = isAlone && UseOf(aim) == Use::NewGoods;  // before what is yet to be saved for
  const auto addNext = [&] {
    // The needed number is 1, for one building, whereas AddSaving puts the price there.
    hints_.TaskConditionInfos.emplace_back(HintTo(TaskType::NewBuild, next, next)).set_condneednum(1);
  };
  if (comesFirst) addNext();
  for (const Saving& saving : savings) AddSaving(saving);
  if (isAlone && !comesFirst) addNext();
}

std::vector<HintMakers::Saving> HintMakers::Savings() const {
  constexpr auto kGoals = "BuildGoals";
  constexpr int kMinutes = 7;  // of work: what takes less is built as soon as it can be paid
  // If a minute earns 100 coins, the limit is 700: a building for 700 is saved for, and one for
  // 699 only if it was already a goal. The exception keeps a goal from vanishing when earnings
  // rise with the level.
  const int level = GameManager::PlayerData().Level(), least = kMinutes * EarnedAMinute(level);
  LocalDataModule& onDevice = GameManager::LocalDataModule();
  const auto known = onDevice.Read<BuildGoals>(kGoals);
  std::set<Saving> all;
  for (const int unitId : LevelInfo::GetUnLockAllBuild()) {
    if (!IsNew(unitId, sites_)) continue;
    const int price = PriceOf(unitId);
    const bool isKnown = unitId == known.next || unitId == known.dream;
    if (isKnown || price >= least) all.insert({int(UseOf(unitId)), price, unitId});
  }
  // This leaves before the write below, so the goals on the device stay as they were.
  if (all.empty()) return {};
  // Who has all that is new to make saves for another workshop before any decoration.
  if (all.begin()->use == int(Use::Beauty))
    if (const int unitId = NextWorkshop(sites_)) all.insert({int(UseOf(unitId)), PriceOf(unitId), unitId});
  // The earlier goal is kept unless it has left the set or a clearly better one has come. Better
  // means that `best` is a workshop and the kept goal has a later use. A kept decoration gives way
  // to a new workshop, but a kept station doesn't give way to a cheaper station. An id of 0 isn't
  // in the set and gives `best`.
  const auto keep = [&](int unitId, const Saving& best) {
    const auto kept = std::ranges::find(all, unitId, &Saving::unitId);
    const bool isBetter = best.use < int(Use::Help) && kept != all.end() && kept->use > best.use;
    return kept == all.end() || isBetter ? best : *kept;
  };
  std::vector<Saving> savings{keep(known.next, *all.begin())};
  const Saving dream = keep(known.dream, *all.rbegin());
  // The dream comes from the other end of the set. With a single candidate both ends are the same,
  // and one saving is returned.
  if (level >= kDreamsFrom && dream != savings.front()) savings.push_back(dream);
  const BuildGoals goals{savings.front().unitId, savings.size() > 1 ? dream.unitId : 0};
  // Written only on a change, as this runs each time build hints are made.
  if (goals != known) onDevice.Write(kGoals, goals);
  return savings;
}

void HintMakers::AddSaving(const Saving& saving) {
  TaskCondition& hint =
      hints_.TaskConditionInfos.emplace_back(HintTo(TaskType::NewBuild, saving.unitId, saving.unitId));
  hint.set_condneednum(saving.price);
  // Capped, so that 1200 coins for a price of 1000 read as 1000 of 1000.
  hint.set_condprogress(std::min(GameManager::PlayerData().GetItemNum(kCoinKey), saving.price));
}

// `kind` is the type that the hint is filed under, and `room` is the condition it shows. They
// differ for land, which is filed under AreaUnlock but shown as MapExpandTip.
void HintMakers::AddRoom(TaskType kind, TaskType room) {
  TaskCondition hint = HintTo(room, int(room));
  hint.set_condneednum(1);
  const bool isPaid = room == TaskType::MapExpandTip && TaskSources::ClearedPlot();
  if (!isPaid && !TaskChecks::CanPayRoom(room)) {
    const std::vector<ItemConf> cost = TaskChecks::CostOfRoom(room);
    // An empty cost leaves nothing to show, and would make the average below divide by zero.
    if (cost.empty()) return;
    // Each item counts equally, and a surplus of one doesn't make up for another. With 5 of 10
    // planks and 9 of 3 nails, 50 and 100 add up to 150, and the progress is 75.
    int percent = 0;
    for (const auto [id, count] : cost)
      percent += 100 * std::min(GameManager::PlayerData().GetItemNum(id), count) / std::max(1, count);
    hint.set_condneednum(TaskTitles::kWhole);
    hint.set_condprogress(percent / int(cost.size()));
  }
  hints_.AddNewTask({kind, hint});
}

void HintMakers::CreateBuildCompleteTask() {
  std::vector<const BuiltConstructionData*> finished;
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions)
    if (unit.buildState == BuildState::BuildFinish && BuildingInfo::IsMaterialEnough(unit.unitId))
      finished.push_back(&unit);
  if (finished.empty()) return;
  // The projection is false for the building that the player has read of, so that very one comes
  // first, and otherwise the first that was found. The uid matters, as several of a kind may be
  // finished.
  const BuiltConstructionData& next = **std::ranges::min_element(finished, {}, [this](const auto* unit) {
    return !IsNamed(TaskType::NewBuildComplete, unit->unitId, unit->uid);
  });
  Add(TaskType::NewBuildComplete, next.unitId, next.unitId, next.uid);
}

void HintMakers::CreateAreaUnlockTask() {
  // Land is the large goal of whoever has nothing left to build, until all of it is theirs.
  const bool isLandLeft = !GameManager::MapLockModule().canUnlockPrefabs.empty();
  // A cleared plot is enough by itself. Otherwise land is suggested only if some is left and no
  // building type can be built any more.
  if (TaskSources::ClearedPlot() ||
      (isLandLeft && std::ranges::none_of(kBuildings, BuildDataManager::GetBuildingTypeCanBuildNoLimit)))
    AddRoom(TaskType::AreaUnlock, TaskType::MapExpandTip);
  const int areaId = TaskSources::GetAreaTask();
  const auto isNamed = [unitId = TaskSources::GetBuildIdByAreaId(areaId)](const TaskCondition& hint) {
    return TypeOf(hint) == TaskType::NewBuild && hint.condneedid() == unitId;
  };
  // If a NewBuild hint already names the building in that area, a second hint for it would say the
  // same.
  if (areaId && std::ranges::none_of(hints_.TaskConditionInfos, isNamed)) Add(TaskType::AreaUnlock, areaId);
}

// --- Orders and warehouses ---

void HintMakers::CreateOrderTask() {
  const auto add = [this](TaskType type) {
    // Both are filed under NewOrderComplete, while the condition tells plane from train.
    hints_.AddNewTask({TaskType::NewOrderComplete, HintTo(type, int(type))});
  };
  if (OrderSigns::IsReady(OrderType::Plane)) add(TaskType::ForPlaneFinish);
  if (IsOpen(Feature::Harbor) && OrderSigns::IsReady(OrderType::Train)) add(TaskType::ForTrainFinish);
}

void HintMakers::CreateTradingAddTask(TaskType kind, StashType type) {
  if (TaskChecks::IsCreateTradingAdd()) CreateFillingStashTask(kind, type, kTradingMaxValue, int(kind));
}

void HintMakers::CreateNpcOrderTask(TaskType kind, StashType type) {
  const int npcTaskId = TaskChecks::IsCreateNpcOrderTask(type);
  if (npcTaskId >= 0) CreateFillingStashTask(kind, type, kNpcOrderMaxValue, npcTaskId);
}

void HintMakers::CreateFillingStashTask(TaskType kind, StashType type, float share, int target) {
  if (TaskChecks::StashTaskIsComplete(type) || !HintBudget::GetIsCreatByTaskType(kind)) return;
  // The share must be exceeded: at exactly 0.8 there is no market hint. At 0.85 there is one, but
  // none yet for a visitor, which takes more than 0.9.
  if (FillOf(type) > share) {
    Add(kind, target);
    hints_.warned_.insert(kind);
    // The hint is looked at again after 30 seconds, as the player may have made room by then. The
    // day's budget isn't touched here, but only once the stock has fallen to the share or below
    // after a warning.
    LookAgain(kind, DateUtil::NewDate() + kTaskContinuedTime);
  } else if (hints_.warned_.contains(kind)) {
    HintBudget::UpdateTaskDayData(kind);  // the player has understood
  }
}

// --- Other people ---

void HintMakers::CreateSendGift() {
  const TaskSources::Gifts gifts = TaskSources::GiftsToSend();
  const int possible = std::min(gifts.friends, gifts.left);
  if (possible <= 0) return;
  // A friend who is owed a gift comes before the general count and replaces it.
  if (gifts.owedTo) return Add(TaskType::ReturnGift, gifts.owedTo);

  TaskCondition hint = HintTo(TaskType::SendGiftCount, int(TaskType::SendGiftCount));
  hint.set_condprogress(gifts.given);
  // The total is what was given plus what can still be given. With 2 given, 5 friends waiting and
  // 3 gifts left, it reads 2 of 5.
  hint.set_condneednum(hint.condprogress() + possible);
  hints_.AddNewTask({TaskType::NewSendGift, hint});
}

void HintMakers::CreatePromiseTask() {
  std::set<std::string> friends;
  for (const OrderPromise& promise : OrderPromises::All()) {
    // Several promises to one friend give one hint, because insert reports true only the first
    // time. The moments below are still noted for each promise.
    if (friends.insert(promise.friendId).second) Add(TaskType::HelpFriend, UserNumber(promise.friendId));
    for (const TaskType kind : {TaskType::HelpFriend, TaskType::NewProduct}) LookAgain(kind, promise.until);
  }
}

// Who has been to the clans' house knows about them, and may want none.
void HintMakers::CreateAddLaborUnionTask() {
  constexpr TaskType kind = TaskType::JoinGuild;
  if (!IsOpen(Feature::LaborUnion) || GuildModule::IsInClan() || !HintBudget::GetIsCreatByTaskType(kind))
    return;
  Add(kind, int(kind));
  LookAgain(kind, DateUtil::NewDate() + kTaskContinuedTime);
  // Charged as soon as the hint is made, unlike the warehouse hints, which wait for a reaction.
  HintBudget::UpdateTaskDayData(kind);
}

void HintMakers::CreateNpcUnlockTask() {
  if (!IsOpen(Feature::NpcCultivate)) return;
  if (TaskSources::CanDevelopNpc()) return Add(TaskType::NpcUnlock, int(TaskType::NpcUnlock));
  const int cards = GameManager::NpcDevelopmentModule().CardsForNext();
  const int held = GameManager::PlayerData().GetItemNum(kNpcCardKey);
  // Enough cards without a possible development means that something else is missing, and a full
  // count of cards would mislead.
  if (held >= cards) return;
  TaskCondition hint = HintTo(TaskType::NpcUnlock, int(TaskType::NpcUnlock));
  hint.set_condneednum(cards);
  hint.set_condprogress(held);
  hints_.AddNewTask({TaskType::NpcUnlock, hint});
}

void HintMakers::CreateFishTask() {
  constexpr int kFirstLongWaits = 4;  // the level at which there is time for it
  // The hint is there from level 4 on, and goes for good once longestFish has an entry.
  if (GameManager::PlayerData().Level() < kFirstLongWaits ||
      !GameManager::CollectModule().longestFish.empty())
    return;
  TaskCondition hint = HintTo(TaskType::FishCatch, int(TaskType::FishCatch));
  hint.set_condneednum(1);
  hints_.AddNewTask({TaskType::FishCatch, hint});
}

// --- The list ---

void HintMakers::Add(TaskType kind, int target, int unitId, Uid uid) {
  hints_.AddNewTask({kind, HintTo(kind, target, unitId, uid)});
}

// try_emplace keeps the moment that was noted first for a kind; a later call doesn't move it.
void HintMakers::LookAgain(TaskType kind, int64_t moment) { hints_.again_.try_emplace(kind, int(moment)); }

bool HintMakers::IsNamed(TaskType type, int target, Uid uid) const {
  return std::ranges::any_of(named_, [=](const TaskCondition& before) {
    // A uid of 0 matches any unit with that target, so callers that care only about the kind can
    // leave it out.
    return TypeOf(before) == type && before.condneedid() == target && (!uid || before.uniqueunitid() == uid);
  });
}

int HintMakers::TargetOf(TaskType type) const {
  const auto hint = std::ranges::find_if(hints_.TaskConditionInfos,
                                         [&](const TaskCondition& one) { return TypeOf(one) == type; });
  // Returns 0 if no hint of that type is in the list yet, and the first one's target if there are
  // several.
  return hint == hints_.TaskConditionInfos.end() ? 0 : hint->condneedid();
}

}  // namespace game
