// The button under whatever the shop sells: its price, in a currency or in money.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/shop.pb.h"

namespace game {

class PriceButton : public View {
 public:
  Part<Button> button;
  Part<Image> costIcon;
  Part<Text> costNum;
  FIELDS(button, costIcon, costNum)

  // A tap pays at once. Where it first opens a question, the answer pays, and this costs nothing.
  void OnPay(std::function<void()> pay);
  void SetCost(ItemConf cost);  // nothing is "free"
  void SetLabel(Phrase label);
  void SetPack(const ws::GiftPackageInfo& pack);

 private:
  void SetPrice(ItemConf price);

  bool pays_ = false;
  ItemConf price_;
};

// What a tap on a price in money gets.
void SayThereIsNoStore();

}  // namespace game
