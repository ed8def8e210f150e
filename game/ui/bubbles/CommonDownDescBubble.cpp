/*
 * Passes the caller's words, wrapping width and touch rule to the bubble; the base class places
 * and closes it.
 */
#include "game/ui/bubbles/CommonDownDescBubble.h"

namespace game {

VIEW(CommonDownDescBubble, CommonBaseBubble)
VIEW(CommonSmallBubble, CommonBaseBubble)
VIEW(AchievementDescBubble, CommonBaseBubble)

void CommonDownDescBubble::SetBubbleData(const AchievementDescBubbleData& data) {
  clickMode = data.isClickMode;
  desText->maxWidth = data.widthLimit;
  desText->Set(data.desc);
}

}  // namespace game
