#include "game/guild/chat/ChatMsgBubble.h"

#include "engine/ui/View.h"
#include "game/rules/ChatConst.h"
#include "game/socialsdk/WSUtils.h"

namespace game {

VIEW(ChatMsgBubble, View)

bool ChatMsgBubble::Offers(ChatOperationType operation, const MsgStruct& message) {
  const bool isOwn = SocialHelper::IsSelf(message.sendID),
             isWorld = message.sessionType == ChatConst::WorldChannelChatType;
  switch (operation) {
    case ChatOperationType::Mention:
      return ChatConst::IsGroupChatType(message.sessionType);
    case ChatOperationType::Revoke:
      return isOwn && message.status == ChatConst::MsgStatusSendSuccess;
    case ChatOperationType::Translate:
      return !isOwn && (isWorld || message.sessionType == ChatConst::ClanChatType);
    case ChatOperationType::Report:
      return !isOwn && isWorld;
    default:
      return true;
  }
}

void ChatMsgBubble::Show(const MsgStruct& message, std::function<void(ChatOperationType)> onOperationEvent) {
  for (size_t i = 0; i < operation.size(); ++i) {
    operation[i]->object->SetActive(Offers(ChatOperationType(i), message));
    operation[i]->onClick.Add([this, i, onOperationEvent] {
      onOperationEvent(ChatOperationType(i));
      CloseBubble();
    });
  }
}

}  // namespace game
