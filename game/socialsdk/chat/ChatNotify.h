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
    // One of the player's own is on its way to the server, or has failed.
    Signal<const MsgStruct&> onOutgoing;
    // The server has refused one. The message is null when it isn't stored.
    Signal<const sdk::MsgDataResp&, const MsgStruct*> onSendMessageError;
    // Each has its convId: they need not be of the conversation that is open.
    Signal<const std::vector<MsgStruct>&> onRecvHistory;
  };
  ChatNotifyListener listener;

  void DoHandlePushMessage(const sdk::GeneralMsgData& push);
  // The caller sends the red dots, once for all messages.
  void OnDoCallbackIM(const sdk::MsgData& data);
  void OnHandlePullHistory(const std::string& convId, const Repeated<sdk::MsgData>& messages);
  // Stores one of the player's own with the status that it has now.
  void OnOutgoing(LocalChatLog log, int status);

  static void CheckAndUpdateLatestMsg(LocalConv& conv, const MsgStruct& message);

 private:
  // Does what the message says, and stores it. True when views are to hear of it.
  bool UpdateLocalStorage(MsgStruct& message, const sdk::MsgData& data);
  // Hides the message that `notice` revokes or deletes.
  void HandleMsgByContentType(LocalChatLog target, const MsgStruct& notice);
  void OnRefused(const sdk::MsgDataResp& reply);
  void UpdateConversation(const MsgStruct& message, bool mayBeUnread);
};

}  // namespace game
