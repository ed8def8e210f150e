// What stands on a button that costs something: a price in gems or other goods, or in money, as the store
// writes it.
//   buy bottom=0,36 size=320x92          price bottom=0,36 size=320x92 Button
//     price center=0,4
#pragma once
#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"

namespace game {

class CostButton : public View {
 public:
  Part<Object> costContent;  // icon and count
  Part<Image> costIconImage;
  Part<Text> costText, btnText;
  bool asks = false;  // the tap opens a question, whose answer pays
  FIELDS(costContent, costIconImage, costText, btnText, asks)
  std::string buys;              // the picture of what one gets, unless one beside the button shows it
  std::function<Phrase()> note;  // what else the question about gems tells

  // The one that it stands on.
  Button& GetButton() const { return *object->GetInParent<Button>(); }

  // 0 is "free".
  void SetBtnCostLabel(int gems);
  void SetCost(ItemConf price);
  // Only shows it, on a button that asks in words of its own.
  void Tell(ItemConf price);
  // The gems that buy so much time.
  void SetCostOf(double seconds);
  // In place of a price.
  void SetLabel(Phrase label);
  void SetBtnCostTextBySku(std::string_view sku);
  void SetPack(const ws::GiftPackageInfo& pack);
};

}  // namespace game
