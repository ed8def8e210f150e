/*
 * Shows what one decoration costs and how long it takes, and starts its production once the
 * materials are there. ShowStart sets what stays fixed, while Refresh redraws what depends on the
 * player's stock, at the start and at each PlayerDataChangeEvent. The button asks for the
 * workshop's state first: a running product leads to the second dialog, which offers to finish
 * that one and closes by itself when it is done.
 */
#include "game/production/decorations/DecorationSelectFactoryDialog.h"

#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/CommonItemBubble.h"
#include "game/items/ItemCells.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/decorations/DecorationFactoryModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

WIDGET(NeedItem)
VIEW(DecorationSelectFactoryDialog, UI::Dialog)
VIEW(FactoryAcDialog, UI::Dialog)

void NeedItem::SetData(ItemConf need) {
  icon->sprite = ItemArt::GetItemSprite(need.id);
  countText->Set(HeldOfNeeded(GameManager::PlayerData().GetItemNum(need.id), need.num, "#FF5741"));
  cell->onClick.Set([this, need] { CommonBaseBubble::Open<PassRewardBubble>(*icon->object, need); });
}

// --- One decoration ---

void DecorationSelectFactoryDialog::ShowStart() {
  nameText->Set(ItemInfo::GetNameByUnitId(dialogContext.itemId));
  icon->sprite = ItemArt::GetItemSprite(dialogContext.itemId);
  productTime->Set(DateUtil::Duration(dialogContext.buildTime));
  Box& row = needItems->GetBox();
  // The row shrinks to fit few materials but never grows past the width it has. With cells of 100
  // and a spacing of 10, two costs make it 220 wide; four would want 440, so a row of 400 stays at
  // 400.
  const float width = (needItems->cell.x + needItems->spacing.x) * float(dialogContext.costs.size());
  row.SetSize({std::min(width, row.Size().x), row.Size().y});

  produce->onClick.Add([this] { OnClikeProduct(); });
  Listen<PlayerDataChangeEvent>([this] { Refresh(); });
  Refresh();
}

void DecorationSelectFactoryDialog::Refresh() {
  countText->Set(
      LanguageHelper::Format("owned", GameManager::PlayerData().GetBuildTakeInNum(dialogContext.itemId)));
  MissingResources::ShowOn(*produce, dialogContext.costs);
  claim->Show(dialogContext.costs);
  needItems.Show(dialogContext.costs, [](NeedItem& cell, ItemConf need) { cell.SetData(need); });
}

void DecorationSelectFactoryDialog::OnClikeProduct() {
  if (DecorationWorkshop().IsIn(SlotStatus::InProduct)) return FactoryAcDialog::ShowDialog();
  // Neither running nor empty: no new product can start in this state, so the window just closes.
  if (!DecorationWorkshop().IsIn(SlotStatus::Empty)) return Close();
  // The callback has its own copy of the item and a guarded reference to the window, so production
  // starts even if the window is gone by then.
  MissingResources::Obtain(dialogContext.costs, [self = Ref(this), item = dialogContext] {
    DecorationWorkshop().Product(item);
    if (self) self->Close();
  });
}

// --- Hurrying ---

void FactoryAcDialog::ShowStart() {
  if (const ProductSlot* slot = DecorationWorkshop().GetDecorationFactoryProductInfo())
    buildIcon->sprite = ItemArt::GetItemSprite(slot->itemId);
  accept->onClick.Add([] { DecorationWorkshop().FinishNow(); });
}

void FactoryAcDialog::Update() {
  // This check must stay ahead of the next line, which dereferences the slot without a test.
  if (!DecorationWorkshop().IsIn(SlotStatus::InProduct)) return Close();
  const ProductSlot& slot = *DecorationWorkshop().GetDecorationFactoryProductInfo();
  costButton->SetCostOf(double(GameManager::BuildTimeManager().SecondsUntilDone(slot)));
}

}  // namespace game
