// How many people live on the island: beside their counter, or on a cell while it is held.
#pragma once
#include "engine/ui/Text.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/bubbles/UIBubbleBase.h"

namespace game {

class PeopleInfoBubble : public CommonBaseBubble {
 public:
  Part<Text> peopleText;
  FIELDS(peopleText)

  void OnEnable() override;
};

class PeopleUIBubble : public UIBubbleBase {
 public:
  Part<Text> peopleText;
  FIELDS_OF(UIBubbleBase, peopleText)

  void Awake() override;
};

}  // namespace game
