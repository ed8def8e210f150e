// A bubble with a title and a text, both as the caller has worded them.
#pragma once
#include "engine/core/Phrase.h"
#include "engine/ui/Text.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

struct CommonInfoBubbleData {
  Phrase Title, Des;   // one that is empty takes no room
  int MaxWidth = 564;  // of the whole bubble
};

class CommonInfoBubble : public CommonBaseBubble {
 public:
  static constexpr Side kUsualSide = Side::Right;

  Part<Text> titleText, desText;
  FIELDS(titleText, desText)

  void SetBubbleData(const CommonInfoBubbleData& data);
};

// Explains a buff of the season pass, below its badge.
class GoldenPassBuffBubble : public CommonInfoBubble {
 public:
  static constexpr Side kUsualSide = Side::Down;
};

}  // namespace game
