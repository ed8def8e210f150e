/*
 * Lists the pieces in dialogContext.npcFashionIdList, totals their price and buys them together.
 * Rows, price and request all derive from that list, so putting a piece back means erasing its id
 * and drawing again. Confirming checks every sum before it takes payment, then sends the request
 * and closes.
 */
#include "game/npc/ui/NpcSkinBuyDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/npc/NpcSkinModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MergeItem.h"
#include "game/shell/GameManager.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(SkinBuyFashionItem, View)
VIEW(NpcSkinBuyDialog, UI::Dialog)

void SkinBuyFashionItem::SetFashionItem(const NpcFashionsData& data, std::function<void()> deleteAction) {
  fashion->SetBoxData(data, false, true);
  // SetBoxData() leaves the mask as it is, so it has to be switched off here.
  fashion->mask->object->SetActive(false);
  fashion->box->onClick.Set([this, name = data.name] {
    CommonBaseBubble::Open<CommonInfoBubble>(
        *object, {LanguageHelper::Text(name), LanguageHelper::Text(name + "_des")});
  });
  deleteBtn->object->SetActive(bool(deleteAction));
  if (deleteAction) deleteBtn->onClick.Set(std::move(deleteAction));
}

void NpcSkinBuyDialog::ShowStart() {
  // Later code dereferences GetNpcFashionsData() unchecked, so unknown ids must go before the
  // first drawing.
  std::erase_if(dialogContext.npcFashionIdList,
                [](int id) { return !NpcSkinModule::GetNpcFashionsData(id); });
  if (dialogContext.npcFashionIdList.empty()) return Close();
  contentDes->Set(
      LanguageHelper::Format("npc_fashion_buy_des", NpcDevelopmentInfo::GetNpcName(dialogContext.npcId)));
  confirm->button->onClick.Add([this] { OnClickOnConfirmBtn(); });
  RefreshNpcFashionItem();
}

std::vector<ItemConf> NpcSkinBuyDialog::Price() const {
  std::vector<ItemConf> sums;
  for (const int id : dialogContext.npcFashionIdList) {
    // Only a piece's first price entry counts. Pieces at 100 and 50 of one currency become a
    // single sum of 150.
    const std::vector<ItemConf>& price = NpcSkinModule::GetNpcFashionsData(id)->price;
    if (!price.empty()) sums.push_back(price.front());
  }
  return MergeItem(sums);
}

void NpcSkinBuyDialog::RefreshNpcFashionItem() {
  pieces.Show(dialogContext.npcFashionIdList, [this](SkinBuyFashionItem& row, int id) {
    std::function<void()> putBack = [this, id] {
      std::erase(dialogContext.npcFashionIdList, id);
      RefreshNpcFashionItem();
    };
    // The last piece gets no delete button: of two rows either can go, after which the one left
    // can't, so putting back never empties the list.
    row.SetFashionItem(*NpcSkinModule::GetNpcFashionsData(id),
                       dialogContext.npcFashionIdList.size() > 1 ? putBack : nullptr);
  });
  confirm->SetData(Price(), false);
  confirm->labelText->Set(LanguageHelper::Text("npc_skin_buy"));
}

void NpcSkinBuyDialog::OnClickOnConfirmBtn() {
  NewPlayerData& player = GameManager::PlayerData();
  for (const ItemConf& sum : Price()) {
    // The first shortage ends the purchase with nothing taken. With 120 held of 150, `missing` is
    // 30, which goes to the shop or into the tip.
    const int missing = player.DifferNumByIdAndNum(sum.id, sum.num);
    if (missing <= 0) continue;
    if (sum.id == kCloverKey || sum.id == kDiamondKey)
      return JumpStoreDialog::ShowDialog(sum.id == kCloverKey ? ShopItemType::Crystal : ShopItemType::Gem,
                                         missing);
    return EventTipMessage::ShowTipMessage(
        LanguageHelper::Format("npc_too_few", ItemInfo::GetNameByUnitId(sum.id), missing));
  }
  player.SubItems(Price());
  GameManager::NpcSkinModule().SendBuyNpcFashionDataReq(dialogContext.npcId, dialogContext.npcFashionIdList);
  Close();
}

}  // namespace game
