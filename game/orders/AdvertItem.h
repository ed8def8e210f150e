// Something that another player advertises. A tap leads to their stall.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/orders/TradeSlots.h"

namespace game {

class AdvertItem : public View {
 public:
  Part<Button> button;
  Part<Image> iconImage, coinImage, faceImage;
  Part<Text> merchantNameText, countText, priceText;
  Part<Object> panel;  // the player has been there
  FIELDS(button, iconImage, coinImage, faceImage, merchantNameText, countText, priceText, panel)

  void RefreshData(const AdvertisingData& advert);

  void Awake() override;

 private:
  void ButtonClick();

  AdvertisingData advert_;
};

}  // namespace game
