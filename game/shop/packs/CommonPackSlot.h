// The card of a pack of the catalogue. That of the season pass leads to its page.
#pragma once
#include <string>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/CostButton.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/shop.pb.h"
#include "game/shop/packs/NewpieSlot.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

// The text key of a pack's name.
std::string PackNameKey(const ws::GiftPackageInfo& pack);

class CommonPackSlot : public View {
 public:
  Part<StateRoot> look;  // Common, Premium, Newcomer, Pass
  Part<Text> packName, packDiscount;
  Part<CountdownText> commonPackTime;
  Part<Image> packImage;
  Cells<NewpieSlot> resContent;
  Part<CostButton> price;
  FIELDS(look, packName, packDiscount, commonPackTime, packImage, resContent, price)

  void SetInfo(const ws::GiftPackageInfo& pack);
  void Awake() override;

 private:
  void OnClick() const;

  ws::GiftPackageInfo pack_;
};

}  // namespace game
