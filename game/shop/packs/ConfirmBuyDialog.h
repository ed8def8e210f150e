// Buying a pack with one of the game's currencies, and the question before it.
#pragma once
#include "engine/ui/Text.h"
#include "game/items/CostButton.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/shop.pb.h"
#include "game/shop/packs/NewpieSlot.h"
#include "game/ui/Dialog.h"

namespace game {

// If not, the player is told why, or led to what they lack.
bool CheckCanBuy(const ws::GiftPackageInfo& pack);
// Both buy it if it can be bought. What is in it leaps out of its picture.
// One of an offer that ends.
bool BuyTimedPack(const ws::GiftPackageInfo& pack, Object& picture);
// One of the catalogue, if the player still wants it for that price.
void AskAndBuy(const ws::GiftPackageInfo& pack, Object& picture);

struct ConfirmBuyDialogContext {
  std::function<void()> action;  // never for a pack that costs money
  ws::GiftPackageInfo pack;
};

class ConfirmBuyDialog : public UI::DialogWith<ConfirmBuyDialogContext> {
 public:
  static void ShowDialog(std::function<void()> action, const ws::GiftPackageInfo& pack);

  Part<Text> description;
  Cells<NewpieSlot> contents;
  Part<CostButton> price;
  FIELDS(description, contents, price)

  void ShowStart() override;

 private:
  void Confirm();
};

}  // namespace game
