// How many people live on the island, and what more of them would open: beside their counter. On a cell while
// it is held, only their number.
#pragma once
#include "engine/ui/Text.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/bubbles/UIBubbleBase.h"

namespace game {

class PeopleInfoBubble : public CommonBaseBubble {
 public:
  Part<Text> peopleText, next;
  FIELDS(peopleText, next)

  void OnEnable() override;
};

class PeopleUIBubble : public UIBubbleBase {
 public:
  Part<Text> peopleText;
  FIELDS_OF(UIBubbleBase, peopleText)

  void Awake() override;
};

}  // namespace game
