/*
 * Keeps what a player's fields, factories and workshops make, and answers the requests to start,
 * collect and speed up products and to buy slots. The requests about products begin with Current,
 * which adds records for new buildings and advances all of them to one moment, so that the slots
 * can be read as they stand now. Working then finds the building and Granted the slot, with a
 * little patience for a game whose clock runs ahead. Payment, rewards and deeds follow from that
 * slot. All ids of products come from one counter in the player's record, and whether a building
 * has queue slots decides if requests name a slot or a product.
 */
#include "server/features/Production.h"

#include "engine/core/Run.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ExpeditionWorkshops.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/content/Content.h"
#include "server/features/Decorations.h"
#include "server/features/Features.h"
#include "server/features/Guides.h"
#include "server/features/Island.h"
#include "server/features/Mastery.h"
#include "server/features/Pace.h"
#include "server/features/Raccoons.h"
#include "server/features/Rewards.h"
#include "server/features/Unlocks.h"
#include "server/features/Warehouse.h"

namespace server {
namespace {

using game::NetWorkErrorCode;
using game::ProductSlot;
using game::SlotStatus;
using game::UserProduct;

constexpr int kFarmland = game::kPlowland;
constexpr int kFirstSlots = 3;  // of a new building; a plot has one

struct Production {
  explicit Production(Owner owner = {}) : lastProduct(owner.FirstId()) {}

  // By the building's id, which the record repeats as its uid; both must change together, as in
  // TakeOverWorkshop.
  std::map<int64_t, UserProduct> buildings;
  // The last id given out. It is raised before each use and not lowered here, so no two slots get
  // the same one.
  int64_t lastProduct = 0;
  FIELDS(buildings, lastProduct)

  // What has left the sheets can't be collected, and mustn't lie in the way. Once the queue of a factory
  // could be longer than what it kept.
  void Loaded() {
    for (auto& [id, product] : buildings) {
      // Gives the output as many slots as the queue: with 5 in the queue and 3 in the output,
      // slots 3 and 4 are added, each with a fresh id. Without a queue, nothing is added.
      while (product.output.size() < product.queue.size())
        product.output.push_back({.slotId = int(product.output.size()), .productId = ++lastProduct});
      // A slot is cleared only if its id is missing from both sheets, since a slot may hold either
      // kind of id.
      for (auto* slots : {&product.output, &product.queue})
        for (ProductSlot& slot : *slots)
          if (!Data().items.GetOrDefault(slot.itemId) && !Data().buildings.GetOrDefault(slot.itemId))
            slot.Clear();
    }
  }
};

// Throws instead of giving null, so callers can use the result without a check, also for ids that
// come straight from a request.
const game::ItemConfData& Item(int id) {
  const game::ItemConfData* item = Data().items.GetOrDefault(id);
  if (!item) throw Refusal{NetWorkErrorCode::ParamError, fmt::format("there is no item {}", id)};
  return *item;
}

// These never get more slots either: UnlockSlot refuses them whatever the sheets say.
bool HasOneSlot(int unit) { return unit == kFarmland || unit == game::kDecorationFactory; }

// Decides whether a new building gets a queue beside its output. A kind that isn't in the sheets
// counts as no factory.
bool IsFactory(int unit) {
  const game::BuildingConfData* kind = Data().buildings.GetOrDefault(unit);
  return kind && (kind->buildingType == game::BuildingType::Factory ||
                  kind->buildingType == game::BuildingType::IsLandFactory);
}

UserProduct NewBuilding(Production& production, int64_t id, int unit) {
  UserProduct product{.uid = id, .slotCount = HasOneSlot(unit) ? 1 : kFirstSlots};
  // Output and queue draw their ids in turn. If the counter stands at 100, a factory with three
  // slots gets 101, 103 and 105 for the output and 102, 104 and 106 for the queue. Elsewhere the
  // queue stays empty, and later code takes that as the sign to go by slot number.
  for (int slot = 0; slot < product.slotCount; ++slot) {
    product.output.push_back({.slotId = slot, .productId = ++production.lastProduct});
    if (IsFactory(unit)) product.queue.push_back({.slotId = slot, .productId = ++production.lastProduct});
  }
  return product;
}

// A new player's first plots are ripe.
void GrowFirstCrop(const Building& building, UserProduct& product) {
  // The start layout is matched by cell. A building that stands elsewhere, or whose entry grows
  // nothing, keeps its empty slot.
  const std::vector<StartUnit>& units = Data().startUnits;
  const auto unit = std::ranges::find(units, game::GridUtil::GetPosStr(building.cell), &StartUnit::cell);
  if (unit == units.end() || !unit->grows) return;
  ProductSlot& slot = product.output.front();
  slot.itemId = unit->grows;
  slot.state = SlotStatus::Complete;
  slot.finishTime = Now();
}

// One-slot buildings count even if the sheets list no products for them; others need a list that
// isn't empty.
bool MakesThings(int unit) {
  const game::BuildingConfData* kind = Data().buildings.GetOrDefault(unit);
  return HasOneSlot(unit) || (kind && !kind->productIdList.empty());
}

// Workshops that aren't on the home island, such as the expedition's: each one's id, and which building it
// is.
std::map<int64_t, int> WorkshopsElsewhere(Player& player) {
  std::map<int64_t, int> all;
  // If two lists name the same id, the entry that came first stays, because merge doesn't
  // overwrite.
  for (const auto list : player.realm.Shared<Hooks>().workshops) all.merge(list(player));
  return all;
}

// Refuses when the player has no such building.
int UnitOf(Player& player, int64_t id) {
  if (player.Get<Island>().buildings.contains(id)) return GetBuilding(player, id).unit;
  const std::map<int64_t, int> elsewhere = WorkshopsElsewhere(player);
  const auto workshop = elsewhere.find(id);
  // An id that is in neither place goes to GetBuilding just for its refusal.
  return workshop == elsewhere.end() ? GetBuilding(player, id).unit : workshop->second;
}

// What lies in a workshop of the expedition, and the places that were bought, stay the player's when the next
// run leads to another island, where it has another id.
UserProduct TakeOverWorkshop(Production& production, int64_t id, int unit) {
  // A workshop is recognised by its place, which two ids from different runs have in common.
  const auto former = std::ranges::find_if(production.buildings, [id](const auto& entry) {
    return game::PlaceOfWorkshop(entry.first) == game::PlaceOfWorkshop(id);
  });
  if (former == production.buildings.end()) return NewBuilding(production, id, unit);
  // Takes the record out of the map, so that the old id is gone when Current files it under the
  // new one. Slots, contents and product ids come along unchanged.
  UserProduct product = production.buildings.extract(former).mapped();
  product.uid = id;
  return product;
}

// Every building that makes things, brought up to now.
Production& Current(Player& player, Moment time = Now()) {
  Production& production = player.Edit<Production>();
  // Must be read before the loop fills the map. Only a player without any record gets ripe plots;
  // a plot added later starts empty.
  const bool isNew = production.buildings.empty();
  // Adds what is missing but removes nothing: the record of a building that has left the island
  // stays, and AddProduction has to skip it.
  for (const auto& [id, building] : player.Get<Island>().buildings) {
    if (!MakesThings(building.unit) || production.buildings.contains(id)) continue;
    production.buildings[id] = NewBuilding(production, id, building.unit);
    if (isNew) GrowFirstCrop(building, production.buildings[id]);
  }
  // The right side of the assignment runs first, so the search in TakeOverWorkshop can't find an
  // empty entry just made under the new id.
  for (const auto& [id, unit] : WorkshopsElsewhere(player))
    if (!production.buildings.contains(id)) production.buildings[id] = TakeOverWorkshop(production, id, unit);
  // One pace serves all buildings, so they are advanced to the same moment.
  const game::ProductPace pace = PaceOf(player).At(time);
  for (auto& [id, product] : production.buildings) product.Advance(pace);
  return production;
}

UserProduct& Product(Production& production, int64_t id) {
  // The reference stays valid while other buildings are added, as a std::map doesn't move its
  // entries.
  const auto found = production.buildings.find(id);
  if (found == production.buildings.end())
    throw Refusal{NetWorkErrorCode::ParamError, fmt::format("building {} makes nothing", id)};
  return found->second;
}

// The same for a building that stands on the island and is finished.
UserProduct& Working(Player& player, Production& production, int64_t id) {
  const auto& buildings = player.Get<Island>().buildings;
  // UnitOf comes first because it refuses an id the player doesn't have. A workshop elsewhere
  // isn't among the island's buildings, so its state isn't asked for.
  if (UnitOf(player, id) && buildings.contains(id) &&
      buildings.at(id).state != game::BuildState::BuildComplete)
    throw Refusal{NetWorkErrorCode::StateError, fmt::format("building {} isn't finished", id)};
  return Product(production, id);
}

// The slot that `find` gives, now or as the game sees it already. Refuses when there is none.
template <class Find>
auto& Granted(UserProduct& product, const game::ProductPace& pace, std::string_view refusal, Find find) {
  // May call `find` twice, so a `find` that changes the product must change nothing when it
  // returns null. Were kUnderWay 5 seconds, a product due in 3 would be missed by the first call
  // and found complete by the second. Its finish time then still lies ahead, which SpeedUpProduct
  // relies on.
  auto* slot = find();
  if (!slot) {
    game::ProductPace soon = pace;
    soon.now += kUnderWay;
    product.Advance(soon);
    product.Advance(pace);  // what waits for room counts from now, not from then
    slot = find();
  }
  if (!slot) throw Refusal{NetWorkErrorCode::StateError, fmt::format("{} in {}", refusal, product.uid)};
  return *slot;
}

void Make(Player& player, const ws::MultiMakeProductReq& request, ws::MultiMakeProductResp& reply) {
  Production& production = Current(player);
  // Taken once, so that all entries of the request are reckoned from the same moment.
  const game::ProductPace pace = PaceOf(player).At(Now());
  for (const ws::MakeProductReq& make : request.list()) {
    UserProduct& product = Working(player, production, make.uniqueunitid());
    // Decorations have rules and costs of their own, and add no product to the reply.
    if (UnitOf(player, product.uid) == game::kDecorationFactory) {
      BeginDecoration(player, product, make.itemid());
      continue;
    }
    const game::ItemConfData& item = Item(make.itemid());
    // The building's own list decides what it can make, whatever the request asks for. A kind
    // without a sheet entry is refused too.
    const game::BuildingConfData* kind = Data().buildings.GetOrDefault(UnitOf(player, product.uid));
    if (!kind || std::ranges::count(kind->productIdList, item.id) == 0)
      throw Refusal{NetWorkErrorCode::ParamError, fmt::format("{} isn't made there", item.name)};
    if (!Knows(player, item.id))
      throw Refusal{NetWorkErrorCode::ErrUnlock, fmt::format("{} needs a higher level", item.name)};
    // An empty queue here means that the building has no queue slots, not that it is idle: a
    // factory at rest still has them. So fields go by slot number and factories by product id.
    const ProductSlot& slot = Granted(product, pace, "no free slot", [&] {
      return product.queue.empty() ? product.Make(make.slotid(), item.id, pace)
                                   : product.Queue(item.id, pace, make.productid());
    });
    PayItems(player, Sum(item.costList));
    // Looked up again because the slot above is held as const. The bonus is drawn now and kept
    // with the slot, so it is settled long before CollectProducts pays it out. If the lookup finds
    // nothing, the slot keeps the multiple it has.
    if (ProductSlot* begun =
            product.queue.empty() ? product.Number(slot.slotId) : product.InQueue(slot.productId))
      begun->multiple = DrawBonusYield(player, item, kind->id == kFarmland);
    Did(player, {kind->id == kFarmland ? Verb::Sowed : Verb::Made, item.id, 1, kind->id});

    ws::ProductInfoWithUniqueId& made = *reply.add_products();
    made.set_uniqueunitid(product.uid);
    made.mutable_productinfo()->set_productid(slot.productId);
    made.mutable_productinfo()->set_itemid(item.id);
    made.mutable_productinfo()->set_finishtime(slot.finishTime);
    made.mutable_productinfo()->set_multiple(slot.multiple);
  }
}

void TellCollected(Player& player, const UserProduct& product, int item, const ItemCounts& gains) {
  const int unit = UnitOf(player, product.uid);
  // A fish farm yields something else than what it makes.
  const int pieces = gains.contains(item) ? gains.at(item) : 0;
  // Counts at least one piece. Where the yield lacks the item itself, the multiplication in
  // CollectProducts has entered it with 0, and the collecting should still count as a deed.
  Did(player, {unit == kFarmland ? Verb::Harvested : Verb::Collected, item, std::max(pieces, 1), unit});
}

// What one run of it brings that player.
ItemCounts YieldOf(Player& player, int item) { return Sum(WorthFor(player, Item(item).collectRewards)); }

void CollectProducts(Player& player, const ws::MultiCollectProductReq& request) {
  Production& production = Current(player);
  const game::ProductPace pace = PaceOf(player).At(Now());
  for (const ws::CollectProductReq& collect : request.list()) {
    UserProduct& product = Working(player, production, collect.uniqueunitid());
    ProductSlot& slot = Granted(product, pace, "nothing to collect", [&] {
      ProductSlot* named =
          product.queue.empty() ? product.Number(collect.slotid()) : product.InOutput(collect.productid());
      // A theft that succeeds sets a ripe crop back to growing (DelayCrop), while the harvest may
      // already be on its way. WasRipeJustNow lets it through for 10 seconds: after a theft that
      // ended at 1000, until 1010. The check of the item keeps an empty slot from passing.
      const bool isRipe = named && (named->state == SlotStatus::Complete ||
                                    (named->itemId != 0 && WasRipeJustNow(player, named->productId)));
      return isRipe ? named : nullptr;
    });
    if (UnitOf(player, product.uid) == game::kDecorationFactory) {
      // Copied because the slot is cleared before the decoration is handed over.
      const int decoration = slot.itemId;
      slot.Clear();
      CollectDecoration(player, decoration);
      continue;
    }
    ItemCounts gains = YieldOf(player, slot.itemId);
    // The multiple counts the extra helpings: 0 leaves the yield as it is, and 1 turns 2 pieces
    // into 4. Other rewards in the yield aren't multiplied.
    gains[slot.itemId] *= slot.multiple + 1;
    // Has to come before Clear, since the item's id is read from the slot.
    TellCollected(player, product, slot.itemId, gains);
    slot.Clear();
    StoreGoods(player, gains);
  }
}

// How many places that building may have.
int MostPlaces(Player& player, int unit, int number) {
  return Data().slots.GetSlotMaxCount(unit, number) + PaceOf(player).ExtraSlots(unit);
}

// Of the player's buildings of the same kind, which one that is.
int NumberOf(Player& player, int64_t id, int unit) {
  // Counts by rising id, from 1: of ids 5, 9 and 12 of one kind, 9 is number 2. Limits and prices
  // of slots depend on this number.
  return int(std::ranges::count_if(player.Get<Island>().buildings, [&](const auto& entry) {
    return entry.second.unit == unit && entry.first <= id;
  }));
}

void UnlockSlot(Player& player, const ws::UnlockProductSlotReq& request, ws::UnlockProductSlotResp& reply) {
  Production& production = Current(player);
  UserProduct& product = Working(player, production, request.uniqueunitid());
  const int unit = UnitOf(player, product.uid), number = NumberOf(player, product.uid, unit);
  // Places for sale are counted from 1, though slotId starts at 0: a building with 3 slots sells
  // number 4.
  const int slots = product.slotCount + 1;
  // The player has agreed to the price of that slot, not of the one after it.
  if (request.slotid() != slots || HasOneSlot(unit))
    throw Refusal{NetWorkErrorCode::ParamError, fmt::format("slot {} isn't for sale", request.slotid())};
  // Both must hold: the limit for this building, with the extra slots of the player's pace, and
  // the level the sheets ask for this slot.
  if (slots > MostPlaces(player, unit, number) ||
      CountItem(player, game::kLevelKey) < Data().slots.GetSlotLevel(unit, number, slots))
    throw Refusal{NetWorkErrorCode::ErrUnlock, "no more slots yet"};
  const ItemConf price = Data().slots.GetSlotCost(unit, number, slots);
  PayItems(player, {{price.id, price.num}});

  // Reserves two ids, as a factory's place takes one for the output and one for the queue. From
  // 106 the counter goes to 108, and 108 is what AddPlace and the reply get.
  product.AddPlace(production.lastProduct += 2);
  reply.set_uniqueunitid(product.uid);
  reply.set_slotid(slots);
  reply.set_productid(production.lastProduct);
}

// --- Gems for the time that is left ---

int PriceOfTime(Player& player, int64_t seconds) {
  constexpr int kFreeSeconds = 30;
  // Up to 30 seconds are free, but only above that level, not at it; 31 seconds have a price. A
  // time that is already over counts as short too.
  const bool isFree =
      seconds <= kFreeSeconds && CountItem(player, game::kLevelKey) > Data().activities.GetProduceBuffLevel();
  return isFree ? 0 : Data().payment.exchangeConfig.GetTimeCost(double(seconds));
}

void SpeedUpProduct(Player& player, const ws::ExchangeTimeReq& request) {
  UserProduct& product = Working(player, Current(player), request.uniqueunitid());
  const bool isFactory = !product.queue.empty();
  const game::ProductPace pace = PaceOf(player).At(Now());
  // A copy, not a reference: Finish changes the slots, and the item is still needed for the
  // rewards afterwards.
  const ProductSlot slot = Granted(product, pace, "nothing to speed up", [&]() -> const ProductSlot* {
    // In a factory only the head of the queue can be speeded up, and its id must be the one the
    // player meant. Otherwise they would pay for the next product once the first was done.
    const ProductSlot* named = isFactory ? product.Head() : product.Number(request.slotid());
    const bool isMeant = named && (!isFactory || named->productId == request.orderid());
    if (isMeant && named->state == SlotStatus::InProduct) return named;
    // What was being made then may be done by now.
    const ProductSlot* done = isFactory ? product.InOutput(request.orderid()) : nullptr;
    // Accepts only what Granted's look ahead has completed, whose finish still lies in the future.
    // What was really done earlier isn't sold.
    return done && done->finishTime > pace.now ? done : nullptr;
  });
  // A completed slot carries its own finish; for one still in the making, the pace works it out.
  PayForTime(player, slot.state == SlotStatus::Complete ? slot.finishTime : pace.finishes(slot), request);
  product.Finish(slot.productId, pace);
  // A factory hands such a product over at once, however full the warehouse is.
  if (!isFactory) return;
  const ItemCounts gains = YieldOf(player, slot.itemId);
  GiveItems(player, gains);
  TellCollected(player, product, slot.itemId, gains);
}

// See also TimePurchaseType.
void ExchangeTime(Player& player, const ws::ExchangeTimeReq& request) {
  // These numbers arrive in the request, so their order matters: construction is 3 and a plot 4.
  enum { kProduct = 2, kConstruction, kPlot };
  if (request.exchangetype() == kProduct) {
    SpeedUpProduct(player, request);
  } else if (request.exchangetype() == kConstruction) {
    PayForTime(player, FinishOf(player, GetBuilding(player, request.uniqueunitid())), request);
    player.Edit<Island>().buildings[request.uniqueunitid()].finish = Now();
  } else if (request.exchangetype() == kPlot) {
    // Checked first, because the operator[] below would create a plot that isn't there.
    if (!player.Get<Island>().plots.contains(request.slotid()))
      throw Refusal{NetWorkErrorCode::StateError, "this plot isn't being cleared"};
    // A reference, so the payment must read the old finish before it is overwritten.
    Moment& finish = player.Edit<Island>().plots[request.slotid()].finish;
    PayForTime(player, finish, request);
    finish = Now();
  } else if (const auto& others = player.realm.Shared<Hooks>().speedUps;
             others.contains(request.exchangetype())) {
    others.at(request.exchangetype())(player, request);
  } else {
    throw Refusal{NetWorkErrorCode::ParamError, "this can't be speeded up"};
  }
  // Reached only when no branch has refused, so a deed stands for time that was really bought.
  Did(player, {Verb::SpedUp, request.exchangetype()});
}

}  // namespace

game::UserProduct& EditProduct(Player& player, int64_t building) {
  return Product(Current(player), building);
}

// The game has reckoned a moment ago, and from a start of its own. Whoever had at once what they pressed for
// pays what stood on the button: gems that come back later would only puzzle them.
void PayForTime(Player& player, int64_t finish, int gems) {
  // Checks against the price for kUnderWay less than what is left, but names the full price in the
  // refusal. What is charged is the offer itself, even if the price has dropped since.
  if (gems < PriceOfTime(player, finish - Now() - kUnderWay))
    throw Refusal{NetWorkErrorCode::ParamError,
                  fmt::format("that costs {} gems", PriceOfTime(player, finish - Now()))};
  PayItems(player, {{game::kDiamondKey, gems}});
}

void PayForTime(Player& player, int64_t finish, const ws::ExchangeTimeReq& request) {
  constexpr int kLongestLesson = 4 * 3600;  // a pie of the first bakery
  // TakeLesson comes last, so it isn't called unless the request is from a guide, offers 0 or 1
  // gem and has at most four hours to go.
  const bool isLesson = request.isinguide() && (request.costitemnum() == 0 || request.costitemnum() == 1) &&
                        finish - Now() <= kLongestLesson && TakeLesson(player);
  // Without a lesson, the offer has to meet the ordinary price.
  if (!isLesson) return PayForTime(player, finish, request.costitemnum());
  PayItems(player, {{game::kDiamondKey, request.costitemnum()}});
}

std::map<int64_t, UserProduct>& EditProducts(Player& player, Moment time) {
  return Current(player, time).buildings;
}

// Advances everything at the old pace, so that the time already passed isn't reckoned at the new
// one. It has to run before the change takes effect.
void BeforePaceChanges(Player& player) { Current(player); }

void BeginProduction(Player& player, int64_t building) {
  if (!MakesThings(GetBuilding(player, building).unit)) return;
  ws::UserProductInfo info;
  // Current creates the record of a building that has just been added, so Product finds it here.
  Product(Current(player), building).ToMessage(info);
  player.Push("game.product.info", info);
}

void AddPlaces(Player& player, int unit, int more) {
  Production& production = Current(player);
  for (const auto& [id, building] : player.Get<Island>().buildings) {
    if (building.unit != unit) continue;
    // Refuses if the kind makes nothing, so the unit must be one that does.
    UserProduct& product = Product(production, id);
    // With a limit of 6 and 2 more, a building with 7 slots gets one and a building with 8 is
    // passed over. Each building gets at most one place per call.
    if (product.slotCount >= Data().slots.GetSlotMaxCount(unit, NumberOf(player, id, unit)) + more) continue;
    product.AddPlace(production.lastProduct += 2);
    BeginProduction(player, id);
  }
}

void AddProduction(Player& player, ws::GetUserAssetResp& state) {
  const std::map<int64_t, int> elsewhere = WorkshopsElsewhere(player);
  for (const auto& [id, product] : Current(player).buildings) {
    // Leaves out records whose building or workshop is no longer there; the game would have
    // nowhere to show them.
    if (player.Get<Island>().buildings.contains(id) || elsewhere.contains(id))
      product.ToMessage(*state.add_productlist());
  }
}

FEATURE(Production) {
  // Sends one push for each building, while the snapshot gathers them in a single message. Both
  // bring production up to now first.
  on.PartOfState([](Player& player) {
    for (const auto& [id, product] : Current(player).buildings) {
      ws::UserProductInfo info;
      product.ToMessage(info);
      player.Push("game.product.info", info);
    }
  });
  game.Answer("produce.multi.make", Make);
  game.Answer("produce.multi.collect", CollectProducts);
  game.Answer("produce.slot.unlock", UnlockSlot);
  game.Answer("resource.time.exchange", ExchangeTime);
  on.Snapshot(AddProduction);
}

}  // namespace server
