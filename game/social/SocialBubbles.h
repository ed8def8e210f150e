// Bubbles over things of the island that have to do with other players.
#pragma once
#include "engine/scene/Object.h"
#include "game/protocol/GameFwd.h"

namespace game {

class Plant;

// What is in a gift box, and who has sent it. Hidden until the box is tapped.
// Pending
struct GiftBoxBubble {
  static void SetBubbleInfo(Object& box, const ws::SendGiftInfo& gift) {}
  static void Show(Object& box) {}
};

// Offers to send a worker to a ripe crop of somebody else.
// Pending
struct BubbleCropStealDispatch {
  static void SetDispatchNpcData(Plant& crop) {}
};

// The choice between the messages and the gifts of the message board.
// Pending
struct BubbleMsgBoard {
  static bool BubbleMsgBoardState() { return false; }  // it is shown
  static void Show(Object& board) {}
};

}  // namespace game
