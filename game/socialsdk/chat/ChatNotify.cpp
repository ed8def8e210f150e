/*
 * A push is either the answer to a send, of which only refusals matter here, or a message. Pushed
 * messages and pages of history take the same path: ParseToSaveChatMsg makes a MsgStruct or drops
 * it, UpdateLocalStorage checks it against what is stored, carries out a revocation or deletion,
 * stores it and updates the conversation. Listeners hear of a message only after that, and only
 * when UpdateLocalStorage returns true. The player's own messages are first stored by OnOutgoing,
 * so when they come back their id is already known.
 */
#include "game/socialsdk/chat/ChatNotify.h"

#include "engine/core/Hash.h"
#include "engine/core/Numbers.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/store/DB.h"

namespace game {
namespace {

bool IsAboutGroup(int contentType) {
  return contentType >= sdk::GroupNotificationBegin && contentType <= Constant::GroupNotificationEnd;
}

// Within the range of notifications only a new friend and the news of groups are shown in a chat.
// Types outside the range all belong there.
bool BelongsInChat(int contentType) {
  return contentType < Constant::NotifyBegin || contentType > Constant::NotifyEnd ||
         contentType == sdk::FriendAddedNotification || IsAboutGroup(contentType);
}

// An option that the server leaves out counts as switched on.
bool GetSwitchFromOptions(const sdk::MsgData& data, const std::string& key) {
  const auto option = data.options().find(key);
  return option == data.options().end() || option->second;
}

// In a single chat the source is the other user, so for the player's own message it is the
// receiver and otherwise the sender.
const std::string& GetSourceId(const MsgStruct& message) {
  if (message.sessionType != ChatConst::SingleChatType) return message.groupID;
  return SocialHelper::IsSelf(message.sendID) ? message.recvID : message.sendID;
}

// Nothing for what is broken, or belongs in no chat.
std::optional<MsgStruct> ParseToSaveChatMsg(const sdk::MsgData& data) {
  if (data.clientmsgid().empty() || !BelongsInChat(data.contenttype())) return {};
  auto message = Transfer::Adapt<MsgStruct>(data);
  message.seq = Low32(data.seq());
  const auto& hostSaysBytes = SocialSdk::Get().parseFromBase64Action;
  // Bytes become Base64 because content is also kept as text and written into JSON. The host may
  // name further types that hold bytes.
  const bool isBytes = message.contentType == sdk::Custom || IsAboutGroup(message.contentType) ||
                       (hostSaysBytes && hostSaysBytes(data));
  message.content = isBytes ? ToBase64(data.content()) : data.content();
  if (!message.ParseElements()) {
    LogWarning("message {} of \"{}\" can't be read", message.convSeq, message.convId);
    return {};
  }
  // Worked out anew for this player, so whatever the sender put into the JSON doesn't count.
  if (message.atElem)
    message.atElem->isAtSelf = std::ranges::any_of(message.atElem->atUserList, SocialHelper::IsSelf);
  if (message.convId.empty())
    message.convId = ChatUtil::GetConvIDBySessionType(GetSourceId(message), message.sessionType);
  return message;
}

// A stored record without a convId is accepted on its sender alone.
bool IsSameSource(const LocalChatLog& stored, const MsgStruct& message) {
  return stored.sendID == message.sendID && (stored.convId == message.convId || stored.convId.empty());
}

bool IsTakenBack(const LocalChatLog& log) {
  return log.status == ChatConst::MsgStatusRevoked || log.status == ChatConst::MsgStatusHasDeleted;
}

// What the message revokes or deletes, if that is stored.
std::optional<LocalChatLog> TargetOf(const MsgStruct& message) {
  // An older revocation has the client id as its content. The two newer types have a number, which
  // means something only within their conversation.
  const int type = message.contentType;
  if (type == sdk::Revoke) return ChatDbUtil::GetLocalChatLog(message.content, message.sessionType);
  return type == Constant::RevokeV3 || type == Constant::DeleteV3
             ? ChatDbUtil::GetLocalChatLogByConvSeq(message.convId, message.content)
             : std::nullopt;
}

// Knowing the id of a message is no right to replace it, to bring it back or to hide it.
bool IsRightful(const MsgStruct& message, const std::optional<LocalChatLog>& known,
                const std::optional<LocalChatLog>& target) {
  // A repeated copy passes only if sender and conversation match the stored one and that one
  // wasn't revoked or deleted. A revocation must come from the sender of its target, a deletion
  // from the system. If the target isn't stored, the notice is still taken in.
  if (known && (!IsSameSource(*known, message) || IsTakenBack(*known))) return false;
  if (!target) return true;
  return message.contentType == Constant::DeleteV3 ? message.msgFrom == ChatConst::SysMsgType
                                                   : IsSameSource(*target, message);
}

// History has come down to that number.
void CloseGap(const std::string& convId, int64_t lowest) {
  std::optional<LocalChatGap> gap = ChatDbUtil::GetNewestGap(convId);
  if (!gap) return;
  // With a gap from 40 to 60, a page down to 51 leaves 40 to 50, and one down to 40 leaves
  // nothing, so the gap is deleted. An empty page counts as 0 and deletes it too, or the same
  // range would be asked for again and again.
  gap->last = std::min(gap->last, lowest - 1);
  if (gap->last < gap->first)
    SocialSdk::Db().DeleteItem(*gap);
  else
    SocialSdk::Db().UpdateItem(*gap);
}

}  // namespace

void ChatNotify::DoHandlePushMessage(const sdk::GeneralMsgData& push) {
  if (push.data().empty()) return;
  if (push.event() == "chat.send") {
    // A success needs no work here: the message itself comes back as im.msg.receive and replaces
    // the stored one.
    const auto reply = WSUtils::Read<sdk::MsgDataResp>(push.data());
    if (WSUtils::IsRefusal(reply.errcode())) OnRefused(reply);
  } else if (push.event() == "im.msg.receive") {
    auto data = WSUtils::Read<sdk::MsgData>(push.data());
    // The number stands on the envelope, not in the message, and must be copied before the message
    // is parsed.
    data.set_seq(push.seqid());
    // Message, target and conversation are written in one transaction. The red dots follow after
    // it, when the new counts are stored.
    SocialSdk::Db().Transaction([&] { OnDoCallbackIM(data); });
    SocialController::Instance().convHandler.CheckRedChat();
  }
}

// The failure is stored before the error is raised, so onOutgoing comes first. For an id that
// isn't stored, only the error is raised.
void ChatNotify::OnRefused(const sdk::MsgDataResp& reply) {
  const std::optional<LocalChatLog> log = ChatDbUtil::GetCommonMessage(reply.clientmsgid());
  if (log) OnOutgoing(*log, ChatConst::MsgStatusSendFailed);
  const MsgStruct message = ChatDbUtil::ToMsgStruct(log.value_or(LocalChatLog()));
  listener.onSendMessageError.Raise(reply, log ? &message : nullptr);
}

// The log is a copy, so the caller's keeps its old status. A failed revocation ends as filtered,
// and so ChatHandler::Resend, which wants a failed message, won't take it.
void ChatNotify::OnOutgoing(LocalChatLog log, int status) {
  const bool takesBack = log.contentType == sdk::Revoke || log.contentType == Constant::RevokeV3;
  // Nothing was taken back, so there is nothing to show, unless the server has heard it after all.
  log.status = takesBack && status == ChatConst::MsgStatusSendFailed ? ChatConst::MsgStatusFiltered : status;
  ChatDbUtil::InsertOrUpdateMessage(log);
  listener.onOutgoing.Raise(ChatDbUtil::ToMsgStruct(log));
}

void ChatNotify::OnDoCallbackIM(const sdk::MsgData& data) {
  std::optional<MsgStruct> message = ParseToSaveChatMsg(data);
  if (message && UpdateLocalStorage(*message, data)) listener.onRecvNewMessage.Raise(*message);
}

void ChatNotify::OnHandlePullHistory(const std::string& convId, const Repeated<sdk::MsgData>& messages) {
  std::vector<MsgStruct> history;
  // The lowest number is taken from everything in the page, even from messages that can't be read
  // or are turned away. Otherwise the gap would stay open at those and they would be fetched
  // again.
  int64_t lowest = messages.empty() ? 0 : INT64_MAX;
  for (const sdk::MsgData& data : messages) {
    lowest = std::min(lowest, data.convseq());
    std::optional<MsgStruct> message = ParseToSaveChatMsg(data);
    if (message && UpdateLocalStorage(*message, data)) history.push_back(*std::move(message));
  }
  CloseGap(convId, lowest);
  SocialController::Instance().convHandler.MarkConversationRead(convId);
  // Raised even when nothing is left to show, so that a view waiting for its page gets an answer.
  listener.onRecvHistory.Raise(history);
}

bool ChatNotify::UpdateLocalStorage(MsgStruct& message, const sdk::MsgData& data) {
  // Both are looked up before anything is written. Later on, known must still tell whether the
  // message was there before this call, or no message would ever count as unread.
  const auto known = ChatDbUtil::GetLocalChatLog(message.clientMsgID, message.sessionType),
             target = TargetOf(message);
  if (!IsRightful(message, known, target)) return false;
  if (target) HandleMsgByContentType(*target, message);

  const bool updatesConversation = GetSwitchFromOptions(data, ChatConst::IsConversationUpdate);
  // The status is set before storing, so that a message which leaves its conversation alone is
  // stored as filtered.
  if (!updatesConversation) message.status = ChatConst::MsgStatusFiltered;
  // Storing and updating are separate switches: a message without History isn't stored but can
  // still change its conversation.
  if (GetSwitchFromOptions(data, ChatConst::History)) ChatDbUtil::InsertOrUpdateMessage(message);

  const bool isOwn = SocialHelper::IsSelf(message.sendID);
  if (!updatesConversation || (isOwn && !GetSwitchFromOptions(data, ChatConst::IsSenderConversationUpdate)))
    return false;
  // The player's own messages and repeated copies never raise the unread count.
  UpdateConversation(message, !isOwn && !known && GetSwitchFromOptions(data, ChatConst::IsUnreadCount));
  return true;
}

void ChatNotify::HandleMsgByContentType(LocalChatLog target, const MsgStruct& notice) {
  const bool deletes = notice.contentType == Constant::DeleteV3;
  // Only the status changes, and the notice itself is stored afterwards as a message of its own.
  target.status = deletes ? ChatConst::MsgStatusHasDeleted : ChatConst::MsgStatusRevoked;
  ChatDbUtil::UpdateLocalChatLog(target);
  (deletes ? listener.onDeleteMessage : listener.onRevokeMessage).Raise(notice);
}

void ChatNotify::UpdateConversation(const MsgStruct& message, bool mayBeUnread) {
  LocalConv conv = ConversationDBUtil::GetLocalConversation(message.convId)
                       .value_or(ConversationDBUtil::CreateConv(message.convId, GetSourceId(message),
                                                                message.sessionType));
  // What the player has written meanwhile may be later than what others said, and still not answer it.
  const bool isLatest = message.sendTime >= conv.latestMsgSendTime;
  // Both the time and the number must lie beyond the read mark. If the player wrote at 9500 and
  // another's message of 9000 arrives afterwards, it isn't the latest, but it still counts as
  // unread when the mark is older.
  const bool isNew = message.sendTime > conv.lastReadSeqTs && message.convSeq > conv.lastReadSeq;
  // Old history ends here. With a latest time of 9000, a read mark of 8500 and number 20, and a
  // maxSeq of 30, message 25 sent at 8000 changes nothing, so nothing is written or raised.
  if (!isLatest && !isNew && message.convSeq <= conv.maxSeq) return;
  conv.maxSeq = std::max(conv.maxSeq, message.convSeq);
  if (isLatest) {
    CheckAndUpdateLatestMsg(conv, message);
    conv.latestMsgSendTime = message.sendTime;
  }
  if (isNew && message.atElem && message.atElem->isAtSelf) conv.groupAtType = 1;
  // A muted conversation gets no count, though a mention in it is still noted above.
  if (isNew && mayBeUnread && conv.recvMsgOpt == ChatConst::ReceiveMessage) ++conv.unreadCount;
  ConversationDBUtil::InsertOrUpdate(conv);
  SocialController::Instance().convHandler.listener.onConvChanged.Raise(conv);
}

void ChatNotify::CheckAndUpdateLatestMsg(LocalConv& conv, const MsgStruct& message) {
  // A deletion notice leaves the preview text as it was. The time isn't set here; both callers do
  // that themselves.
  if (message.contentType != Constant::DeleteV3)
    conv.latestMsg = SocialSdk::Get().localization->GetContentText(message);
}

}  // namespace game
