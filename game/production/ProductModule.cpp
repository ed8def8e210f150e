#include "game/production/ProductModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/LanguageHelper.h"
#include "game/config/ProduceConfig.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/map/BuildDataManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/BuildingInfo.h"
#include "game/player/ItemIds.h"
#include "game/player/ItemInfo.h"
#include "game/player/LevelInfo.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Payload.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/orders.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/shell/GameManager.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/tasks/GuideModule.h"
#include "game/trade/SlotExpansionDialog.h"
#include "game/trade/TradeModule.h"
#include "game/ui/EventTipMessage.h"

namespace game {
namespace {

template <class Request, class Record>
void Send(std::string_view event, ProductType type, const std::vector<Record>& list) {
  if (list.empty()) return;
  Request request;
  request.set_producttype(int(type));
  for (const Record& record : list) *request.add_list() = record;
  WebsocketClient::SendEvent(event, request);
}

int UnitOf(Uid uid) {
  const BuiltConstructionData* unit = Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
  return unit ? unit->unitId : 0;
}

}  // namespace

ProductModule::ProductModule() : BaseModule(ModuleType::Farm) {}
ProductModule::~ProductModule() = default;

// --- Requests ---

void ProductModule::QueueMake(Uid uid, int itemId, int slotId, int64_t productId) {
  ws::MakeProductReq& request = makes_.emplace_back();
  request.set_uniqueunitid(uid);
  request.set_itemid(itemId);
  request.set_slotid(slotId);
  request.set_productid(productId);
}

void ProductModule::QueueCollect(Uid uid, int slotId, int64_t productId, int multiple) {
  ws::CollectProductReq& request = collects_.emplace_back();
  request.set_uniqueunitid(uid);
  request.set_slotid(slotId);
  request.set_productid(productId);
  request.set_multiple(multiple);
}

void ProductModule::BatchSendProductList(ProductType type) {
  if (!makes_.empty()) GameManager::GuideModule().CountControl();
  SendPlantProductList(std::exchange(makes_, {}), type);
  // What is collected has no kind of its own beside crops.
  SendCollectProductList(std::exchange(collects_, {}), std::min(type, ProductType::Product));
}

bool ProductModule::IsProductSubmit() const { return !makes_.empty() || !collects_.empty(); }

void ProductModule::ProductSubmitClear() { makes_.clear(), collects_.clear(); }

void ProductModule::SendPlantProductList(const std::vector<ws::MakeProductReq>& list, ProductType type) {
  Send<ws::MultiMakeProductReq>("produce.multi.make", type, list);
}

void ProductModule::SendCollectProductList(const std::vector<ws::CollectProductReq>& list, ProductType type) {
  Send<ws::MultiCollectProductReq>("produce.multi.collect", type, list);
}

// --- Rewards ---

int ProductModule::GetProductNumber(int itemId) {
  for (const ItemConf& reward : ItemInfo::GetItemRewardList(itemId)) {
    if (reward.id == itemId) return reward.num;
  }
  return 1;
}

void ProductModule::AddProductReward(int itemId, int multiple, Object* from) {
  std::vector<ItemConf> rewards = ItemInfo::GetItemRewardList(itemId);
  for (const ItemConf& score : GameManager::LeagueMatchModule().ScoresFor(itemId)) rewards.push_back(score);
  for (ItemConf& reward : rewards) {
    if (reward.id == itemId) reward.num *= multiple + 1;
  }
  LogInfo("---------收获奖励倍率{}---------{}--{}", multiple + 1, itemId, multiple);
  NpAccelerateAddRes(rewards, from, true);
}

void ProductModule::NpAccelerateAddRes(const std::vector<ItemConf>& items, Object* from, bool add) {
  StashModule& stashes = GameManager::StashModule();
  std::vector<ItemConf> fitting, rest;
  std::map<StashType, int> room;
  for (const ItemConf& item : items) {
    const StashType type = GetItemStashType(item.id);
    if (type != StashType::Crop && type != StashType::Product && type != StashType::SpecialMatStash) {
      fitting.push_back(item);
      continue;
    }
    int& left = room.try_emplace(type, std::max(stashes.IsStashMargin(type), 0)).first->second;
    const int fits = std::min(left, item.num);
    left -= fits;
    if (fits > 0) fitting.push_back({item.id, fits});
    if (fits < item.num) rest.push_back({item.id, item.num - fits});
  }
  NewPlayerData& player = GameManager::PlayerData();
  if (!fitting.empty())
    player.AddPlayerResources({.itemList = fitting, .isAddData = add, .startObject = from});
  if (rest.empty()) return;
  if (add) stashes.AddTemporarilyItems(rest);
  player.AddPlayerResources(
      {.itemList = rest, .isAddData = false, .startObject = from, .isAddTmpStashData = true});
}

// --- More slots ---

ProductModule::SlotOffer ProductModule::GetSlotOffer(Uid uid) {
  const ProduceConfig& config = *GameManager::ConfigModule().newConfigTable.productConfig;
  const int unitId = UnitOf(uid), number = Run::Get<BuildDataManager>().GetCurrentBuildCount(unitId, uid);
  const UserProduct* product = GameManager::BuildTimeManager().GetProduct(uid);
  SlotOffer offer{.slots = (product ? product->slotCount : 3) + 1};
  offer.level = config.GetSlotLevel(unitId, number, offer.slots);
  offer.price = config.GetSlotCost(unitId, number, offer.slots);
  return offer;
}

int ProductModule::GetSlotMaxCount(Uid uid) {
  const int unitId = UnitOf(uid), number = Run::Get<BuildDataManager>().GetCurrentBuildCount(unitId, uid);
  return GameManager::ConfigModule().newConfigTable.productConfig->GetSlotMaxCount(unitId, number) +
         GameManager::GoldenPassModule().GetExtraSlots(unitId);
}

void ProductModule::ExtendWaitSlot(Uid uid) {
  const SlotOffer offer = GetSlotOffer(uid);
  const NewPlayerData& player = GameManager::PlayerData();
  if (player.Level() < offer.level)
    return EventTipMessage::ShowTipMessage(LanguageHelper::Format("building_unlocklevel", offer.level));
  const int missing = offer.price.num - player.GetItemNum(offer.price.id);
  if (missing > 0) {
    const bool isGems = offer.price.id == kDiamondKey;
    return JumpStoreDialog::ShowDialog(isGems ? ShopItemType::Gem : ShopItemType::Gold, missing);
  }
  const auto buy = [uid, offer] {
    ws::UnlockProductSlotReq request;
    request.set_uniqueunitid(uid);
    request.set_slotid(offer.slots);
    request.set_buildcnt(Run::Get<BuildDataManager>().GetCurrentBuildCount(UnitOf(uid), uid));
    WebsocketClient::SendEvent("produce.slot.unlock", request);
  };
  SlotExpansionDialog::ShowDialog(
      {.price = offer.price,
       .onConfirm = buy,
       .title = LanguageHelper::Text("notice"),
       .descText = LanguageHelper::Text("Are_you_sure_about_buying_extra_space")});
}

void ProductModule::PushUnlockProductSlotResp(const ws::UnlockProductSlotResp& message) {
  Publish(ProductSlotUnlocked{message.uniqueunitid()});
}

// --- The buildings beside it ---

std::vector<Uid> ProductModule::GetFactoryList(int unitId) {
  constexpr int kFishFactory = 303005, kOtterFactory = 303205;  // have windows of their own
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unitId);
  std::vector<std::pair<int, Uid>> found;  // by the level that unlocks them
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    if (unit.buildState == BuildState::BuildComplete && unit.unitId != kPlowland &&
        unit.unitId != kFishFactory && unit.unitId != kOtterFactory &&
        BuildDataManager::GetBuildTypeByUnitId(unit.unitId) == type)
      found.emplace_back(LevelInfo::GetUnlockLevelNum(unit.unitId), uid);
  }
  std::ranges::stable_sort(found, {}, &std::pair<int, Uid>::first);
  std::vector<Uid> uids;
  for (const auto& [level, uid] : found) uids.push_back(uid);
  return uids;
}

Uid ProductModule::GetNextUniqueId(Uid uid, int step) {
  const std::vector<Uid> uids = GetFactoryList(UnitOf(uid));
  const auto here = std::ranges::find(uids, uid);
  if (here == uids.end()) return uids.empty() ? uid : uids.front();
  const int count = static_cast<int>(uids.size());
  return uids[size_t((here - uids.begin() + step % count + count) % count)];
}

// --- The market ---

void ProductModule::PushUserTradeBuy(const ws::Resp& resp) {
  constexpr int kRemoved = 12000, kTooMany = 1012;
  const int error = resp.pushdata().errcode();
  if (error == kRemoved || error == kTooMany)
    return EventTipMessage::ShowTipMessage(LanguageHelper::Text(
        error == kRemoved ? "product_purchased_removed" : "maximum_number_purchases_reached"));
  const auto bought = ReadPayload<ws::UserTradeBuyResp>(resp);
  if (bought.item().itemcnt() > 0)
    NpAccelerateAddRes({{bought.item().itemid(), Low32(bought.item().itemcnt())}}, nullptr, false);
  EventTipMessage::ShowTipMessage(
      LanguageHelper::Format("purchase_success", GameManager::TradeModule().BuyCountText()));
}

}  // namespace game
