/*
 * Lets the player sort goods between two lists, the temporary store and what is picked, and then
 * moves the picked ones out together. The counts live in StashModule, and the lists are drawn anew
 * from there after each step. Closing puts back whatever is still picked, so a successful move has
 * to clear the picked goods before it closes.
 */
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
    // Rotten goods can't be moved out, so they are left out here. A store with nothing else in it
    // counts as empty in this window.
    if (item.id != kRotItemKey) ids.push_back(item.id);
  }
  return ids;
}

}  // namespace

void TemporarilyTakeDialog::Awake() {
  moveOut->onClick.Add([this] { MoveOut(); });
  // Icons and capacities share the index of kGrowingStashes, so the three must keep the same order
  // and length.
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
  const std::vector<int> stored = IdsOf(stash.GetTemporarilyProductList()),
                         picked = IdsOf(stash.GetCacheTemporarilyProductList());
  store.Show(stored, [this, &stash, needs = NeededItems()](StashItem& cell, int id) {
    cell.SetData(id, StashType::TemporarilyStash, needs);
    cell.onStep = [this, &stash](int item) {
      // Pick and PutBack publish no event, so the lists have to be refreshed by hand. When either
      // returns false nothing has moved, and nothing is redrawn.
      if (stash.Pick(item)) RefreshList();
    };
  });
  taken.Show(picked, [this, &stash](StashItem& cell, int id) {
    cell.SetPicked(id, stash.GetTemporarilyCacheStashNum(id));
    cell.onStep = [this, &stash](int item) {
      if (stash.PutBack(item)) RefreshList();
    };
  });
  const bool isEmpty = stored.empty() && picked.empty();
  emptyTip->SetActive(isEmpty);
  // Shown only when there is something to pick and nothing is picked yet.
  takeTip->SetActive(!isEmpty && picked.empty());
  moveOut->SetInteractable(!picked.empty(),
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
    // Counts the picked goods as if they were already in: with 48 of 50 places taken and 3 picked
    // it shows 51/50, in red.
    for (const ItemConf& item : picked) num += GetItemStashType(item.id) == type ? item.num : 0;
    capacity[i]->Set(Phrase::Colored(num > most ? "#EB5151" : "#88421F", fmt::format("{}/{}", num, most)));
  }
}

void TemporarilyTakeDialog::MoveOut() {
  StashModule& stash = GameManager::StashModule();
  const std::vector<ItemConf> picked = stash.GetCacheTemporarilyProductList();
  for (const StashType type : kGrowingStashes) {
    // All warehouses are checked before anything moves, so goods are never moved for one and
    // refused for another. The first without room leads to its upgrade, and the picked goods stay
    // picked.
    if (!stash.IsCanMoveProductStash(picked, type)) return StashUpgradeDialog::ShowForGoods(type);
  }
  Toast("SuccessfulMove");
  stash.BackStashList(picked);
  // Must come before Close: CloseStart would otherwise put the goods back into the temporary store
  // although they have just gone to the warehouses.
  stash.ClearTemporarilyCacheStashDataDic();
  Close();
}

}  // namespace game
