/*
 * Works out the room, levels and prices of the stores, and carries out upgrades, sales and moves.
 * These change the player's data here first and then send an event to the server, without waiting
 * for an answer. Pushes from the server later bring balances and the contents of the temporary
 * store, and are passed on as events, animations and signals. Capacities and upgrade costs come
 * from one table, looked up by store type and level.
 */
#include "game/player/warehouse/StashModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/TmpStashConfig.h"
#include "game/events/BuffModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/map/FarmCollectModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelModule.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/production/ProductModule.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/TaskType.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

const TmpStashConfig& Warehouses() { return *GameManager::ConfigModule().newConfigTable.tmpStashConfigData; }

void Send(int itemId, int num, StashType from) {
  // The warehouses are all 0: the item tells which one it is.
  const int store = from == StashType::TemporarilyStash ? int(from) : 0;
  WebsocketClient::SendEvent("building.store.sell",
                             ws::SellStoreItemsReq({.itemid = itemId, .number = num, .storetype = store}));
}

}  // namespace

// --- What they say on the island ---

void StashModule::Init() {
  BubbleModule& bubbles = GameManager::BubbleModule();
  bubbles.AddSign({kProductStash, [this] { return TipOf(StashType::Product); }});
  bubbles.AddSign({kCropStash, [this] { return TipOf(StashType::Crop); }});
  // TipOf() isn't asked for the temporary store. It shows no tip, and CreateTmpBubble() makes its
  // bubble instead.
  bubbles.AddSign(
      {kTemporaryStash, [] { return BubbleTip::kNone; }, [this](Object&, bool) { CreateTmpBubble(); }});
}

int StashModule::TipOf(StashType type) const {
  const std::vector<ItemConf>& costs = GetUpgradeCost(type);
  // An empty list means that there is no next level, and all_of would be true for it, hence the
  // first test. A cost in kMaterialCoinKey rules the sign out, however much of it the player has.
  const bool canUpgrade = !costs.empty() && std::ranges::all_of(costs, [](const ItemConf& cost) {
    return cost.id != kMaterialCoinKey && GameManager::PlayerData().GetItemNum(cost.id) >= cost.num;
  });
  // Comes before the test for room, so a full store that can be upgraded shows the upgrade sign.
  if (canUpgrade) return BubbleTip::kCanUpgrade;
  return IsStashCanPlace(1, type) ? BubbleTip::kNone : BubbleTip::kFull;
}

// --- Room ---

int StashModule::GetCapacityByLevel(int level, StashType type) const {
  const StorageConfData* row = Warehouses().Find(int(type), level);
  if (!row) {
    LogInfo("未查询到仓库{}等级{}配置", GetStashLanguageKeyByStashType(type), level);
    return 0;
  }
  // The buff is applied here, so callers get a capacity that already includes it and must not add
  // it again.
  return GameManager::BuffModule().GetPace().Capacity(row->capacity);
}
int StashModule::GetCurLevelMaxCapacity(StashType type) const {
  constexpr int kTemporarilyCapacity = 999;  // only to show: it takes everything
  if (type == StashType::TemporarilyStash) return kTemporarilyCapacity;
  return GetCapacityByLevel(GameManager::PlayerData().GetStashLevelByStashType(type), type);
}
int StashModule::IsStashMargin(StashType type) const {
  // Falls below zero when the store holds more than its capacity: 70 pieces in a store for 60 give
  // -10.
  return GetCurLevelMaxCapacity(type) - GameManager::PlayerData().GetNewProductNum(type);
}
bool StashModule::IsStashHaveItem(StashType type) const {
  return GameManager::PlayerData().GetNewProductNum(type) > 0;
}
bool StashModule::IsCanMoveProductStash(const std::vector<ItemConf>& items, StashType type) const {
  int num = 0;
  for (const ItemConf& item : items) num += GetItemStashType(item.id) == type ? item.num : 0;
  // Goods that belong elsewhere don't count. If none belong here the answer is true, even for a
  // store that is already full.
  return num == 0 || IsStashCanPlace(num, type);
}
bool StashModule::IsCanMoveStash(const std::vector<ItemConf>& items) const {
  // Each growing store is asked about its own share of the items, and one without enough room
  // makes the whole answer false.
  return std::ranges::all_of(kGrowingStashes,
                             [&](StashType type) { return IsCanMoveProductStash(items, type); });
}

// --- Levels ---

int StashModule::GetStageMaxLevel(StashType type) {
  // Climbs until the next level has no row: rows for 1 to 8 give 8. A gap ends the climb, and the
  // result is never below 1.
  int highest = 1;
  while (Warehouses().Find(int(type), highest + 1)) ++highest;
  return highest;
}
const std::vector<ItemConf>& StashModule::GetCostList(int level, StashType type) {
  // Static, because a reference to it is returned and has to outlive the call.
  static const std::vector<ItemConf> none;
  const StorageConfData* row = Warehouses().Find(int(type), level);
  return row ? row->cost : none;
}
const std::vector<ItemConf>& StashModule::GetUpgradeCost(StashType type) const {
  // A level's row holds the price of reaching it, so a store at level 3 reads row 4. Past the
  // highest level the list is empty.
  return GetCostList(GameManager::PlayerData().GetStashLevelByStashType(type) + 1, type);
}
// Full means here that no further upgrade is on offer, not that there is no room.
// IsStashCanPlace() answers the latter.
bool StashModule::IsStashFull(StashType type) const { return GetUpgradeCost(type).empty(); }

// --- What the player does ---

void StashModule::UpgradeStore(StashType type) {
  // The cost is looked up before the level rises, since it goes by the present one. If it can't be
  // paid, nothing is raised or sent.
  if (!GameManager::PlayerData().SubItems(GetUpgradeCost(type))) return;
  const Phrase name = LanguageHelper::Text(GetStashLanguageKeyByStashType(type));
  EventTipMessage::ShowTipMessage(LanguageHelper::Format("upgrade_successful", name));
  // The level goes up the way an item is gained: by one more of the store's key item.
  GameManager::PlayerData().AddItemNpAnim(GetStashKeyByStashType(type), 1);
  Publish(PlayerDataChangeEvent());
  WebsocketClient::SendEvent("building.store.upgrade", ws::UpgradeStoreReq({.storetype = int(type)}));
}

bool StashModule::SellStoreItems(int itemId, int num) {
  // The number is tested first, so SubItem() isn't called with zero or a negative count.
  if (num < 1 || !GameManager::PlayerData().SubItem(itemId, num)) {
    LogError("Store SellStoreItems failed");
    return false;
  }
  // Crop stands for whichever warehouse the item is in, as Send() turns each of them into 0.
  Send(itemId, num, StashType::Crop);
  return true;
}
bool StashModule::SellStoreItems(const std::vector<ItemConf>& items) {
  // The whole list is checked before the first sale, so a shortage stops it before anything is
  // sold. After that each item is sent as a sale of its own.
  if (!GameManager::PlayerData().CheckItemsIsEnough(items)) return false;
  for (const auto [id, num] : items) SellStoreItems(id, num);
  return true;
}
bool StashModule::SellTemporarilyItem(ItemConf item) {
  if (item.num < 1 || !RemoveTemporarilyItem(item)) return false;
  Send(item.id, item.num, StashType::TemporarilyStash);
  GameManager::TaskModule().RemoveTask(TaskType::TemporaryStashSell);
  return true;
}
std::vector<ItemConf> StashModule::PriceOf(ItemConf goods) {
  std::vector<ItemConf> price = ItemInfo::GetItemSellList(goods.id);
  // Multiplied in 64 bits, because the product of two ints may not fit into one, and only then cut
  // to the limit. A price of 3 for one piece makes 15 for 5.
  for (ItemConf& item : price)
    item.num = int(std::clamp<int64_t>(int64_t{item.num} * goods.num, 0, kMostCount));
  return price;
}
void StashModule::SellRotten(Object& store) {
  // With nothing rotted the count is 0: the price comes to 0, and SellTemporarilyItem() refuses
  // the sale, so nothing is sent.
  const ItemConf rotten{kRotItemKey, GetTemporarilyItemNum(kRotItemKey)};
  GameManager::PlayerData().AddPlayerResources({.itemList = PriceOf(rotten), .startObject = &store});
  SellTemporarilyItem(rotten);
}

// Doesn't check for room, so callers ask IsCanMoveStash() first, as StashHelp does. The goods are
// added to the warehouse only if they could be taken out of the temporary store.
void StashModule::BackStash(ItemConf item) {
  if (RemoveTemporarilyItem(item)) BackStashList({item});
}
// Only adds the goods and tells the server, in one request for the whole list. Taking them out of
// the temporary store is up to the caller.
void StashModule::BackStashList(const std::vector<ItemConf>& items) {
  for (const ItemConf& item : items) GameManager::PlayerData().AddItemNpAnim(item.id, item.num);
  ws::TmpItemToStoreReq request;
  WriteItems(items, *request.mutable_items());
  WebsocketClient::SendEvent("building.store.item.transfer", request);
}

void StashModule::ShowStashPanel(StashType type) { StashDialog::ShowDialog(type); }

void StashModule::JumpTradSell(int itemId) {
  TaskModule& tasks = GameManager::TaskModule();
  if (!tasks.IsCreateTradingAdd()) return Toast("全球贸易中心无空闲");
  tasks.LeadTo(itemId);
  tasks.JumpToTradeReward();
}

// --- The server's word ---

void StashModule::OnPushForUserResourceChange(const ws::UserResourceChange& message) {
  // An empty list counts as no news, not as nothing left, so the player's items and the temporary
  // store are touched only when their part of the message has entries.
  if (!message.balance().empty()) {
    GameManager::PlayerData().SetItems(ToItemConfs(message.balance()));
    GameManager::GoldenPassModule().CheckDrawRewardCount();
  }
  if (!message.temporarystore().empty()) SetTmpDataChang(message.temporarystore());
  const std::vector<ItemConf> changes = ToItemConfs(message.changes());
  if (message.sourceevent() == "building.resource.collect") {
    // These goods are counted already, and fly from where they were collected. Decorative materials have a
    // show of their own.
    ResourcesAddEvent shown{.itemList = changes, .addData = AddData::Done};
    std::erase_if(shown.itemList, [](const ItemConf& item) {
      return ItemInfo::GetItemTypeById(item.id) == ItemUseingType::DecorativeMaterial;
    });
    shown.startPos = GameManager::FarmCollectModule().animStartPosition;
    GameManager::PlayerData().AddPlayerResources(shown);
  }
  // Raised after the balances are set, so that listeners who look at the player's data find the
  // new counts.
  userResourceChangeAction.Raise(changes, message.sourceevent());
}

void StashModule::OnPushUnitLockListChange(const ws::PushUnitLockListChange& message) {
  if (!message.unitlocklist().empty())
    GameManager::UnlockControlModule().buildRedPoint.UpdateLockDic(message.unitlocklist());
}
void StashModule::InitTakeInBuildData(const ws::PushForUserUnitStoreChange& message) {
  for (const auto& [unitId, num] : message.unitstore())
    GameManager::PlayerData().SetTakeInBuildData(unitId, num);
  // Published once, after the last entry is set, so listeners see the whole change.
  Publish(PlayerDataChangeEvent());
}
void StashModule::GetPushTmpStoreInfo(const ws::PushTmpStoreInfo& message) {
  // The list is handed on even when it is empty, unlike the one in OnPushForUserResourceChange().
  SetTmpData(message.temporarystore());
}
void StashModule::GetPushMaterialInfo(const ws::PushMaterialInfo& message) {
  const std::vector<ItemConf> gifts = ToItemConfs(message.materiallist());
  // If Present() takes the gifts over, they aren't added a second time here.
  if (!GameManager::LevelModule().Present(gifts))
    GameManager::productModule().NpAccelerateAddRes(gifts, nullptr, false);
}

}  // namespace game
