/*
 * Fills the card of one gift pack and answers a tap on it. SetInfo derives look, name, picture and
 * contents from the pack and keeps a copy, which OnClick works from. A sold out pack gives a
 * toast, the season pass swaps the store for its own page, and other packs go on to AskAndBuy.
 */
#include "game/shop/packs/CommonPackSlot.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/CommonItems.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/packs/ConfirmBuyDialog.h"
#include "game/shop/packs/ShopGoldenPassDialog.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(CommonPackSlot, View)

constexpr std::string_view kBestPack = "common_2";

// SetInfo also uses the result as a sprite name, so a new key here needs a picture of that name.
// Packs whose type isn't 0 go by their own key and skip the tests below.
std::string PackNameKey(const ws::GiftPackageInfo& pack) {
  constexpr int kExtra = 5002, kPremium = 5003;
  if (pack.giftpackagetype() != 0) return pack.key();
  if (pack.key() == kPassPack) return "pack_pass";
  if (pack.key() == kNewcomerPack) return "pack_welcome";
  return pack.goodsid() == kPremium ? "pack_premium" : pack.goodsid() == kExtra ? "pack_extra" : "pack_basic";
}

void CommonPackSlot::Awake() {
  price->GetButton().onClick.Add([this] { OnClick(); });
}

void CommonPackSlot::SetInfo(const ws::GiftPackageInfo& pack) {
  pack_ = pack;
  const bool isPass = pack.key() == kPassPack;
  look->SetCurrentState(isPass                        ? "Pass"
                        : pack.key() == kNewcomerPack ? "Newcomer"
                        : pack.key() == kBestPack     ? "Premium"
                                                      : "Common");
  packName->Set(LanguageHelper::Text(PackNameKey(pack)));
  packImage->sprite = isPass ? "golden_ticket" : PackNameKey(pack);  // its picture is called alike
  packDiscount->object->SetActive(pack.preferentialmultiple() > 0);
  packDiscount->Set(LanguageHelper::Format("shop_value", pack.preferentialmultiple()));
  commonPackTime->object->SetActive(IsSoldOut(pack) && pack.expiretime() > 0);
  commonPackTime->Until(pack.expiretime());
  // The pass gets an empty list rather than no call, which clears what an earlier pack left in the
  // grid.
  NewpieSlot::Fill(resContent, isPass ? std::vector<ItemConf>() : ToItemConfs(pack.itemlist()));
  price->SetPack(pack);
  // Set after SetPack, so that this label is the one that stays.
  if (isPass) price->SetLabel(LanguageHelper::Text("shop_pass_look"));
}

void CommonPackSlot::OnClick() const {
  if (IsSoldOut(pack_)) return Toast("recharge_no_enough_times");
  if (pack_.key() != kPassPack) return AskAndBuy(pack_, *packImage->object);
  // The store makes way first; the true below has the pass page open it again on closing.
  GameManager::UIModule().CloseDialog("RechargeStoreDialog");
  ShopGoldenPassDialog::ShowDialog(true, 0);
}

}  // namespace game
