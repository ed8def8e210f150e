#include "game/socialsdk/chat/ChatCacheDb.h"

namespace game {

bool ChatCacheDb::SetMaxCacheCount(int count) {
  if (count > 0) maxCacheCount_ = count;
  return count > 0;
}

void ChatCacheDb::InsertOrUpdateMessage(LocalChatLog log) {
  if (Update(log)) return;
  if (log.clientMsgID.empty()) log.clientMsgID = ChatUtil::GetClientMsgId(log.sendID);
  if (std::ssize(cache_) >= maxCacheCount_) cache_.pop_front();
  cache_.push_back(std::move(log));
}

bool ChatCacheDb::Update(const LocalChatLog& log) {
  const auto held = std::ranges::find(cache_, log.clientMsgID, &LocalChatLog::clientMsgID);
  if (held != cache_.end()) *held = log;
  return held != cache_.end();
}

bool ChatCacheDb::Delete(const std::string& clientMsgId) {
  return std::erase_if(cache_, [&](const LocalChatLog& log) { return log.clientMsgID == clientMsgId; }) > 0;
}

void ChatCacheDb::DeleteBySourceId(const std::string& convId) {
  std::erase_if(cache_, [&](const LocalChatLog& log) { return log.convId == convId; });
}

std::optional<LocalChatLog> ChatCacheDb::QueryOne(const std::string& clientMsgId) const {
  const auto held = std::ranges::find(cache_, clientMsgId, &LocalChatLog::clientMsgID);
  return held == cache_.end() ? std::nullopt : std::optional(*held);
}

std::vector<const LocalChatLog*> ChatCacheDb::Query(const std::string& convId) const {
  std::vector<const LocalChatLog*> logs;
  for (const LocalChatLog& log : cache_)
    if (log.convId == convId) logs.push_back(&log);
  std::ranges::stable_sort(logs, {}, &LocalChatLog::convSeq);
  return logs;
}

std::vector<LocalChatLog> ChatCacheDb::GetLatestList(int count) const {
  return {count > 0 && count < std::ssize(cache_) ? cache_.end() - count : cache_.begin(), cache_.end()};
}

}  // namespace game
