#include "game/ui/bubbles/CommonDownDescBubble.h"

namespace game {

VIEW(CommonDownDescBubble, CommonBaseBubble, "Bubble/CommonDownDescBubble")
VIEW(CommonSmallBubble, CommonBaseBubble, "Common/CommonSmallBubble")
VIEW(AchievementDescBubble, CommonBaseBubble, "AchievementsUI/AchievementDescBubble")

void CommonDownDescBubble::SetBubbleData(const AchievementDescBubbleData& data) {
  clickMode = data.isClickMode;
  desText->maxWidth = data.widthLimit;
  desText->Set(data.desc);
}

}  // namespace game
