// Something that a level unlocks. While it is held, it tells what it is good for or where it comes from.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/ui/bubbles/UIBubbleBase.h"

namespace game {

class LevelItemCell : public UIBubbleBase {
 public:
  Part<Image> icon;
  Part<Text> nameText, label;
  FIELDS_OF(UIBubbleBase, icon, nameText, label)

  // A building or an item.
  void SetData(int unitId);
};

}  // namespace game
