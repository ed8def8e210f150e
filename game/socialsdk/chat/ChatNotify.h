// Takes in every message that arrives: stores it, updates its conversation, and tells the views. The player's
// own come back this way too, once the server has them.
#pragma once
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/chat/ChatRecords.h"

namespace game {

class ChatNotify {
 public:
  struct ChatNotifyListener {
    Signal<const MsgStruct&> onRecvNewMessage;
    // With the message that says so, after the one that it names is hidden.
    Signal<const MsgStruct&> onRevokeMessage, onDeleteMessage;
    // Refused, or the connection was closed. The message is null when it isn't stored.
    Signal<const sdk::MsgDataResp&, const MsgStruct*> onSendMessageError;
    // Each has its convId: they need not be of the conversation that is open.
    Signal<const std::vector<MsgStruct>&> onRecvHistory;
  };
  ChatNotifyListener listener;

  void DoHandlePushMessage(const sdk::GeneralMsgData& push);
  // The caller sends the red dots, once for all messages.
  void OnDoCallbackIM(const sdk::MsgData& data);
  void OnHandlePullHistory(const std::string& convId, const Repeated<sdk::MsgData>& messages);
  void OnSendFailed(const sdk::MsgDataResp& reply);

  static void CheckAndUpdateLatestMsg(LocalConv& conv, const MsgStruct& message);

 private:
  // Nothing for a message that views don't hear of.
  std::optional<MsgStruct> TakeIn(const sdk::MsgData& data);
  bool HandleMsgByContentType(const MsgStruct& message);
  void UpdateConversation(const MsgStruct& message, bool mayBeUnread);
};

}  // namespace game
