// The messages of the world channel, which are too many and too fleeting for the store: the latest of them,
// until the game ends or another user signs in. Reached through ChatDbUtil.
#pragma once
#include <deque>

#include "game/rules/ChatConst.h"
#include "game/socialsdk/chat/ChatRecords.h"

namespace game {

class ChatCacheDb {
 public:
  bool IsCacheSessionType(int sessionType) const { return sessionType == cacheSessionType_; }
  void SetCacheSessionType(int sessionType) { cacheSessionType_ = sessionType; }
  // False unless it is above 0.
  bool SetMaxCacheCount(int count);

  // A message that is there keeps its place. One without an id gets one.
  void InsertOrUpdateMessage(LocalChatLog log);
  // False when it isn't there.
  bool Update(const LocalChatLog& log);
  bool Delete(const std::string& clientMsgId);
  void DeleteBySourceId(const std::string& convId);

  std::optional<LocalChatLog> QueryOne(const std::string& clientMsgId) const;
  // All of a conversation by their sequence numbers; good until the next change.
  std::vector<const LocalChatLog*> Query(const std::string& convId) const;
  // In the order in which they came; all for a count of 0.
  std::vector<LocalChatLog> GetLatestList(int count) const;

 private:
  int cacheSessionType_ = ChatConst::WorldChannelChatType;
  int maxCacheCount_ = 500;
  std::deque<LocalChatLog> cache_;
};

}  // namespace game
