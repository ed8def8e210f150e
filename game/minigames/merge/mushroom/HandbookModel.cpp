/*
 * Counts what was picked, kind by kind, and tells from it which kinds may come and which are new
 * to the player. The entries live in the hub, so each question is a lookup there, and a kind
 * without an entry was never picked. Before Init the questions find nothing, but OnCollectMushroom
 * needs the hub.
 */
#include "game/minigames/merge/mushroom/HandbookModel.h"

#include "engine/core/EventBus.h"
#include "engine/core/Lookup.h"
#include "game/minigames/merge/mushroom/MushroomValues.h"

namespace game {

const HandbookSavedData* HandbookModel::Find(int kind) const {
  if (!hub_) return nullptr;
  return FindValue(hub_->handbookDic, kind);
}

int HandbookModel::GetCollectNumByMushroomId(int kind) const {
  const HandbookSavedData* entry = Find(kind);
  return entry ? entry->Num : 0;
}

int HandbookModel::GetMissingNum(const UnlockConf& kind) const {
  // With 10 needed and 12 collected this is -2; it isn't cut off at 0.
  return kind.NeedNumber - GetCollectNumByMushroomId(kind.NeedMushroomId);
}

const UnlockConf* HandbookModel::GetNextKind() const {
  const UnlockConf* next = nullptr;
  for (const auto& [id, kind] : Run::Get<MushRoomConfDataManager>().UnlockConfs)
    if (GetMissingNum(kind) > 0 && CheckHasCollectedByMushroomId(kind.NeedMushroomId) &&
        (!next || GetMissingNum(kind) < GetMissingNum(*next)))
      next = &kind;
  // Kinds whose needed one is still unknown were passed over. On a tie the lower id wins, as the
  // map is in that order.
  return next;
}

bool HandbookModel::GetMushroomIsNew(int kind) const {
  const HandbookSavedData* entry = Find(kind);
  return entry && entry->isNew;
}

bool HandbookModel::CheckHasNewMushroom() const {
  return hub_ && std::ranges::any_of(hub_->handbookDic, [](const auto& entry) { return entry.second.isNew; });
}

void HandbookModel::SetAllMushroomNotNew() {
  if (!hub_) return;
  for (auto& [kind, entry] : hub_->handbookDic) entry.isNew = false;
}

void HandbookModel::OnCollectMushroom(int kind) {
  const bool isFirst = !Find(kind);
  // Works on a copy and hands it to the hub as a whole. A first one starts at 0, marked as new,
  // and is counted to 1 below.
  HandbookSavedData entry = isFirst ? HandbookSavedData{kind, 0, true} : *Find(kind);
  ++entry.Num;
  hub_->UpdateHandbookData(kind, entry);
  hub_->SendUpdateRewardCount();
  // Comes after the hub has the entry, so that listeners find the kind collected.
  if (isFirst) Publish(UnlockNewMushroom{kind});
}

}  // namespace game
