// So many of an item, with its chance, among all that a chest or the wheel may bring.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"

namespace game {

class ItemInfoSlot : public View {
 public:
  Part<Image> itemIcon;
  Part<Text> itemNum, probilityText;
  FIELDS(itemIcon, itemNum, probilityText)

  void SetItemInfo(ItemConf reward, double percent);
};

}  // namespace game
