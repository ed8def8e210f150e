/*
 * Sells the materials that a worker still lacks for crystals. Pay finds out what is missing and
 * either goes on at once or opens the dialog, whose ShowStart works out one price for the whole
 * list. OnClick takes the crystals and then runs sureAction, which hands the missing items to the
 * caller of Pay.
 */
#include "game/npc/ui/VioletDiamondBuyDialog.h"

#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/WorkerRules.h"
#include "game/shell/GameManager.h"
#include "game/shop/currency/OfferTipDialog.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(VioletDiamondBuyDialog, UI::Dialog)

void VioletDiamondBuyDialog::Pay(const std::vector<ItemConf>& costs,
                                 std::function<void(const std::vector<ItemConf>&)> onSure) {
  const std::vector<ItemConf> missing = MissingResources::Of(costs);
  missing.empty() ? onSure(missing) : ShowDialog(missing, [=] { onSure(missing); });
}

void VioletDiamondBuyDialog::ShowStart() {
  const std::optional<int> price = CrystalPrice(
      Prices::GetExchangeConfDatas(), GameManager::PlayerData().Level(), dialogContext.commonItemInfos);
  // Without a price there is nothing to agree to, so the dialog closes before a button gets its
  // handler.
  if (!price) {
    Toast("npc_not_for_sale");
    return Close();
  }
  slots.Show(dialogContext.commonItemInfos,
             [](OrderMaterialSlot& slot, ItemConf item) { slot.SetSlotInfo(item); });
  ShowSource();
  priceCountText->Set(std::to_string(*price));
  confirm->onClick.Add([this, price] { OnClick(*price); });
}

void VioletDiamondBuyDialog::ShowSource() {
  constexpr int kOfWorkers[] = {kNpcCardKey, kNpcCurrency1Key, kNpcCurrency2Key};
  // The order of the missing items decides, not that of kOfWorkers: the first one that is in both
  // gives the text and the way to its source.
  const auto item = std::ranges::find_first_of(dialogContext.commonItemInfos, kOfWorkers, {}, &ItemConf::id);
  const bool isKnown = item != dialogContext.commonItemInfos.end();
  source->object->SetActive(isKnown);
  toSource->object->SetActive(isKnown);
  if (!isKnown) return;
  source->Set(ItemInfo::GetItemInfoByUnitId(item->id).description);
  toSource->onClick.Add([id = item->id] { MissingResources::GoToSource(id); });
}

void VioletDiamondBuyDialog::OnClick(int price) {
  Close();
  NewPlayerData& player = GameManager::PlayerData();
  // At a price of 50 with 30 crystals held, the offer is told 20, and sureAction doesn't run.
  if (!player.SubItem(kCrystalKey, price))
    return OfferTipDialog::ShowDialog(ShopItemType::Crystal, price - player.Crystal(), false);
  if (dialogContext.sureAction) dialogContext.sureAction();
}

}  // namespace game
