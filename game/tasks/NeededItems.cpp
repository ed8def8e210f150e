/*
 * Works out which goods are lacking for the orders, promises and visitors, down to the ingredients
 * of ingredients, and turns that into hints about what to make and where. The constructor notes
 * the finished workplaces and what is on its way, then Ask sends the goods through AddNeedItems,
 * which fills wanted_ with whole amounts and missing_ with the part that stock doesn't cover. The
 * queries and hints below read those tables together with the player's present stock and the free
 * places. Goals belong to the caller and carry promised numbers from one call of CreateProductTask
 * to the next.
 */
#include "game/tasks/NeededItems.h"

#include <set>

#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/items/ItemCells.h"
#include "game/items/OrderClaim.h"
#include "game/map/BuildDataManager.h"
#include "game/orders/OrderManager.h"
#include "game/orders/OrderPromises.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/level/LevelInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskSources.h"

namespace game {

namespace {

const std::vector<int>& SourcesOf(int itemId) { return Run::Get<ItemSources>().GetItemSourceIds(itemId); }

// What those of such a pen give for what they eat; 0 if it has none that eat.
int ProductOfAnimals(const BuildingConfData& kind) {
  if (kind.buildingType != BuildingType::Till || kind.id == kPlowland) return 0;
  const auto product = std::ranges::find_if(kind.productIdList, [](int itemId) {
    return LevelInfo::IsUnLock(itemId) && !ItemInfo::GetItemCostList(itemId).empty();
  });
  return product == kind.productIdList.end() ? 0 : *product;
}

// The runs that make so many pieces.
int GetItemNumByNeedItemNum(ItemConf item) {
  const ItemConf* yield = FindRow(ItemInfo::GetItemRewardList(item.id), &ItemConf::id, item.id);
  // Rounds up, since a run can't be split: 5 pieces at 2 a run are (5 + 2 - 1) / 2 = 3 runs.
  if (yield && yield->num > 0) return (item.num + yield->num - 1) / yield->num;
  LogError("物品生产奖励配置异常");
  return 0;
}

// What it takes to make so many pieces, but for coins.
std::vector<ItemConf> IngredientsOf(ItemConf item) {
  std::vector<ItemConf> ingredients;
  // Whole runs are paid for, not pieces: 5 pieces at 2 a run, with 3 of an ingredient each, take 9
  // of it.
  for (const auto [id, each] : ItemInfo::MadeOf(item.id))
    if (id != kCoinKey) ingredients.push_back({id, GetItemNumByNeedItemNum(item) * each});
  return ingredients;
}

}  // namespace

// Kinds that make something get their entry first, even without a building, so that the next loop
// can pass over all other buildings. coming_ has to be there before Ask, because the first claim
// on a good starts from Stock.
NeededItems::NeededItems(const Orders& orders) {
  for (const BuildingConfData& kind : BuildingInfo::GetAllBuildConf()) {
    if (!kind.productIdList.empty()) workplaces_[kind.id];
  }
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    const auto kind = workplaces_.find(unit.unitId);
    if (kind != workplaces_.end() && unit.buildState == BuildState::BuildComplete)
      kind->second.push_back(uid);
  }
  std::vector<int> makers;
  for (const auto& [unitId, buildings] : workplaces_) makers.push_back(unitId);
  coming_ = GameManager::BuildTimeManager().GetProductNumDic(makers, false);

  Ask(AskedBy(orders));
}

// One list for each order, promise and visitor, so that a caller can still tell them apart.
// exceptOrder concerns the open orders alone; promises and visitors are listed regardless.
std::vector<std::vector<ItemConf>> NeededItems::Wishes(int64_t exceptOrder) {
  std::vector<std::vector<ItemConf>> wishes;
  for (const ws::UserOrderInfo* order : GameManager::OrderManager().OpenOrders(exceptOrder))
    wishes.push_back(MergeItem(AskedBy({order})));
  for (const OrderPromise& promise : OrderPromises::All()) wishes.push_back(MergeItem(promise.goods));
  for (const ws::TaskCommonInfo* visitor : TaskSources::ShownNpcTasks())
    wishes.push_back({{ConditionOf(*visitor).condneedid(), ConditionOf(*visitor).condneednum()}});
  return wishes;
}

NeededItems NeededItems::OfAll() {
  std::vector<ItemConf> asked;
  for (const std::vector<ItemConf>& wish : Wishes()) std::ranges::copy(wish, std::back_inserter(asked));
  NeededItems all;
  all.Ask(asked);
  return all;
}

// Tasks raise a want to a minimum instead of adding to it. With 4 held and 3 left to do, at least
// 7 are wanted; a want of 9 stays 9. Only wanted_ changes here: missing_ and the ingredients
// remain as Ask left them.
NeededItems NeededItems::ToMake() {
  NeededItems all = OfAll();
  for (const auto& [id, task] : GameManager::TaskModule().TypeAcceptedTask) {
    const TaskCondition& goal = ConditionOf(task);
    const int item = int(goal.condneedid()), left = int(goal.condneednum() - goal.condprogress());
    if (left <= 0 || SourcesOf(item).empty()) continue;
    // What was sown has counted already.
    const int had =
        TypeOf(goal) == TaskType::Plant ? all.Stock(item) : GameManager::PlayerData().GetItemNum(item);
    all.wanted_[item] = std::max(all.wanted_[item], had + left);
  }
  return all;
}

// Each good claims stock for itself and its ingredients before the next one does. A good may be
// both asked for and an ingredient of another, so it can stand in missing_ twice until the rows
// are merged.
void NeededItems::Ask(const std::vector<ItemConf>& goods) {
  for (const ItemConf item : MergeItem(goods)) AddNeedItems({item});
  missing_ = MergeItem(missing_);
}

std::vector<TaskCondition> NeededItems::CreateProductTask(Goals& goals) const {
  // What orders lack is needed whole, however few can be begun now: each harvest frees plots, and each seed
  // takes one.
  std::vector<NeedItem> needs;
  // AddNeedItems enters a good in wanted_ before it can reach missing_, so at() finds it. The goal
  // is the whole want, because the hint shows it against the whole stock.
  for (const ItemConf item : missing_)
    if (GetProductNumMax(item.id) > 0) needs.push_back({item.id, wanted_.at(item.id)});
  if (needs.empty()) needs = CreateFodderProductTask();
  const std::map<int, int> holdingUp = HoldingUp();
  // Goods that hold up workshops replace their row from the orders with one whose goal is 0, the
  // mark for a hint without a number.
  for (const auto& [id, waiting] : holdingUp) {
    if (GetProductNumMax(id) == 0) continue;
    std::erase_if(needs, [id = id](const NeedItem& need) { return need.id == id; });
    needs.push_back({id, 0});
  }
  // The good that most idle buildings wait for comes first, then the cheaper one. Those that
  // nobody waits for count as 0 and follow.
  std::ranges::stable_sort(needs, {}, [&](const NeedItem& need) {
    return std::pair(-ValueOr(holdingUp, need.id), ItemInfo::GetSellPrice(need.id));
  });
  // The cut comes before KeepGoals: a need dropped there because its goal was just reached leaves
  // its place empty, and no new goal is noted for needs beyond the limit.
  if (needs.size() > kProductTaskCount) needs.resize(kProductTaskCount);
  KeepGoals(needs, goals);

  std::vector<TaskCondition> hints;
  for (const NeedItem& need : needs) {
    // Each need had a free place at one of its sources, so there is a first source; the place may
    // be at another one, though.
    const int unitId = SourcesOf(need.id).front();
    const Uid uid = GetProductUid(unitId);
    if (!uid) continue;  // only a second kind of building has room
    const TaskType type = unitId == kPlowland ? TaskType::OnlyPlant : TaskType::OnlyProduct;
    TaskCondition& hint = hints.emplace_back(HintTo(type, need.id, unitId, uid));
    hint.set_condneednum(need.goal);
    hint.set_condprogress(Stock(need.id));
  }
  return hints;
}

// A pen with a free place gets a hint to feed it or, if the feed is short, to the first step
// towards that feed. If enough feed is already on its way, there is none: the player can only
// wait.
std::vector<TaskCondition> NeededItems::HungryAnimals() const {
  std::vector<TaskCondition> hints;
  for (const BuildingConfData& kind : BuildingInfo::GetAllBuildConf()) {
    const int product = ProductOfAnimals(kind);
    const Uid uid = product != 0 ? GetProductUid(kind.id) : 0;
    if (!uid) continue;
    if (GetProductNumMax(product) == 0) {
      const ItemConf feed = ItemInfo::GetItemCostList(product).front();
      const Uid mill = GetProductUid(kFeedMill);
      if (!mill || !IsFeed(feed.id) || Stock(feed.id) >= feed.num) continue;
      const auto [first, isNow] = ItemJumps::FirstStep({feed});
      if (isNow) hints.push_back(HintTo(TaskType::FeedCount, first, ItemJumps::GetItemInfoUID(first), mill));
      continue;
    }
    hints.push_back(HintTo(TaskType::FeedCount, product, kind.id, uid));
    hints.back().set_condneednum(GetProductNumMax(product));
  }
  return hints;
}

// A new order makes no number grow that the player is about to reach.
void NeededItems::KeepGoals(std::vector<NeedItem>& needs, Goals& goals) const {
  constexpr int kRest = 120;  // seconds
  const int now = DateUtil::NewDate();
  for (auto& [id, goal] : goals) {
    const NeedItem* need = FindRow(needs, &NeedItem::id, id);
    // What holds up workshops is named without a number, though orders may ask for some.
    const int needed = need ? std::max(need->goal, ValueOr(wanted_, id)) : ValueOr(wanted_, id, goal.count);
    // A goal may fall but not rise: at 8, a want of 12 leaves it at 8 and a want of 5 lowers it to
    // 5.
    goal.count = std::min(goal.count, needed);
    // With what is on its way: nobody is sent to grow what the fields will bring.
    if (goal.reachedAt == 0 && Stock(id) >= goal.count) goal.reachedAt = now;
  }
  // Forgetting comes before the filter below, so a good reached at 1000 can be named again from
  // 1120 on, with a fresh goal taken from the need of that moment.
  std::erase_if(goals, [now](const auto& entry) {
    const int reachedAt = entry.second.reachedAt;
    return reachedAt > 0 && now >= reachedAt + kRest;
  });
  // During the rest the good isn't named. Needs with goal 0 pass, since they promise no number.
  std::erase_if(needs, [&](const NeedItem& need) {
    const Goal* goal = FindValue(goals, need.id);
    return need.goal > 0 && goal && goal->reachedAt > 0;
  });
  for (NeedItem& need : needs)
    if (need.goal > 0) need.goal = goals.try_emplace(need.id, Goal{need.goal}).first->second.count;
}

// --- What is lacking ---

int NeededItems::Stock(int itemId) const {
  // coming_ is a snapshot from construction while the held count is read now. Goods collected in
  // between would count twice, so a change calls for a new object.
  return GameManager::PlayerData().GetItemNum(itemId) + ValueOr(coming_, itemId);
}

// With 10 wanted, a stock of 4 and 2 pieces a run, 6 are lacking and 3 runs are wanted.
int NeededItems::RunsWanted(int itemId) const {
  const int lacking = ValueOr(wanted_, itemId) - Stock(itemId);
  return lacking > 0 ? GetItemNumByNeedItemNum({itemId, lacking}) : 0;
}

ItemConf NeededItems::MostSpare(const std::vector<ItemConf>& held) const {
  ItemConf most;
  for (const ItemConf& item : held) {
    const int spare = item.num - ValueOr(wanted_, item.id);
    if (spare > most.num) most = {item.id, spare};
  }
  return most;
}

Phrase NeededItems::CountOf(int itemId, int held) const {
  const int wanted = ValueOr(wanted_, itemId);
  return held < wanted ? HeldOfNeeded(held, wanted) : Phrase(ItemInfo::GetItemCount(held));
}

// Looks one step up only: a good waits here if it is lacking itself and takes this item directly.
std::vector<int> NeededItems::WaitingFor(int itemId) const {
  std::vector<int> waiting;
  for (const ItemConf& lacking : missing_)
    if (FindRow(ItemInfo::MadeOf(lacking.id), &ItemConf::id, itemId)) waiting.push_back(lacking.id);
  return waiting;
}

// Counts, for each good, the idle buildings that it alone would set to work. Two empty workshops
// of a kind whose recipes lack nothing but eggs give eggs a 2; one such workshop gives 1, which is
// dropped unless another kind adds to it.
std::map<int, int> NeededItems::HoldingUp() const {
  constexpr int kSeveral = 2;
  std::map<int, int> waiting;
  const auto isIdle = [](Uid uid) {
    const UserProduct* work = GameManager::BuildTimeManager().GetProduct(uid);
    return work && std::ranges::all_of(work->Places(), [](const ProductSlot& place) {
             return place.state == SlotStatus::Empty;
           });
  };
  for (const auto& [unitId, buildings] : workplaces_) {
    const int idle = unitId == kPlowland ? 0 : int(std::ranges::count_if(buildings, isIdle));
    if (idle == 0) continue;
    bool canWork = false;
    std::set<int> wanted;
    for (const int product : BuildingInfo::GetProductIdList(unitId)) {
      if (!LevelInfo::IsUnLock(product)) continue;
      std::vector<ItemConf> lacks = ItemInfo::GetItemCostList(product);
      std::erase_if(lacks, [](const ItemConf& cost) {
        return GameManager::PlayerData().GetItemNum(cost.id) >= cost.num;
      });
      canWork |= lacks.empty();
      // A recipe short of two goods names neither, as bringing one wouldn't start it. The set
      // keeps several recipes of a kind from counting the same good twice.
      if (lacks.size() == 1) wanted.insert(lacks.front().id);
    }
    if (!canWork)
      for (const int item : wanted) waiting[item] += idle;
  }
  std::erase_if(waiting, [this](const auto& entry) {
    return entry.second < kSeveral || ValueOr(coming_, entry.first) > 0;
  });
  return waiting;
}

// A goal of 0 isn't proof by itself, as the wheat hint has none either; such a good gets 0 here
// unless HoldingUp lists it.
int NeededItems::HeldUpFor(const TaskCondition& hint) const {
  const bool isToMake = TypeOf(hint) == TaskType::OnlyProduct || TypeOf(hint) == TaskType::OnlyPlant;
  return isToMake && hint.condneednum() == 0 ? ValueOr(HoldingUp(), hint.condneedid()) : 0;
}

bool NeededItems::IsFeed(int itemId) {
  const std::vector<int>& sources = SourcesOf(itemId);
  return !sources.empty() && sources.front() == kFeedMill;
}

// Counts only what is held, unlike Stock: goods still being made don't end the lack.
bool NeededItems::IsLacking(int itemId) const {
  return ValueOr(wanted_, itemId) > GameManager::PlayerData().GetItemNum(itemId);
}

// Making it must not eat what something else needs, unless it is lacking or holds up workshops
// itself. With 10 of an ingredient, a cost of 3 and 6 wanted, 7 remain and it may be made; with 8
// wanted it may not. The item needs at least one source.
bool NeededItems::MayBeMade(int itemId) const {
  const std::vector<ItemConf>& takes = ItemInfo::GetItemCostList(itemId);
  return IsLacking(itemId) ||
         (std::ranges::all_of(takes,
                              [this](const ItemConf& cost) {
                                const int left = GameManager::PlayerData().GetItemNum(cost.id) - cost.num;
                                return left >= ValueOr(wanted_, cost.id);
                              }) &&
          !OrderClaim::IsOn(takes, {.workshop = SourcesOf(itemId).front()})) ||
         HoldingUp().contains(itemId);
}

// Returns what the stock doesn't cover. From a stock of 5, a claim of 3 returns 0, and a later
// claim of 4 gets the remaining 2 and returns 2.
int NeededItems::DecreaseNum(ItemConf item) {
  int& stock = unclaimed_.try_emplace(item.id, Stock(item.id)).first->second;
  const int taken = std::min(stock, item.num);
  stock -= taken;
  return item.num - taken;
}

void NeededItems::AddNeedItems(std::vector<ItemConf> items) {
  // All of them take their share of the stock before any of their ingredients does.
  for (ItemConf& item : items) {
    wanted_[item.id] += item.num;
    item.num = DecreaseNum(item);
  }
  // Only the lacking part asks for ingredients, as pieces in stock need none. The recursion ends
  // at goods that are covered or made of nothing, so recipes must not lead back to themselves.
  for (const ItemConf lacking : items) {
    if (lacking.num <= 0) continue;
    AddNeedItems(IngredientsOf(lacking));
    missing_.push_back(lacking);
  }
}

// Takes the larger number, not the sum: 4 and 6 of the same item become 6.
std::vector<ItemConf> NeededItems::MergeFodderItem(std::vector<ItemConf> items,
                                                   const std::vector<ItemConf>& more) {
  for (const ItemConf item : more) {
    const auto known = std::ranges::find(items, item.id, &ItemConf::id);
    if (known == items.end())
      items.push_back(item);
    else
      known->num = std::max(known->num, item.num);
  }
  return items;
}

// --- What can be begun ---

const std::vector<Uid>& NeededItems::Finished(int unitId) const {
  static const std::vector<Uid> none;
  const auto kind = workplaces_.find(unitId);
  return kind == workplaces_.end() ? none : kind->second;
}

int NeededItems::FreePlaces(int unitId, Uid uid) const {
  if (unitId == kPlowland) return !Run::Get<BuildDataManager>().GetSowedPlant(uid);
  return GameManager::BuildTimeManager().GetProductEmptyNum(uid);
}

int NeededItems::GetProductEmptyCount(int unitId) const {
  int places = 0;
  for (const Uid uid : Finished(unitId)) places += FreePlaces(unitId, uid);
  return places;
}

// `plots` narrows the choice for fields only. Without it any free plot will do, while an empty
// list rules out every plot.
Uid NeededItems::GetProductUid(int unitId, const std::optional<std::vector<Uid>>& plots) const {
  for (const Uid uid : Finished(unitId)) {
    if (unitId == kPlowland && plots && std::ranges::count(*plots, uid) == 0) continue;
    if (FreePlaces(unitId, uid) > 0) return uid;
  }
  return 0;
}

// Places at all sources count together, then the scarcest ingredient limits them: 6 free places
// and 7 wheat at 2 a run allow 3 runs.
int NeededItems::GetProductNumMax(int itemId) const {
  int runs = 0;
  for (const int unitId : SourcesOf(itemId)) runs += GetProductEmptyCount(unitId);
  for (const auto [id, each] : ItemInfo::GetItemCostList(itemId)) {
    if (each > 0) runs = std::min(runs, GameManager::PlayerData().GetItemNum(id) / each);
  }
  return runs;
}

// For a crop one free plot is enough; its costs aren't looked at.
bool NeededItems::IfCanProduct(int itemId) const {
  return GetItemStashType(itemId) == StashType::Crop ? GetProductUid(kPlowland)
                                                     : GetProductNumMax(itemId) > 0;
}

// Offers work when nothing that orders lack can be begun: wheat, and the goods of kinds with at
// least one idle building. The goal is what the free places could add to the stock, so 2 in stock
// and 3 runs make 5.
std::vector<NeededItems::NeedItem> NeededItems::CreateFodderProductTask() const {
  const auto isIdle = [](Uid uid) {
    return GameManager::BuildTimeManager().GetProductIsAllEmpty(uid, SlotStatus::Empty, true);
  };
  std::vector<NeedItem> options;
  if (GetProductNumMax(kWheat) > 0) options.push_back({kWheat, 0});
  for (const BuildingConfData& kind : BuildingInfo::GetAllBuildConf()) {
    const bool makes = kind.buildingType == BuildingType::Factory || kind.buildingType == BuildingType::Till;
    if (!makes || kind.id == kPlowland || kind.id == kFeedMill) continue;
    if (std::ranges::none_of(Finished(kind.id), isIdle)) continue;
    for (const int product : kind.productIdList) {
      const int runs = LevelInfo::IsUnLock(product) ? GetProductNumMax(product) : 0;
      if (runs > 0) options.push_back({product, Stock(product) + runs});
    }
  }
  // Wheat has to pass this too, so the list may end up empty.
  std::erase_if(options, [this](const NeedItem& item) { return !MayBeMade(item.id); });
  return options;
}

}  // namespace game
