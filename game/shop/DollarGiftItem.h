// A pack of an offer that ends, in a row of its own: beside another, or where the player lacks what is in it.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/items/CostButton.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/shop.pb.h"

namespace game {

class DollarGiftItem : public View {
 public:
  Part<Image> icon;
  Part<Text> count, worth, remaining;
  Part<CostButton> price;
  FIELDS(icon, count, worth, remaining, price)

  void SetData(const ws::GiftPackageInfo& pack);
  void Awake() override;

  Signal<> onBought;

 private:
  void Buy();

  ws::GiftPackageInfo pack_;
};

}  // namespace game
