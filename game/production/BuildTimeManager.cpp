#include "game/production/BuildTimeManager.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/home/Plant.h"
#include "game/home/Soil.h"
#include "game/home/WeatherModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/BuildDataModule.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/player/ItemIds.h"
#include "game/player/ItemInfo.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/player/StashModule.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/social/CropStealingModule.h"
#include "game/tasks/GuideModule.h"
#include "game/tasks/PushUpdateTask.h"

namespace game {
namespace {

constexpr int kPens[] = {300105, 1205, 1305, 1405, 9705, 9805};

void Changed(Uid uid) { Publish(PushProductionList{uid}); }

}  // namespace

void BuildTimeManager::Init() {
  products_.clear();
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { UpdateCompleteProductInfo(state, true); });
}

// --- Records ---

const UserProduct* BuildTimeManager::GetProduct(Uid uid) const {
  const auto found = products_.find(uid);
  return found == products_.end() ? nullptr : &found->second;
}

UserProduct* BuildTimeManager::Edit(Uid uid) {
  const auto found = products_.find(uid);
  return found == products_.end() ? nullptr : &found->second;
}

bool BuildTimeManager::IsFactory(int unitId) {
  return unitId != kPlowland && std::ranges::find(kPens, unitId) == std::end(kPens);
}

// --- The server's word ---

void BuildTimeManager::Store(const ws::UserProductInfo& message) {
  products_[message.uniqueunitid()] = UserProduct::FromMessage(message);
  Changed(message.uniqueunitid());
}

void BuildTimeManager::UpdateCompleteProductInfo(const ws::GetUserAssetResp& state, bool dealWithPlant) {
  for (const ws::UserProductInfo& product : state.productlist()) {
    if (dealWithPlant && product.productinfo_size() > 0)
      GameManager::BuildDataModule().DealWithSoilPlant(product.uniqueunitid(), product.productinfo(0));
    Store(product);
  }
  Publish(PushUpdateTask{{TaskType::NewProductComplete}});
}

void BuildTimeManager::PushUserProductInfo(const ws::UserProductInfo& message) { Store(message); }

void BuildTimeManager::GetPushUserProductInfoList(const ws::PushUserProductInfoList& message) {
  for (const ws::PushForProductFinish& finish : message.list()) {
    UserProduct* product = Edit(finish.uniqueunitid());
    if (!product) continue;
    const auto update = [&](ProductSlot* slot) {
      if (!slot) return;
      slot->finishTime = finish.finishtime();
      slot->itemId = finish.itemid();
    };
    if (ItemInfo::GetItemTypeById(finish.itemid()) == ItemUseingType::FactoryPdt) {
      update(product->InOutput(finish.productid()));
      update(product->InQueue(finish.productid()));
    } else {
      update(product->Number(finish.slotid()));
    }
    Changed(product->uid);
  }
}

void BuildTimeManager::AcceptMultiMakeProductResp(const ws::MultiMakeProductResp& message) {
  for (const ws::ProductInfoWithUniqueId& made : message.products()) {
    UserProduct* product = Edit(made.uniqueunitid());
    ProductSlot* slot = product ? product->InOutput(made.productinfo().productid()) : nullptr;
    if (slot) slot->multiple = made.productinfo().multiple();
  }
}

void BuildTimeManager::SetBuffTimes(const ws::UserProductInfo& message) {
  UserProduct* product = Edit(message.uniqueunitid());
  if (!product) return;
  for (const ws::ProductInfo& info : message.productinfo()) {
    for (ProductSlot* slot : {product->InOutput(info.productid()), product->InQueue(info.productid())}) {
      if (slot) slot->buffTime = info.bufftime();
    }
  }
}

// --- Time ---

float BuildTimeManager::GetSecondsBetweenUtcNowAnd(int64_t finishTime, int accelerateTime, int itemId) const {
  const int64_t now = DateUtil::NewDate();
  const NpcDevelopmentModule::Work work = GameManager::NpcDevelopmentModule().GetWork(itemId);
  // Who began before the work did has only helped since then.
  const int64_t begin =
      std::max(work.since, finishTime - GameManager::BuffModule().GetItemProductTime(itemId));
  const int64_t helped = work.since > 0 ? std::max<int64_t>(now - begin, 0) : 0;
  return float(finishTime - now) - work.rate * float(helped + accelerateTime);
}

int64_t BuildTimeManager::GetFinishTimeByItemId(Uid uid, int itemId) const {
  return DateUtil::NewDate() + GameManager::BuffModule().GetItemProductTime(itemId);
}

ProductPace BuildTimeManager::Pace() const {
  return {.now = DateUtil::NewDate(),
          .timeOf = [](int itemId) { return GameManager::BuffModule().GetItemProductTime(itemId); },
          .finishes =
              [this](const ProductSlot& slot) {
                return DateUtil::NewDate() + static_cast<int64_t>(std::ceil(RemainingSeconds(slot)));
              }};
}

// --- Each frame ---

void BuildTimeManager::ModuleUpdate() {
  UpdateAction.Raise();
  GameManager::WeatherModule().WeatherSystemDetection();
  GameManager::StashModule().TemporarilyUpdate();
  const ProductPace pace = Pace();
  for (auto& [uid, product] : products_) {
    if (!product.Advance(pace)) continue;
    Changed(uid);
  }
}

// --- What the player does ---

bool BuildTimeManager::Make(Uid uid, int itemId, int slotId) {
  UserProduct* product = Edit(uid);
  if (!product || !product->Make(slotId, itemId, Pace())) return false;
  Changed(uid);
  return true;
}

int64_t BuildTimeManager::Queue(Uid uid, int itemId) {
  UserProduct* product = Edit(uid);
  const ProductSlot* slot = product ? product->Queue(itemId, Pace()) : nullptr;
  if (!slot) return 0;
  Changed(uid);
  return slot->productId;
}

void BuildTimeManager::Collect(Uid uid, int64_t productId) {
  UserProduct* product = Edit(uid);
  ProductSlot* slot = product ? product->InOutput(productId) : nullptr;
  if (!slot) return LogError("未找到槽位{}", productId);
  slot->Clear();
  Changed(uid);
}

void BuildTimeManager::Finish(Uid uid, int64_t productId) {
  UserProduct* product = Edit(uid);
  if (!product) return;
  product->Finish(productId, Pace());
  Changed(uid);
}

void BuildTimeManager::AddSlot(Uid uid) {
  UserProduct* product = Edit(uid);
  if (!product) return;
  product->output.push_back({.slotId = static_cast<int>(product->output.size())});
  ++product->slotCount;
  Changed(uid);
}

bool BuildTimeManager::ConsumeGemForTime(TimePurchaseType type, Uid uid, float seconds, int64_t orderId,
                                         int slotId) {
  const int cost = Prices::GetTimeDiamondCost(seconds);
  const int missing = cost - GameManager::PlayerData().Diamond();
  if (missing > 0) {
    JumpStoreDialog::ShowDialog(ShopItemType::Gem, missing);
    return false;
  }
  ws::ExchangeTimeReq request;
  request.set_uniqueunitid(uid);
  request.set_slotid(slotId);
  request.set_orderid(orderId);
  request.set_exchangetype(int(type));
  request.set_costitemnum(cost);
  request.set_isinguide(GameManager::GuideModule().IsInGuide());
  WebsocketClient::SendEvent("resource.time.exchange", request);
  return true;
}

// --- Questions ---

int64_t BuildTimeManager::GetProductIdBySlotId(Uid uid, int slotId) const {
  const UserProduct* product = GetProduct(uid);
  const ProductSlot* slot = product ? product->Number(slotId) : nullptr;
  return slot ? slot->productId : 0;
}

int BuildTimeManager::GetProductInfoMultipleBySlotId(Uid uid, int slotId) const {
  const UserProduct* product = GetProduct(uid);
  const ProductSlot* slot = product ? product->Number(slotId) : nullptr;
  return slot ? slot->multiple : 0;
}

bool BuildTimeManager::IsIdle(Uid uid) const {
  const UserProduct* product = GetProduct(uid);
  const auto isEmpty = [](const ProductSlot& slot) { return slot.state == SlotStatus::Empty; };
  return !product ||
         (std::ranges::all_of(product->output, isEmpty) && std::ranges::all_of(product->queue, isEmpty));
}

int BuildTimeManager::GetProductEmptyNum(Uid uid) const {
  const UserProduct* product = GetProduct(uid);
  const BuiltConstructionData* unit = Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
  if (!product || !unit || unit->buildState != BuildState::BuildComplete) return 0;
  const auto& slots = IsFactory(unit->unitId) ? product->queue : product->output;
  return static_cast<int>(std::ranges::count(slots, SlotStatus::Empty, &ProductSlot::state));
}

std::map<int, int> BuildTimeManager::GetProductNumDic(const std::vector<int>& unitIds,
                                                      bool onlyInProduct) const {
  std::map<int, int> counts;
  const auto count = [&](int itemId) {
    for (const ItemConf& reward : ItemInfo::GetItemRewardList(itemId)) counts[reward.id] += reward.num;
  };
  std::vector<int> left = unitIds;  // one building of each kind
  for (const auto& [uid, product] : products_) {
    const BuiltConstructionData* unit = Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
    if (!unit || unit->unitId == kPlowland || std::erase(left, unit->unitId) == 0) continue;
    for (const auto* slots : {&product.queue, &product.output}) {
      for (const ProductSlot& slot : *slots) {
        if (slot.state == SlotStatus::InProduct || (slot.state == SlotStatus::Complete && !onlyInProduct))
          count(slot.itemId);
      }
    }
  }
  for (const Soil* soil : Soil::GetSoils()) {
    if (soil->plant && (!onlyInProduct || !soil->plant->CanHarvest(false))) count(soil->plant->unitId);
  }
  return counts;
}

BuildTimeManager::ProductCompleteInfo BuildTimeManager::GetFirstCompleteProduct() const {
  for (const Soil* soil : Soil::GetSoils()) {
    if (soil->plant && soil->plant->CanHarvest(true)) return {soil->GetUid(), soil->plant->unitId};
  }
  for (const auto& [uid, product] : products_) {
    if (Run::Get<BuildDataManager>().IsPlowland(uid)) continue;
    const auto done = std::ranges::find(product.output, SlotStatus::Complete, &ProductSlot::state);
    if (done != product.output.end()) return {uid, done->itemId};
  }
  return {};
}

// --- What is seen of it ---

void BuildTimeManager::CheckSoilHarvestPlantAnim() {
  if (!std::exchange(isWaving_, true)) Forget(PlaySoilHarvestPlantAnim(session_.Token()));
}

Task<> BuildTimeManager::PlaySoilHarvestPlantAnim(std::stop_token stop) {
  // Whatever ends it, the next ripe crop begins anew.
  const auto end = [](bool* waving) { *waving = false; };
  const std::unique_ptr<bool, decltype(end)> guard(&isWaving_, end);
  while (!Soil::GetMellowPlantList().empty()) co_await Delay(Soil::PlayPlantMellowAnim() + 1, stop);
}

void BuildTimeManager::InitUpdateAllFactoryBubble() {
  for (const auto& [uid, product] : products_) Changed(uid);
}

}  // namespace game
