// Sends messages and pages through those of the past. A source is the other user, or the group.
#pragma once
#include "game/socialsdk/chat/ChatRecords.h"

namespace game {

class ChatHandler {
 public:
  // ChatNotify's listener tells that it is on its way, and how that ends: it comes back, or it has failed.
  void Send(MsgStruct message, bool isBase64 = false);
  // Only for a message that has failed.
  void Resend(const MsgStruct& message);
  // A connection has ended, and with it what it took. What did arrive comes with the next one's catch-up.
  void FailUnanswered();

  // The newest stored ones up to that message, itself included; without an id, the newest of all. Those
  // before a gap wait until history has filled it.
  std::vector<MsgStruct> GetHistoryMessageList(const std::string& sourceId, int sessionType, int count,
                                               const std::string& startClientMsgId = "") const;
  // Asks for the newest page that isn't stored, if there is one; onRecvHistory brings it.
  void GetHistoryMessageListFromServer(const std::string& sourceId, int sessionType);
  void DeleteHistoryMessageList(const std::string& convId);

  // A new one isn't stored yet.
  static LocalConv GetOrCreateLocalConv(const std::string& sourceId, int sessionType);
  // 0 for a message that isn't stored.
  static int64_t GetMsgTime(const std::string& clientMsgId);
};

}  // namespace game
