/*
 * Keeps the props that guard plots: own_ for the player's island, visited_ for the one being
 * visited. What the server says arrives as mounts by plot; props that are known get refreshed, and
 * plots without any are loaded over several frames, or wait in toLoad_ until the main scene is
 * there. A prop that the player places stands at once and is noted in unsent_, until
 * SendPlaceEvent books the cost and sends the batch. ModuleUpdate ends props whose time or defence
 * has run out.
 */
#include "game/social/PropItemModule.h"

#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/PropItem.h"

namespace game {
namespace {

constexpr int kMount = 5;  // as the server knows it

// Both must hold: a prop with no defence left is over even if its time isn't, and one whose end
// time equals the present is over too.
bool IsAwake(const ws::PropsInfo& info) {
  return info.leftdefense() >= 1 && info.endtime() > DateUtil::NewDate();
}

template <class Messages>
PropItemModule::Mounts ToMounts(const Messages& messages) {
  // Copied out of the message, so the result can outlast it in toLoad_ or in a coroutine.
  PropItemModule::Mounts mounts;
  for (const auto& [plot, mount] : messages) mounts[plot] = mount;
  return mounts;
}

}  // namespace

void PropItemModule::Init() {
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { InitCropStealDefenseData(state); });
}

void PropItemModule::ModuleUpdate() {
  const int64_t now = DateUtil::NewDate();
  // The exchange stores the new time and returns the last one, so frames with the same clock value
  // do the check just once.
  if (std::exchange(checkedAt_, now) == now) return;
  std::vector<Ref<PropItem>> ended;
  for (const auto& [plot, props] : own_) {
    for (const Ref<PropItem>& prop : props)
      if (prop && !IsAwake(prop->GetPropsInfo())) ended.push_back(prop);
  }
  // Called only after the loops, because a prop that ends may leave own_, which would break the
  // iteration over it.
  for (const Ref<PropItem>& prop : ended) prop->Invalid();
}

// --- The server's word ---

void PropItemModule::InitCropStealDefenseData(const ws::GetUserAssetResp& state) {
  const Mounts mounts = ToMounts(state.unitmount());
  // Before the scene stands there are no plots to put props on. A later state replaces this one,
  // and LoadAllCropStealProp takes what is there in the end.
  if (!Run::Get<Situation>().isMainSceneLoaded) return void(toLoad_ = mounts);
  toLoad_.clear();  // these are newer
  // A plot with a prop in unsent_ counts as known although the server doesn't list it yet.
  // Otherwise a prop that was just placed would be removed by the next state.
  const auto isKnown = [&](Uid plot) {
    return mounts.contains(plot) || std::ranges::count(unsent_, uint64_t(plot), &ws::OperateUnitList::id) > 0;
  };
  // Gathered first, since RemovePropItem erases from own_.
  std::vector<Ref<PropItem>> gone;
  for (const auto& [plot, props] : own_)
    if (!isKnown(plot)) gone.insert(gone.end(), props.begin(), props.end());
  for (const Ref<PropItem>& prop : gone)
    if (prop) RemovePropItem(prop->Plot(), *prop);
  RefreshDefenseInfo(mounts);
}

void PropItemModule::OnGameStealDefenseChange(const ws::MultiOperateUnitResp& message) {
  RefreshDefenseInfo(ToMounts(message.unitmountlist()));
}

// Takes nothing away for plots that the mounts lack; InitCropStealDefenseData does that
// beforehand, when it has the full state.
void PropItemModule::RefreshDefenseInfo(const Mounts& mounts) {
  Mounts missing;
  for (const auto& [plot, mount] : mounts) {
    const auto shown = own_.find(plot);
    if (shown == own_.end()) {
      missing[plot] = mount;
      continue;
    }
    const std::vector<Ref<PropItem>> props = shown->second;  // who is over leaves the other list
    for (const ws::PropsInfo& info : mount.propslist()) {
      const auto prop = std::ranges::find_if(props, [&](const Ref<PropItem>& known) {
        return known && known->GetPropsInfo().propsid() == info.propsid();
      });
      if (prop != props.end()) (*prop)->RefreshData(info);
    }
  }
  if (!missing.empty()) Forget(LoadOwn(std::move(missing), session_.Token()));
}

Task<> PropItemModule::LoadAllCropStealProp(std::stop_token stop) {
  // The exchange leaves toLoad_ empty, so a second call loads nothing twice.
  return LoadOwn(std::exchange(toLoad_, {}), stop);
}

// The mounts come by value because the coroutine runs on over later frames, when the caller's map
// may be gone.
Task<> PropItemModule::LoadOwn(Mounts mounts, std::stop_token stop) {
  constexpr int kPerFrame = 10;
  int count = 0;
  for (const auto& [uid, mount] : mounts) {
    const Construction* plot = Run::Get<BuildDataManager>().GetConstruction(uid);
    // Asked for each plot just before loading: AddPropItem or another load may have filled it
    // while this one waited for a frame.
    if (!plot || own_.contains(uid)) continue;
    if (auto props = Load(uid, mount, *plot->object); !props.empty()) own_[uid] = std::move(props);
    // Only plots that got past the check are counted. With 25 of them it pauses after the 10th and
    // the 20th.
    if (++count % kPerFrame == 0) co_await NextFrame(stop);
  }
}

Task<> PropItemModule::LoadCropStealProp(const ws::GetFriendAssetResp& island, PlotsByUid plots,
                                         std::stop_token stop) {
  visited_.clear();
  // Copied before the first wait, so the coroutine doesn't need the message afterwards.
  const Mounts mounts = ToMounts(island.unitmount());
  for (const auto& [uid, mount] : mounts) {
    const auto plot = plots.find(uid);
    if (plot == plots.end() || !plot->second) continue;
    visited_[uid] = Load(uid, mount, *plot->second);
    // Hidden until TriggerPropItem picks one.
    for (const Ref<PropItem>& prop : visited_[uid]) prop->object->SetActive(false);
    co_await NextFrame(stop);
  }
}

std::vector<Ref<PropItem>> PropItemModule::Load(Uid uid, const ws::UnitMount& mount, Object& plot) {
  std::vector<Ref<PropItem>> props;
  for (const ws::PropsInfo& info : mount.propslist()) {
    PropItem* prop = IsAwake(info) ? PropItem::InstantiatePropItem(info.propsid(), plot) : nullptr;
    if (!prop) continue;
    // This link is what marks the soil as guarded for IsPropItemBuildVerifySoil. With several
    // props on one soil, it points to the last.
    if (auto* soil = plot.Get<Soil>()) soil->propItem = prop;
    prop->Init(uid, info);
    props.emplace_back(prop);
  }
  return props;
}

// --- Props ---

void PropItemModule::AddPropItem(Soil& plot, const ws::PropsInfo& info) {
  PropItem* prop = PropItem::InstantiatePropItem(info.propsid(), *plot.object);
  // Nothing has been changed yet, so a prop that can't be made leaves neither a link nor an unsent
  // entry.
  if (!prop) return;
  plot.propItem = prop;
  own_[plot.GetUid()].emplace_back(prop);
  prop->Init(plot.GetUid(), info);
  unsent_.push_back(ws::OperateUnitList({.id = uint64_t(plot.GetUid()),
                                         .optype = kMount,
                                         .unitid = plot.object->Get<Craftable>()->unitId,
                                         .mountid = info.propsid()}));
}

// The stock still holds those that were taken from it, so that only the others are bought.
void PropItemModule::SendPlaceEvent() {
  if (unsent_.empty()) return;
  // Emptied before the calls below, so another call in between finds nothing to send again.
  const std::vector<ws::OperateUnitList> operations = std::exchange(unsent_, {});
  // A batch has to be of one kind of prop, as the first entry's id stands for all of them in the
  // stock.
  const int prop = operations.front().mountid();
  NewPlayerData& player = GameManager::PlayerData();
  GameManager::BuildDataModule().PropItemExchangeResource(operations);
  // With 3 placed and 2 in stock, min(2, 3) takes 2, and the stock never goes below zero. It comes
  // after the exchange, which has to see the stock untouched.
  player.SubItem(prop, std::min(player.GetItemNum(prop), int(operations.size())));
  GameManager::BuildDataModule().SendMultiOperateUnitResp(operations);
}

void PropItemModule::RemovePropItem(Uid plot, PropItem& prop) {
  const auto isIt = [&](const Ref<PropItem>& other) { return !other || other.Get() == &prop; };
  for (Props* all : {&own_, &visited_}) {
    const auto found = all->find(plot);
    if (found == all->end()) continue;
    std::erase_if(found->second, isIt);
    // A plot without props must lose its entry, or RefreshDefenseInfo would take it for a loaded
    // one and never load its next prop.
    if (found->second.empty()) all->erase(found);
  }
  prop.object->Destroy();
}

void PropItemModule::TriggerPropItem(int64_t productId, int propId) {
  const auto makesIt = [productId](const ws::UserProductInfo& product) {
    const auto isIt = [productId](const ws::ProductInfo& info) { return info.productid() == productId; };
    return std::ranges::any_of(product.productqueue(), isIt) ||
           std::ranges::any_of(product.productinfo(), isIt);
  };
  const auto& products = GameManager::VisitHomeModule().PersonAsset().productlist();
  const auto product = std::ranges::find_if(products, makesIt);
  // The product only leads to its plot: uniqueunitid is the key in visited_. Without such a
  // product, or without props loaded there, nothing happens.
  if (product == products.end() || !visited_.contains(product->uniqueunitid())) return;
  for (const Ref<PropItem>& prop : visited_.at(product->uniqueunitid()))
    if (prop && prop->GetPropsInfo().propsid() == propId) return prop->TriggerPropItem();
}

int PropItemModule::Left(int buffId) const {
  // Placed props stay in the stock until SendPlaceEvent, so they are taken off here: 3 in stock
  // with 2 unsent leaves 1. With 5 unsent it's 0, not -2.
  return std::max(0, GameManager::PlayerData().GetItemNum(buffId) - int(unsent_.size()));
}

bool PropItemModule::IsPropItemBuildVerifyResources(int buffId) const {
  const std::vector<ItemConf>& cost = Prices::GetPropItemCost(buffId);
  // An empty cost means that the prop can't be bought, not that it's free; then only the stock
  // counts.
  return Left(buffId) > 0 || (!cost.empty() && GameManager::PlayerData().CheckItemsIsEnough(cost));
}

Soil* PropItemModule::IsPropItemBuildVerifySoil() {
  const auto& plots = Soil::GetSoils();
  const auto free = std::ranges::find_if(plots, [](const Soil* plot) { return !plot->propItem; });
  return free == plots.end() ? nullptr : *free;
}

void PropItemModule::ShowPropBubble(bool show) const {
  for (const auto& [plot, props] : own_) {
    for (const Ref<PropItem>& prop : props)
      if (prop) show ? prop->ShowBubble() : prop->HideBubble();
  }
}

}  // namespace game
