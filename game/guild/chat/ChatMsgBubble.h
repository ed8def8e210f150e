// What can be done with a message.
#pragma once
#include "engine/ui/Button.h"
#include "game/socialsdk/chat/ChatRecords.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

enum class ChatOperationType { Copy, Quote, Mention, Revoke, Delete, Translate, Report };

class ChatMsgBubble : public CommonBaseBubble {
 public:
  static bool Offers(ChatOperationType operation, const MsgStruct& message);

  std::array<Part<Button>, 7> operation;  // by ChatOperationType
  FIELDS(operation)

  void Show(const MsgStruct& message, std::function<void(ChatOperationType)> onOperationEvent);
};

}  // namespace game
