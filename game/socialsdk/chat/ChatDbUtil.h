// The stored messages and conversations. Messages of the world channel are kept in memory instead.
#pragma once
#include "game/socialsdk/chat/ChatRecords.h"

namespace game {

struct ChatDbUtil {
  static std::optional<LocalChatLog> GetLocalChatLog(const std::string& clientMsgId, int sessionType);
  // Of any type.
  static std::optional<LocalChatLog> GetCommonMessage(const std::string& clientMsgId);
  // The one that a content of the form {"convSeq":7} names.
  static std::optional<LocalChatLog> GetLocalChatLogByConvSeq(const std::string& convId,
                                                              const std::string& content);
  // 0 when it names none.
  static int64_t GetConvSeqFromContent(const std::string& content);
  // Of those that the server has numbered, whatever their status.
  static std::optional<LocalChatLog> GetMaxConvSeqMsg(const std::string& convId, int64_t upTo = INT64_MAX);
  static std::optional<LocalChatLog> GetMinConvSeqMsg(const std::string& convId);
  // The first number of that range which no stored message has; `last` + 1 when all are there.
  static int64_t GetFirstMissing(const std::string& convId, int64_t first, int64_t last);

  // The last `count` that are shown, oldest first; with `descending`, the first ones, newest first. An end
  // time above 0 leaves out what was sent later. Those that the server doesn't have stand where their time
  // puts them.
  static std::vector<LocalChatLog> GetLocalChatLog(const std::string& convId, int count, int64_t endTime,
                                                   bool descending = false);
  static std::vector<MsgStruct> GetMessageList(const std::string& convId, int count, int64_t endTime,
                                               bool descending = false);
  // All that are shown; and how many of others came after its read mark.
  static std::vector<LocalChatLog> GetConvMessages(const LocalConv& conv);
  static int CountUnread(const LocalConv& conv);
  static std::vector<LocalChatLog> GetUnsent(const std::string& convId);

  static void InsertOrUpdateMessage(const MsgStruct& message);
  static void InsertOrUpdateMessage(const LocalChatLog& log);
  static void UpdateLocalChatLog(const LocalChatLog& log);
  static void DeleteLocalChatLog(const std::string& clientMsgId);
  static void DeleteMessageList(const std::string& convId);

  static MsgStruct ToMsgStruct(const LocalChatLog& log);

  static std::optional<LocalChatGap> GetNewestGap(const std::string& convId);
};

struct ConversationDBUtil {
  static std::optional<LocalConv> GetLocalConversation(const std::string& convId);
  // The pinned ones first, then those with the newest messages.
  static std::vector<LocalConv> GetAllLocalConversationList();
  static void InsertOrUpdate(const LocalConv& conv);
  static void InsertOrUpdateBatch(const std::vector<LocalConv>& convs);
  static void DeleteLocalConversation(const std::string& convId);

  // Not stored yet.
  static LocalConv CreateConv(const std::string& convId, const std::string& sourceId, int sessionType);
  // Gives the server's record what only the stored one knows.
  static void AdaptLocalData(LocalConv& fromServer, const LocalConv& stored);
};

}  // namespace game
