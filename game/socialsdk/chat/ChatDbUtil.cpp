#include "game/socialsdk/chat/ChatDbUtil.h"

#include "engine/core/Json.h"
#include "engine/core/Numbers.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/chat/ChatCacheDb.h"
#include "game/socialsdk/store/DB.h"

namespace game {
namespace {

using Logs = std::vector<LocalChatLog>;

DB& Db() { return SocialSdk::Db(); }
ChatCacheDb& Cache() { return Run::Get<ChatCacheDb>(); }
bool IsCached(const std::string& convId) {
  return Cache().IsCacheSessionType(ChatUtil::GetSessionTypeByConvId(convId));
}

// Some messages of a conversation, wherever it is kept. Both ends of each range belong to it.
struct Selection {
  std::string convId;
  int64_t firstSeq = 0, lastSeq = INT64_MAX;
  int64_t firstTime = 0, lastTime = INT64_MAX;
  bool onlyShown = false;

  bool Has(const LocalChatLog& log) const {
    const bool isShown =
        log.status >= ChatConst::MsgStatusSending && log.status <= ChatConst::MsgStatusSendFailed;
    return log.convSeq >= firstSeq && log.convSeq <= lastSeq && log.sendTime >= firstTime &&
           log.sendTime <= lastTime && (isShown || !onlyShown);
  }

  DbQuery<LocalChatLog> Query() const {
    using Log = LocalChatLog;
    const auto query = Db().Query<Log>()
                           .Where(&Log::convId, convId)
                           .WhereAbove(&Log::convSeq, firstSeq - 1)
                           .WhereAtMost(&Log::convSeq, lastSeq)
                           .WhereAbove(&Log::sendTime, firstTime - 1)
                           .WhereAtMost(&Log::sendTime, lastTime);
    return onlyShown
               ? query.WhereAbove(&Log::status, 0).WhereAtMost(&Log::status, ChatConst::MsgStatusSendFailed)
               : query;
  }

  // So many from the one end or the other, in the order of their numbers.
  Logs Take(int count, bool fromNewest) const {
    Logs logs;
    if (IsCached(convId)) {
      std::vector<const LocalChatLog*> held = Cache().Query(convId);
      if (fromNewest) std::ranges::reverse(held);
      for (const LocalChatLog* log : held)
        if (std::ssize(logs) < count && Has(*log)) logs.push_back(*log);
    } else {
      logs = Query().OrderBy(&LocalChatLog::convSeq, fromNewest).Take(count).All();
    }
    if (fromNewest) std::ranges::reverse(logs);
    return logs;
  }
  Logs All() const { return Take(INT32_MAX, false); }
  std::optional<LocalChatLog> One(bool newest) const {
    const Logs logs = Take(1, newest);
    return logs.empty() ? std::nullopt : std::optional(logs.front());
  }
};

bool NamesItsSource(const LocalConv& conv) {
  if (conv.conversationType == ChatConst::SingleChatType) return !conv.userID.empty();
  return ChatConst::IsGroupChatType(conv.conversationType) && !conv.groupID.empty();
}

}  // namespace

std::optional<LocalChatLog> ChatDbUtil::GetLocalChatLog(const std::string& clientMsgId, int sessionType) {
  if (sessionType < 1) return GetCommonMessage(clientMsgId);
  return Cache().IsCacheSessionType(sessionType) ? Cache().QueryOne(clientMsgId)
                                                 : Db().Get(LocalChatLog{clientMsgId});
}

std::optional<LocalChatLog> ChatDbUtil::GetCommonMessage(const std::string& clientMsgId) {
  const std::optional<LocalChatLog> held = Cache().QueryOne(clientMsgId);
  return held ? held : Db().Get(LocalChatLog{clientMsgId});
}

std::optional<LocalChatLog> ChatDbUtil::GetLocalChatLogByConvSeq(const std::string& convId,
                                                                 const std::string& content) {
  const int64_t seq = GetConvSeqFromContent(content);
  return seq > 0 ? Selection{convId, seq, seq}.One(false) : std::nullopt;
}

int64_t ChatDbUtil::GetConvSeqFromContent(const std::string& content) {
  JsonValue json;
  if (!FromJson(content, json).empty()) return 0;
  const JsonValue& seq = json[Constant::ContentKeyConvSeq];
  if (seq.IsNumber() || seq.IsNull()) return seq.Int();
  const std::optional<int64_t> spelled = ParseNumber<int64_t>(seq.Text());
  if (!spelled) LogError("GetConvSeqFromContent error: it is no number");
  return spelled.value_or(0);
}

std::optional<LocalChatLog> ChatDbUtil::GetMaxConvSeqMsg(const std::string& convId, int64_t upTo) {
  return Selection{.convId = convId, .firstSeq = 1, .lastSeq = upTo}.One(true);
}

std::optional<LocalChatLog> ChatDbUtil::GetMinConvSeqMsg(const std::string& convId) {
  return Selection{.convId = convId, .firstSeq = 1}.One(false);
}

int64_t ChatDbUtil::GetFirstMissing(const std::string& convId, int64_t first, int64_t last) {
  for (const LocalChatLog& log : Selection{convId, first, last}.All())
    if (log.convSeq == first) ++first;
  return first;
}

Logs ChatDbUtil::GetLocalChatLog(const std::string& convId, int count, int64_t endTime, bool descending) {
  Selection numbered{
      .convId = convId, .firstSeq = 1, .lastTime = endTime > 0 ? endTime : INT64_MAX, .onlyShown = true};
  Selection unsent = numbered;
  unsent.firstSeq = unsent.lastSeq = 0;

  Logs page = numbered.Take(count, !descending);
  for (const LocalChatLog& log : unsent.All())
    page.insert(std::ranges::find_if(page, [&](const auto& other) { return other.sendTime > log.sendTime; }),
                log);
  if (descending) std::ranges::reverse(page);
  if (std::ssize(page) > count) page.erase(page.begin(), page.end() - std::max(count, 0));
  return page;
}

std::vector<MsgStruct> ChatDbUtil::GetMessageList(const std::string& convId, int count, int64_t endTime,
                                                  bool descending) {
  std::vector<MsgStruct> messages;
  for (const LocalChatLog& log : GetLocalChatLog(convId, count, endTime, descending))
    messages.push_back(ToMsgStruct(log));
  return messages;
}

Logs ChatDbUtil::GetConvMessages(const LocalConv& conv) {
  return NamesItsSource(conv) ? GetLocalChatLog(conv.conversationID, INT32_MAX, 0) : Logs();
}

int ChatDbUtil::CountUnread(const LocalConv& conv) {
  if (!NamesItsSource(conv)) return 0;
  const Logs later = Selection{.convId = conv.conversationID,
                               .firstSeq = conv.lastReadSeq + 1,
                               .firstTime = conv.lastReadSeqTs + 1,
                               .onlyShown = true}
                         .All();
  // What the player has done is no news to them.
  return int(std::ranges::count_if(
      later, [](const LocalChatLog& log) { return !SocialHelper::IsSelf(log.sendID); }));
}

Logs ChatDbUtil::GetUnsent(const std::string& convId) {
  return Selection{.convId = convId, .lastSeq = 0}.All();
}

void ChatDbUtil::InsertOrUpdateMessage(const MsgStruct& message) {
  InsertOrUpdateMessage(Transfer::Adapt<LocalChatLog>(message));
}

void ChatDbUtil::InsertOrUpdateMessage(const LocalChatLog& log) {
  if (Cache().IsCacheSessionType(log.sessionType))
    Cache().InsertOrUpdateMessage(log);
  else
    Db().InsertOrReplace(log);
}

void ChatDbUtil::UpdateLocalChatLog(const LocalChatLog& log) {
  if (Cache().IsCacheSessionType(log.sessionType))
    Cache().Update(log);
  else
    Db().UpdateItem(log);
}

void ChatDbUtil::DeleteLocalChatLog(const std::string& clientMsgId) {
  if (!Cache().Delete(clientMsgId)) Db().DeleteItem(LocalChatLog{clientMsgId});
}

void ChatDbUtil::DeleteMessageList(const std::string& convId) {
  Cache().DeleteBySourceId(convId);
  Db().Query<LocalChatLog>().Where(&LocalChatLog::convId, convId).Delete();
  Db().Query<LocalChatGap>().Where(&LocalChatGap::convId, convId).Delete();
}

MsgStruct ChatDbUtil::ToMsgStruct(const LocalChatLog& log) {
  auto message = Transfer::Adapt<MsgStruct>(log);
  message.ParseElements();
  if (message.atElem) message.atElem->isAtSelf = false;
  return message;
}

std::optional<LocalChatGap> ChatDbUtil::GetNewestGap(const std::string& convId) {
  return Db()
      .Query<LocalChatGap>()
      .Where(&LocalChatGap::convId, convId)
      .OrderByDescending(&LocalChatGap::first)
      .First();
}

// --- Conversations ---

std::optional<LocalConv> ConversationDBUtil::GetLocalConversation(const std::string& convId) {
  return Db().Get(LocalConv{convId});
}

std::vector<LocalConv> ConversationDBUtil::GetAllLocalConversationList() {
  return Db()
      .Query<LocalConv>()
      .OrderByDescending(&LocalConv::isPinned)
      .OrderByDescending(&LocalConv::latestMsgSendTime)
      .All();
}

void ConversationDBUtil::InsertOrUpdate(const LocalConv& conv) { Db().InsertOrReplace(conv); }
void ConversationDBUtil::InsertOrUpdateBatch(const std::vector<LocalConv>& convs) {
  Db().InsertOrReplaceAll(convs);
}
void ConversationDBUtil::DeleteLocalConversation(const std::string& convId) {
  Db().DeleteItem(LocalConv{convId});
}

LocalConv ConversationDBUtil::CreateConv(const std::string& convId, const std::string& sourceId,
                                         int sessionType) {
  LocalConv conv{.conversationID = convId, .conversationType = sessionType};
  (sessionType == ChatConst::SingleChatType ? conv.userID : conv.groupID) = sourceId;
  return conv;
}

void ConversationDBUtil::AdaptLocalData(LocalConv& fromServer, const LocalConv& stored) {
  fromServer.unreadCount = stored.unreadCount;
  fromServer.groupAtType = stored.groupAtType;
  fromServer.latestMsg = stored.latestMsg;
  fromServer.latestMsgSendTime = stored.latestMsgSendTime;
}

}  // namespace game
