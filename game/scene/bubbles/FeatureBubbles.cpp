#include "game/scene/bubbles/FeatureBubbles.h"

namespace game {

VIEW(BubbleAchievement, View, "Bubble/BubbleAchieState")
VIEW(BubbleGameroom, View, "Bubble/BubbleGameroom")
VIEW(BubbleCareerMasterUpgrade, View, "Bubble/BubbleCareerMasterUpgrade")
VIEW(BubbleGuildLeagueTip, View, "Bubble/BubbleGuildLeagueTip")

}  // namespace game
