// Something that a level unlocks: its picture and its name.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

class UnlockItem : public View {
 public:
  Part<Button> cell;
  Part<Image> icon;
  Part<Text> itemName;
  Part<Object> back;
  FIELDS(cell, icon, itemName, back)

  void SetData(int unitId);
  // Lies on its face until then.
  void TurnOver(float delay);
  void Awake() override;

 private:
  int unitId_ = 0;
};

}  // namespace game
