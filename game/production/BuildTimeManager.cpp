/*
 * Keeps the production records in step with the server's messages, the clock and the player's
 * actions. Methods that alter an existing record reach it through Edit, which also clears
 * advancedAt_, so the next frame brings all records up to date even within the same second.
 * Changed then lets the plant on a plot follow its slot and announces the building. ModuleUpdate
 * drives the clock: once a second, or after an edit, it completes due products and constructions
 * and tells the workers where they are busy.
 */
#include "game/production/BuildTimeManager.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Raised.h"
#include "engine/core/Run.h"
#include "game/events/BuffModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/npc/NpcModule.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/tasks/PushUpdateTask.h"

namespace game {
namespace {

// The plant follows its slot before the event goes out, so that listeners find both in agreement.
void Changed(Uid uid) {
  if (Plant* crop = Plant::On(uid)) crop->FollowSlot();
  Publish(PushProductionList{uid});
}

// A crop that was ripe may have to grow again.
void SetTime(ProductSlot& crop, int64_t finishTime) {
  crop.finishTime = finishTime;
  // With the clock at 1000, a finish at 1060 puts even a completed crop back to InProduct. A
  // finish at 1000 or before changes only the time; the state is left to the next AdvanceTo.
  if (finishTime > DateUtil::NewDate()) crop.state = SlotStatus::InProduct;
}

// Null when there is no product of that name.
ProductSlot* Named(UserProduct& building, int64_t productId) {
  // The output comes first, so a name that is in both places yields the product in the output.
  ProductSlot* slot = building.InOutput(productId);
  return slot ? slot : building.InQueue(productId);
}

// The server has given a product another time, or has put another one in its place.
void SetFinish(UserProduct& building, const ws::PushForProductFinish& finish) {
  const ItemUseingType kind = ItemInfo::GetItemTypeById(finish.itemid());
  const bool isCrop = kind == ItemUseingType::AgriculturalPdt;
  // Factory goods are found by their product id, in the output or the queue. Everything else is
  // found by its slot number.
  ProductSlot* slot = kind == ItemUseingType::FactoryPdt ? Named(building, finish.productid())
                                                         : building.Number(finish.slotid());
  // The player has just harvested it, and the server is yet to hear of that.
  if (isCrop && slot && slot->state == SlotStatus::Empty) return;
  // Without a slot nothing is written, but the refresh and the event below still go out.
  if (slot) {
    slot->itemId = finish.itemid();
    // Right after signing in, the crop may not stand on its plot yet.
    if (isCrop || Plant::On(building.uid))
      SetTime(*slot, finish.finishtime());
    else
      slot->finishTime = finish.finishtime();
  }
  if (isCrop || kind == ItemUseingType::DecorativeMaterial)
    GameManager::CropStealingModule().DealWithOtherCropStealingRefresh(building.uid);
  Changed(building.uid);
}

}  // namespace

void BuildTimeManager::Init() {
  // The subscription is held in subscriptions_. Passing true has the plants dealt with as well as
  // the records.
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { UpdateCompleteProductInfo(state, true); });
}

// --- Records ---

UserProduct* BuildTimeManager::Edit(Uid uid, std::source_location caller) {
  // Cleared before the search, so each call makes the next ModuleUpdate do its full work. Callers
  // can write through the returned pointer without asking for that themselves.
  advancedAt_ = 0;
  const auto found = products_.find(uid);
  if (found != products_.end()) return &found->second;
  // The default argument is evaluated where Edit is called, so this names the calling method and
  // not Edit.
  LogError("------调用函数{}-----生产队列中不存在{}", caller.function_name(), uid);
  return nullptr;
}

// --- The server's word ---

void BuildTimeManager::Store(const ws::UserProductInfo& message) {
  // Replaces the whole record, or adds one for a uid that has none, where Edit would fail.
  // Pointers to slots of the old record must not be used afterwards.
  products_[message.uniqueunitid()] = UserProduct::FromMessage(message);
  advancedAt_ = 0;
  Changed(message.uniqueunitid());
}

void BuildTimeManager::UpdateCompleteProductInfo(const ws::GetUserAssetResp& state, bool dealWithPlant) {
  for (const ws::UserProductInfo& product : state.productlist()) {
    // The plot is dealt with before Store, because Store ends in Changed, which looks up the plant
    // there. Only the first product of the message is used for it.
    if (dealWithPlant && product.productinfo_size() > 0)
      GameManager::BuildDataModule().DealWithSoilPlant(product.uniqueunitid(), product.productinfo(0));
    Store(product);
  }
  Publish(PushUpdateTask{{TaskType::NewProductComplete}});
}

void BuildTimeManager::PushUserProductInfo(const ws::UserProductInfo& message) { Store(message); }

void BuildTimeManager::GetPushUserProductInfoList(const ws::PushUserProductInfoList& message) {
  for (const ws::PushForProductFinish& finish : message.list()) {
    // A building without a record is logged by Edit and skipped; the rest of the list is still
    // applied.
    if (UserProduct* product = Edit(finish.uniqueunitid())) SetFinish(*product, finish);
  }
}

void BuildTimeManager::AcceptMultiMakeProductResp(const ws::MultiMakeProductResp& message) {
  for (const ws::ProductInfoWithUniqueId& made : message.products()) {
    UserProduct* product = Edit(made.uniqueunitid());
    ProductSlot* slot = product ? Named(*product, made.productinfo().productid()) : nullptr;
    if (!slot) continue;
    // Taken over even when the time below stays as it is.
    slot->multiple = made.productinfo().multiple();
    // On a slow line the server has begun later, and hands products out only so many seconds early.
    constexpr int kEarly = 3;
    const int64_t finishTime = made.productinfo().finishtime();
    // With a local finish at 1000, an answer of 1003 or earlier is ignored and 1004 is taken. The
    // time also stays when the slot is no longer in production or holds another item by now.
    if (slot->state != SlotStatus::InProduct || slot->itemId != made.productinfo().itemid() ||
        finishTime <= slot->finishTime + kEarly)
      continue;
    slot->finishTime = finishTime;
    Changed(product->uid);
  }
}

void BuildTimeManager::SetBuffTimes(const ws::UserProductInfo& message) {
  UserProduct* product = Edit(message.uniqueunitid());
  if (!product) return;
  // A plot has its crop in slot 0, so the first entry is applied by position, without comparing
  // product ids. The plant is then told directly, and no event is published.
  if (Plant* crop = Plant::On(product->uid); crop && product->Number(0) && message.productinfo_size() > 0) {
    product->Number(0)->buffTime = message.productinfo(0).bufftime();
    return crop->FollowSlot();
  }
  // Elsewhere the entries are matched by product id, and those that match no slot are passed over.
  for (const ws::ProductInfo& info : message.productinfo()) {
    if (ProductSlot* slot = Named(*product, info.productid())) slot->buffTime = info.bufftime();
  }
}

// --- Time ---

float BuildTimeManager::GetSecondsBetweenUtcNowAnd(int64_t finishTime, int accelerateTime, int itemId) const {
  // Finish at 1000, clock at 900 and 30 seconds of help leave 70. The result goes below zero once
  // the work is overdue, which is why FinishConstructions tests for <= 0.
  return float(finishTime - DateUtil::NewDate()) -
         GetFinalRealAccelerateTime(accelerateTime, finishTime, itemId);
}

int64_t BuildTimeManager::SecondsUntilDone(const ProductSlot& slot) const {
  // Unlike the method above, this never goes below 0: a finish at 1000 seen at 1010 gives 0.
  return std::max<int64_t>(GameManager::BuffModule().FinishOf(slot) - DateUtil::NewDate(), 0);
}

float BuildTimeManager::GetFinalRealAccelerateTime(int accelerateTime, int64_t finishTime, int itemId) const {
  const BuffModule& buffs = GameManager::BuffModule();
  const Pace pace = buffs.GetPace();
  // Help is given the full length of the work. For a building that is its build time, for anything
  // else the product time at the present pace.
  const int takes =
      TypeOfItem(itemId) == ItemType::Build ? buffs.GetBuffBuildTime(itemId) : pace.ProductTime(itemId);
  return pace.Help({itemId, takes, finishTime, accelerateTime}, DateUtil::NewDate());
}

// Doesn't call Changed, so neither FollowSlot nor an event comes of it; the caller has to see to
// the plant. The same holds for SetCrop, which leaves time and state alone.
void BuildTimeManager::SetCropTime(Uid uid, int64_t finishTime) {
  UserProduct* product = Edit(uid);
  if (ProductSlot* crop = product ? product->Number(0) : nullptr) SetTime(*crop, finishTime);
}

// Touches the plant only; this method itself leaves the record as it is.
void BuildTimeManager::PushPlantBuffRefreshEvent(Uid uid, int64_t finishTime) const {
  if (Plant* crop = Plant::On(uid)) crop->RefreshFinishTimeAndState(finishTime, true, false);
}

void BuildTimeManager::SetCrop(Uid uid, int itemId) {
  UserProduct* product = Edit(uid);
  if (ProductSlot* crop = product ? product->Number(0) : nullptr) crop->itemId = itemId;
}

// Returned by value, so Make and MakeUntil can alter their copy for a single product.
ProductPace BuildTimeManager::PaceNow() const {
  return GameManager::BuffModule().GetPace().At(DateUtil::NewDate());
}

// --- Each frame ---

void BuildTimeManager::ModuleUpdate() {
  // These three run in every frame, ahead of the check that lets the rest run once a second.
  UpdateAction.Raise();
  GameManager::WeatherModule().WeatherSystemDetection();
  GameManager::StashModule().TemporarilyUpdate();
  // Times are whole seconds: within one, nothing becomes due by itself.
  const int64_t now = DateUtil::NewDate();
  // The new second is stored before the work begins. An Edit made during that work therefore sets
  // it back to 0 again, and the next frame makes another pass.
  if (std::exchange(advancedAt_, now) == now) return;
  AdvanceTo(now);
  FinishConstructions();
  CheckFactoryPowerBuffData();
}

void BuildTimeManager::AdvanceTo(int64_t time) {
  // One pace serves all buildings, taken at the given time, which need not be the present.
  const ProductPace pace = GameManager::BuffModule().GetPace().At(time);
  for (auto& [uid, product] : products_) {
    if (product.Advance(pace)) Changed(uid);
  }
}

void BuildTimeManager::FinishConstructions() const {
  const auto& map = Run::Get<BuildDataManager>();
  // Gathered first and completed after the loop, so that completing a building may alter the map's
  // records without upsetting the iteration. The references are tested again for the same reason.
  std::vector<Ref<Construction>> due;
  for (const auto& [uid, unit] : map.builtConstructions) {
    if (unit.buildState == BuildState::InBuilding && map.constructions.contains(uid) &&
        GetSecondsBetweenUtcNowAnd(unit.finishTime, unit.buffTime, unit.unitId) <= 0)
      due.push_back(map.constructions.at(uid));
  }
  for (const Ref<Construction>& building : due) {
    if (building) building->object->Get<Buildable>()->SetBuildingComplete();
  }
}

void BuildTimeManager::CheckFactoryPowerBuffData() {
  std::map<int, std::set<Uid>> buildings;  // by worker
  // A worker who has no building any more is told so.
  for (const int npcId : std::exchange(busyWorkers_, {})) buildings[npcId];
  const Pace pace = GameManager::BuffModule().GetPace();
  // Item 0 (an empty slot) and worker 0 (nobody) are left out. The set names a building once,
  // however many of its slots the worker serves.
  const auto add = [&](int itemId, Uid uid) {
    const int npcId = itemId == 0 ? 0 : pace.WorkerAt(itemId).npcId;
    if (npcId == 0) return;
    buildings[npcId].insert(uid);
    busyWorkers_.insert(npcId);
  };
  const int64_t now = DateUtil::NewDate();
  for (const auto& [uid, product] : products_) {
    // Queued products count whatever their time; those in the output count only while their finish
    // lies ahead.
    for (const ProductSlot& slot : product.queue) add(slot.itemId, uid);
    for (const ProductSlot& slot : product.output) {
      if (slot.finishTime > now) add(slot.itemId, uid);
    }
  }
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    if (unit.buildState == BuildState::InBuilding) add(unit.unitId, uid);
  }
  for (const auto& [npcId, uids] : buildings)
    GameManager::NPCModule().UpdateNpcPowerWork(npcId, {uids.begin(), uids.end()});
}

// --- What the player does ---

bool BuildTimeManager::Make(Uid uid, int itemId, int slotId, int headStart) {
  UserProduct* product = Edit(uid);
  ProductPace pace = PaceNow();
  // With the clock at 1000 and a headStart of 20, the record is given 980 as the present.
  pace.now -= headStart;
  if (!product || !product->Make(slotId, itemId, pace)) return false;
  Changed(uid);
  return true;
}

void BuildTimeManager::MakeUntil(Uid uid, int itemId, int slotId, int64_t finishTime) {
  UserProduct* product = Edit(uid);
  ProductPace pace = PaceNow();
  // The item's usual time is replaced by a fixed one: a finish at 1300, begun at 1000, gives 300
  // seconds for whatever item is asked about.
  pace.timeOf = [seconds = int(finishTime - pace.now)](int) { return seconds; };
  if (product && product->Make(slotId, itemId, pace)) Changed(uid);
}

int64_t BuildTimeManager::Queue(Uid uid, int itemId) {
  UserProduct* product = Edit(uid);
  const ProductSlot* slot = product ? product->Queue(itemId, PaceNow()) : nullptr;
  if (!slot) return 0;
  // Copied before Changed, since whoever reacts to it may alter the queue and leave the pointer
  // invalid.
  const int64_t productId = slot->productId;
  Changed(uid);
  return productId;
}

void BuildTimeManager::Collect(Uid uid, int64_t productId) {
  UserProduct* product = Edit(uid);
  // Only the output is searched, so a product that is still in the queue can't be collected.
  ProductSlot* slot = product ? product->InOutput(productId) : nullptr;
  if (!slot) return LogError("未找到槽位{}", productId);
  slot->Clear();
  Changed(uid);
}

void BuildTimeManager::Finish(Uid uid, int64_t productId) {
  UserProduct* product = Edit(uid);
  if (!product) return;
  product->Finish(productId, PaceNow());
  Changed(uid);
}

void BuildTimeManager::AddSlot(Uid uid, int slots, int64_t productId) {
  UserProduct* product = Edit(uid);
  if (!product) return;
  // `slots` is the new total, not an increase. With 3 places, a call for 4 adds one under the
  // given id, which may be 0. A later call for 4 finds the place there and gives the unnamed one
  // its id.
  if (product->slotCount < slots)
    product->AddPlace(productId);
  else if (ProductSlot* unnamed = product->InOutput(0))
    unnamed->productId = productId;
  Changed(uid);
}

void BuildTimeManager::ProductMatureSort(Uid uid) {
  // Goes by the item and not by the state: items 0, 5, 0, 7 become 5, 7, 0, 0. Filled slots keep
  // their order among themselves.
  if (UserProduct* product = Edit(uid))
    std::ranges::stable_partition(product->output, [](const ProductSlot& slot) { return slot.itemId != 0; });
}

void BuildTimeManager::LocalProductionFinish(Uid uid) {
  UserProduct* product = Edit(uid);
  if (!product) return;
  // The queue is not touched.
  for (ProductSlot& slot : product->output) slot.Clear();
  Changed(uid);
}

// --- What is seen of it ---

void BuildTimeManager::CheckSoilHarvestPlantAnim() {
  // The flag stays raised while the loop runs, so repeated calls don't start a second one.
  if (!isWaving_) Forget(PlaySoilHarvestPlantAnim(session_.Token()));
}

// After each wave it waits for what the animation returned plus 1, then looks again whether ripe
// crops are left. The token ends the wait.
Task<> BuildTimeManager::PlaySoilHarvestPlantAnim(std::stop_token stop) {
  // Whatever ends it, the next ripe crop begins anew.
  const Raised waving(isWaving_);
  while (!Soil::GetMellowPlantList().empty()) co_await Delay(Soil::PlayPlantMellowAnim() + 1, stop);
}

// Alters no record itself; Changed is called for the event and for the plants that follow their
// slots.
void BuildTimeManager::InitUpdateAllFactoryBubble() {
  for (const auto& [uid, product] : products_) Changed(uid);
}

}  // namespace game
