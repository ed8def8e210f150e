/*
 * Mirrors the server's conversation list in the local database and works out which messages the
 * device lacks. Pushes enter through DoHandlePushMessage. A boot sync replaces the stored list and
 * asks for missing sequence ranges, and the ascending reply returns through OnPulled to
 * OnCaughtUp. pullingConvSet joins the two ends: CheckConvPullBySeqs puts a conversation in, and
 * OnCaughtUp or a refusal takes it out, so a pull under way isn't repeated. Changes the player
 * makes to a record are stored first, then sent with ModifyConv, then told to the listeners. Red
 * dots are summed from the database, so CheckRedChat has to follow the writes.
 */
#include "game/socialsdk/chat/ConversationHandler.h"

#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/store/DB.h"

namespace game {
namespace {

using Convs = ConversationDBUtil;

// The first that the device lacks of the newest messages. It may have later ones: what is said while a
// connection begins overtakes what was missed before.
int64_t FirstMissing(const LocalConv& conv) {
  // With maxSeq 200 and minSeq 0 the search starts at 150, so at most 51 messages, 150 to 200, are
  // asked for. A maxSeq of 20 would give -30, hence the floor of 1. Callers take a result above
  // maxSeq to mean that nothing is missing.
  const int64_t first = std::max({int64_t{1}, conv.minSeq, conv.maxSeq - ConversationHandler::kSeqPage});
  return ChatDbUtil::GetFirstMissing(conv.conversationID, first, conv.maxSeq);
}

// In place of the stored record, if there is one.
void StoreFromServer(LocalConv& conv) {
  if (const auto stored = Convs::GetLocalConversation(conv.conversationID))
    Convs::AdaptLocalData(conv, *stored);
  // Counted on the device after the merge, in place of the number the server sent. conv is changed
  // in place, so OnNotification raises the record just as it was stored.
  conv.unreadCount = ChatDbUtil::CountUnread(conv);
  Convs::InsertOrUpdate(conv);
}

// Messages from while a clock was ahead have other times on the server since it was put right. The device's
// copies would count as unread for as long, and later ones as old, so all of that conversation is fetched
// again.
void ForgetWrongTimes() {
  constexpr int64_t kLag = 60'000;  // the game's clock may be a little behind
  for (LocalConv& conv : Convs::GetAllLocalConversationList()) {
    // With the clock at 1,000,000, a newest message at 1,060,000 is left alone, while one at
    // 1,060,001 has its conversation wiped.
    if (conv.latestMsgSendTime <= SocialHelper::GetMillionSeconds() + kLag) continue;
    ChatDbUtil::DeleteMessageList(conv.conversationID);
    // The zero time keeps the test above from matching this record again. maxSeq stays, so
    // FirstMissing finds the newest page gone and the pull in OnBootSync can fetch it.
    conv.latestMsgSendTime = conv.unreadCount = 0;
    Convs::InsertOrUpdate(conv);
  }
}

// Null for a conversation that counts for none.
const char* RedDotKeyOf(const LocalConv& conv, const ConversationConfig& config) {
  if (conv.conversationType == ChatConst::SingleChatType)
    return config.privateSpecialConv.contains(conv.userID) ? SocialSdk::RedDotKey_PrivateSpecialChat
                                                           : SocialSdk::RedDotKey_PrivateChat;
  // Without a joined group there is no dot to add to, so what is still unread in such a
  // conversation isn't counted.
  const std::optional<LocalGroup> group = GroupDB::GetJoinedGroup(conv.groupID);
  if (!group || !ChatConst::IsGroupChatType(conv.conversationType)) return nullptr;
  if (group->groupType == GroupType::Team) return SocialSdk::RedDotKey_TeamChat;
  if (group->groupType == GroupType::Clan) return SocialSdk::RedDotKey_ClanChat;
  if (group->groupType == GroupType::WorldChannel) return SocialSdk::RedDotKey_WorldChat;
  return SocialSdk::RedDotKey_GroupChat;
}

}  // namespace

// --- What the player does ---

void ConversationHandler::MarkConversationRead(const std::string& convId) {
  std::optional<LocalConv> conv = Convs::GetLocalConversation(convId);
  if (!conv) return;
  // The exchange clears the mention and tells whether there was one. Each update names a single
  // field, so a cleared mention needs a second event, sent only if there was something to clear.
  const bool wasMentioned = std::exchange(conv->groupAtType, 0) != 0;
  conv->unreadCount = 0;
  // Not up to now: without a line, others may have said more since.
  if (const auto newest = ChatDbUtil::GetMaxConvSeqMsg(convId)) conv->lastReadSeqTs = newest->sendTime;
  conv->lastReadSeq = conv->maxSeq;
  Convs::InsertOrUpdate(*conv);
  ModifyConv(*conv, ChatConst::FieldUnread);
  if (wasMentioned) ModifyConv(*conv, ChatConst::FieldGroupAtType);
  listener.onConvChanged.Raise(*conv);
  CheckRedChat();
}

void ConversationHandler::MarkConversationPinned(const std::string& convId) {
  std::optional<LocalConv> conv = Convs::GetLocalConversation(convId);
  if (!conv) return;
  conv->isPinned = !conv->isPinned;
  Convs::InsertOrUpdate(*conv);
  ModifyConv(*conv, ChatConst::FieldIsPinned);
  // Told as a change to the list, not to one conversation. The unread counts are untouched, so the
  // red dots needn't be sent again.
  listener.onConvSync.Raise();
}

void ConversationHandler::MarkConversationRecvMsgOpt(const std::string& convId, int recvMsgOpt) {
  std::optional<LocalConv> conv = Convs::GetLocalConversation(convId);
  if (!conv) return;
  conv->recvMsgOpt = recvMsgOpt;
  Convs::InsertOrUpdate(*conv);
  ModifyConv(*conv, ChatConst::FieldRecvMsgOpt);
  listener.onConvChanged.Raise(*conv);
  CheckRedChat();
}

// Sends the whole record, with fieldType naming the one field that has changed. Nothing is stored
// here, so the callers save the record themselves.
void ConversationHandler::ModifyConv(const LocalConv& conv, int fieldType) {
  sdk::ConversationFieldUpdateReq request;
  request.set_conversationid(conv.conversationID);
  Transfer::Adapt(conv, *request.mutable_conversation());
  request.set_fieldtype(fieldType);
  request.set_lastreadseq(conv.lastReadSeq);
  request.set_serverid(SocialSdk::Get().getAppIdFunc());
  WSUtils::SendEvent("conversation.field.update", request);
}

// The local rows go at once, without waiting for an answer. The dots come last, because the
// deleted unread count must be out of the database when they are summed.
void ConversationHandler::DeleteConversation(const std::string& convId) {
  Convs::DeleteLocalConversation(convId);
  ChatDbUtil::DeleteMessageList(convId);
  WSUtils::SendEvent("conversation.delete", sdk::DelConversationReq({.owneruserid = SocialHelper::UserId(),
                                                                     .conversationid = convId}));
  listener.onConvSync.Raise();
  CheckRedChat();
}

void ConversationHandler::InsertWorldChannel() {
  const std::optional<LocalGroup> world = GroupDB::GetJoinedGroupByType(GroupType::WorldChannel);
  if (!world) return;
  const LocalConv conv = ChatHandler::GetOrCreateLocalConv(world->groupID, ChatConst::WorldChannelChatType);
  // A stored channel is left as it is, so calling this again overwrites nothing and raises
  // nothing.
  if (Convs::GetLocalConversation(conv.conversationID)) return;
  Convs::InsertOrUpdate(conv);
  listener.onConvChanged.Raise(conv);
}

void ConversationHandler::CheckRedChat() {
  const ConversationConfig config = SocialSdk::Get().getConvConfig();
  std::map<std::string_view, int> sums;
  // Two private chats with 3 and 4 unread give 7 under one key. The map compares the text of the
  // keys, not their addresses.
  for (const LocalConv& conv :
       SocialSdk::Db().Query<LocalConv>().WhereAbove(&LocalConv::unreadCount, 0).All())
    if (const char* key = RedDotKeyOf(conv, config)) sums[key] += conv.unreadCount;
  // sums[key] yields 0 for a key that no conversation had. That 0 is sent too, so an earlier
  // number doesn't stay on the dot.
  for (const char* key : {SocialSdk::RedDotKey_PrivateChat, SocialSdk::RedDotKey_PrivateSpecialChat,
                          SocialSdk::RedDotKey_ClanChat, SocialSdk::RedDotKey_GroupChat,
                          SocialSdk::RedDotKey_TeamChat, SocialSdk::RedDotKey_WorldChat})
    SocialSdk::SendEventRedDot(key, sums[key]);
}

// --- The server's list ---

void ConversationHandler::DoHandlePushMessage(const sdk::GeneralMsgData& push) {
  const std::string &event = push.event(), &data = push.data();
  // Comes before the test for empty data, because a sync without a list still has to clean up,
  // pull and tell the listeners.
  if (event == "conversation.sync") return OnBootSync(data);
  // The refusal is taken to cover all pulls under way. Ids left in the set would keep
  // CheckConvPullBySeqs from asking for those messages again.
  if (event == "msg.pull.by.seqs" && WSUtils::IsRefusal(push.errcode())) return pullingConvSet.clear();
  if (data.empty()) return;
  if (event == "conv.notification") return WSUtils::Hand(data, *this, &ConversationHandler::OnNotification);
  if (event == "msg.pull.by.seqs") return WSUtils::Hand(data, *this, &ConversationHandler::OnPulled);
  if (event == "conversation.batch.get.seq")
    return WSUtils::Hand(data, *this, &ConversationHandler::OnBatchSeq);
}

void ConversationHandler::OnBootSync(const std::string& data) {
  // The order matters: wrong times are wiped before unread messages are counted and missing ones
  // looked for, and the list is stored before the pull so that maxSeq is the server's. Without
  // data the stored list is kept.
  ForgetWrongTimes();
  if (!data.empty()) InsertOrUpdateConv(WSUtils::Read<sdk::ConversationBootSyncResp>(data).conversations());
  CheckConvPullBySeqs(Convs::GetAllLocalConversationList());
  CheckRedChat();
  listener.onConvAllSync.Raise();
}

void ConversationHandler::InsertOrUpdateConv(const Repeated<sdk::Conversation>& list) {
  std::vector<LocalConv> now = Transfer::AdaptAll<LocalConv>(list);
  const std::vector<LocalConv> stored = Convs::GetAllLocalConversationList();
  // aInBNot and changes index into now, bInANot into stored. A stored conversation that the list
  // lacks is deleted, and the transaction keeps a half-applied list from remaining.
  const WSUtils::DiffResult diff = WSUtils::CheckDiff(now, stored, &LocalConv::conversationID);
  SocialSdk::Db().Transaction([&] {
    for (const int i : diff.aInBNot) StoreFromServer(now[i]);
    for (const int i : diff.changes) StoreFromServer(now[i]);
    for (const int i : diff.bInANot) Convs::DeleteLocalConversation(stored[i].conversationID);
  });
}

void ConversationHandler::OnNotification(const sdk::TipsComm& tips) {
  if (tips.tipstype() != Constant::ConversationChangeNotification) return;
  auto conv =
      Transfer::Adapt<LocalConv>(WSUtils::Read<sdk::ConversationUpdateTips>(tips.detail()).conversation());
  if (Convs::GetLocalConversation(conv.conversationID)) {
    StoreFromServer(conv);
    listener.onConvChanged.Raise(conv);
  } else {
    Convs::InsertOrUpdate(conv);
    listener.onConvSync.Raise();
  }
  CheckRedChat();
}

// --- Catching up ---

void ConversationHandler::CheckConvPullBySeqs(const std::vector<LocalConv>& convs) {
  sdk::PullMessageBySeqsReq request({.userid = SocialHelper::UserId()});
  for (const LocalConv& conv : convs) {
    const int64_t first = FirstMissing(conv);
    // The order of the tests matters: a conversation that lacks nothing must not enter the set,
    // since no reply would take it out. A failed insert means that its pull is still under way.
    if (first > conv.maxSeq || !pullingConvSet.insert(conv.conversationID).second) continue;
    sdk::SeqRange& range = *request.add_seqranges();
    range.set_conversationid(conv.conversationID);
    range.set_begin(first);
    range.set_end(conv.maxSeq);
    // Notes what lies between the stored messages and the fetched page. With maxSeq 200, a low
    // minSeq and messages up to 120, the page starts at 150 and the gap is 121 to 149. With all
    // messages up to 170, the first missing is 171, before is 170, and there is no gap. Nor is
    // there one when nothing older is stored.
    const auto before = ChatDbUtil::GetMaxConvSeqMsg(conv.conversationID, first - 1);
    if (before && before->convSeq < first - 1 && conv.conversationType != ChatConst::WorldChannelChatType)
      SocialSdk::Db().InsertOrReplace(LocalChatGap{conv.conversationID, before->convSeq + 1, first - 1});
  }
  if (!request.seqranges().empty()) WSUtils::SendEvent("msg.pull.by.seqs", request);
}

void ConversationHandler::OnPulled(const sdk::PullMessageBySeqsResp& reply) {
  // The whole reply is one transaction, and the dots are summed once after it instead of once per
  // conversation.
  SocialSdk::Db().Transaction([&] {
    for (const auto& [convId, pulled] : reply.msgs()) {
      if (reply.order() == sdk::PullOrderAsc) OnCaughtUp(convId, pulled);
      if (reply.order() == sdk::PullOrderDesc)
        SocialController::Instance().chatNotify.OnHandlePullHistory(convId, pulled.msgs());
    }
  });
  if (reply.order() == sdk::PullOrderAsc) CheckRedChat();
}

void ConversationHandler::OnCaughtUp(const std::string& convId, const sdk::PullMsgs& pulled) {
  // Taken out even when the reply holds no messages, so that a later check can ask again.
  pullingConvSet.erase(convId);
  // The last message is the newest because OnPulled passes only ascending replies here.
  const int64_t last = pulled.msgs().empty() ? 0 : pulled.msgs().rbegin()->convseq();
  if (last < 1) return;
  for (const sdk::MsgData& message : pulled.msgs())
    SocialController::Instance().chatNotify.OnDoCallbackIM(message);
  // Read after the messages are handed on, so that a change made to the record on the way isn't
  // overwritten by an older copy. maxSeq is raised here, never lowered.
  if (std::optional<LocalConv> conv = Convs::GetLocalConversation(convId); conv && last > conv->maxSeq) {
    conv->maxSeq = last;
    Convs::InsertOrUpdate(*conv);
  }
}

void ConversationHandler::ConvBatchGetSeq(const std::vector<std::string>& convIds) {
  sdk::ConversationBatchGetSeqReq request({.serverid = SocialSdk::Get().getAppIdFunc()});
  // Conversations that aren't stored, or whose newest page is complete, are left out, and with
  // none remaining no request is sent.
  for (const std::string& id : convIds)
    if (const auto conv = Convs::GetLocalConversation(id); conv && FirstMissing(*conv) <= conv->maxSeq)
      request.add_conversationidlist(id);
  if (!request.conversationidlist().empty()) WSUtils::SendEvent("conversation.batch.get.seq", request);
}

void ConversationHandler::OnBatchSeq(const sdk::ConversationBatchGetSeqResp& reply) {
  std::vector<LocalConv> raised;
  for (const sdk::Conversation& told : reply.conversationlist()) {
    const std::optional<LocalConv> conv = Convs::GetLocalConversation(told.conversationid());
    // The copies carry the new maxSeq, which CheckConvPullBySeqs takes from the records it is
    // given. With messages stored up to 80 and an answer of 83, it asks for 81 to 83.
    if (conv && told.maxseq() > conv->maxSeq) raised.emplace_back(*conv).maxSeq = told.maxseq();
  }
  Convs::InsertOrUpdateBatch(raised);
  CheckConvPullBySeqs(raised);
}

}  // namespace game
