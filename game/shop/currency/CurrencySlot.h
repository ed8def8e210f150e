// The card of a CurrencyOffer, and the questions before it is bought.
#pragma once
#include <functional>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/items/CostButton.h"
#include "game/shop/currency/CurrencyOffer.h"
#include "game/ui/Dialog.h"

namespace game {

class CurrencySlot : public View {
 public:
  Part<Image> commonIcon;
  Part<Text> number, discountText, tipText;
  Part<CostButton> price;
  FIELDS(commonIcon, number, discountText, tipText, price)

  // `place` among those that fit a shortage, from 1; 0 in the shop.
  void SetItemShowInfo(const CurrencyOffer& offer, int place = 0);
  void Awake() override;

 private:
  void Buy() const;

  CurrencyOffer offer_;
  bool isInShop_ = true;
};

struct OnSureBuyAssetDialogContext {
  CurrencyOffer offer;
  std::function<void()> onSure;
};

// It spends nothing itself.
class OnSureBuyAssetDialog : public UI::DialogWith<OnSureBuyAssetDialogContext> {
 public:
  static void ShowDialog(const CurrencyOffer& offer, std::function<void()> onSure);

  Part<Text> title, description;
  Part<Image> resourceIcon;
  Part<CostButton> price;
  FIELDS(title, description, resourceIcon, price)

  void ShowStart() override;
};

// Crystals for money, in large. No player meets it: only the developers' panel opens it.
class BuyCrystalDialog : public UI::DialogWith<CurrencyOffer> {
 public:
  Part<Text> description;
  Part<Image> icon;
  Part<CostButton> price;
  FIELDS(description, icon, price)

  void ShowStart() override;
};

}  // namespace game
