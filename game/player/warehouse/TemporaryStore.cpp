/*
 * Keeps one record for each item: how many are in the store, how many are picked, and when the
 * next one rots. Picking shifts units between the two counts, while the server's messages set
 * their sum. The update turns overdue units into the rotten item, one of a kind at a time. Changes
 * of the total end in Changed, apart from AddTemporarilyItems; it drops empty records, renews the
 * bubble and tells the open windows.
 */
#include "game/player/warehouse/TemporaryStore.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/TmpStashConfig.h"
#include "game/map/BuildDataManager.h"
#include "game/player/CommonItems.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/player/warehouse/SthshDialogRefreshUiEvent.h"
#include "game/protocol/game/common.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

namespace {

constexpr int kRotTipTime = 1800;  // seconds before something rots, from which on the player is told

}  // namespace

const TemporaryStore::Goods& TemporaryStore::Find(int itemId) const {
  // Stands in for items without a record, so that asking for a count or deadline doesn't create
  // one.
  static const Goods none;
  const auto found = goods_.find(itemId);
  return found == goods_.end() ? none : found->second;
}
// The member pointer chooses which count is listed, stored or picked. Kinds with none of it are
// left out, and the rest come in the order of their ids.
std::vector<ItemConf> TemporaryStore::List(int Goods::*num) const {
  std::vector<ItemConf> items;
  for (const auto& [id, goods] : goods_) {
    if (goods.*num > 0) items.push_back({id, goods.*num});
  }
  return items;
}

int TemporaryStore::GetTemporarilyItemNum(int itemId) const { return Find(itemId).num; }
int TemporaryStore::GetTemporarilyAllItemNum() const {
  int sum = 0;
  for (const auto& [id, goods] : goods_) sum += goods.num;
  return sum;
}
int TemporaryStore::GetTemporarilyAllItemNumNoPor() const {
  return GetTemporarilyAllItemNum() - GetTemporarilyItemNum(kRotItemKey);
}
std::vector<ItemConf> TemporaryStore::GetTemporarilyProductList() const { return List(&Goods::num); }
int64_t TemporaryStore::GetRotDeadline(int itemId) const { return Find(itemId).rotsAt; }

int TemporaryStore::GetRotTimeById(int itemId) const {
  if (itemId == kRotItemKey) return 0;
  return GameManager::ConfigModule().newConfigTable.tmpStashConfigData->tmpStoreConfig.RotTime(
      ItemInfo::GetItemTypeById(itemId), GetTemporarilyItemNum(itemId));
}

void TemporaryStore::AddTemporarilyItems(const std::vector<ItemConf>& items) {
  for (const ItemConf& item : items) {
    Goods& goods = goods_[item.id];
    goods.num += item.num;
    // The count is raised first because GetRotTimeById reads it. A kind that already has a
    // deadline keeps it, so new goods don't put off the next loss.
    const int rotTime = goods.rotsAt ? 0 : GetRotTimeById(item.id);
    if (rotTime) goods.rotsAt = DateUtil::NewDate() + rotTime;
  }
}
bool TemporaryStore::RemoveTemporarilyItem(ItemConf item) {
  if (GetTemporarilyItemNum(item.id) < item.num) return false;
  goods_[item.id].num -= item.num;
  Changed();
  return true;
}

// The sum of both counts stays the same, so the record and its deadline remain. No event is
// published; the caller redraws.
bool TemporaryStore::Pick(int itemId) {
  if (GetTemporarilyItemNum(itemId) < 1) return false;
  --goods_[itemId].num;
  ++goods_[itemId].picked;
  return true;
}
bool TemporaryStore::PutBack(int itemId) {
  if (GetTemporarilyCacheStashNum(itemId) < 1) return false;
  --goods_[itemId].picked;
  ++goods_[itemId].num;
  return true;
}
void TemporaryStore::PutAllBack() {
  // Adds and resets in one step: 3 stored and 2 picked become 5 and 0.
  for (auto& [id, goods] : goods_) goods.num += std::exchange(goods.picked, 0);
  Changed();
}
int TemporaryStore::GetTemporarilyCacheStashNum(int itemId) const { return Find(itemId).picked; }
std::vector<ItemConf> TemporaryStore::GetCacheTemporarilyProductList() const { return List(&Goods::picked); }
void TemporaryStore::ClearTemporarilyCacheStashDataDic() {
  for (auto& [id, goods] : goods_) goods.picked = 0;
  Changed();
}

void TemporaryStore::SetTmpData(const Repeated<ws::CommonItemInfo>& all) {
  auto before = std::exchange(goods_, {});
  // The list is complete, so kinds missing from it vanish. Only the picked counts are carried
  // over; SetTmpDataChang fills in the rest and needs them to split the server's count.
  for (const ws::CommonItemInfo& item : all) goods_[item.itemid()].picked = before[item.itemid()].picked;
  SetTmpDataChang(all);
}
void TemporaryStore::SetTmpDataChang(const Repeated<ws::CommonItemInfo>& changes) {
  for (const ws::CommonItemInfo& change : changes) {
    // The server counts what is picked as well: it hasn't left yet.
    Goods& goods = goods_[change.itemid()];
    // With 2 picked, a count of 5 leaves 3 in the store; a count of 1 cuts the picked ones to 1
    // and leaves 0. Counts below 0 are taken as 0.
    goods.picked = std::min(goods.picked, std::max(change.itemcnt(), 0));
    goods.num = std::max(change.itemcnt(), 0) - goods.picked;
    goods.rotsAt = change.expiretime();
  }
  Changed();
}

void TemporaryStore::TemporarilyUpdate() {
  const int64_t now = DateUtil::NewDate();
  int rotted = 0;
  for (auto& [id, goods] : goods_) {
    if (goods.rotsAt == 0 || goods.rotsAt > now || id == kRotItemKey) continue;
    // The store loses its units first; a picked one rots only when none is left there.
    int& one = goods.num > 0 ? goods.num : goods.picked;
    if (one > 0) {
      --one;
      ++rotted;
    }
    const bool more = goods.num + goods.picked > 0;
    // The new deadline runs from now and not from the old one, so after a long pause a kind loses
    // one unit in this call, not several.
    goods.rotsAt = more ? now + GetRotTimeById(id) : 0;
  }
  if (rotted == 0) {
    // Without a loss the bubble is only rebuilt when the warning has changed, not in each frame.
    if (GetNeedTip() != tip_) CreateTmpBubble();
    return;
  }
  // Added after the loop, as the record may be new to the map. Three kinds due at once give three
  // rotten units.
  goods_[kRotItemKey].num += rotted;
  Changed();
}

int TemporaryStore::GetNeedTip() const {
  const int64_t soon = DateUtil::NewDate() + kRotTipTime;
  for (const auto& [id, goods] : goods_) {
    // Goes by id, not by the nearest deadline. If it is 10000 now, a deadline of 11700 counts, and
    // one of 11900 doesn't.
    if (goods.rotsAt && goods.rotsAt <= soon && id != kRotItemKey) return id;
  }
  return 0;
}
void TemporaryStore::CreateTmpBubble() {
  // Remembered even when no building is found, so that TemporarilyUpdate doesn't come back here
  // each frame.
  tip_ = GetNeedTip();
  const auto& map = Run::Get<BuildDataManager>();
  const auto stores = map.GetUnits(kTemporaryStash);
  const Construction* store = stores.empty() ? nullptr : map.GetConstruction(stores.front()->uid);
  if (!store) return;
  BubbleModule& bubbles = GameManager::BubbleModule();
  const bool hasRotted = GetTemporarilyItemNum(kRotItemKey) > 0;
  // There is room for one bubble, and what can still be saved comes first.
  if (tip_ == 0)
    bubbles.ShowProducts(*store->object, hasRotted ? std::vector{kRotItemKey} : std::vector<int>(),
                         [](Object& from) { GameManager::StashModule().SellRotten(from); });
  else
    bubbles.KeepOnly<BubbleNpcTipCommon>(*store->object, true)
        ->SetLabel(LanguageHelper::Format("Goods_about_to_rot", ItemInfo::GetNameByUnitId(tip_)), tip_);
}

void TemporaryStore::Changed() {
  // Comes first, so that neither the bubble nor the listeners see kinds that are gone. References
  // to erased records are invalid afterwards.
  std::erase_if(goods_, [](const auto& entry) { return entry.second.num + entry.second.picked < 1; });
  CreateTmpBubble();
  Publish(SthshDialogRefreshUiEvent());
}

}  // namespace game
