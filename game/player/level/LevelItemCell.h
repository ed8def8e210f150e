// Something that a level unlocks. While it is held, it tells what it is good for or where it comes from.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/scene/bubbles/BubbleBase.h"
#include "game/ui/bubbles/UIBubbleBase.h"

namespace game {

class LevelItemCell : public UIBubbleBase {
 public:
  Part<Image> icon;
  Part<Text> nameText, label;
  Part<Object> buildInfo;  // for a building that brings people, in place of the label
  Part<Text> population;
  FIELDS_OF(UIBubbleBase, icon, nameText, label, buildInfo, population)

  // A building or an item.
  void SetData(int unitId);

 private:
  void Explain(int unitId);
};

using LevelBubble = BubbleBase;

}  // namespace game
