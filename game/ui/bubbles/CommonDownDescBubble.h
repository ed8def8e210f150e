// A bubble of a few words, below what was tapped.
#pragma once
#include "engine/ui/Text.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

struct AchievementDescBubbleData {
  Phrase desc;
  bool isClickMode = true;
  float widthLimit = 500;  // longer lines wrap
};

class CommonDownDescBubble : public CommonBaseBubble {
 public:
  static constexpr Side kUsualSide = Side::Down;

  Part<Text> desText;
  FIELDS(desText)

  void SetBubbleData(const AchievementDescBubbleData& data);
};

// The same, above it.
class CommonSmallBubble : public CommonDownDescBubble {
 public:
  static constexpr Side kUsualSide = Side::Up;
};

class AchievementDescBubble : public CommonSmallBubble {};

}  // namespace game
