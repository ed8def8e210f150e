// What an item is called and where it comes from; of a home, how many may live there.
#pragma once
#include "engine/ui/Text.h"
#include "game/ui/CommonBaseBubble.h"

namespace game {

class CommonItemBubble : public CommonBaseBubble {
 public:
  Part<Text> nameText, desText, peopleText;
  Part<Object> buildInfo;
  FIELDS(nameText, desText, peopleText, buildInfo)

  void SetBubbleData(int unitId);
};

}  // namespace game
