// What stands on a button that costs something: the price in gems, or that of the store. Where the button
// comes to light under a finger, it takes no tap until the finger has been elsewhere or two seconds are over:
// the next tap there may be meant for what stood there before.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"

namespace game {

class CostButton : public View {
 public:
  Part<Object> costContent;  // icon and count
  Part<Image> costIconImage;
  Part<Text> costText, btnText;
  FIELDS(costContent, costIconImage, costText, btnText)

  // 0 is "free".
  void SetBtnCostLabel(int count);
  void SetCost(ItemConf price);
  // The gems that buy so much time.
  void SetCostOf(double seconds);
  // A price in money, as the store writes it.
  void SetBtnCostTextBySku(std::string_view sku);

  void OnEnable() override;
  void Update() override;

 private:
  void ShowCost(bool cost);

  Vec2 fingerBefore_{0};     // the last tap before the price came to light
  double guardedUntil_ = 0;  // by the clock's unscaled time
};

}  // namespace game
