// Something that a level unlocks: its picture and its name, and of a building that the player knows already,
// how many more of it there may be. Of what is further ahead, the level.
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
  Part<Text> itemName, more;
  Part<Object> back;
  FIELDS(cell, icon, itemName, more, back)

  // Unlocked after the one level, and up to the other.
  void SetData(int unitId, int before, int level);
  void SetAhead(int unitId, int level);
  // Lies on its face until then.
  void TurnOver(float delay);
  void Awake() override;

 private:
  void ShowUnit(int unitId);

  int unitId_ = 0;
};

}  // namespace game
