// Messages and conversations. Times are milliseconds of the server's clock.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/DbTable.h"
#include "engine/core/JsonValue.h"

namespace game {

struct MsgStruct;

// The three elements travel as the JSON of a message's content, so their names outside are fixed.
struct AtElem {
  std::string text;
  std::vector<std::string> atUserList;
  std::shared_ptr<MsgStruct> quoteMessage;
  bool isAtSelf = false;  // only in a message that has just arrived
  FIELDS(Named("Text", text), Named("AtUserList", atUserList), Named("QuoteMessage", quoteMessage),
         Named("IsAtSelf", isAtSelf))
};

struct QuoteElem {
  std::string text;
  std::shared_ptr<MsgStruct> quoteMessage;
  // The quoted message's, with SocialSdkVer's userProtocV3.
  int type = 0;
  int64_t quoteMessageSeq = 0;
  FIELDS(Named("Text", text), Named("QuoteMessage", quoteMessage), Named("Type", type),
         Named("QuoteMessageSeq", quoteMessageSeq))
};

enum class ChatCardType { None, BattleTeam };

struct ChatCardElem {
  JsonValue chatCardType;  // the name in a card, but the number in a quote of it
  std::string details;
  FIELDS(Named("ChatCardType", chatCardType), Named("Details", details))

  ChatCardType Type() const {
    return chatCardType.Text() == "BattleTeam" ? ChatCardType::BattleTeam : ChatCardType(chatCardType.Int());
  }
};

// The details of a team's card.
struct GroupJson {
  std::string group;  // Base64 of an sdk::GroupInfo
  FIELDS(group)
};

// A message as views see it.
struct MsgStruct {
  std::string clientMsgID;
  int64_t createTime = 0, sendTime = 0;
  int sessionType = 0;
  std::string sendID;
  std::string recvID;  // a user or a group
  int msgFrom = 0, contentType = 0, senderPlatformID = 0;
  std::string groupID;
  std::string content;  // a text, JSON, or Base64 of bytes
  int seq = 0;
  bool isRead = false;
  int status = 0;
  std::optional<AtElem> atElem;
  std::optional<QuoteElem> quoteElem;
  std::optional<ChatCardElem> chatCardElem;
  int64_t convSeq = 0;  // its place in the conversation; 0 until the server has it
  std::string convId;
  FIELDS(Named("ClientMsgID", clientMsgID), Named("CreateTime", createTime), Named("SendTime", sendTime),
         Named("SessionType", sessionType), Named("SendID", sendID), Named("RecvID", recvID),
         Named("MsgFrom", msgFrom), Named("ContentType", contentType),
         Named("SenderPlatformID", senderPlatformID), Named("GroupID", groupID), Named("Content", content),
         Named("Seq", seq), Named("IsRead", isRead), Named("Status", status), Named("AtElem", atElem),
         Named("QuoteElem", quoteElem), Named("ChatCardElem", chatCardElem), Named("ConvSeq", convSeq),
         Named("ConvId", convId))

  // Reads the element that its type has from the content. False when that isn't there.
  bool ParseElements();
};

// A message as it is stored.
struct LocalChatLog {
  std::string clientMsgID, sendID, recvID, groupID, serverMsgID;
  int senderPlatformID = 0;
  std::string senderNickname, senderFaceURL;
  int sessionType = 0, msgFrom = 0, contentType = 0;
  std::string content;
  int seq = 0;
  int64_t sendTime = 0, createTime = 0;
  int status = 0;
  int64_t convSeq = 0;
  std::string convId;
  FIELDS(clientMsgID, sendID, recvID, groupID, serverMsgID, senderPlatformID, senderNickname, senderFaceURL,
         sessionType, msgFrom, contentType, content, seq, sendTime, createTime, status, convSeq, convId)

  static void Index(DbTable<LocalChatLog>& table) {
    table.Index(&LocalChatLog::convId, &LocalChatLog::convSeq);
  }
};

struct LocalConv {
  std::string conversationID, ownerUserID;
  int recvMsgOpt = 0;           // only with 0 does anything become unread
  int conversationType = 0;     // a session type
  std::string userID, groupID;  // the one or the other
  bool isPinned = false;
  std::string attachedInfo;
  bool isPrivateChat = false;
  int groupAtType = 0;  // 1: an unread message mentions the player
  std::string ex, burnDuration;
  int64_t minSeq = 0, maxSeq = 0, msgDestructTime = 0, latestMsgDestructTime = 0;
  bool isMsgDestruct = false;
  int64_t lastReadSeqTs = 0;  // what was sent later is unread
  // The server doesn't know the rest.
  std::string latestMsg;
  int64_t latestMsgSendTime = 0;
  int unreadCount = 0;
  int64_t lastReadSeq = 0;
  FIELDS(conversationID, ownerUserID, recvMsgOpt, conversationType, userID, groupID, isPinned, attachedInfo,
         isPrivateChat, groupAtType, ex, burnDuration, minSeq, maxSeq, msgDestructTime, latestMsgDestructTime,
         isMsgDestruct, lastReadSeqTs, latestMsg, latestMsgSendTime, unreadCount, lastReadSeq)

  // In what the server can change and the client minds.
  bool operator==(const LocalConv& other) const;
};

// Messages that a catch-up has jumped over, between older and newer stored ones. History fills them in.
struct LocalChatGap {
  static constexpr size_t kKeyFields = 2;
  std::string convId;
  int64_t first = 0, last = 0;
  FIELDS(convId, first, last)
};

// A source is the other user of a conversation, or its group.
struct ChatUtil {
  // Empty for an unknown type. Throws for a user whose id is no number.
  static std::string GetConvIDBySessionType(const std::string& sourceId, int sessionType);
  // 0 when it is no such id.
  static int GetSessionTypeByConvId(std::string_view convId);
  static std::string GetClientMsgId(const std::string& sendId);
};

// SHA-256 in hexadecimal: of a text, of a key with the time, and of both with a random salt.
struct HashGenerator {
  static std::string ComputeSha256Hash(std::string_view text);
  static std::string GenerateHash(std::string_view key);
  static std::string GenerateHashWithSalt(std::string_view key);
};

}  // namespace game
