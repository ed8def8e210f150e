/*
 * Keeps two lists of requests, work begun and goods collected, beside the records that
 * BuildTimeManager changes at once, and empties them to the server when a gesture ends, when one
 * kind of work follows the other, or when something has waited a second. Collected and bought
 * goods meet in NpAccelerateAddRes, which divides them between the warehouses and the temporary
 * store. Buying a slot runs from the offer through a confirmation and the payment to a request,
 * whose answer comes back as a push. The rest looks up neighbouring buildings and answers
 * purchases on the market.
 */
#include "game/production/ProductModule.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ProduceConfig.h"
#include "game/events/BuffModule.h"
#include "game/events/CareerMasterModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/items/SlotExpansionDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/orders/TradeModule.h"
#include "game/player/LastDeed.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/warehouse/CheckStashModule.h"
#include "game/player/warehouse/StashFullDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductionGuide.h"
#include "game/production/decorations/DecorationFactoryModule.h"
#include "game/production/looks/ProductAnimator.h"
#include "game/protocol/Payload.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/orders.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/shell/GameManager.h"
#include "game/shell/MessageGate.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// Both kinds of list go out in the same shape, so one template serves them. An empty list sends
// nothing and leaves LastDeed alone, which lets callers flush without looking first.
template <class Request, class Record>
void Send(std::string_view event, ProductType type, const std::vector<Record>& list) {
  if (list.empty()) return;
  Run::Get<LastDeed>().Note();
  Request request;
  request.set_producttype(int(type));
  for (const Record& record : list) *request.add_list() = record;
  WebsocketClient::SendEvent(event, request);
}

// Gives 0 for a building without a record, so callers need no null check of their own.
int UnitIdOf(Uid uid) {
  const BuiltConstructionData* unit = Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
  return unit ? unit->unitId : 0;
}

// What one product yields, the league's scores with it. Only the product itself is multiplied.
std::vector<ItemConf> EarnRewards(int itemId, int multiple) {
  std::vector<ItemConf> rewards = ItemInfo::GetItemRewardList(itemId);
  const std::vector<ItemConf> scores = GameManager::LeagueMatchModule().AddRotationLeagueMatchScore(itemId);
  rewards.insert(rewards.end(), scores.begin(), scores.end());
  for (ItemConf& reward : rewards) {
    if (reward.id != itemId) continue;
    // multiple counts what comes on top: 0 leaves the yield as it is, and a yield of 3 with
    // multiple 1 becomes 6. The career score is given this multiplied number.
    reward.num *= multiple + 1;
    GameManager::CareerMasterModule().LocalCareerMasterDataUpdate(itemId, reward.num);
  }
  LogInfo("---------收获奖励倍率{}---------{}--{}", multiple + 1, itemId, multiple);
  return rewards;
}

// Goods that the server has counted may be what has filled their warehouse. What the temporary store doesn't
// hold of them has found room after all.
void ReconcileWithTemporaryStore(std::vector<ItemConf>& fitting, std::vector<ItemConf>& rest) {
  const StashModule& stashes = GameManager::StashModule();
  int total = 0;
  for (const ItemConf& item : rest) total += item.num;
  // The split stands if anything fitted or if the store holds at least as much as is left over.
  // Otherwise, with 5 left over and 3 of them in the store, 2 are moved to fitting and the store's
  // own list becomes the rest.
  if (!fitting.empty() || total <= stashes.GetTemporarilyAllItemNum()) return;
  for (const ItemConf& item : rest) {
    const int placed = item.num - stashes.GetTemporarilyItemNum(item.id);
    if (placed > 0) fitting.push_back({item.id, placed});
  }
  // Replaced after the loop, which still reads the old amounts.
  rest = stashes.GetTemporarilyProductList();
}

}  // namespace

ProductModule::ProductModule() : BaseModule(ModuleType::Farm) {}
ProductModule::~ProductModule() = default;

void ProductModule::Init() {
  // Work that is already in the records goes out before this handler returns, rather than waiting
  // for its second to pass.
  subscriptions_ += Subscribe<StateIsComing>([this](const StateIsComing&) { SendWorkSoFar(); });
}

// --- Requests ---

// The server hears of all work in its order, so at most one of the two lists holds something: who is fed has
// to be rid of the last product, and the feed leaves room for the next one that is taken in.
void ProductModule::QueueMake(Uid uid, int itemId, int slotId, int64_t productId) {
  if (!collects_.empty()) SendWorkSoFar();
  ws::MakeProductReq& request = makes_.emplace_back();
  request.set_uniqueunitid(uid);
  request.set_itemid(itemId);
  // A pen gives the number of its slot. A factory gives 0, since its products are told apart by
  // their names.
  request.set_slotid(slotId);
  request.set_productid(productId);
}

bool ProductModule::MakeInPen(Uid uid, int itemId, int slotId, int headStart) {
  BuildTimeManager& production = GameManager::BuildTimeManager();
  // The records decide. If the slot is refused, no request is kept, so the server isn't told of
  // something that never began here.
  if (!production.Make(uid, itemId, slotId, headStart)) return false;
  // Make returns no name, so it is read back from the slot, which holds the new product by now.
  QueueMake(uid, itemId, slotId, production.GetProductIdBySlotId(uid, slotId));
  return true;
}

int64_t ProductModule::MakeInFactory(Uid uid, int itemId) {
  const int64_t productId = GameManager::BuildTimeManager().Queue(uid, itemId);
  // A name of 0 means that the queue took nothing, and then there is nothing to report.
  if (productId != 0) QueueMake(uid, itemId, 0, productId);
  return productId;
}

// The slot comes by value because the last step changes the records, from which the caller may
// have taken it.
void ProductModule::Collect(Uid uid, ProductSlot slot) {
  if (!makes_.empty()) SendWorkSoFar();
  const bool isFactory = BuildTimeManager::IsFactory(UnitIdOf(uid));
  ws::CollectProductReq& request = collects_.emplace_back();
  request.set_uniqueunitid(uid);
  request.set_slotid(isFactory ? 0 : slot.slotId);
  request.set_productid(slot.productId);
  request.set_multiple(slot.multiple);
  // Anything that pens have left in the list goes out with it, in the order in which it was
  // collected. The exchange leaves the list empty for the next gesture.
  if (isFactory) SendCollectProductList(std::exchange(collects_, {}), ProductType::Product);
  GameManager::BuildTimeManager().Collect(uid, slot.productId);
}

bool ProductModule::TakeIn(Uid uid, ProductSlot slot, Object* from) {
  // Without room the dialog has the say: if it returns true the product stays, if it returns false
  // the product is taken in all the same and AddProductReward puts the surplus into the temporary
  // store.
  if (!HasRoomFor(slot) && StashFullDialog::ShowDialog(GetItemStashType(GoodsIn(slot).id))) return false;
  AddProductReward(slot.itemId, slot.multiple, from);
  Collect(uid, slot);
  if (BuildTimeManager::IsFactory(UnitIdOf(uid))) ProductionGuide::OnProductCollected();
  // This has to follow Collect, as the guide is given what remains in the building. There may be
  // no record, and then it isn't called.
  if (const UserProduct* left = GameManager::BuildTimeManager().GetProduct(uid))
    ProductionGuide::OnCollected(UnitIdOf(uid), *left);
  return true;
}

void ProductModule::TakeInLacking(std::vector<ItemConf> lacking) {
  for (const auto& [uid, itemId, slot] : GameManager::BuildTimeManager().FinishedGoods()) {
    const auto wanted = std::ranges::find(lacking, itemId, &ItemConf::id);
    // Room is checked here although TakeIn does so too, because TakeIn would open the dialog of
    // the full warehouse in the middle of the loop.
    if (wanted == lacking.end() || wanted->num <= 0 || !HasRoomFor(slot)) continue;
    // Counted down on the function's own copy of the list. When 5 are lacking and each slot gives
    // 3, two slots are taken in, leaving 2 and then -1, and a third is passed over.
    wanted->num -= GoodsIn(slot).num;
    TakeIn(uid, slot, nullptr);  // the orders that lacked them show it
  }
  // Factories have sent theirs inside Collect; this sends what came from pens without waiting for
  // the end of a gesture.
  SendCollectProductList(std::exchange(collects_, {}), ProductType::Product);
}

void ProductModule::TakeInAll(Uid uid, Object& building) {
  if (uid == DecorationFactoryModule::GetDecorationFactoryUniqueId()) return DecorationWorkshop().Harvest();
  const UserProduct* product = GameManager::BuildTimeManager().GetProduct(uid);
  if (!product) return;
  // The loop runs over a copy, since TakeIn removes what it collects from the records. It ends at
  // the first product that is refused.
  for (const ProductSlot& slot : std::vector(product->output))
    if (slot.state == SlotStatus::Complete && !TakeIn(uid, slot, &building)) return;
}

void ProductModule::ModuleUpdate() {
  constexpr float kLongestKept = 1;  // well within the seconds that the server grants
  const auto& fields = Run::Get<BuildManager>();
  // The time grows by whole frames while fields or either list hold something, and falls back to 0
  // when nothing is kept. At 0.25 seconds a frame, the fourth frame sends. Unscaled time keeps
  // this independent of the speed of the game.
  keptFor_ = fields.HasPlanted() || !makes_.empty() || !collects_.empty()
                 ? keptFor_ + Run::Get<Clock>().UnscaledFrameTime()
                 : 0;
  if (keptFor_ < kLongestKept) return;
  SendWorkSoFar();
}

void ProductModule::SendWorkSoFar() {
  keptFor_ = 0;
  Run::Get<BuildManager>().SendFieldWork();
  // Has to be noted before the exchange below empties makes_. BatchSendProductList reads it to
  // know that the gesture has made something, even if its list is empty by then.
  hasSentEarly_ |= !makes_.empty();
  SendPlantProductList(std::exchange(makes_, {}), ProductType::Product);
  SendCollectProductList(std::exchange(collects_, {}), ProductType::Product);
}

void ProductModule::BatchSendProductList(ProductType type) {
  // The guide counts a gesture once, however many early sends have split it. The exchange stands
  // on the left so that it is evaluated in either case and the flag is cleared for the next
  // gesture.
  if (std::exchange(hasSentEarly_, false) || !makes_.empty()) GameManager::GuideModule().CountControl();
  SendPlantProductList(std::exchange(makes_, {}), type);
  SendCollectProductList(std::exchange(collects_, {}), type);
}

// An early send counts as well: both lists may be empty by then, but BatchSendProductList is still
// needed to count the gesture and clear the flag.
bool ProductModule::IsProductSubmit() const { return hasSentEarly_ || !makes_.empty() || !collects_.empty(); }

void ProductModule::SendPlantProductList(const std::vector<ws::MakeProductReq>& list, ProductType type) {
  Send<ws::MultiMakeProductReq>("produce.multi.make", type, list);
}

void ProductModule::SendCollectProductList(const std::vector<ws::CollectProductReq>& list, ProductType type) {
  Send<ws::MultiCollectProductReq>("produce.multi.collect", type, list);
}

std::vector<int> ProductModule::UpToNextLocked(std::vector<int> itemIds) {
  std::erase_if(itemIds, std::not_fn(ItemArt::IsExistSprite));
  // Being stable, the sort leaves products of the same level in the order in which they were
  // given.
  std::ranges::stable_sort(itemIds, {}, LevelInfo::GetUnlockLevelNum);
  const auto locked = std::ranges::find_if_not(itemIds, LevelInfo::IsUnLock);
  // With unlock levels 1, 3, 6 and 9, of which the first two are reached, 1, 3 and 6 stay. If the
  // locked one is the last, the range is empty and nothing is erased.
  if (locked != itemIds.end()) itemIds.erase(locked + 1, itemIds.end());
  return itemIds;
}

// --- Rewards ---

int ProductModule::GetProductNumber(int itemId) {
  for (const ItemConf& reward : ItemInfo::GetItemRewardList(itemId)) {
    if (reward.id == itemId) return reward.num;
  }
  // A product whose rewards don't name it, or that has none listed, counts as one.
  return 1;
}

ItemConf ProductModule::GoodsIn(const ProductSlot& slot) {
  const std::vector<ItemConf>& rewards = ItemInfo::GetItemRewardList(slot.itemId);
  // Only the first reward is looked at, so room is measured for that one alone. Without rewards
  // the product stands for itself, once.
  ItemConf goods = rewards.empty() ? ItemConf{slot.itemId, 1} : rewards.front();
  // Follows the rule of EarnRewards: 2 of the product itself with multiple 1 make 4, while a first
  // reward of another kind keeps its number.
  if (goods.id == slot.itemId) goods.num *= slot.multiple + 1;
  return goods;
}

bool ProductModule::HasRoomFor(const ProductSlot& slot) {
  const ItemConf goods = GoodsIn(slot);
  const StashType stash = GetItemStashType(goods.id);
  // Goods of this type need no room in a warehouse, so the stash isn't asked about them.
  return stash == StashType::IsLand || GameManager::StashModule().IsStashCanPlace(goods.num, stash);
}

std::string ProductModule::GetProductImage(int unitId, int itemId) {
  const std::vector<ItemConf>& rewards = ItemInfo::GetItemRewardList(itemId);
  // If the yield is empty, the product's own picture is used in the fish farm too.
  const bool showsYield = ProductAnimator::IsFishProduct(unitId) && !rewards.empty();
  return ItemArt::GetItemSprite(showsYield ? rewards.front().id : itemId);
}

void ProductModule::AddProductReward(int itemId, int multiple, Object* from) {
  NpAccelerateAddRes(EarnRewards(itemId, multiple), from, true);
}

void ProductModule::AddAcceleratedReward(int itemId, Object* from) {
  // A multiple of 0 gives the plain yield. The list then goes on whole, without the split that
  // NpAccelerateAddRes makes.
  const std::vector<ItemConf> rewards = EarnRewards(itemId, 0);
  GameManager::CheckStashModule().AddItems(rewards);
  GameManager::PlayerData().AddPlayerResources({.itemList = rewards, .startObject = from});
}

void ProductModule::NpAccelerateAddRes(const std::vector<ItemConf>& items, Object* from, bool add) {
  StashModule& stashes = GameManager::StashModule();
  std::vector<ItemConf> fitting, rest;
  std::map<StashType, int> room;
  for (const ItemConf& item : items) {
    const StashType type = GetItemStashType(item.id);
    // Room is measured for these three warehouses alone; goods of other types count as fitting in
    // full.
    if (type != StashType::Crop && type != StashType::Product && type != StashType::SpecialMatStash) {
      fitting.push_back(item);
      continue;
    }
    // Items for the same warehouse share one count, which is set by the first of them; try_emplace
    // leaves it alone afterwards. With room for 5 and items of 3 and 4, the first fits whole, the
    // second gives 2 to fitting and 2 to rest. A negative margin counts as no room.
    int& left = room.try_emplace(type, std::max(stashes.IsStashMargin(type), 0)).first->second;
    const int fits = std::min(left, item.num);
    left -= fits;
    if (fits > 0) fitting.push_back({item.id, fits});
    if (fits < item.num) rest.push_back({item.id, item.num - fits});
  }
  // Has to come before either list is used, as reconciling may move goods from one to the other.
  if (add)
    GameManager::CheckStashModule().AddItems(fitting);
  else
    ReconcileWithTemporaryStore(fitting, rest);
  NewPlayerData& player = GameManager::PlayerData();
  // Bought goods have no starting object but are animated nevertheless, which is why a missing add
  // is enough for it.
  if (!fitting.empty())
    player.AddPlayerResources({.itemList = fitting,
                               .addData = add ? AddData::Now : AddData::Done,
                               .isAnim = from || !add,  // TakeInLacking shows nothing
                               .startObject = from});
  if (rest.empty()) return;
  // The message names one warehouse, that of the first item left over, even if several are full.
  const StashType full = GetItemStashType(rest.front().id);
  EventTipMessageOnce::ShowTipMessage(
      LanguageHelper::Format("goods_left_over", LanguageHelper::Text(GetStashLanguageKeyByStashType(full))));
  // Goods that the server has counted are in its store already, and adding them here would count
  // them twice.
  if (add) stashes.AddTemporarilyItems(rest);
  player.AddPlayerResources(
      {.itemList = rest, .addData = AddData::Done, .startObject = from, .isAddTmpStashData = true});
}

// --- More slots ---

ProductModule::SlotOffer ProductModule::GetSlotOffer(Uid uid) {
  const ProduceConfig& config = *GameManager::ConfigModule().newConfigTable.productConfig;
  const int unitId = UnitIdOf(uid), number = Run::Get<BuildDataManager>().GetCurrentBuildCount(unitId, uid);
  // The offer is for the slot after the last: a building with 3 slots is offered number 4, and
  // level and price are looked up for that number.
  SlotOffer offer{.slots = GameManager::BuildTimeManager().GetSlotCount(uid) + 1};
  offer.level = config.GetSlotLevel(unitId, number, offer.slots);
  offer.price = config.GetSlotCost(unitId, number, offer.slots);
  return offer;
}

int ProductModule::GetSlotMaxCount(Uid uid) {
  const int unitId = UnitIdOf(uid), number = Run::Get<BuildDataManager>().GetCurrentBuildCount(unitId, uid);
  // The limit can move with the buffs: 6 from the configuration and 2 extra slots make 8.
  return GameManager::ConfigModule().newConfigTable.productConfig->GetSlotMaxCount(unitId, number) +
         GameManager::BuffModule().GetPace().ExtraSlots(unitId);
}

void ProductModule::ExtendWaitSlot(Uid uid) {
  const SlotOffer offer = GetSlotOffer(uid);
  const NewPlayerData& player = GameManager::PlayerData();
  // The level is checked before the price, so a player whose level is too low isn't told of
  // missing resources.
  if (player.Level() < offer.level)
    return EventTipMessage::ShowTipMessage(LanguageHelper::Format("building_unlocklevel", offer.level));
  if (!MissingResources::IsResourceEnough({offer.price})) return;
  const int unitId = UnitIdOf(uid);
  const bool isFactory = BuildTimeManager::IsFactory(unitId);
  // Runs when the player confirms, after this method has returned, so it holds its own copy of the
  // offer. Nothing is paid until then, and the slot is asked for only if the payment succeeds.
  const auto buy = [this, uid, offer] {
    if (MissingResources::Pay({offer.price})) UnlockProductSlot(uid, offer.slots);
  };
  SlotExpansionDialog::ShowDialog(
      {.price = offer.price,
       .onConfirm = buy,
       .title = LanguageHelper::Text("notice"),
       .descText = isFactory
                       ? LanguageHelper::Text("Are_you_sure_about_buying_extra_space")
                       : LanguageHelper::Format("Are_you_sure_to_buy_additional",
                                                LanguageHelper::Text(ProductAnimator::GetPen(unitId).name)),
       .popupType = isFactory ? PopupType::Product : PopupType::Feed});
}

bool ProductModule::IsBuyingSlot(Uid uid) {
  // Searches the requests by event and building, so the name must stay the same as the one that
  // UnlockProductSlot sends.
  return Underway::Has("produce.slot.unlock", &ws::UnlockProductSlotReq::uniqueunitid, uid);
}

void ProductModule::UnlockProductSlot(Uid uid, int slots) {
  const int unitId = UnitIdOf(uid);
  WebsocketClient::SendEvent(
      "produce.slot.unlock",
      ws::UnlockProductSlotReq({.uniqueunitid = uid,
                                .slotid = slots,
                                .buildcnt = Run::Get<BuildDataManager>().GetCurrentBuildCount(unitId, uid)}));
  // A pen's slots go by their numbers, so the animal is there at once. A place in a queue needs its name.
  if (!BuildTimeManager::IsFactory(unitId)) GameManager::BuildTimeManager().AddSlot(uid, slots, 0);
}

void ProductModule::PushUnlockProductSlotResp(const ws::Resp& resp) {
  const auto sold = ReadPayload<ws::UnlockProductSlotResp>(resp);
  // Any error ends here, before a slot is added from the answer.
  if (resp.pushdata().errcode() != 0) return Toast("frequent_operation");
  // The place in a factory's queue enters the records here, with the name that the server has
  // given it.
  GameManager::BuildTimeManager().AddSlot(sold.uniqueunitid(), sold.slotid(), sold.productid());
}

// --- The buildings beside it ---

bool ProductModule::BuildIsComplete(Uid uid) {
  const BuiltConstructionData* unit = Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
  return unit && unit->buildState == BuildState::BuildComplete;
}

std::vector<Uid> ProductModule::GetFactoryList(int unitId) {
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unitId);
  std::vector<Uid> uids;
  // Going up level by level gives the order of unlocking, which the arrows of the window follow.
  for (int level = 1; level <= LevelInfo::GetMaxLevel(); ++level) {
    for (const int kind : LevelInfo::GetLevelBuildUnlockList(level)) {
      // A kind can be listed at several levels; accepting it only at its own keeps its buildings
      // from appearing twice. Fields, kinds with 3D animation and other building types are left
      // out.
      if (kind == kPlowland || ProductAnimator::Is3DAnim(kind) ||
          BuildingInfo::GetBuildLevelById(kind) != level ||
          BuildDataManager::GetBuildTypeByUnitId(kind) != type)
        continue;
      for (const BuiltConstructionData* unit : Run::Get<BuildDataManager>().GetUnits(kind)) {
        if (unit->buildState == BuildState::BuildComplete) uids.push_back(unit->uid);
      }
    }
  }
  return uids;
}

Uid ProductModule::GetNextUniqueId(Uid uid, int step) {
  const std::vector<Uid> uids = GetFactoryList(UnitIdOf(uid));
  const auto here = std::ranges::find(uids, uid);
  // A building that isn't in the list, such as an unfinished one, leads to the first of it, or to
  // itself if the list is empty.
  if (here == uids.end()) return uids.empty() ? uid : uids.front();
  // Signed, because step may be negative and an unsigned remainder would come out wrong. From the
  // first of 3, a step of -1 gives (0 - 1 + 3) % 3 = 2, the last.
  const int count = static_cast<int>(uids.size());
  return uids[size_t((here - uids.begin() + step % count + count) % count)];
}

// --- The market ---

void ProductModule::PushUserTradeBuy(const ws::Resp& resp) {
  constexpr int kRemoved = NetWorkErrorCode::BuyError, kTooMany = NetWorkErrorCode::ErrUnlock;
  const int error = resp.pushdata().errcode();
  // The trade module hears of failures too, so this stands before the returns.
  GameManager::TradeModule().OnBought(error);
  if (error == kRemoved || error == kTooMany)
    return Toast(error == kRemoved ? "product_purchased_removed" : "maximum_number_purchases_reached");
  if (error != 0) return Toast("frequent_operation");
  const auto bought = ReadPayload<ws::UserTradeBuyResp>(resp);
  // The server has counted the goods, hence the false: they are shown and divided, but not added
  // to the stash again.
  if (bought.item().itemcnt() > 0)
    NpAccelerateAddRes({{bought.item().itemid(), Low32(bought.item().itemcnt())}}, nullptr, false);
  EventTipMessage::ShowTipMessage(
      LanguageHelper::Format("purchase_success", GameManager::TradeModule().BuyCountText()));
}

}  // namespace game
