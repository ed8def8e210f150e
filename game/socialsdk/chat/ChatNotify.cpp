#include "game/socialsdk/chat/ChatNotify.h"

#include "engine/core/Hash.h"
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

bool BelongsInChat(int contentType) {
  return contentType < Constant::NotifyBegin || contentType > Constant::NotifyEnd ||
         contentType == sdk::FriendAddedNotification || IsAboutGroup(contentType);
}

bool GetSwitchFromOptions(const sdk::MsgData& data, const std::string& key) {
  const auto option = data.options().find(key);
  return option == data.options().end() || option->second;
}

const std::string& GetSourceId(const MsgStruct& message) {
  if (message.sessionType != ChatConst::SingleChatType) return message.groupID;
  return SocialHelper::IsSelf(message.sendID) ? message.recvID : message.sendID;
}

std::optional<MsgStruct> ParseToSaveChatMsg(const sdk::MsgData& data) {
  auto message = Transfer::Adapt<MsgStruct>(data);
  const auto& hostSaysBytes = SocialSdk::Get().parseFromBase64Action;
  const bool isBytes = message.contentType == sdk::Custom || IsAboutGroup(message.contentType) ||
                       (hostSaysBytes && hostSaysBytes(data));
  message.content = isBytes ? ToBase64(data.content()) : data.content();
  if (!message.ParseElements()) {
    LogWarning("message {} of \"{}\" can't be read", message.convSeq, message.convId);
    return {};
  }
  if (message.atElem)
    message.atElem->isAtSelf = std::ranges::any_of(message.atElem->atUserList, SocialHelper::IsSelf);
  if (message.convId.empty())
    message.convId = ChatUtil::GetConvIDBySessionType(GetSourceId(message), message.sessionType);
  return message;
}

bool IsSameSource(const LocalChatLog& stored, const MsgStruct& message) {
  return stored.sendID == message.sendID && (stored.convId == message.convId || stored.convId.empty());
}

bool IsTakenBack(const LocalChatLog& log) {
  return log.status == ChatConst::MsgStatusRevoked || log.status == ChatConst::MsgStatusHasDeleted;
}

// History has come down to that number.
void CloseGap(const std::string& convId, int64_t lowest) {
  std::optional<LocalChatGap> gap = ChatDbUtil::GetNewestGap(convId);
  if (!gap) return;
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
    const auto reply = WSUtils::Read<sdk::MsgDataResp>(push.data());
    if (WSUtils::IsRefusal(reply.errcode())) OnSendFailed(reply);
  } else if (push.event() == "im.msg.receive") {
    SocialSdk::Db().Transaction([&] { OnDoCallbackIM(WSUtils::Read<sdk::MsgData>(push.data())); });
    SocialController::Instance().convHandler.CheckRedChat();
  }
}

void ChatNotify::OnSendFailed(const sdk::MsgDataResp& reply) {
  std::optional<LocalChatLog> log = ChatDbUtil::GetCommonMessage(reply.clientmsgid());
  if (!log) return listener.onSendMessageError.Raise(reply, nullptr);
  ChatDbUtil::MarkFailed(*log);
  const MsgStruct message = ChatDbUtil::ToMsgStruct(*log);
  listener.onSendMessageError.Raise(reply, &message);
}

void ChatNotify::OnDoCallbackIM(const sdk::MsgData& data) {
  if (const std::optional<MsgStruct> message = TakeIn(data)) listener.onRecvNewMessage.Raise(*message);
}

void ChatNotify::OnHandlePullHistory(const std::string& convId, const Repeated<sdk::MsgData>& messages) {
  std::vector<MsgStruct> history;
  int64_t lowest = messages.empty() ? 0 : INT64_MAX;
  for (const sdk::MsgData& data : messages) {
    lowest = std::min(lowest, data.convseq());
    if (std::optional<MsgStruct> message = TakeIn(data)) history.push_back(*std::move(message));
  }
  CloseGap(convId, lowest);
  SocialController::Instance().convHandler.MarkConversationRead(convId);
  listener.onRecvHistory.Raise(history);
}

std::optional<MsgStruct> ChatNotify::TakeIn(const sdk::MsgData& data) {
  if (data.clientmsgid().empty() || !BelongsInChat(data.contenttype())) return {};
  std::optional<MsgStruct> message = ParseToSaveChatMsg(data);
  if (!message) return {};

  // Knowing the id of a message is no right to replace it, nor to bring it back.
  const std::optional<LocalChatLog> known =
      ChatDbUtil::GetLocalChatLog(message->clientMsgID, message->sessionType);
  if (known && (!IsSameSource(*known, *message) || IsTakenBack(*known))) return {};
  if (!HandleMsgByContentType(*message)) return {};

  const bool updatesConversation = GetSwitchFromOptions(data, ChatConst::IsConversationUpdate);
  if (!updatesConversation) message->status = ChatConst::MsgStatusFiltered;
  if (GetSwitchFromOptions(data, ChatConst::History)) ChatDbUtil::InsertOrUpdateMessage(*message);

  const bool isOwn = SocialHelper::IsSelf(message->sendID);
  if (!updatesConversation || (isOwn && !GetSwitchFromOptions(data, ChatConst::IsSenderConversationUpdate)))
    return {};
  UpdateConversation(*message, !isOwn && !known && GetSwitchFromOptions(data, ChatConst::IsUnreadCount));
  return message;
}

// Hides what the message revokes or deletes. False when its sender has no right to.
bool ChatNotify::HandleMsgByContentType(const MsgStruct& message) {
  const int type = message.contentType;
  if (type != sdk::Revoke && type != Constant::RevokeV3 && type != Constant::DeleteV3) return true;
  std::optional<LocalChatLog> target =
      type == sdk::Revoke ? ChatDbUtil::GetLocalChatLog(message.content, message.sessionType)
                          : ChatDbUtil::GetLocalChatLogByConvSeq(message.convId, message.content);
  if (!target) return true;
  const bool deletes = type == Constant::DeleteV3;
  if (deletes ? message.msgFrom != ChatConst::SysMsgType : !IsSameSource(*target, message)) return false;
  target->status = deletes ? ChatConst::MsgStatusHasDeleted : ChatConst::MsgStatusRevoked;
  ChatDbUtil::UpdateLocalChatLog(*target);
  (deletes ? listener.onDeleteMessage : listener.onRevokeMessage).Raise(message);
  return true;
}

void ChatNotify::UpdateConversation(const MsgStruct& message, bool mayBeUnread) {
  LocalConv conv = ConversationDBUtil::GetLocalConversation(message.convId)
                       .value_or(ConversationDBUtil::CreateConv(message.convId, GetSourceId(message),
                                                                message.sessionType));
  const bool isLatest = message.sendTime >= conv.latestMsgSendTime;
  if (!isLatest && message.convSeq <= conv.maxSeq) return;
  conv.maxSeq = std::max(conv.maxSeq, message.convSeq);
  if (isLatest) {
    const bool isNew = message.sendTime > conv.lastReadSeqTs;
    CheckAndUpdateLatestMsg(conv, message);
    conv.latestMsgSendTime = message.sendTime;
    if (isNew && message.atElem && message.atElem->isAtSelf) conv.groupAtType = 1;
    if (isNew && mayBeUnread && conv.recvMsgOpt == ChatConst::ReceiveMessage) ++conv.unreadCount;
  }
  ConversationDBUtil::InsertOrUpdate(conv);
  SocialController::Instance().convHandler.listener.onConvChanged.Raise(conv);
}

void ChatNotify::CheckAndUpdateLatestMsg(LocalConv& conv, const MsgStruct& message) {
  if (message.contentType != Constant::DeleteV3)
    conv.latestMsg = SocialSdk::Get().localization->GetContentText(message);
}

}  // namespace game
