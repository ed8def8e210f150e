/*
 * Shows a CurrencyOffer as a card and carries out its purchase. Buy sorts out the cases: an offer
 * for money gets the message that there is no store, a player short of the cost is led to offers
 * for that currency, and anyone else is asked by OnSureBuyAssetDialog. The dialog only calls back;
 * Exchange then moves the items and tells the server. BuyCrystalDialog stands apart and ends in
 * the message about the store.
 */
#include "game/shop/currency/CurrencySlot.h"

#include "engine/core/Log.h"
#include "game/base/kits/TextKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/protocol/game/production.pb.h"
#include "game/shell/GameManager.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(CurrencySlot, View)
VIEW(OnSureBuyAssetDialog, UI::Dialog)
VIEW(BuyCrystalDialog, UI::Dialog)

namespace {

struct Question {
  int itemId;
  std::string_view title, text;
};
// Crystals have no entry here, as they aren't among the goods of these questions. For goods
// without an entry the dialog leaves its title and description untouched.
constexpr Question kQuestions[] = {
    {kCoinKey, "recharge_window_buy_coins", "recharge_window_purchase_coin"},
    {kDiamondKey, "recharge_window_lackgem_button", "recharge_window_purchase_gems"},
    {kCloverKey, "recharge_window_lackclover_button", "recharge_window_purchase_clovers"},
    {kIsLandPowerKey, "recharge_window_buy_power", "recharge_window_purchase_power"},
};

void Exchange(CurrencyOffer offer) {
  NewPlayerData& player = GameManager::PlayerData();
  // Buy has compared the amounts already, but the question stood open in between, so the payment
  // itself decides. If it fails, the player gets no goods and no exchange is sent.
  if (!player.SubItem(offer.cost.id, offer.cost.num))
    return MissingResources::MissingResourcesJump(offer.cost.id, offer.cost.num);
  // The question whether to exchange is answered, and the player goes on with what they were short for.
  GameManager::UIModule().CloseDialog("OfferTipDialog");
  // The goods are added here without waiting for the server's answer, and the same ones are sent
  // to it.
  player.AddPlayerResources({.itemList = {offer.goods}});
  RechargeStoreModule::SendExchange({offer.goods});
  Toast("buy_success");
}

}  // namespace

void CurrencySlot::Awake() {
  price->GetButton().onClick.Add([this] { Buy(); });
}

void CurrencySlot::SetItemShowInfo(const CurrencyOffer& offer, int place) {
  offer_ = offer;
  // Kept for Buy, which passes it on when the player is short of the cost.
  isInShop_ = place == 0;
  commonIcon->sprite = offer.Picture();
  number->Set(std::to_string(offer.goods.num));
  if (offer.CostsMoney())
    price->SetBtnCostTextBySku(offer.sku);
  else
    price->SetCost(offer.cost);

  const int bonus = offer.Bonus();
  // The text is set in any case, so hiding it is what keeps a "+0" off the card.
  discountText->object->SetActive(bonus > 0);
  discountText->Set(fmt::format("+{}", bonus));
  // The first that fits is recommended and the third is called a super value; the second and the
  // shop's own cards, at place 0, have no tip. Island power never has one.
  tipText->object->SetActive((place == 1 || place == 3) && offer.goods.id != kIsLandPowerKey);
  tipText->Set(LanguageHelper::Text(place == 1 ? "Recommended" : "SuperValue"));
}

void CurrencySlot::Buy() const {
  if (offer_.CostsMoney()) return SayThereIsNoStore();
  const ShopItemType currency = ShopItemTypeOf(offer_.cost.id);
  // A positive difference is what the player still lacks, and that amount, not the whole cost, is
  // what the jump looks for.
  const int missing = GameManager::PlayerData().DifferNumByIdAndNum(offer_.cost.id, offer_.cost.num);
  if (missing > 0) return JumpStoreDialog::ShowDialog(currency, missing, false, isInShop_);
  // The callback holds its own copy of the offer, so it doesn't depend on this card still being
  // there, or still showing the same offer, when the player agrees.
  OnSureBuyAssetDialog::ShowDialog(offer_, [offer = offer_] { Exchange(offer); });
}

void OnSureBuyAssetDialog::ShowDialog(const CurrencyOffer& offer, std::function<void()> onSure) {
  UI::Show<OnSureBuyAssetDialog>({offer, std::move(onSure)});
}

void OnSureBuyAssetDialog::ShowStart() {
  LogInfo("唤起弹窗");
  const CurrencyOffer& offer = dialogContext.offer;
  for (const Question& question : kQuestions) {
    if (question.itemId != offer.goods.id) continue;
    title->Set(LanguageHelper::Text(question.title));
    TextKit::AutoAdjustAlignment(LanguageHelper::Format(question.text, offer.cost.num, offer.goods.num),
                                 *description);
  }
  resourceIcon->sprite = offer.Picture();
  price->SetCost(offer.cost);
  price->GetButton().onClick.Add([this] {
    // Copied before Close, because the context goes with the window. Closing first also means that
    // whatever the callback opens doesn't come up over this question. An empty callback only
    // closes it.
    const std::function<void()> onSure = dialogContext.onSure;
    Close();
    if (onSure) onSure();
  });
}

// The price goes by the offer's sku and not by its cost, and a tap leaves the window open.
void BuyCrystalDialog::ShowStart() {
  description->Set(LanguageHelper::Format("recharge_buy_crystal", dialogContext.goods.num));
  icon->sprite = dialogContext.Picture();
  price->SetBtnCostTextBySku(dialogContext.sku);
  price->GetButton().onClick.Add(SayThereIsNoStore);
}

}  // namespace game
