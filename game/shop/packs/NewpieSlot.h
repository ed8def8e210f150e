// So many of an item, as part of a pack. A tap tells what it is good for.
#pragma once
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Cells.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/config/records/ItemConf.h"

namespace game {

class NewpieSlot : public View {
 public:
  // One for each in that grid, in place of those that were there. Its cells become smaller until all have
  // room. A count of 0 isn't written.
  static void Fill(const Cells<NewpieSlot>& grid, const std::vector<ItemConf>& items);

  Part<Image> resIcon;
  Part<Text> resNumber;
  Part<Button> about;
  FIELDS(resIcon, resNumber, about)

  void SetInfo(ItemConf item);
};

}  // namespace game
