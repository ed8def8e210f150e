// Signs by which a feature calls the player to its building. A tap on one is a tap on the building.
#pragma once
#include "game/scene/bubbles/ShortcutBubbles.h"

namespace game {

// Over the city hall: gems wait, also while the fairy stands beside it.
class BubbleAchievement : public ShortcutBubble {
 public:
  BubbleAchievement() : ShortcutBubble({.kind = "AchievementTip", .layer = BubbleLayer::Collect}) {}
};

// The game room has opened, or has a new game.
class BubbleGameroom : public ShortcutBubble {
 public:
  BubbleGameroom() : ShortcutBubble({.kind = "GameRoomTip", .layer = BubbleLayer::Call}) {}
};

// Over the institute: a career can go on.
class BubbleCareerMasterUpgrade : public ShortcutBubble {
 public:
  BubbleCareerMasterUpgrade() : ShortcutBubble({.kind = "CareerMasterUpgrade", .layer = BubbleLayer::Call}) {}
};

class BubbleGuildLeagueTip : public ShortcutBubble {
 public:
  BubbleGuildLeagueTip() : ShortcutBubble({.kind = "GuildLeagueTip", .layer = BubbleLayer::Call}) {}
};

}  // namespace game
