/*
 * Answers a shortage of some currency. Whether any offer would cover the amount decides between
 * this dialog and JumpStoreDialog. On start the dialog fills a gift pack, the texts and the offer
 * rows from its context. A change in the recharge store draws only the pack again; texts and rows
 * stay as first worked out. The more button closes the dialog and opens the recharge store for the
 * same currency.
 */
#include "game/shop/currency/OfferTipDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/currency/CurrencyOffer.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(OfferTipDialog, UI::Dialog)

namespace {

struct Shortage {
  ShopItemType type;
  std::string_view title, text;
};
constexpr Shortage kShortages[] = {
    {ShopItemType::Gem, "GetMoreDiamonds", "Get_Diamonds_buy_item"},
    {ShopItemType::Gold, "GetMoreCoins", "Get_Coins_buy_item"},
    {ShopItemType::Crystal, "GetMoreCrystals", "Get_Crystals_buy_item"},
    {ShopItemType::IslandPower, "GetIslandPower", "Purchase_strength_description"},
};

// The newcomer pack is exempt from the expiry test, but being sold out rules it out like the
// others.
bool IsPackOnSale(const ws::GiftPackageInfo& pack) {
  return !IsSoldOut(pack) && (pack.key() == kNewcomerPack || DateUtil::NewDate() < pack.expiretime());
}

}  // namespace

void OfferTipDialog::ShowDialog(ShopItemType type, int missing, bool fromMiniGame) {
  // The open one is closed even when the new request ends in JumpStoreDialog.
  if (auto* open = GameManager::UIModule().FindDialog<OfferTipDialog>()) open->Close();
  // The same question that RefreshGemData asks, so there is at least one row to fill when this
  // dialog is chosen.
  if (CurrencyOffer::Fitting(type, missing).empty())
    UI::Show<JumpStoreDialog>({type, fromMiniGame, missing});
  else
    UI::Show<OfferTipDialog>({type, fromMiniGame, missing});
}

void OfferTipDialog::ShowStart() {
  ShowOffer();
  ShowTexts();
  RefreshGemData();
  subscriptions_ += GameManager::RechargeStoreModule().onChange.Subscribe([this] { ShowOffer(); });
  moreTip->onClick.Add([this] { ShowRechargeStoreDialog(); });
}

void OfferTipDialog::ShowOffer() {
  const auto& packs = GameManager::RechargeStoreModule().GiftPackageInfos;
  // The first match in the store's order wins. A pack priced in the currency that is short is
  // passed over.
  const auto pack = std::ranges::find_if(packs, [this](const ws::GiftPackageInfo& each) {
    return IsPackOnSale(each) && ShopItemTypeOf(each.cost().itemid()) != dialogContext.type;
  });
  // For island power the pack stays hidden even if one was found. *pack may be read only when this
  // holds, as pack can be the end iterator.
  const bool isShown = pack != packs.end() && dialogContext.type != ShopItemType::IslandPower;
  offer->object->SetActive(isShown);
  if (isShown) offer->SetInfo(*pack);
}

void OfferTipDialog::ShowTexts() {
  const Phrase missing = Phrase::Colored("#88421f", std::to_string(dialogContext.differNum));
  for (const Shortage& shortage : kShortages) {
    // A type that isn't in kShortages leaves title and description as they were.
    if (shortage.type != dialogContext.type) continue;
    title->Set(LanguageHelper::Text(shortage.title));
    // Whoever only looks round lacks nothing.
    description->Set(dialogContext.differNum > 0 ? LanguageHelper::Format(shortage.text, missing)
                                                 : LanguageHelper::Text("island_power_use"));
  }
  const bool isPower = dialogContext.type == ShopItemType::IslandPower;
  islandPowerMoreTip->object->SetActive(isPower);
  moreTip->object->SetActive(!isPower);
}

void OfferTipDialog::RefreshGemData() {
  const std::vector<CurrencyOffer> offers =
      CurrencyOffer::Fitting(dialogContext.type, dialogContext.differNum);
  for (size_t i = 0; i < slot.size(); ++i) {
    // With two offers, slot[0] and slot[1] are filled as numbers 1 and 2 and slot[2] is hidden.
    // Offers beyond the third are dropped.
    slot[i]->object->SetActive(i < offers.size());
    if (i < offers.size()) slot[i]->SetItemShowInfo(offers[i], int(i) + 1);
  }
}

void OfferTipDialog::ShowRechargeStoreDialog() {
  // Copied first, so that nothing after Close() reads the dialog's own context.
  const OfferTipDialogContext context = dialogContext;
  Close();
  RechargeStoreDialog::ShowDialog(false, context.type, false, false, context.isFromGamePlay);
}

}  // namespace game
