// What the player can do with goods that wait for a buyer: advertise them, or take them back.
#pragma once
#include "game/orders/AdvertChoice.h"
#include "game/orders/TradeSlots.h"
#include "game/ui/Dialog.h"

namespace game {

struct SellingEditDialogContent {
  TradingData tradingData;
};

class SellingEditDialog : public UI::DialogWith<SellingEditDialogContent> {
 public:
  static void ShowDialog(const TradingData& tradingData) { UI::Show<SellingEditDialog>({tradingData}); }

  Part<Image> itemIcon, expenseIcon;
  Part<Text> itemName, countText, priceText;
  Part<AdvertChoice> advert;
  Part<Button> deleteGood;
  Part<CostButton> deleteCost;
  FIELDS(itemIcon, expenseIcon, itemName, countText, priceText, advert, deleteGood, deleteCost)

  void ShowStart() override;

 private:
  void AddAdvertiseStateBtn();
  void DeleteGood();
};

}  // namespace game
