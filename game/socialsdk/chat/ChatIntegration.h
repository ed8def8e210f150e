// Makes the messages that a player can send, and sends them. A source is the other user, or the group.
#pragma once
#include "game/socialsdk/chat/ChatHandler.h"
#include "game/socialsdk/groups/GroupRecords.h"

namespace game {

class ChatIntegration {
 public:
  explicit ChatIntegration(ChatHandler& chat) : chat_(chat) {}

  // The message has its content, and perhaps users in its atElem and a message in its quoteElem. One with an
  // id of its own, which begins with the sender's, arrives only once however often it is sent.
  void SendNormalMessage(MsgStruct message, const std::string& sourceId, int sessionType);
  void SendCustomMessage(const std::string& base64, const std::string& sourceId, int sessionType);
  void SendShareBattleTeamMessage(const LocalGroup& team, const std::string& sourceId, int sessionType);
  // For everybody, once the server has agreed.
  void RevokeMsg(const MsgStruct& message, const std::string& sourceId, int sessionType);
  // Only on this device.
  void DeleteMsg(const MsgStruct& message);

  static MsgStruct CreateBasicMsgModel(int contentType, const std::string& sourceId, int sessionType);
  static void BasicSetupMsg(MsgStruct& message, const std::string& sourceId, int sessionType);
  static std::string SetConvSeqAsContent(const MsgStruct& message);

 private:
  ChatHandler& chat_;
};

struct ChatCardHandler {
  static ChatCardElem CreateBattleTeamChatCard(const LocalGroup& team);
};

}  // namespace game
