/*
 * Draws one kind of goods in a grid cell, with its count and, depending on the store, its
 * freshness or its fishing record. SetData() and SetPicked() both go through Set(), which
 * remembers the item and whether it rots; while it does, Update() keeps the time left current. A
 * cell can be given other goods later, so Set() writes the shared parts anew.
 */
#include "game/player/warehouse/StashItem.h"

#include "engine/core/Lookup.h"
#include "game/config/ConfigModule.h"
#include "game/config/NewConfigTable.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/warehouse/StashModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/NeededItems.h"

namespace game {

VIEW(StashItem, View)

void StashItem::Awake() {
  cell->onStep
      .Subscribe([this](int) {
        // The function is copied before the call, because choosing goods can refill this cell and
        // replace onStep while it is still running.
        if (const auto step = onStep) step(itemId_);
      })
      .Keep();
}

void StashItem::SetData(int itemId, StashType type, const NeededItems& needs) {
  const StashModule& stash = GameManager::StashModule();
  const bool temporary = type == StashType::TemporarilyStash;
  const int num =
      temporary ? stash.GetTemporarilyItemNum(itemId) : GameManager::PlayerData().GetItemNum(itemId);
  Set(itemId, temporary ? Phrase(std::to_string(num)) : needs.CountOf(itemId, num),
      temporary && stash.GetRotDeadline(itemId));
  // Has to follow Set(), which stores the item id that ShowRecord() reads and sets a state of
  // keeping that it replaces.
  if (type == StashType::Fish) ShowRecord();
}

void StashItem::ShowRecord() {
  // Kept in tenths of a centimetre: 237 is shown as 23.7. A kind without a record still counts as
  // caught while a piece of it is in store.
  const int longest = ValueOr(GameManager::CollectModule().longestFish, itemId_);
  cell->interactable = longest > 0 || GameManager::PlayerData().GetItemNum(itemId_) > 0;
  keeping->SetCurrentState(cell->interactable ? "Caught" : "Missing");
  // The row has to exist. StashDialog::Goods() takes its ids from the same table.
  const FishInfo& kind =
      *FindRow(GameManager::ConfigModule().newConfigTable.gamePlayConfig->fishShowConfig.fishInfo,
               &FishInfo::fishId, itemId_);
  // Compares addresses, so KindOfToday() has to refer to the row in this table and not to a copy
  // of it.
  const bool isToday = &kind == FishingValues::KindOfToday();
  day->object->SetActive(kind.day != 0);
  if (kind.day != 0)
    day->Set(LanguageHelper::Text(isToday ? "fish_today" : fmt::format("weekday_{}", kind.day)));
  time->Set(longest > 0
                ? LanguageHelper::Format("fish_centimetres", fmt::format("{:.1f}", float(longest) / 10))
                : LanguageHelper::Format("fish_touch", kind.baitType + 1));
}

void StashItem::SetPicked(int itemId, int num) { Set(itemId, fmt::format("x{}", num), false); }

void StashItem::Set(int itemId, Phrase num, bool rots) {
  if (itemId != itemId_) cell->EndHold();  // it was for the goods that were here
  itemId_ = itemId;
  rots_ = rots;
  icon->sprite = ItemArt::GetItemSprite(itemId);
  count->Set(std::move(num));
  keeping->SetCurrentState(rots ? "Rots" : "Keeps");
  if (rots) ShowFreshness();
}

void StashItem::SetSelected(bool selected) { look->SetCurrentState(selected ? "Chosen" : "Normal"); }

void StashItem::Update() {
  if (rots_) ShowFreshness();
}

void StashItem::ShowFreshness() {
  const StashModule& stash = GameManager::StashModule();
  const int64_t deadline = stash.GetRotDeadline(itemId_);
  // The share of the rotting time that is left: 1600 of 4000 is 0.4, which is gold. After the
  // deadline it is negative, so the bar is empty and coral. The divisor is at least 1 for goods
  // without a rotting time.
  const float left =
      float(deadline - DateUtil::NewDate()) / float(std::max(1, stash.GetRotTimeById(itemId_)));
  time->Set(DateUtil::GetDatelineString(Low32(deadline)));
  freshness->value = std::clamp(left, 0.f, 1.f);
  freshness->skin = left > 0.5f ? "progress/green" : left > 0.3f ? "progress/gold" : "progress/coral";
}

}  // namespace game
