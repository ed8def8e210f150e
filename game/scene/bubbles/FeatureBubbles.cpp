/*
 * Declares four signs as views that build on ShortcutBubble.
 */
#include "game/scene/bubbles/FeatureBubbles.h"

namespace game {

VIEW(BubbleAchievement, View)
VIEW(BubbleGameroom, View)
VIEW(BubbleCareerMasterUpgrade, View)
VIEW(BubbleGuildLeagueTip, View)

}  // namespace game
