#include "tests/game/app/Farmer.h"

#include "engine/core/Lookup.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FindShown.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/store/BuildOffer.h"
#include "game/orders/HomeOrderPanel.h"
#include "game/orders/OrderBoard.h"
#include "game/orders/OrderCell.h"
#include "game/orders/OrderManager.h"
#include "game/orders/OrderSigns.h"
#include "game/orders/TrainSlotBase.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/production/factories/ProductDialog.h"
#include "game/production/fields/PlantPanel.h"
#include "game/rules/ItemIds.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/tasks/TaskChecks.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskSources.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

constexpr double kPatience = 60;  // seconds until they open the same building again
constexpr double kHalfADay = 12 * 3600;
constexpr float kFull = 0.9f;      // of a warehouse
constexpr int kSmallChange = 300;  // coins
// In the order in which they are built.
constexpr BuildingType kBuildings[] = {BuildingType::Factory, BuildingType::Till, BuildingType::Tenement,
                                       BuildingType::Community};

int Count(int item) { return GameManager::PlayerData().GetItemNum(item); }

bool IsFull(StashType store) {
  const StashModule& stashes = GameManager::StashModule();
  return float(stashes.IsStashMargin(store)) < float(stashes.GetCurLevelMaxCapacity(store)) * (1 - kFull);
}

bool CanMake(int item) {
  return LevelInfo::IsUnLock(item) &&
         GameManager::PlayerData().CheckItemsIsEnough(ItemInfo::GetItemCostList(item));
}

// In coins; 0 for what can't be had for them now, or waits in the player's store.
int PriceOf(int unit) {
  const BuildOffer offer(unit);
  const std::vector<ItemConf>& cost = BuildingInfo::GetBuildCostById(unit, offer.copy);
  const bool isForCoins = cost.size() == 1 && cost[0].id == kCoinKey;
  return isForCoins && offer.stored == 0 && offer.state == BuildOffer::State::Open ? cost[0].num : 0;
}

// Homes are more than that: new workshops wait for people.
bool IsDearCopy(int unit) {
  return BuildDataManager::GetBuildTypeByUnitId(unit) > BuildingType::Community &&
         PriceOf(unit) > kSmallChange && GameManager::UserResourceManager().GetOwnBuildNum(unit) > 0;
}

// Those that stand nowhere yet.
std::vector<int> NewDecorations() {
  std::vector<int> units = BuildOffer::Units(BuildingType::Garnish, GarnishType::All);
  std::erase_if(units, [](int unit) {
    return BuildDataManager::IsTypeIsRoad(unit) ||
           GameManager::UserResourceManager().GetOwnBuildNum(unit) > 0;
  });
  return units;
}

// The cheapest of them for which one has to save; 0 for none.
int Dream() {
  int dream = 0;
  for (const int unit : NewDecorations())
    if (PriceOf(unit) > kSmallChange && (!dream || PriceOf(unit) < PriceOf(dream))) dream = unit;
  return dream;
}

Vec2 Middle(const Object& widget) { return Box::Of(&widget)->OnScreen().Center(); }

// The trees and flowers, and nothing dearer, that a building of this kind would displace there; none where it
// can't stand anyway.
std::set<Uid> TreesUnder(int unit, IVec3 place) {
  const MapLockModule& land = GameManager::MapLockModule();
  const auto& built = Run::Get<BuildDataManager>().builtConstructions;
  std::set<Uid> trees;
  for (const IVec3 cell : Placement::GetCells(unit, place, 0)) {
    if (!CellSet::IsInMap(cell) || !land.unlockMapCells.Has(cell) ||
        !Run::Get<Placement>().CheckGridCanBuildByPos(cell))
      return {};
    if (land.buildCells.IsFree(cell)) continue;
    const auto standing = std::ranges::find_if(built, [&](const auto& entry) {
      return Placement::GetCells(entry.second.unitId, entry.second.pos, entry.second.dir).Contains(cell);
    });
    if (standing == built.end() || !BuildDataManager::IsGarnishId(standing->second.unitId) ||
        PriceOf(standing->second.unitId) > kSmallChange)
      return {};
    trees.insert(standing->first);
  }
  return trees;
}

int Lacking(const ws::UserOrderInfo& order) {
  int pieces = 0;
  for (const ws::OrderSlotInfo& goods : order.slots())
    pieces += std::max(0, goods.itemnum() - Count(goods.itemid()));
  return pieces;
}

// The goods that the orders still ask for, and all that it takes to make them. The warehouse has no room for
// parts of every order, so the farmer works for the few that lack least.
class Wanted {
 public:
  Wanted() {
    constexpr size_t kAtOnce = 3;
    OrderList planes = GameManager::OrderManager().GetOrderList(OrderType::Plane),
              ships = GameManager::OrderManager().GetOrderList(OrderType::Train);
    std::erase_if(planes, [](const ws::UserOrderInfo* order) { return Waits(*order); });
    std::ranges::stable_sort(planes, {}, [](const ws::UserOrderInfo* order) { return Lacking(*order); });
    planes.resize(std::min(planes.size(), kAtOnce));
    for (const OrderList* orders : {&planes, &ships})
      for (const ws::UserOrderInfo* order : *orders)
        for (const ws::OrderSlotInfo& goods : order->slots())
          if (!Waits(*order) && !IsFilled(StateOf(goods))) asked_[goods.itemid()] += goods.itemnum();
    for (const ws::TaskCommonInfo* visitor : TaskSources::ShownNpcTasks())
      for (const TaskCondition& wish : visitor->taskcondinfo())
        asked_[wish.condneedid()] += wish.condneednum();
    for (const auto& [item, count] : asked_) Add(item, count);
  }
  // How many more of the item are needed than the player has.
  int Missing(int item) const { return std::max(0, ValueOr(needs_, item) - Count(item)); }
  // How many the player could do without.
  int Spare(int item) const { return Count(item) - ValueOr(needs_, item); }
  // Nothing is made of what is asked for: cows would eat their feed for weeks, and the loom its wool.
  bool IsFreeToMake(int item) const {
    return std::ranges::all_of(ItemInfo::GetItemCostList(item), [this](const ItemConf& part) {
      return Count(part.id) - part.num >= ValueOr(asked_, part.id);
    });
  }

 private:
  void Add(int item, int count) {
    const int before = Missing(item);
    needs_[item] += count;
    const int toMake = Missing(item) - before;
    if (toMake <= 0) return;
    for (const ItemConf& part : ItemInfo::MadeOf(item))
      if (part.id != kCoinKey) Add(part.id, part.num * toMake);
  }

  std::map<int, int> asked_, needs_;  // by item; `needs_` has also what these are made of
};

}  // namespace

// --- Fields ---

// A plot with nothing in front of it, such as a building or a thief's bubble. Null when there is none: then
// there is other work.
const Soil* Farmer::Reachable(const std::vector<Soil*>& plots) {
  for (const Soil* plot : plots) {
    const Object& field = *plot->object;
    LookAt(field.Position());
    if (!Run::Get<Canvases>().Touched(OnScreen(field)) && IsInSight(field, field.Position())) return plot;
  }
  return nullptr;
}

// Begins at the field that was touched, which is surely in reach.
void Farmer::DragOverFields(std::string_view tool, std::vector<Soil*> plots) {
  std::erase_if(plots, [this](const Soil* plot) { return !IsOnScreen(*plot->object); });
  if (Soil* touched = Run::Get<BuildManager>().GetClickSoil()) plots.insert(plots.begin(), touched);
  DragOver(tool, plots);
}

bool Farmer::Harvest() {
  std::vector<Soil*> ripe;
  for (Soil* plot : Soil::GetSoils())
    if (plot->plant && plot->plant->CanHarvest(true)) ripe.push_back(plot);
  if (ripe.empty() || IsFull(StashType::Crop) || !IsTimeTo("harvest", 5)) return false;
  const Soil* first = Reachable(ripe);
  if (!first) return false;
  Note(fmt::format("harvests {} plots", ripe.size()));
  Touch(*first->object);
  if (!person.Sees("HarvestDialog/collectButton")) {
    Leave();
    return false;
  }
  DragOverFields("HarvestDialog/collectButton", ripe);
  return true;
}

bool Farmer::Sow() {
  std::vector<Soil*> free;
  for (Soil* plot : Soil::GetSoils())
    if (!plot->plant) free.push_back(plot);
  if (free.empty() || !IsTimeTo("sow", 5)) return false;
  const std::vector<int> seeds = PlantPanel::Seeds();
  const int crop = Choice(seeds);
  const Soil* first = crop ? Reachable(free) : nullptr;
  if (!first) return false;
  // A few plots of what is asked for, and room for something else.
  constexpr int kPerPlot = 2, kAtLeast = 3;
  const int missing = Wanted().Missing(crop);
  if (const size_t enough = size_t(std::max(missing / kPerPlot + 1, kAtLeast));
      !isLeaving && enough < free.size())
    free.resize(enough);
  Touch(*first->object);
  SowOn(free, int(std::ranges::find(seeds, crop) - seeds.begin()), crop);
  return true;
}

void Farmer::SowOn(const std::vector<Soil*>& plots, int place, int crop) {
  const Object* panel = person.Find("PlantPanel");
  if (!panel) return Leave();
  panel->Get<PlantPanel>()->seeds->ScrollTo(place);
  test.Play(0.3);
  if (!person.Find("PlantPanel")) return Leave();  // the celebration of a new level has come
  begun[crop] += int(plots.size());
  Note(fmt::format("sows {} on {} plots", ItemInfo::GetItemNameById(crop), plots.size()));
  DragOverFields(fmt::format("PlantPanel/seeds/{}", place), plots);
}

// --- Workshops and pens ---

int Farmer::Choice(const std::vector<int>& items) const {
  const Wanted wanted;
  const auto rank = [&](int item) {
    const int time = isLeaving ? ItemInfo::GetItemBuildTimeById(item) : 0;
    // Whatever is asked for gets its turn, however much more work there is on other goods, and also before
    // the night: else the workshops would be busy with something else in the morning.
    const bool isWanted = wanted.Missing(item) > 0;
    return std::tuple(isWanted, time, -(isWanted ? ValueOr(begun, item) : Count(item)));
  };
  int best = 0;
  for (const int item : items)
    if (CanMake(item) && wanted.IsFreeToMake(item) && (!best || rank(item) > rank(best))) best = item;
  return best;
}

bool Farmer::Work() {
  for (const auto& [uid, product] : GameManager::BuildTimeManager().Products()) {
    const int unitId = Run::Get<BuildDataManager>().UniqueIdToUnitId(uid);
    const Construction* building = Run::Get<BuildDataManager>().GetConstruction(uid);
    if (unitId == kPlowland || !building || IsFull(StashType::Product)) continue;
    const std::vector<int>& goods = BuildingInfo::GetProductIdList(unitId);
    const bool isFree = std::ranges::count(product.Places(), SlotStatus::Empty, &ProductSlot::state) > 0;
    if (!product.Has(SlotStatus::Complete) && !(isFree && Choice(goods))) continue;
    if (!IsTimeTo(fmt::format("work in {}", uid), kPatience)) continue;

    Note(fmt::format("works in {}", BuildingInfo::GetBuildNameById(unitId)));
    Touch(*building->object);
    if (auto* window = dynamic_cast<ProductionDialog*>(GameManager::UIModule().GetTopDialog()))
      WorkAt(*window, goods);
    Leave();
    return true;
  }
  return false;
}

// Takes what is done and begins what is best, as long as there is room.
void Farmer::WorkAt(ProductionDialog& window, const std::vector<int>& goods) {
  constexpr int kLongestQueue = 8;
  auto* factory = dynamic_cast<ProductDialog*>(&window);
  const ListView& done = factory ? *factory->harvest : *dynamic_cast<AnimalDialog&>(window).slots;
  StrokeOver(done);
  for (int runs = 0; runs < (factory ? kLongestQueue : 1); ++runs) {
    if (GameManager::UIModule().GetTopDialog() != &window) return;
    const int product = Choice(goods);
    const int place = product ? ScrollTo(product, window) : -1;
    if (place < 0) return;
    test.Play(0.3);
    const Vec2 from = Middle(*window.products->Cell(place));
    ++begun[product];
    Note("makes " + ItemInfo::GetItemNameById(product));
    if (factory) {
      person.DragAlong({from, Middle(*factory->waitSlots->object)}, 0.2);
      test.Play(0.4);
    } else {
      StrokeOver(done, {from});  // each animal is fed
    }
  }
}

// Returns the product's place in the window's list; -1 when it isn't there.
int Farmer::ScrollTo(int product, const ProductionDialog& window) {
  for (int place = 0; place < window.products->Count(); ++place) {
    window.products->ScrollTo(place);
    if (window.products[place] && window.products[place]->ProductId() == product) return place;
  }
  return -1;
}

// Drags over all its cells, from the end of `way` on.
void Farmer::StrokeOver(const ListView& list, std::vector<Vec2> way) {
  for (int i = 0; i < list.Count(); ++i)
    if (const Object* cell = list.Cell(i)) way.push_back(Middle(*cell));
  if (way.size() == 1) way.push_back(way[0] + Vec2(5));
  if (!way.empty()) person.DragAlong(way, 0.1);
  test.Play(0.4);
}

// --- Orders ---

bool Farmer::Deliver() { return DeliverAtHome() || SendPlanes() || LoadShips() || ServeVisitors(); }

bool Farmer::DeliverAtHome() {
  for (const HomeOrderItem* card : AllOnScreen<HomeOrderItem>())
    if (card->animNode->ActiveSelf() && card->look->CurrentStateName() == "EnoughAnim" &&
        IsTimeTo("deliver at home", 1))
      return Tap(Middle(*card->object), "the order at home");
  return false;
}

bool Farmer::SendPlanes() {
  const auto hasAny = [] { return OrderBoard::Suggested(OrderBoard::OwnOrders()) >= 0; };
  if (!hasAny() || !IsTimeTo("send planes", 30)) return false;
  Note("sends planes");
  if (!person.Tap("PlayerUI/tradingBtn")) {
    Leave();
    return false;
  }
  test.Play(1.5);
  while (hasAny()) {
    const auto cards = AllOnScreen<OrderCell>();
    const auto ready =
        std::ranges::find_if(cards, [](const auto* card) { return card->finishIcon->Active(); });
    if (ready == cards.end() || !Tap(Middle(*(*ready)->object), "an order")) break;
    test.Play(1);
    if (!person.Tap("PlaneDialog/sendSelfOrderBtn")) break;
    test.Play(7);
  }
  Leave();
  return true;
}

bool Farmer::LoadShips() {
  if (!person.Sees("PlayerUI/harborBtn") || !OrderSigns::IsReady(OrderType::Train) ||
      !IsTimeTo("load ships", 30))
    return false;
  Note("loads ships");
  if (!person.Tap("PlayerUI/harborBtn")) {
    Leave();
    return false;
  }
  test.Play(2);
  const auto enough = [] {
    const auto crates = AllOnScreen<TrainSlotSelf>();
    const auto found = std::ranges::find_if(
        crates, [](const TrainSlotSelf* crate) { return crate->look->CurrentStateName() == "Enough"; });
    return found == crates.end() ? nullptr : *found;
  };
  for (int tries = 0; tries < 12; ++tries) {
    const TrainSlotSelf* crate = enough();
    if (!crate) break;
    person.TapAt(Middle(*crate->button->object));
    test.Play(1);
    if (!person.Sees("HarborSlotBubble/sendBtn") || !person.Tap("HarborSlotBubble/sendBtn")) break;
    test.Play(2);
  }
  Leave();
  return true;
}

bool Farmer::ServeVisitors() {
  for (const ws::TaskCommonInfo* visitor : TaskSources::ShownNpcTasks()) {
    const bool hasAll = std::ranges::all_of(visitor->taskcondinfo(), [](const TaskCondition& wish) {
      return Count(wish.condneedid()) >= wish.condneednum();
    });
    if (!hasAll || !IsTimeTo(fmt::format("serve visitor {}", visitor->taskid()), kPatience)) continue;
    const auto [figure, bubble] = TaskSources::NpcOfTask(visitor->taskid());
    if (!figure || !bubble) continue;
    Note("serves a visitor");
    LookAt(figure->Position());
    test.Play(0.3);
    person.TapAt(Middle(*bubble));
    test.Play(1);
    if (person.Sees("NpcTaskDialog/sureBtn")) person.Tap("NpcTaskDialog/sureBtn");
    test.Play(1);
    Leave();
    return true;
  }
  return false;
}

// Picks up a find under the trees.
bool Farmer::PickUp() {
  if (!IsOpen(UnlockModuleType::Collect)) return false;
  for (const Object* find : Run::Get<BuildDataManager>().GetBuildsByBuildingType(BuildingType::Collection)) {
    if (!IsTimeTo("pick up " + Placement::GetPosString(find->Get<Craftable>()->Cell()), kHalfADay)) continue;
    Note("picks something up");
    Touch(*find);
    test.Play(1);
    return true;
  }
  return false;
}

// --- Building ---

bool Farmer::Build() {
  for (const BuildingType type : kBuildings)
    for (const int unit : BuildOffer::Units(type, GarnishType::All))
      if (TaskChecks::BuildIsMixCount(unit) && !(IsDearCopy(unit) && IsSaving()) &&
          IsTimeTo(fmt::format("build {}", unit), 120)) {
        Build(unit);
        return true;
      }
  return false;
}

// Puts up a prize, or buys what they have saved for, or else the prettiest thing that they can well afford.
bool Farmer::Decorate() {
  constexpr int kPartOfCoins = 10;
  constexpr double kBetweenDreams = 6 * kHalfADay;
  if (!IsTimeTo("decorate", kHalfADay / 4)) return false;
  int best = 0;
  for (const int unit : NewDecorations())
    if (BuildOffer(unit).stored > 0 && !best && IsTimeTo(fmt::format("put up {}", unit), kBetweenDreams))
      best = unit;
  if (!best && IsSaving() && PriceOf(Dream()) <= Count(kCoinKey)) {
    best = Dream();
    IsTimeTo("dream", kBetweenDreams);
  }
  if (!best)
    for (const int unit : NewDecorations())
      if (PriceOf(unit) * kPartOfCoins <= Count(kCoinKey) && PriceOf(unit) > (best ? PriceOf(best) : 0))
        best = unit;
  if (best) Build(best);
  return best;
}

// Then land and dear copies of what they have must wait.
bool Farmer::IsSaving() { return Dream() && IsTimeTo("dream", 0); }

void Farmer::Build(int unit) {
  struct Shelf {
    BuildingType type;
    int group, tab;
  };
  constexpr Shelf kShelves[] = {{BuildingType::Till, 0, 0},
                                {BuildingType::Factory, 0, 1},
                                {BuildingType::Community, 1, 3},
                                {BuildingType::Tenement, 1, 4},
                                {BuildingType::Garnish, 2, -1}};
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unit);
  const Shelf& shelf = *std::ranges::find(kShelves, type, &Shelf::type);
  Note("builds " + BuildingInfo::GetBuildNameById(unit));
  if (!person.Tap("PlayerUI/craftBtn")) return Leave();
  test.Play(1);
  person.Tap(fmt::format("BuildStoreDialog/groups/{}", shelf.group));
  test.Play(0.3);
  if (shelf.tab >= 0) person.Tap(fmt::format("BuildStoreDialog/tabs/{}", shelf.tab));
  test.Play(0.5);
  if (const Object* rows = person.Find("BuildStoreDialog/rows")) {
    const std::vector<int> units = BuildOffer::Units(type, GarnishType::All);
    rows->Get<ListView>()->ScrollTo(int(std::ranges::find(units, unit) - units.begin()));
    test.Play(0.3);
  }
  person.Tap(fmt::format("BuildStoreDialog/rows/{}/back", BuildingInfo::GetBuildNameById(unit)));
  test.Play(1.5);
  PutDown(unit);
}

// After each field or flower the game offers one more.
void Farmer::PutDown(int unit) {
  const auto built = [unit] { return Run::Get<BuildDataManager>().GetUnits(unit).size(); };
  const bool isSingle = unit != kPlowland;
  const size_t first = built();
  for (size_t before = first; person.Sees("BuildEdit/confirmButton"); before = built()) {
    person.Tap("BuildEdit/confirmButton");
    test.Play(1);
    if (built() == before || isSingle) break;
  }
  const bool hasNoPlace = isSingle && built() == first && person.Sees("BuildEdit/confirmButton");
  Leave();
  if (!hasNoPlace) return;
  const double now = test.clock.RealTime();
  // What they dream of would have no place, either: land comes first.
  for (const char* wish : {"decorate", "dream"}) restless_[wish] = now + 2 * kHalfADay;
  if (IsTimeTo("clear trees", kVisit))
    ClearTrees(unit);  // the farmer tries to build again after that
  else
    restless_[fmt::format("build {}", unit)] = now + kHalfADay;
}

// Finds the place with the fewest trees and flowers, and puts these into the store.
void Farmer::ClearTrees(int unit) {
  std::set<Uid> fewest;
  for (int x = 0; x < CellSet::kSide; ++x)
    for (int z = 0; z < CellSet::kSide; ++z) {
      const std::set<Uid> trees = TreesUnder(unit, {x, 0, z});
      if (!trees.empty() && (fewest.empty() || trees.size() < fewest.size())) fewest = trees;
    }
  Note(fmt::format("puts {} trees away", fewest.size()));
  for (const Uid tree : fewest) {
    const Construction* standing = Run::Get<BuildDataManager>().GetConstruction(tree);
    if (!standing) continue;  // the hand has taken it for its neighbour
    const Object& thing = *standing->object;
    LookAt(thing.Position());
    person.HoldAt(OnScreen(thing.Position() + Vec3(0, 0.3f, 0)), 1.5);
    test.Play(0.5);
    if (person.Sees("BuildEdit/takeInButton")) person.Tap("BuildEdit/takeInButton");
    test.Play(1);
    Leave();
  }
}

bool Farmer::TakeOver() {
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    if (unit.buildState != BuildState::BuildFinish || !BuildingInfo::IsMaterialEnough(unit.unitId)) continue;
    const Construction* building = Run::Get<BuildDataManager>().GetConstruction(uid);
    if (!building || !IsTimeTo(fmt::format("take over {}", uid), kPatience)) continue;
    Note("takes over " + BuildingInfo::GetBuildNameById(unit.unitId));
    Touch(*building->object);
    return true;
  }
  for (const auto& [id, plot] : GameManager::MapLockModule().unlockPrefabs) {
    const PlotInfo* info = GameManager::MapLockModule().GetMapInfo(id);
    if (!plot || !info || info->state != MapUnLockState::ToBeConfirmed) continue;
    if (!IsTimeTo(fmt::format("take over plot {}", id), kPatience)) continue;
    Note("takes over new land");
    Touch(*plot->object);
    return true;
  }
  return false;
}

bool Farmer::Expand() {
  if (!TaskChecks::CanPayRoom(TaskType::MapExpandTip) || IsSaving() || !IsTimeTo("expand", 120)) return false;
  // The one to which hints lead, or the next when something has been built in front of that.
  std::vector<const MapConstruction*> plots{GameManager::TaskModule().GetMapConstruction()};
  for (const auto& [id, plot] : GameManager::MapLockModule().canUnlockPrefabs) plots.push_back(plot.Get());
  const auto plot = std::ranges::find_if(plots, [this](const MapConstruction* one) {
    return one && IsTimeTo(fmt::format("clear plot {}", one->mapId), kHalfADay);
  });
  if (plot == plots.end()) return false;
  Note("clears new land");
  if (!TapWhereSeen(*(*plot)->object)) Note("can't see it");
  test.Play(1);
  person.Tap("MapExDialog/extendBtn");
  test.Play(1);
  Leave();
  return true;
}

// --- Warehouses ---

bool Farmer::MakeRoom() {
  for (const StashType store : {StashType::Crop, StashType::Product}) {
    if (!IsFull(store)) continue;  // both take the same tools
    if (TaskChecks::StashTaskIsComplete(store) &&
        IsTimeTo(fmt::format("enlarge {}", int(store)), kPatience)) {
      Enlarge(store);
      return true;
    }
    if (IsTimeTo(fmt::format("sell {}", int(store)), 5)) {
      Sell(store);
      return true;
    }
  }
  return false;
}

void Farmer::Enlarge(StashType store) {
  Note(fmt::format("enlarges warehouse {} with {} of {} places taken", int(store),
                   GameManager::PlayerData().GetNewProductNum(store),
                   GameManager::StashModule().GetCurLevelMaxCapacity(store)));
  const auto barns =
      Run::Get<BuildDataManager>().GetUnits(store == StashType::Crop ? kCropStash : kProductStash);
  Touch(*Run::Get<BuildDataManager>().GetConstruction(barns.front()->uid)->object);
  person.Tap("StashDialog/upgrade");
  test.Play(1);
  person.Tap("StashUpgradeDialog/upgrade");
  test.Play(1.5);
  Leave();
}

// Sells the goods of which there are most, and keeps what no building makes: land and larger warehouses take
// it.
void Farmer::Sell(StashType store) {
  Note(fmt::format("makes room in warehouse {}", int(store)));
  const auto barns =
      Run::Get<BuildDataManager>().GetUnits(store == StashType::Crop ? kCropStash : kProductStash);
  Touch(*Run::Get<BuildDataManager>().GetConstruction(barns.front()->uid)->object);
  const auto* window = dynamic_cast<StashDialog*>(GameManager::UIModule().GetTopDialog());
  if (!window) return Leave();
  const Wanted wanted;
  int most = 0;
  for (int i = 0, best = std::numeric_limits<int>::min(); i < window->grid->Count(); ++i) {
    const StashItem* cell = window->grid[i];
    if (!cell || Run::Get<ItemSources>().GetItemSourceIds(cell->ItemId()).empty()) continue;
    if (const int spare = wanted.Spare(cell->ItemId()); spare > best) {
      best = spare;
      most = i;
    }
  }
  person.Tap(fmt::format("StashDialog/grid/{}", most));
  test.Play(0.5);
  person.Tap("StashDialog/stashHelp/sellButton");
  test.Play(0.7);
  Leave();
}

// --- Fingers ---

bool Farmer::IsTimeTo(const std::string& what, double again) {
  double& next = restless_[what];
  if (next > test.clock.RealTime()) return false;
  next = test.clock.RealTime() + again;
  return true;
}

// Touches the thing, or the sign above it which says that something waits there.
void Farmer::Touch(const Object& thing) {
  LookAt(thing.Position());
  test.Play(0.3);
  const Object* sign = nullptr;
  for (const BubblePrefabBase* bubble : GameManager::BubbleModule().Over(thing))
    if (const auto* shortcut = dynamic_cast<const ShortcutBubble*>(bubble);
        shortcut && IsInReach(*shortcut->onClickBtn->object))
      sign = shortcut->onClickBtn->object;
  sign ? Tap(Middle(*sign), "the sign over " + thing.name) : TapAt(thing);
  test.Play(1);
}

void Farmer::Leave() {
  const UIModule& ui = GameManager::UIModule();
  const auto isAnythingOpen = [&] {
    return ui.HasDialogOpen() || ui.HasFrameOpen() || person.Sees("BuildEdit") ||
           !Run::Get<TheUI>().IsMainUi();
  };
  for (int tries = 0; tries < 12 && isAnythingOpen(); ++tries) {
    const char* way =
        person.Sees("BuildEdit/cancelButton") ? "BuildEdit/cancelButton" : "BuildEdit/returnButton";
    if (ui.HasDialogOpen() || !person.Sees(way) || !person.Tap(way)) person.PressBack();
    test.Play(0.5);
  }
}

}  // namespace game
