#include "server/features/Production.h"

#include "engine/core/Run.h"
#include "game/net/NetWorkErrorCode.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "server/Service.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Warehouse.h"

namespace server {
namespace {

using game::NetWorkErrorCode;
using game::ProductSlot;
using game::SlotStatus;
using game::UserProduct;

constexpr int kFarmland = 2105, kGem = 201;
constexpr int kSlots = 3;  // of a new building; a plot has one

const Content& Data() { return engine::Run::Get<Content>(); }

struct Production {
  std::map<int64_t, UserProduct> buildings;
  int64_t lastProduct = 0;
  FIELDS(buildings, lastProduct)
};

const game::ItemConfData& Item(int id) {
  const game::ItemConfData* item = Data().items.GetOrDefault(id);
  if (!item) throw Refusal{NetWorkErrorCode::ParamError, fmt::format("there is no item {}", id)};
  return *item;
}

game::ProductPace Pace() {
  return {.now = Now(),
          .timeOf = [](int itemId) { return Item(itemId).buildTime; },
          .finishes = [](const ProductSlot& slot) { return slot.finishTime; }};
}

bool IsFactory(int unit) {
  const game::BuildingConfData* kind = Data().buildings.GetOrDefault(unit);
  return kind && kind->buildingType == game::BuildingType::Factory;
}

UserProduct NewBuilding(Production& production, int64_t id, int unit) {
  UserProduct product{.uid = id, .slotCount = unit == kFarmland ? 1 : kSlots};
  for (int slot = 0; slot < product.slotCount; ++slot) {
    product.output.push_back({.slotId = slot, .productId = ++production.lastProduct});
    if (IsFactory(unit)) product.queue.push_back({.slotId = slot, .productId = ++production.lastProduct});
  }
  return product;
}

bool MakesThings(int unit) {
  const game::BuildingConfData* kind = Data().buildings.GetOrDefault(unit);
  return unit == kFarmland || (kind && !kind->productIdList.empty());
}

// Every building that makes things, brought up to now.
Production& Current(Player& player) {
  Production& production = player.Edit<Production>();
  for (const auto& [id, building] : player.Get<Island>().buildings) {
    if (MakesThings(building.unit) && !production.buildings.contains(id))
      production.buildings[id] = NewBuilding(production, id, building.unit);
  }
  const game::ProductPace pace = Pace();
  for (auto& [id, product] : production.buildings) product.Advance(pace);
  return production;
}

UserProduct& Product(Production& production, int64_t id) {
  const auto found = production.buildings.find(id);
  if (found == production.buildings.end())
    throw Refusal{NetWorkErrorCode::ParamError, fmt::format("building {} makes nothing", id)};
  return found->second;
}

void Make(Player& player, const ws::MultiMakeProductReq& request, ws::MultiMakeProductResp& reply) {
  Production& production = Current(player);
  for (const ws::MakeProductReq& make : request.list()) {
    const int unit = GetBuilding(player, make.uniqueunitid()).unit;
    UserProduct& product = Product(production, make.uniqueunitid());
    const game::ItemConfData& item = Item(make.itemid());
    const game::BuildingConfData* kind = Data().buildings.GetOrDefault(unit);
    const bool isMadeHere =
        kind && std::ranges::find(kind->productIdList, item.id) != kind->productIdList.end();
    if (!isMadeHere)
      throw Refusal{NetWorkErrorCode::ParamError, fmt::format("{} isn't made there", item.name)};
    const ProductSlot* slot =
        product.queue.empty() ? product.Make(make.slotid(), item.id, Pace()) : product.Queue(item.id, Pace());
    if (!slot) throw Refusal{NetWorkErrorCode::StateError, "no free slot"};
    PayItems(player, Sum(item.costList));

    ws::ProductInfoWithUniqueId& made = *reply.add_products();
    made.set_uniqueunitid(product.uid);
    made.mutable_productinfo()->set_productid(slot->productId);
    made.mutable_productinfo()->set_itemid(item.id);
    made.mutable_productinfo()->set_finishtime(slot->finishTime);
  }
}

// Null when it isn't done.
ProductSlot* Finished(UserProduct& product, const ws::CollectProductReq& collect) {
  ProductSlot* slot = product.InOutput(collect.productid());
  if (!slot && product.queue.empty()) slot = product.Number(collect.slotid());
  return slot && slot->state == SlotStatus::Complete ? slot : nullptr;
}

void Collect(Player& player, const ws::MultiCollectProductReq& request) {
  Production& production = Current(player);
  for (const ws::CollectProductReq& collect : request.list()) {
    UserProduct& product = Product(production, collect.uniqueunitid());
    ProductSlot* slot = Finished(product, collect);
    if (!slot) {
      // The game began it before its request was under way, and has it done a moment earlier.
      constexpr int kUnderWay = 2;
      game::ProductPace soon = Pace();
      soon.now += kUnderWay;
      product.Advance(soon);
      slot = Finished(product, collect);
    }
    if (!slot)
      throw Refusal{NetWorkErrorCode::StateError, fmt::format("nothing to collect in {}", product.uid)};
    ItemCounts gains = Sum(Item(slot->itemId).collectRewards);
    gains[slot->itemId] *= slot->multiple + 1;
    slot->Clear();
    StoreGoods(player, gains);
  }
}

void UnlockSlot(Player& player, const ws::UnlockProductSlotReq& request, ws::UnlockProductSlotResp& reply) {
  Production& production = Current(player);
  UserProduct& product = Product(production, request.uniqueunitid());
  const int unit = GetBuilding(player, product.uid).unit;
  int number = 0;
  for (const auto& [id, building] : player.Get<Island>().buildings)
    number += building.unit == unit && id <= product.uid;
  const int slots = product.slotCount + 1;
  constexpr int kLevel = 103;
  if (slots > Data().slots.GetSlotMaxCount(unit, number) ||
      CountItem(player, kLevel) < Data().slots.GetSlotLevel(unit, number, slots))
    throw Refusal{NetWorkErrorCode::ErrUnlock, "no more slots yet"};
  const ItemConf price = Data().slots.GetSlotCost(unit, number, slots);
  PayItems(player, {{price.id, price.num}});

  auto& added = product.queue.empty() ? product.output : product.queue;
  added.push_back({.slotId = static_cast<int>(added.size()), .productId = ++production.lastProduct});
  product.slotCount = slots;
  reply.set_uniqueunitid(product.uid);
  reply.set_slotid(slots);
  reply.set_productid(production.lastProduct);
  ws::UserProductInfo info;
  product.ToMessage(info);
  player.Push("game.product.info", info);
}

// Gems for the time that is left. See also TimePurchaseType.
void ExchangeTime(Player& player, const ws::ExchangeTimeReq& request) {
  enum { kProduct = 2, kConstruction, kPlot };
  const auto pay = [&](int64_t finish) {
    // The game has reckoned a moment ago.
    const int cost = Data().payment.exchangeConfig.GetTimeCost(double(finish - Now()));
    if (std::abs(cost - request.costitemnum()) > 1 && !request.isinguide())
      throw Refusal{NetWorkErrorCode::ParamError, fmt::format("that costs {} gems", cost)};
    PayItems(player, {{kGem, request.costitemnum()}});
  };
  if (request.exchangetype() == kProduct) {
    UserProduct& product = Product(Current(player), request.uniqueunitid());
    const ProductSlot* slot =
        request.orderid() != 0 ? product.InQueue(request.orderid()) : product.Number(request.slotid());
    if (!slot || slot->state != SlotStatus::InProduct)
      throw Refusal{NetWorkErrorCode::StateError, "nothing to speed up"};
    const int itemId = slot->itemId;
    pay(slot->finishTime);
    // A factory hands such a product over at once.
    const bool isQueued = request.orderid() != 0;
    product.Finish(slot->productId, Pace());
    if (isQueued) StoreGoods(player, Sum(Item(itemId).collectRewards));
  } else if (request.exchangetype() == kConstruction) {
    GetBuilding(player, request.uniqueunitid());
    Building& building = player.Edit<Island>().buildings[request.uniqueunitid()];
    pay(building.finish);
    building.finish = Now();
  } else if (request.exchangetype() == kPlot) {
    if (!player.Get<Island>().plots.contains(request.slotid()))
      throw Refusal{NetWorkErrorCode::StateError, "this plot isn't being cleared"};
    Plot& plot = player.Edit<Island>().plots[request.slotid()];
    pay(plot.finish);
    plot.finish = Now();
  } else {
    throw Refusal{NetWorkErrorCode::ParamError, "this can't be speeded up"};
  }
}

}  // namespace

game::UserProduct& EditProduct(Player& player, int64_t building) {
  return Product(Current(player), building);
}

void BeginProduction(Player& player, int64_t building) {
  if (!MakesThings(GetBuilding(player, building).unit)) return;
  ws::UserProductInfo info;
  Product(Current(player), building).ToMessage(info);
  player.Push("game.product.info", info);
}

void AddProduction(Player& player, ws::GetUserAssetResp& state) {
  for (const auto& [id, product] : Current(player).buildings) {
    if (player.Get<Island>().buildings.contains(id)) product.ToMessage(*state.add_productlist());
  }
}

void AddProductionFeature(Service& on) {
  on.Answer("produce.multi.make", Make);
  on.Answer("produce.multi.collect", Collect);
  on.Answer("produce.slot.unlock", UnlockSlot);
  on.Answer("resource.time.exchange", ExchangeTime);
}

}  // namespace server
