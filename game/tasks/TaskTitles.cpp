/*
 * Turns a task condition into what the player sees: a title, a reason, a picture and the
 * townsperson who offers it. GetTaskTitle tries the special wordings first, such as savings, begun
 * work and promises; what is left gets a text key from TitleKey, and GetTaskDesc and
 * GetTaskNameDefault fill that text in. The fields of a condition change their meaning with its
 * type: `condneedid` may be an item, a building, an area, a friend or a worker, so the type has to
 * be looked at before the id. GetReason is put together separately, but leaves out what the title
 * already says.
 */
#include "game/tasks/TaskTitles.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Run.h"
#include "engine/core/Utf8.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/ItemCells.h"
#include "game/map/BuildDataManager.h"
#include "game/map/PeopleGoal.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/store/BuildOffer.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/orders/OrderPromises.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/player/level/LevelInfo.h"
#include "game/rules/Beauty.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Townsfolk.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/BegunWork.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskChecks.h"
#include "game/tasks/TaskSources.h"

namespace game {

namespace {

using enum TaskType;
using Types = std::initializer_list<TaskType>;

bool IsOneOf(TaskType type, Types types) { return std::ranges::count(types, type) > 0; }
bool IsToMake(const TaskCondition& goal) { return IsOneOf(TypeOf(goal), {OnlyPlant, OnlyProduct}); }

// --- What the titles take ---

// clang-format off
constexpr Types kWithNothing = {
    TemporaryStashSell, GetFriendGift, FreightStationSendNote, PortSendNote, NpcUnlock, ProductTradingAdd,
    CropTradingAdd, ProductNpcOrderTask, CropNpcOrderTask, ProductFullStashTask, CropFullStashTask,
    AchievementTask, JoinGuild, RecallNpc, MushroomRewardTask, StoreLvUpTip, CargoStoreLvUpTip, NpcOrder,
    TradeTip, ReceiveTrading, ForPlaneFinish, ForTrainFinish, ForTrainReward, ParticipatePlay};
// These lists decide which arguments GetTaskNameDefault hands to a text. A type must stand in the
// list that fits its text's placeholders, and a type in no list needs a case of its own there.
constexpr Types kWithCount = {
    SpendGem, SendGiftCount, ProduceAndCollectCount, BuyAdCenterCount, TradeOnShelfCount, HelpFriend,
    FinishTradeOrder, DispatchHarbor, FillHarborSlot, MapExpandTip, FinishOrderCount,
    NumberOfFreightersDispatched, SpendCoinPayGarnish, FishCatch, FishCatchType, ZoonProduce,
    TradingAddCount, TradingSellCount, TurntableCount, ProduceAndHarvestCrop, ProduceAndHarvestProduct,
    IslandExploreProgress, IslandExploreEnergy};
constexpr Types kWithName = {
    StartBuild, Build, NewProductComplete, ForFactoryBuilding, ForTenementBuilding, ForCommunityBuilding,
    ForBuildingFinish, ForProductFinish, NewPlace};
// The count goes first and the name second, so the texts of these types must take them in that
// order.
constexpr Types kWithCountAndName = {
    BuildCount, TaskType::Plant, ProduceCount, GetCoin, ProduceAndHarvest,
    IslandExploreItemCount, IslandExploreProduct};
// For these, `condneedid` is the number of a game module, not of an item or building.
constexpr Types kWithCountAndGame = {
    HuaRongDaoLevel, MatchLevel, MergeCount};
// clang-format on

std::string_view FeedKey(int itemId) {
  // Goods without a text of their own share the general one, which is then filled in with their
  // name.
  switch (itemId) {
    case kMilk:
      return "feed_cows_get";
    case kEgg:
      return "feed_chicks_to_get";
    case kWool:
      return "feed_cotton_sheep_get";
    case kDuckDown:
      return "feed_duck_get";
    case kPork:
      return "feed_Pork_get";
    default:
      return "TaskTypeFeedCount";
  }
}

// What the player has now for something large to build: the hint may be older than what they have just paid.
int LeftFor(const TaskCondition& goal, int spent) {
  // Coins are read live for a building that is saved for, less what is being spent. With 2,000
  // coins, 500 spent and 1,800 needed, 1,500 are left; with 5,000 coins the result is capped at
  // 1,800. Other conditions use their recorded progress and ignore `spent`.
  const int has = TaskTitles::IsSavedFor(goal) ? GameManager::PlayerData().GetItemNum(kCoinKey) - spent
                                               : goal.condprogress();
  return std::clamp<int>(has, 0, goal.condneednum());
}

// What can be made there as soon as it stands, while the player has no such building. What they have known
// the longest comes first.
std::vector<int> NewGoodsOf(int unitId) {
  if (GameManager::UserResourceManager().GetOwnBuildNum(unitId) > 0) return {};
  // Taken as a copy, because it is filtered and sorted below.
  std::vector<int> goods = BuildingInfo::GetProductIdList(unitId);
  // A building that waits for level 31 is judged as if the player were there already. At level 28
  // they are still told of goods that unlock at 30, since those can be made once it stands.
  const int level = std::max(GameManager::PlayerData().Level(), BuildOffer(unitId).level);
  std::erase_if(goods, [level](int item) { return LevelInfo::GetUnlockLevelNum(item) > level; });
  // The sort is stable, so goods of the same level stay in the order of the building's list.
  std::ranges::stable_sort(goods, {}, LevelInfo::GetItemUnLockLevelById);
  return goods;
}

// More people are no aim in themselves: a hint to build for them names what waits for them. A new workshop is
// for its goods. Empty for any other.
Phrase TitleByPurpose(const TaskCondition& condition) {
  // An empty result isn't a failure: it tells GetTaskTitle to go on to TitleKey. The cases are
  // ordered, with missing people before everything else, then ruins, workshops and finally homes.
  const int id = condition.condneedid();
  if (TypeOf(condition) != NewBuild) return {};
  if (const int people = PeopleGoal::LackingFor(id)) {
    const Phrase name = TaskTitles::GetNeedIdName(id);
    // The price is added only while something stands between the player and the purchase.
    if (!TaskTitles::LacksCoins(condition)) return LanguageHelper::Format("TaskTypePeopleFor", name, people);
    return LanguageHelper::Format("TaskTypePeopleAndCoinsFor", name,
                                  ItemInfo::GetItemCount(condition.condneednum()));
  }
  // An area to be opened brings this building, and TitleKey has a text for that.
  if (GameManager::AreaModule().OpenableAreaOf(id)) return {};
  // Relies on the order of the enum: the kinds up to Community are the homes, and those after it
  // are the rest.
  if (BuildDataManager::GetBuildTypeByUnitId(id) > BuildingType::Community) {
    const std::vector<int> goods = NewGoodsOf(id);
    // With the coins together, TitleKey's call to build now takes over from the goods.
    if (goods.empty() || TaskTitles::IsSavedFor(condition)) return {};
    return LanguageHelper::Format("TaskTypeBuildForGoods", TaskTitles::GetNeedIdName(id),
                                  TaskTitles::GetNeedIdName(goods.front()));
  }
  // Only homes get this far, and nothing was found to lack people for this one. It is named for
  // the next goal instead.
  const std::optional<PeopleGoal> goal = PeopleGoal::Next();
  if (!goal) return {};
  return LanguageHelper::Format("TaskTypeBuildFor", goal->Name(), TaskTitles::GetNeedIdName(id));
}

// People first: homes take their time, and coins come meanwhile.
bool WaitsForCoins(const TaskCondition& condition) {
  return TaskTitles::LacksCoins(condition) && PeopleGoal::LackingFor(condition.condneedid()) == 0;
}

// Rounded down: 2,280 of 2,300 coins don't look like enough.
std::string SoFar(int count) { return ItemInfo::GetItemCount(count < 1000 ? count : count - count % 100); }

// "Candy shop: 9.2K/14.4K coins", and with all of them "Candy shop at level 31"
Phrase TitleOfSaving(const TaskCondition& condition) {
  const Phrase name = TaskTitles::GetNeedIdName(condition.condneedid());
  // GetTaskTitle comes here with all the coins only if LacksCoins held because of the level, so
  // there is a level above 0 to name.
  if (condition.condprogress() >= condition.condneednum())
    return LanguageHelper::Format("TaskTypeLevelFor", name, BuildOffer(condition.condneedid()).level);
  return LanguageHelper::Format("TaskTypeSaveFor", name, SoFar(condition.condprogress()),
                                ItemInfo::GetItemCount(condition.condneednum()));
}

// "Sheep feed for woolen yarn"
Phrase TitleOfBegun(int item) {
  // Only what the player is short of counts. With nothing missing the work can begin right away,
  // and the title says so.
  const std::vector<ItemConf> missing = MissingResources::Of(ItemInfo::GetItemCostList(item));
  const Phrase name = TaskTitles::GetNeedIdName(item);
  if (missing.empty()) return LanguageHelper::Format("TaskTypeBegunReady", name);
  return LanguageHelper::Format("TaskTypeBegun",
                                TaskTitles::GetNeedIdName(ItemJumps::FirstStep(missing).itemId), name);
}

// The text of those types whose key in a title isn't their name.
std::string TitleKey(const TaskCondition& condition) {
  const int id = condition.condneedid();
  // Worked out before the switch because it is needed twice: it overrules the "build now" text
  // here and picks the repair text below.
  const bool isRuin = TypeOf(condition) == NewBuild && GameManager::AreaModule().OpenableAreaOf(id);
  // GetTaskTitle has already dealt with savings that lack coins, a level or people, so a saving
  // that arrives from there can be built at once.
  if (TaskTitles::IsSavedFor(condition) && !isRuin) return "TaskTypeBuildNow";
  switch (TypeOf(condition)) {
    case ForPlaneNeed:
      return "task_growth_tradingpost";
    case ForTrainNeed:
      return "task_growth_harbor";
    case GetProduce:
      // Without an id any goods will do, and that text takes no name. GetTaskDesc makes the same
      // distinction when it fills in the arguments, so the two must change together.
      return id ? "bp_tasks_challenging_tasks_trading_gain" : "bp_tasks_challenging_tasks_gain_any_factories";
    case HarvestCrops:
      return "bp_tasks_challenging_tasks_crop";
    case FeedCount:
      // A needed count of 0 doesn't ask for an amount; it says that the animals are hungry.
      return condition.condneednum() == 0 ? "TaskTypeHungry" : std::string(FeedKey(id));
    case NewBuild:  // "Go" leads to what is to be repaired, rather than to the store
      if (isRuin) return "TaskTypeAreaUnlock";
      return Run::Get<BuildDataManager>().GetUnits(id).empty() ? "TaskTypeBuild" : "TaskTypeBuildAnother";
    case AreaUnlock:
      // The same type covers two stages: an area still to be opened, and one that only waits for
      // the player's tap.
      return TaskSources::IsRepaired(id) ? "TaskTypeNewBuildComplete" : "TaskTypeAreaUnlock";
    case OnlyPlant:
      return "TaskTypeNewPlant";
    case FishCatch:
      // An id equal to the type's own number marks the first catch.
      return id == int(FishCatch) ? "TaskTypeFirstFish" : "TaskTypeFishCatch";
    default:
      // May be empty for a type without a usable name; GetTaskTitle handles that case itself.
      return TaskTitles::GetConstantName(TypeOf(condition));
  }
}

Phrase NamesOf(const std::vector<int>& items) {
  Phrase names;
  for (const int item : items) names += (names.empty() ? "" : ", ") + TaskTitles::GetNeedIdName(item);
  return names;
}

// The home that will be ready next, whose people are yet to come. Null when none is being built.
const BuiltConstructionData* HomeUnderWay() {
  const BuiltConstructionData* next = nullptr;
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    const bool isHome = BuildDataManager::GetBuildTypeByUnitId(unit.unitId) <= BuildingType::Community;
    // Keeps the earliest finish time, and the first one met on a tie. The pointer leads into the
    // manager's own container, so it is for immediate use and not for keeping.
    if (isHome && unit.buildState == BuildState::InBuilding && (!next || unit.finishTime < next->finishTime))
      next = &unit;
  }
  return next;
}

// "Town house brings 15 of them in 50m"
Phrase TellOfHome(const BuiltConstructionData& home) {
  // How many people a home brings is asked for this particular copy, so the number already there
  // is passed along.
  const int copy = GameManager::UserResourceManager().GetBuildNum(home.unitId);
  return LanguageHelper::Format("TaskReasonHome", TaskTitles::GetNeedIdName(home.unitId),
                                BuildingInfo::GetBuildPopulation(home.unitId, copy),
                                DateUtil::Duration(int(home.finishTime - DateUtil::NewDate())));
}

// --- Pictures ---

struct NamedIcon {
  std::string_view sprite;
  // An initializer_list doesn't own its elements. It works here because the table is a constant
  // that lives as long as the program.
  Types types;
};
// GetTaskIcon goes through this before it looks at own icons and pictured items, so a type entered
// here never reaches those.
const NamedIcon kNamedIcons[] = {
    {"Icon_LandTransport", {FinishTradeOrder, FreightStationSendNote, ForPlaneFinish}},
    {"Icon_WaterTransport", {ForTrainFinish, PortSendNote, DispatchHarbor, FillHarborSlot, ForTrainReward}},
    {"Icon_Tradingpost_Purchase", {TradeTip, ReceiveTrading}},
    {"TaskTypeGetFriendGift", {SendGiftCount, ReturnGift, GetFriendGift}},
    {"Icon_Card", {NpcUnlock}},
    {"Icon_Warehouse_Upgrade",
     {CargoStoreLvUpTip, ProductTradingAdd, ProductNpcOrderTask, ProductFullStashTask}},
    {"productStash", {CropTradingAdd, StoreLvUpTip, CropNpcOrderTask, CropFullStashTask}},
    {"Ach_Fish_Amount_140", {FishCatch}},
    {"Ach_Fish_Specie_140", {FishCatchType}},
    {"game_room", {ParticipatePlay, HuaRongDaoLevel, MatchLevel, MergeCount}},
    {"Ach_Animalshed", {ZoonProduce}},
    {"Ach_Animal_Product", {GetProduce, ProduceAndHarvestProduct}},
    {"TaskTypeProduceAndHarvestCrop", {HarvestCrops}},
    {"person", {NpcOrder}},
};
// clang-format off
constexpr Types kWithOwnIcon = {
    HelpFriend, MapExpandTip, SpendGem, ProduceAndCollectCount, GetCoin, ProduceAndHarvestCrop,
    TradingSellCount, TradingAddCount, TurntableCount, IslandExploreProgress};
// These types also stand in the table above, so GetTaskIcon must test them first for the named
// item's picture to win.
constexpr Types kOfOneKind = {GetProduce, HarvestCrops};  // if they name it
// Drawn slightly smaller outside the hall; see GetTaskIconScale.
constexpr Types kAboutGoods = {TaskType::Plant, ProduceCount, FeedCount, SendGiftCount};
// Drawn larger, but only in the hall.
constexpr Types kAboutBuildings = {
    Build, BuildCount, BuyAdCenterCount, TradeOnShelfCount, NewBuild, NewBuildComplete, JoinGuild,
    RecallNpc, AchievementTask, NewPlace};
// clang-format on

// The building or item whose picture it has; 0 for none.
int PicturedItem(const TaskCondition& condition) {
  using Unit = SpecialBuildingUnitId;
  switch (TypeOf(condition)) {
    case PopulationUpTip:
      return kFarmhouse;
    case BuyAdCenterCount:
      return int(Unit::AdvertisingCenter);
    case TradeOnShelfCount:
      return int(Unit::GlobalTradingPost);
    case AchievementTask:
      return int(Unit::CityHall);
    case JoinGuild:
      return int(Unit::LaborUnion);
    case RecallNpc:
      return int(Unit::CropStealingHalt);
    case MushroomRewardTask:
      return int(Unit::Mushroom);
    case TemporaryStashSell:
      return kRotItemKey;
    case AreaUnlock:
      return TaskSources::GetBuildIdByAreaId(condition.condneedid());
    case ProduceAndHarvestBuild:
      // The building serves as a stand-by when no particular goods are named.
      return condition.condneedid() ? condition.condneedid() : condition.unitid();
    default:
      // Takes the id for an item or building. Types whose id means a person or a game must
      // therefore be answered earlier in GetTaskIcon.
      return condition.condneedid();
  }
}

}  // namespace

// --- Words ---

std::string TaskTitles::GetConstantName(TaskType type) {
  // A name that is empty or doesn't begin with a letter gives no key. The cast keeps isalpha
  // within its allowed range for bytes above 127.
  const std::string name = EnumName(type);
  if (type == None || !std::isalpha(uint8_t(name[0]))) return "";
  // Build becomes "TaskTypeBuild". The two exceptions use their bare names as keys.
  return type == FourLevelRain || type == ThreeLevelSendGift ? name : "TaskType" + name;
}

Phrase TaskTitles::GetNeedIdName(int id) {
  // Items and buildings share one range of ids, and the kind of the id tells which catalogue holds
  // the name.
  const bool isBuilding = TypeOfItem(id) == ItemType::Build;
  return LanguageHelper::Text(isBuilding ? BuildingInfo::GetBuildNameById(id)
                                         : ItemInfo::GetItemNameById(id));
}

bool TaskTitles::IsSavedFor(const TaskCondition& condition) {
  // A needed number above 1 is a price in coins; otherwise it is an ordinary suggestion to build.
  return TypeOf(condition) == NewBuild && condition.condneednum() > 1;
}

bool TaskTitles::LacksCoins(const TaskCondition& condition) {
  // Also true with every coin in hand while a level is still to be reached: 14,400 of 14,400 with
  // level 31 ahead counts as lacking, and with level 0 it doesn't.
  return IsSavedFor(condition) &&
         (condition.condprogress() < condition.condneednum() || BuildOffer(condition.condneedid()).level > 0);
}

bool TaskTitles::IsRoomSavedFor(const TaskCondition& condition) {
  // The same types also exist as plain tips. Only this particular needed number marks them as
  // saving, and then the progress is shown in the title.
  return IsOneOf(TypeOf(condition), {MapExpandTip, StoreLvUpTip, CargoStoreLvUpTip}) &&
         condition.condneednum() == kWhole;
}

int TaskTitles::PercentSaved(const TaskCondition& condition, int spent) {
  // Multiplied in 64 bits, since 100 times 30,000,000 no longer fits an int. The division rounds
  // down: 9,200 of 14,400 gives 63. The needed number must not be 0.
  return int(100 * int64_t(LeftFor(condition, spent)) / condition.condneednum());
}

Phrase TaskTitles::Savings(const TaskCondition& condition, int spent) {
  // Uses the same LeftFor as PercentSaved, so the text and the percentage agree when both get the
  // same `spent`.
  return LanguageHelper::Format("building_savings", GetNeedIdName(condition.condneedid()),
                                SoFar(LeftFor(condition, spent)),
                                ItemInfo::GetItemCount(condition.condneednum()));
}

bool TaskTitles::IsBegun(const TaskCondition& condition) {
  return TypeOf(condition) == OnlyProduct && condition.condneedid() == BegunWork::Item();
}

bool TaskTitles::IsGoal(const TaskCondition& condition) {
  // A goal has a number to work towards. NpcUnlock is one only with a needed count; without it, it
  // is a plain tip that shows no numbers.
  return IsSavedFor(condition) || IsRoomSavedFor(condition) ||
         (TypeOf(condition) == NpcUnlock && condition.condneednum() > 0);
}

std::string TaskTitles::GetProgressText(const TaskCondition& condition) {
  return fmt::format(" ({}/{})", condition.condprogress(), condition.condneednum());
}

Phrase TaskTitles::GetTaskNameDefault(const TaskCondition& condition, std::string_view key) {
  const TaskType type = TypeOf(condition);
  const int id = condition.condneedid(), count = condition.condneednum();
  // Falls through the lists until one holds the type, so a type belongs in just one of them. The
  // key is passed on as it is.
  if (IsOneOf(type, kWithNothing)) return LanguageHelper::Text(key);
  if (IsOneOf(type, kWithCount)) return LanguageHelper::Format(key, count);
  if (IsOneOf(type, kWithName)) return LanguageHelper::Format(key, GetNeedIdName(id));
  if (IsOneOf(type, kWithCountAndName)) return LanguageHelper::Format(key, count, GetNeedIdName(id));
  if (IsOneOf(type, kWithCountAndGame))
    return LanguageHelper::Format(key, count, CollectModule::GetGamePlayTitleString(GameModuleId(id)));
  // Name before count, the reverse of kWithCountAndName.
  if (type == Produce) return LanguageHelper::Format(key, GetNeedIdName(id), count);
  // The name shown is the building's, from `unitid`, even if the condition also names an item.
  if (type == ProduceAndHarvestBuild)
    return LanguageHelper::Format(key, count, GetNeedIdName(condition.unitid()));
  // A type that none of the cases knows shows its number: 999 gives "Task___999".
  return fmt::format("Task___{}", condition.condtype());
}

Phrase TaskTitles::GetTaskDesc(const TaskCondition& condition, std::string_view line) {
  // No text was given, so the title stands in for it.
  if (line.empty()) return GetTaskTitle(condition);
  const int id = condition.condneedid(), count = condition.condneednum();
  switch (TypeOf(condition)) {
    case ForPlaneNeed:
    case ForTrainNeed:
      // Without an item there is nothing to ask for, and the result stays empty.
      return id ? LanguageHelper::Format(line, GetNeedIdName(id)) : Phrase();
    case GetProduce:
      return id ? LanguageHelper::Format(line, count, GetNeedIdName(id))
                : LanguageHelper::Format(line, count);
    case HarvestCrops:
      // Name before count here, while GetProduce above has the count first. The texts depend on
      // this order.
      return id ? LanguageHelper::Format(line, GetNeedIdName(id), count)
                : LanguageHelper::Format(line, count);
    case FeedCount:
      return LanguageHelper::Format(line, count, GetNeedIdName(id));
    case PopulationUpTip:
      // Uses its own text whatever `line` says, because the farmhouse isn't named by the
      // condition.
      return LanguageHelper::Format("TaskTypePopulationUpTip", GetNeedIdName(kFarmhouse), count);
    case NewBuild:
    case NewBuildComplete:
      return LanguageHelper::Format(line, GetNeedIdName(id), SoFar(condition.condprogress()),
                                    ItemInfo::GetItemCount(count));
    case ReturnGift:
      return LanguageHelper::Format(line, TaskSources::FriendName(id));
    case NpcConversationTask:
      return LanguageHelper::Format(line, TaskSources::NpcName(id));
    case AreaUnlock:
      return LanguageHelper::Format(line, GetNeedIdName(TaskSources::GetBuildIdByAreaId(id)));
    case OnlyPlant:
    case OnlyProduct:
      // No amount and the fields as the place: any crop will do, so none is named.
      if (count == 0 && condition.unitid() == kPlowland) return LanguageHelper::Text("TaskTypeOnlyPlant");
      // The last argument is what remains, but at least 1: with 5 needed and 3 done it is 2, and
      // with all 5 done it is still 1.
      return LanguageHelper::Format(line, count, GetNeedIdName(id),
                                    std::max(1, count - condition.condprogress()));
    default:
      return GetTaskNameDefault(condition, line);
  }
}

Phrase TaskTitles::GetTaskTitle(const TaskCondition& condition) {
  // The first wording that applies wins, so the order of these checks is the order of importance.
  // Saving comes before TitleByPurpose, which would otherwise name the goods of a workshop that
  // can't be paid for yet.
  if (WaitsForCoins(condition)) return TitleOfSaving(condition);
  if (IsRoomSavedFor(condition))
    return LanguageHelper::Format("TaskTypeSaveForRoom",
                                  LanguageHelper::Text(GetConstantName(TypeOf(condition)) + "Next"),
                                  int(condition.condprogress()));
  if (IsBegun(condition)) return TitleOfBegun(condition.condneedid());
  // Goods that hold up other things are announced that way before any promise is looked for. Types
  // that aren't about making something skip both lookups.
  if (const int waiting = IsToMake(condition) ? NeededItems().HeldUpFor(condition) : 0)
    return LanguageHelper::Format("TaskTypeHoldsUp", waiting, GetNeedIdName(condition.condneedid()));
  if (const Phrase name = IsToMake(condition) ? OrderPromises::NameFor(condition.condneedid()) : Phrase();
      !name.empty())
    return LanguageHelper::Format("TaskTypePromised", GetNeedIdName(condition.condneedid()), name);
  // With an id this is a promise to one particular friend. Without one it is a counted task and
  // gets its text further down.
  if (TypeOf(condition) == HelpFriend && condition.condneedid() != 0) {
    const std::vector<ItemConf> goods = OrderPromises::GoodsFor(std::to_string(condition.condneedid()));
    const bool isReady = GameManager::PlayerData().CheckItemsIsEnough(goods);
    return LanguageHelper::Format(isReady ? "TaskTypePromiseReady" : "TaskTypePromise",
                                  TaskSources::FriendName(condition.condneedid()), ListOf(goods));
  }
  // Needs a count to show. NpcUnlock without one goes on to its plain text.
  if (TypeOf(condition) == NpcUnlock && condition.condneednum() > 0)
    return LanguageHelper::Format("npc_next", condition.condprogress(), condition.condneednum());
  if (Phrase title = TitleByPurpose(condition); !title.empty()) return title;
  const std::string key = TitleKey(condition);
  // An empty key must not reach GetTaskDesc: that would call this function again with the same
  // condition, and neither would ever return.
  return key.empty() ? GetTaskNameDefault(condition, key) : GetTaskDesc(condition, key);
}

Phrase TaskTitles::GetReason(const TaskCondition& condition) {
  // Not const, because it is redirected below: from an area to its building, and from a home to
  // the building that waits for its people.
  int id = condition.condneedid();
  if (IsToMake(condition)) {
    const Phrase goods = NamesOf(NeededItems::OfAll().WaitingFor(id));
    return goods.empty() ? goods : LanguageHelper::Format("TaskReasonFor", goods);
  }
  // The reason for saving for room is the list of what is still missing from its cost.
  if (IsRoomSavedFor(condition))
    return LanguageHelper::Format("harbor_still_missing",
                                  ListOf(MissingResources::Of(TaskChecks::CostOfRoom(TypeOf(condition)))));
  if (TypeOf(condition) == NewPlace) return ItemInfo::GetItemInfoByUnitId(id).description;
  if (TypeOf(condition) == AreaUnlock)
    id = TaskSources::GetBuildIdByAreaId(id);
  else if (TypeOf(condition) != NewBuild)
    return {};
  // A home is for what waits for its people.
  const bool isStep = BuildDataManager::GetBuildTypeByUnitId(id) <= BuildingType::Community;
  // Only homes look for a goal. Other buildings are a reason in themselves.
  const std::optional<PeopleGoal> goal = isStep ? PeopleGoal::Next() : std::nullopt;
  // From here on the level, the goods and the beauty are those of the building aimed at, no longer
  // of the home.
  if (goal) id = goal->unitId;
  std::vector<Phrase> reasons;
  if (const int level = BuildOffer(id).level)
    reasons.push_back(LanguageHelper::Format("TaskReasonLevel", level));
  if (BuildDataManager::IsGarnishId(id)) {
    const int beauty = GameManager::UserResourceManager().GetDecorScore(),
              next = NextGiftAt(beauty, GameManager::PlayerData().Level());
    // With a score of 95, a gift at 120 and a piece worth 10, the text says 10 of 25. A piece
    // worth 40 is cut to 25, which isn't less than what is lacking, so it earns the gift. When
    // `next` is 0 there is no gift ahead and these numbers go unused.
    const int lacking = next - beauty, brings = std::min(UserResourceManager::ScoreOf(id), lacking);
    if (next)
      reasons.push_back(brings < lacking ? LanguageHelper::Format("TaskReasonGift", brings, lacking)
                                         : LanguageHelper::Text("TaskReasonNextGift"));
  } else if (const std::vector<int> goods = NewGoodsOf(id); !goods.empty()) {
    // Empty when the player owns such a building already; then the general gain below is given
    // instead.
    reasons.push_back(LanguageHelper::Format("TaskReasonGoods", NamesOf(goods)));
  } else if (!isStep) {
    // Homes are left out, as their people are counted further down. The gain may be empty, and the
    // joining loop drops it then.
    reasons.push_back(GainOf(id));
  }
  const int people = goal ? goal->Lacking() : PeopleGoal::LackingFor(id);
  if (people > 0) {
    // TitleByPurpose gives this number for a new building that lacks people itself. If the id was
    // redirected to a goal, the title doesn't speak of that goal's people, so the number is told
    // here.
    const bool isInTitle = TypeOf(condition) == NewBuild && !goal;
    if (!isInTitle) reasons.push_back(LanguageHelper::Format("TaskReasonPeople", people));
    if (const BuiltConstructionData* home = HomeUnderWay()) reasons.push_back(TellOfHome(*home));
  }
  // Judged by the condition itself and not by the redirected id, because the price belongs to what
  // is to be built.
  if (WaitsForCoins(condition)) {
    reasons.push_back(LanguageHelper::Format("TaskReasonCoins", SoFar(condition.condprogress()),
                                             ItemInfo::GetItemCount(condition.condneednum())));
  }
  Phrase all;
  // Joined two at a time through a text of its own, so the language decides how reasons are
  // linked. Three of them become the first two joined, and that joined with the third.
  for (const Phrase& reason : reasons)
    if (!reason.empty()) all = all.empty() ? reason : LanguageHelper::Format("TaskReasons", all, reason);
  return all;
}

std::string TaskTitles::TruncateStringByLength(std::string_view text, int most) {
  size_t end = 0;
  // Moves on by whole characters, so one of several bytes is never cut in half. The dots are added
  // on top of `most`: "naïve" with 3 becomes "naï...". A text that fits stays as it is.
  for (int count = 0; count < most && end < text.size(); ++count) NextCharacter(text, end);
  return std::string(text.substr(0, end)) + (end < text.size() ? "..." : "");
}

Phrase TaskTitles::GainOf(int unitId) {
  if (BuildDataManager::IsGarnishId(unitId))
    return LanguageHelper::Format("TaskReasonBeauty", UserResourceManager::ScoreOf(unitId));
  const std::vector<int>& all = BuildingInfo::GetProductIdList(unitId);
  // Without goods, the building can still matter to a worker's training. If it doesn't, the gain
  // is empty.
  if (all.empty()) {
    const int worker = GameManager::NpcDevelopmentModule().WhoNeeds(unitId);
    return worker ? LanguageHelper::Format("TaskReasonTraining", NpcDevelopmentInfo::GetNpcName(worker))
                  : Phrase();
  }
  // Its goods are known by now, so another one simply means more of them.
  if (GameManager::UserResourceManager().GetOwnBuildNum(unitId) > 0)
    return LanguageHelper::Text("building_gain_more");
  const std::vector<int> goods = NewGoodsOf(unitId);
  // If nothing is unlocked yet, the first of all its goods stands in; the list was found not to be
  // empty above.
  return GetNeedIdName(goods.empty() ? all.front() : goods.front());
}

// --- Pictures ---

std::string TaskTitles::GetTaskIcon(const TaskCondition& condition) {
  const TaskType type = TypeOf(condition);
  // From the most particular picture to the most general: a named item, the fixed table, an own
  // icon, a worker's portrait, then the pictured item or building.
  if (IsOneOf(type, kOfOneKind) && condition.condneedid())
    return ItemArt::GetItemSprite(condition.condneedid());
  for (const NamedIcon& icon : kNamedIcons) {
    if (IsOneOf(type, icon.types)) return std::string(icon.sprite);
  }
  // The sprite has the same name as the type's text key, so a new entry in that list needs a
  // sprite named so.
  if (IsOneOf(type, kWithOwnIcon)) return GetConstantName(type);
  if (type == NpcConversationTask) return TaskSources::NpcIcon(condition.condneedid());
  if (const int item = PicturedItem(condition)) return ItemArt::GetItemSprite(item);
  // These two come after the pictured item, so their transport icons show only when the condition
  // names none. Anything still left gets a crate.
  if (type == NumberOfFreightersDispatched) return "Icon_WaterTransport";
  return type == FinishOrderCount ? "Icon_LandTransport" : "crate";
}

float TaskTitles::GetTaskIconScale(const TaskCondition& condition, bool isInHall) {
  // The two places use different lists: buildings grow in the hall, and goods shrink elsewhere. A
  // type in neither keeps its size.
  if (isInHall) return IsOneOf(TypeOf(condition), kAboutBuildings) ? 1.2f : 1;
  return IsOneOf(TypeOf(condition), kAboutGoods) ? 0.9f : 1;
}

// --- Who offers it ---

int TaskTitles::GetTaskNpcType(const TaskCondition& condition) { return TownspersonOf(condition.condtype()); }

std::string TaskTitles::GetTaskNpcIcon(const TaskCondition& condition) {
  // The picture, name and request text share one number. For townsperson 3 they are
  // "Image_Task_Npc_3", "Task_Npc_Name3" and "Task_Npc_ReqContent3", so a new one needs all three.
  return fmt::format("Image_Task_Npc_{}", GetTaskNpcType(condition));
}

Phrase TaskTitles::GetTaskNpcName(const TaskCondition& condition) {
  return LanguageHelper::Text(fmt::format("Task_Npc_Name{}", GetTaskNpcType(condition)));
}

Phrase TaskTitles::GetTaskTaskNpcReqContent(const TaskCondition& condition) {
  return LanguageHelper::Text(fmt::format("Task_Npc_ReqContent{}", GetTaskNpcType(condition)));
}

}  // namespace game
