// What stands on a button that costs something: the price in gems, or that of the store.
#pragma once
#include <functional>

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
  std::string buys;              // the picture of what one gets, unless one beside the button shows it
  std::function<Phrase()> note;  // what else the question about gems tells

  // 0 is "free".
  void SetBtnCostLabel(int gems);
  void SetCost(ItemConf price);
  // Only shows it, on a button that asks in words of its own.
  void Tell(ItemConf price);
  // The gems that buy so much time.
  void SetCostOf(double seconds);
  // A price in money, as the store writes it.
  void SetBtnCostTextBySku(std::string_view sku);

 private:
  void ShowCost(bool cost);
};

}  // namespace game
