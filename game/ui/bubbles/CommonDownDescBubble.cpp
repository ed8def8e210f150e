#include "game/ui/bubbles/CommonDownDescBubble.h"

namespace game {

VIEW(CommonDownDescBubble, CommonBaseBubble, "Bubble/CommonDownDescBubble")

void CommonDownDescBubble::SetBubbleData(const AchievementDescBubbleData& data) {
  clickMode = data.isClickMode;
  desText->maxWidth = data.widthLimit;
  desText->Set(data.desc);
}

}  // namespace game
