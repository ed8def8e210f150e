/*
 * Keeps the player's counts in counts_ and the buildings in store in takeInBuildData_. Gains and
 * spending change them at once and are noted in Underway. When the server's balances come in
 * through SetItems, what Underway still holds is added to them, so a late balance doesn't undo a
 * newer change. Changes to the counts are announced by AddPlayerResources and SetItems; the
 * smaller methods leave that to their callers.
 */
#include "game/player/NewPlayerData.h"

#include <set>

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "game/config/records/ConfigEnums.h"
#include "game/config/update/Configurator.h"
#include "game/map/BuildDataManager.h"
#include "game/net/Underway.h"
#include "game/player/CommonItems.h"
#include "game/player/LastDeed.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/catalogue/SoftGuideInfo.h"
#include "game/production/decorations/DecorationHandbookInfoModule.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/Worth.h"
#include "game/scene/bubbles/BubbleStateEvent.h"
#include "game/shell/GameManager.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

// Of the leagues and of a track, whose modules keep them.
constexpr int kScores[] = {kRotationLeagueMatchScoreKey, kResidentLeagueMatchScoreKey,
                           kIsLandLeagueMatchScoreKey, kHarborLeagueMatchScoreKey, kIsLandProgRewardKey};

// The tasks whose progress hangs on how many of the item there are.
void AddTasksOf(int itemId, std::set<TaskType>& tasks) {
  using enum TaskType;
  const ItemUseingType use = ItemInfo::GetItemTypeById(itemId);
  // Compares enum values, so the kinds of made goods have to stay together between these two in
  // ItemUseingType.
  const bool isMade = use >= ItemUseingType::AgriculturalPdt && use <= ItemUseingType::FactoryPdt;
  if (itemId == kCoinKey || isMade) tasks.insert({NewOrderComplete, NewProduct, NewProductComplete});
  if (itemId == kCoinKey || itemId == kExpKey || itemId == kPopulationKey) tasks.insert(NewBuild);
  if (itemId == kExpKey || use == ItemUseingType::BuildingPdt) tasks.insert(NewBuildComplete);
  tasks.insert({NpcUnlock, AreaUnlock});
  // Coins stop here; the warehouse, trading and goods tasks below are for all other items,
  // experience included.
  if (itemId == kCoinKey) return;
  tasks.insert({StoreLvUpTip, CargoStoreLvUpTip, ProductTradingAdd, CropTradingAdd, ProductNpcOrderTask,
                CropNpcOrderTask, ProductFullStashTask, CropFullStashTask});
}

bool IsGoods(int itemId) {
  const ItemType type = TypeOfItem(itemId);
  return type == ItemType::Product || type == ItemType::IsLand;
}

void TellUse(int itemId) {
  const ItemInfo::Texts texts = ItemInfo::GetItemInfoByUnitId(itemId, ShowItemInfoType::Usage);
  EventTipMessageOnce::ShowTipMessage(texts.title + ": " + texts.description);
}

}  // namespace

void NewPlayerData::Init() {
  Run::Get<ItemSources>().InitItemData();
  subscriptions_ += Run::Get<Configurator>().onAllSyncDone.Subscribe(
      [] { Run::Get<ItemSources>().InitItemData(); });  // of products that have come later
  Run::Get<SoftGuideInfo>().Reset();
  // The player's state arrives with the answer that BuildDataManager receives, and replaces the
  // counts as a whole.
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { InitServerData(state); });
}

std::vector<ItemConf> NewPlayerData::GetProductList(StashType type) const {
  std::vector<ItemConf> goods;
  for (const auto& [id, num] : counts_) {
    // An item that was used up keeps its entry with 0, so such entries have to be skipped.
    if (num != 0 && GetItemStashType(id) == type) goods.push_back({id, num});
  }
  // The counts lie in an unordered map; without sorting, the goods could change places from one
  // call to the next.
  std::ranges::sort(goods, {}, &ItemConf::id);
  return goods;
}

int NewPlayerData::GetNewProductNum(StashType type) const {
  int sum = 0;
  for (const auto& [id, num] : counts_) {
    // Stricter than GetProductList: here an item has to be a product or an island good as well as
    // belong to that warehouse.
    if (IsGoods(id) && GetItemStashType(id) == type) sum += num;
  }
  return sum;
}

void NewPlayerData::AddPlayerResources(const ResourcesAddEvent& gain) {
  ResourcesAddEvent event = gain;
  // Done before anything else, so that the tip, the counts and the animation all deal with the
  // same items and numbers.
  for (ItemConf& item : event.itemList) item = WorthAt(Level(), item);
  // It opens at once, and what is in it comes from the server.
  std::erase_if(event.itemList, [](ItemConf item) { return TypeOfItem(item.id) == ItemType::TreasureChest; });
  for (const ItemConf& item : event.itemList) {
    // The stock before the gain. With AddData::Done the gain is already in the count: 5 there and
    // 5 gained make 0, so the player is told what this currency is for. The counts must not be
    // raised before this loop, or a first gain would look like a later one.
    const int before = GetItemNum(item.id) - (event.addData == AddData::Done ? item.num : 0);
    if (event.isAnim && before <= 0 && TypeOfItem(item.id) == ItemType::Currency) TellUse(item.id);
  }
  // Only Now changes the counts; for other values the gain is just shown and announced.
  if (event.addData == AddData::Now) {
    for (const ItemConf& item : event.itemList) AddItemNpAnim(item.id, item.num);
  }
  if (event.isAnim) Run::Get<ResourceAnimController>().PlayResourceAnim(event);
  Publish(PlayerDataChangeEvent());
  // Runs last, when the counts have changed and the listeners have been told.
  if (event.webSendCallBack) event.webSendCallBack();
}

void NewPlayerData::AddItemNpAnim(int id, int num) {
  if (num < 0) LogError("AddItem error num <= 0");
  if (id == kExpKey) return;  // what it makes of the level is the server's to say
  if (std::ranges::count(kScores, id) > 0) return;
  if (TypeOfItem(id) == ItemType::TreasureChest) return;  // what is in it comes from the server
  // Buildings go to the store's own map, and so past counts_ and Underway.
  if (TypeOfItem(id) == ItemType::Build) return AddBuildTakeInNum(id, num);
  counts_.Add(id, num);
  // Remembered until the server has dealt with it, so that SetItems can add it to a balance that
  // doesn't include it yet.
  Run::Get<Underway>().Count(id, num);
}

bool NewPlayerData::SubItem(int id, int num) {
  if (num < 0) LogError("SubItem error num <= 0");
  // A negative number is refused, since taking it away would raise the count.
  return num >= 0 && SubItems({{id, num}});
}

bool NewPlayerData::SubItems(const std::vector<ItemConf>& items) {
  // Checks the whole list before touching anything. Nothing is noted below when it fails.
  if (!counts_.Take(items)) return false;
  Run::Get<LastDeed>().Note();
  for (const ItemConf& item : items) Run::Get<Underway>().Count(item.id, -item.num);
  return true;
}

int NewPlayerData::GetBuildTakeInNum(int unitId) const { return ValueOr(takeInBuildData_, unitId); }

int NewPlayerData::GetTakeAllCount() const {
  int sum = 0;
  for (const auto& [unitId, num] : takeInBuildData_) sum += num;
  return sum;
}

void NewPlayerData::AddBuildTakeInNum(int unitId, int num) {
  takeInBuildData_[unitId] += num;
  // Only additions made here count as progress in the handbook; SetTakeInBuildData, which the
  // server's figures go through, leaves it alone.
  GameManager::DecorationHandbookInfoModule().AddDecorativeProgress(unitId);
}

void NewPlayerData::RemoveBuildTakeInNum(int unitId) {
  // Keeps the number in store from falling below 0.
  if (GetBuildTakeInNum(unitId) < 1) return LogInfo("该建筑不存在");
  --takeInBuildData_[unitId];
}

void NewPlayerData::SetTakeInConfig(int decorationDiscount, const Repeated<ws::ItemToGold>& itemToGolds) {
  // Comes as a percentage: 50 becomes 0.5.
  this->decorationDiscount = static_cast<float>(decorationDiscount) / 100;
  itemToGold_.clear();
  // If an item is listed twice, the first rate stays.
  for (const ws::ItemToGold& rate : itemToGolds) itemToGold_.try_emplace(rate.itemid(), rate.rate());
}
int NewPlayerData::GetItemToGoldRate(int itemId) const { return ValueOr(itemToGold_, itemId); }

void NewPlayerData::InitServerData(const ws::GetUserAssetResp& userAssetResp) {
  // Checked before anything is cleared, so an answer without the level leaves the old counts
  // standing.
  if (!userAssetResp.has_levelinfo()) return LogError("LevelInfo is null");
  // The lists hold everything that there is.
  counts_.Clear();
  takeInBuildData_.clear();
  SetItem(kLevelKey, userAssetResp.levelinfo().userlevel());
  SetItem(kExpKey, userAssetResp.levelinfo().userexp());
  for (const auto& [unitId, num] : userAssetResp.unitstore()) SetTakeInBuildData(unitId, num);
  // Last, because SetItems publishes the events: by then the level, experience and stored
  // buildings are in place for whoever listens.
  SetItems(ToItemConfs(userAssetResp.resourcelist()));
}

void NewPlayerData::SetItems(const std::vector<ItemConf>& balance) {
  if (balance.empty()) return LogWarning("list is null ");
  std::set<TaskType> tasks;
  for (const ItemConf& item : balance) {
    // With a balance of 100 and 30 spent in requests still on their way, 70 remain. The floor of 0
    // holds when more is on its way out than the balance covers.
    SetItem(item.id, std::max(0, item.num + Run::Get<Underway>().Ahead(item.id)));
    AddTasksOf(item.id, tasks);
  }
  Publish(PlayerDataChangeEvent{.isSet = true});
  Publish(BubbleStateEvent());
  // Sent once for the whole balance; the set has merged tasks that several items share.
  Publish(PushUpdateTask{{tasks.begin(), tasks.end()}});
}

void NewPlayerData::SetItem(int id, int value) {
  counts_.Set(id, value);
  // Buildings in store are read from the other map, so a balance that names one has to reach it
  // too.
  if (TypeOfItem(id) == ItemType::Build) SetTakeInBuildData(id, value);
}

}  // namespace game
