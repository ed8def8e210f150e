// The shop's window: packs, chests of workers' cards, the goods of the day, and currencies.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/state/StateRoot.h"
#include "game/shop/ShopItemType.h"
#include "game/shop/chests/ChestCardDialog.h"
#include "game/shop/chests/NpcChestSlot.h"
#include "game/shop/currency/CurrencySlot.h"
#include "game/shop/daily/GemStoreSlot.h"
#include "game/shop/packs/CommonPackSlot.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

enum class ShopPage { GiftPack, Expert, Store, Resource };

struct RechargeStoreDialogContext {
  ShopPage page = ShopPage::GiftPack;
  ShopItemType clickType = ShopItemType::Default;  // the currency that its page is scrolled to
  bool isFromGamePlay = false;
};

class RechargeStoreDialog : public UI::DialogWith<RechargeStoreDialogContext> {
 public:
  // On the packs, else the chests, else the goods of the day, else the currencies. One that is open turns
  // to that page.
  static void ShowDialog(bool entryShop, ShopItemType clickType, bool fromNpc = false, bool gift = false,
                         bool fromMiniGame = false);
  // Null while it is closed.
  static RechargeStoreDialog* Get();

  Part<StateRoot> page;  // by ShopPage
  std::array<Part<Toggle>, 4> tab;
  Part<Object> chestBadge;
  Part<Text> goldText, gemText, crystalText;
  Part<Button> goldBtn, gemBtn, crystalBtn;
  List<CommonPackSlot> packs;
  Part<NpcChestSlot> freeChest, paidChest;
  List<CardItemAnimSlot> pool;
  List<GemStoreSlot> goods;
  Part<CountdownText> gemShopTime;
  List<CurrencySlot> currencies;
  FIELDS(page, tab, chestBadge, goldText, gemText, crystalText, goldBtn, gemBtn, crystalBtn, packs, freeChest,
         paidChest, pool, goods, gemShopTime, currencies)

  bool IsFullScreen() const override { return true; }
  void ShowStart() override;
  void Refresh() override;
  void Update() override;

 private:
  void TurnTo(ShopPage to, ShopItemType currency = ShopItemType::Default);
  void ShowGiftPack();
  void ShowExpert();
  void ShowStore();
  void ShowResource();
  void ScrollTo(ShopItemType currency);

  std::array<float, 3> shownMoney_{};  // follows what the player has
};

}  // namespace game
