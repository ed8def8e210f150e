/*
 * Outgoing messages take one road here: Send ties a message to its conversation and Transmit
 * stores it, then puts it on the socket. Resend enters that road at Transmit, for a stored message
 * that has failed. What becomes of a message is written through ChatNotify::OnOutgoing, which sets
 * its stored status and tells the views. For the past, GetHistoryMessageList reads only the local
 * store, while GetHistoryMessageListFromServer works out which numbers are absent and merely asks
 * for them. Both look at the newest gap, so a view shows nothing older than a hole until that hole
 * is filled.
 */
#include "game/socialsdk/chat/ChatHandler.h"

#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdkVer.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/chat/ChatDbUtil.h"

namespace game {
namespace {

void Transmit(MsgStruct message, bool isBase64) {
  // With this protocol the number in quoteMessageSeq stands for the quoted message, so its copy is
  // dropped. The content was made from the element and has to be made again, or it would still
  // carry the copy.
  if (Run::Get<SocialSdkVer>().userProtocV3 && message.quoteElem && message.contentType == sdk::Quote) {
    message.quoteElem->quoteMessage = nullptr;
    message.content = ToJson(*message.quoteElem);
  }
  auto data = Transfer::Adapt<sdk::MsgData>(message);
  data.set_status(ChatConst::MsgStatusSending);
  // Custom content is kept as Base64 but travels as bytes. The test of the type matters for
  // Resend, which passes false for isBase64. Content that can't be decoded goes out empty.
  data.set_content(isBase64 || message.contentType == sdk::Custom ? FromBase64(message.content).value_or("")
                                                                  : message.content);
  if (message.atElem)
    for (const std::string& userId : message.atElem->atUserList) data.add_atuseridlist(userId);

  ChatNotify& notify = SocialController::Instance().chatNotify;
  const auto log = Transfer::Adapt<LocalChatLog>(message);
  // Stored before it is sent, so that a refusal, which names only the client's id, finds the
  // message. When the socket doesn't take it, the same log is stored again as failed at once.
  notify.OnOutgoing(log, ChatConst::MsgStatusSending);
  if (!WSUtils::SendEvent("chat.send", data)) notify.OnOutgoing(log, ChatConst::MsgStatusSendFailed);
}

}  // namespace

// The conversation is stored before the message goes out, with its preview and time already those
// of the new message. With a latestMsgSendTime of 5400 and a sendTime of 5000, both become 5400.
void ChatHandler::Send(MsgStruct message, bool isBase64) {
  const std::optional<LocalChatLog> stored =
      ChatDbUtil::GetLocalChatLog(message.clientMsgID, message.sessionType);
  // An id that is already stored goes out again only while it is still marked as sending. One that
  // has arrived, failed or been deleted is left alone.
  if (stored && stored->status != ChatConst::MsgStatusSending) return;

  LocalConv conv = GetOrCreateLocalConv(message.recvID, message.sessionType);
  message.convId = conv.conversationID;
  // The clock has whole seconds only: an answer must not stand before its question.
  conv.latestMsgSendTime = message.sendTime = std::max(message.sendTime, conv.latestMsgSendTime);
  ChatNotify::CheckAndUpdateLatestMsg(conv, message);
  ConversationDBUtil::InsertOrUpdate(conv);
  Transmit(std::move(message), isBase64);
}

// The stored status decides, not the one in the caller's message. Transmit sets it back to
// sending, so a second call does nothing until the message has failed again. The conversation and
// the time of sending stay as they were.
void ChatHandler::Resend(const MsgStruct& message) {
  const std::optional<LocalChatLog> stored =
      ChatDbUtil::GetLocalChatLog(message.clientMsgID, message.sessionType);
  if (stored && stored->status == ChatConst::MsgStatusSendFailed) Transmit(message, false);
}

void ChatHandler::FailUnanswered() {
  for (const LocalConv& conv : ConversationDBUtil::GetAllLocalConversationList())
    for (const LocalChatLog& log : ChatDbUtil::GetUnsent(conv.conversationID))
      if (log.status == ChatConst::MsgStatusSending)
        SocialController::Instance().chatNotify.OnOutgoing(log, ChatConst::MsgStatusSendFailed);
}

std::vector<MsgStruct> ChatHandler::GetHistoryMessageList(const std::string& sourceId, int sessionType,
                                                          int count,
                                                          const std::string& startClientMsgId) const {
  // An unknown id gives the time 0, as no id does, and so sets no limit.
  const std::string convId = ChatUtil::GetConvIDBySessionType(sourceId, sessionType);
  std::vector<MsgStruct> page = ChatDbUtil::GetMessageList(convId, count, GetMsgTime(startClientMsgId));
  // With a gap from 40 to 60, message 39 is left out and 61 stays. Those with number 0 aren't on
  // the server yet and stay as well. The page can therefore be shorter than count, or empty.
  if (const auto gap = ChatDbUtil::GetNewestGap(convId))
    std::erase_if(page, [&](const MsgStruct& one) { return one.convSeq > 0 && one.convSeq < gap->first; });
  return page;
}

// The range is chosen in this order: the newest gap, then what lies below the oldest stored
// number, then everything up to maxSeq. With no gap and 41 as the oldest, it is 1 to 40; with 1 as
// the oldest, last becomes 0 and nothing is asked.
void ChatHandler::GetHistoryMessageListFromServer(const std::string& sourceId, int sessionType) {
  const LocalConv conv = GetOrCreateLocalConv(sourceId, sessionType);
  int64_t first = 1, last = conv.maxSeq;
  if (const auto gap = ChatDbUtil::GetNewestGap(conv.conversationID)) {
    first = gap->first;
    last = gap->last;
  } else if (const auto oldest = ChatDbUtil::GetMinConvSeqMsg(conv.conversationID)) {
    last = oldest->convSeq - 1;
  } else if (conv.maxSeq <= 0) {
    // Nothing was said yet. The server keeps a conversation from the first change to it on.
    ConversationDBUtil::InsertOrUpdate(conv);
    SocialController::Instance().convHandler.ModifyConv(conv, ChatConst::FieldIsPinned);
  }
  if (last < first) return;

  // The page is cut from the upper end of the range, because ChatNotify closes a gap from above by
  // lowering its last number. The begin never falls below first, so numbers before the gap aren't
  // fetched twice.
  sdk::PullMessageBySeqsReq request({.userid = SocialHelper::UserId(), .order = sdk::PullOrderDesc});
  *request.add_seqranges() = sdk::SeqRange({.conversationid = conv.conversationID,
                                            .begin = std::max(first, last - ConversationHandler::kSeqPage),
                                            .end = last});
  WSUtils::SendEvent("msg.pull.by.seqs", request);
}

void ChatHandler::DeleteHistoryMessageList(const std::string& convId) {
  ChatDbUtil::DeleteMessageList(convId);
}

LocalConv ChatHandler::GetOrCreateLocalConv(const std::string& sourceId, int sessionType) {
  // This throws for a single chat whose source is no number, and gives an empty id for an unknown
  // session type.
  const std::string id = ChatUtil::GetConvIDBySessionType(sourceId, sessionType);
  return ConversationDBUtil::GetLocalConversation(id).value_or(
      ConversationDBUtil::CreateConv(id, sourceId, sessionType));
}

int64_t ChatHandler::GetMsgTime(const std::string& clientMsgId) {
  return ChatDbUtil::GetCommonMessage(clientMsgId).value_or(LocalChatLog()).sendTime;
}

}  // namespace game
