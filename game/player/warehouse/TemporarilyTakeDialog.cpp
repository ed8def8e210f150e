#include "game/player/warehouse/TemporarilyTakeDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/player/warehouse/StashUpgradeDialog.h"
#include "game/player/warehouse/SthshDialogRefreshUiEvent.h"
#include "game/shell/GameManager.h"
#include "game/tasks/NeededItems.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(TemporarilyTakeDialog, UI::Dialog)

namespace {

std::vector<int> IdsOf(const std::vector<ItemConf>& items) {
  std::vector<int> ids;
  for (const ItemConf& item : items) {
    if (item.id != kRotItemKey) ids.push_back(item.id);
  }
  return ids;
}

// The same kinds as before keep their cells: one of them may be held.
template <class Fill>
void ShowGoods(List<StashItem>& list, std::vector<int>& shown, std::vector<int> ids, const Fill& fill) {
  if (ids == shown && !ids.empty()) return list->Refresh();
  shown = ids;
  list.Show(std::move(ids), fill);
}

}  // namespace

void TemporarilyTakeDialog::Awake() {
  moveOut->onClick.Add([this] { MoveOut(); });
  for (size_t i = 0; i < stashIcon.size(); ++i) stashIcon[i]->sprite = GetStashIcon(kGrowingStashes[i]);
}

void TemporarilyTakeDialog::ShowStart() {
  Listen<SthshDialogRefreshUiEvent>([this] { RefreshList(); });
  Listen<PlayerDataChangeEvent>([this] { ShowRoom(); });
  RefreshList();
}

void TemporarilyTakeDialog::CloseStart() { GameManager::StashModule().PutAllBack(); }

void TemporarilyTakeDialog::RefreshList() {
  StashModule& stash = GameManager::StashModule();
  ShowGoods(store, shownStored_, IdsOf(stash.GetTemporarilyProductList()),
            [this, &stash](StashItem& cell, int id) {
              cell.SetData(id, StashType::TemporarilyStash, NeededItems());
              cell.onStep = [this, &stash](int item) {
                if (stash.Pick(item)) RefreshList();
              };
            });
  ShowGoods(taken, shownTaken_, IdsOf(stash.GetCacheTemporarilyProductList()),
            [this, &stash](StashItem& cell, int id) {
              cell.SetPicked(id, stash.GetTemporarilyCacheStashNum(id));
              cell.onStep = [this, &stash](int item) {
                if (stash.PutBack(item)) RefreshList();
              };
            });
  const bool isEmpty = shownStored_.empty() && shownTaken_.empty();
  emptyTip->SetActive(isEmpty);
  takeTip->SetActive(!isEmpty && shownTaken_.empty());
  moveOut->SetInteractable(!shownTaken_.empty(),
                           LanguageHelper::Text(isEmpty ? "temporary_take_none" : "temporary_take_tip"));
  ShowRoom();
}

void TemporarilyTakeDialog::ShowRoom() {
  const StashModule& stash = GameManager::StashModule();
  const std::vector<ItemConf> picked = stash.GetCacheTemporarilyProductList();
  for (size_t i = 0; i < capacity.size(); ++i) {
    const StashType type = kGrowingStashes[i];
    const int most = stash.GetCurLevelMaxCapacity(type);
    int num = GameManager::PlayerData().GetNewProductNum(type);
    for (const ItemConf& item : picked) num += GetItemStashType(item.id) == type ? item.num : 0;
    capacity[i]->Set(Phrase::Colored(num > most ? "#EB5151" : "#88421F", fmt::format("{}/{}", num, most)));
  }
}

void TemporarilyTakeDialog::MoveOut() {
  StashModule& stash = GameManager::StashModule();
  const std::vector<ItemConf> picked = stash.GetCacheTemporarilyProductList();
  for (const StashType type : kGrowingStashes) {
    if (!stash.IsCanMoveProductStash(picked, type)) return StashUpgradeDialog::ShowForGoods(type);
  }
  Toast("SuccessfulMove");
  stash.BackStashList(picked);
  stash.ClearTemporarilyCacheStashDataDic();
  Close();
}

}  // namespace game
