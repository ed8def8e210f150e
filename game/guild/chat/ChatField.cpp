/*
 * Runs one open conversation, from its history to sending and the operations on a message. Enter
 * empties the field, subscribes to the social client and loads the first page. History is listed
 * as soon as it comes, while live messages wait in arrivals_ until the next Update; both ways end
 * in PutInOrder. msgHashSet_ holds the ids of the messages handled so far, with or without a row,
 * and serves both to skip duplicates and to count how far the store has been read. ClearData has
 * to end the subscriptions before the field turns to another conversation.
 */
#include "game/guild/chat/ChatField.h"

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/guild/GuildModule.h"
#include "game/guild/WorldChatModule.h"
#include "game/guild/chat/ChatMsgBubble.h"
#include "game/net/Underway.h"
#include "game/orders/OrderHelpModule.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Game.h"
#include "game/protocol/Social.h"
#include "game/rules/ChatConst.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/friends/FriendItem.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/chat/TranslateHandler.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ChatField, View)
VIEW(ChatPanel, View)
VIEW(ChatDialog, UI::Dialog)

namespace {

SocialController& Social() { return SocialController::Instance(); }

// Those that have no number yet were written after all that were read by then.
bool IsEarlier(const ChatContentData& a, const ChatContentData& b) {
  // Of two messages with the same time, one with convSeq 7 precedes one with 0, which counts as
  // the largest number. Two without a number are equal, and a stable sort leaves them as they
  // were.
  const auto age = [](const MsgStruct& message) {
    return std::pair(message.sendTime, message.convSeq > 0 ? message.convSeq : INT64_MAX);
  };
  return age(a.message) < age(b.message);
}

// Revoked and deleted ones stay in the store, with another status. Some that are shown were never stored.
bool IsHidden(const MsgStruct& message) {
  const auto stored = ChatDbUtil::GetLocalChatLog(message.clientMsgID, message.sessionType);
  // Relies on the order of the statuses: those up to MsgStatusSendFailed are shown, those above it
  // are not. A message that isn't stored counts as visible.
  return stored && stored->status > ChatConst::MsgStatusSendFailed;
}

// Nobody can help with it any more.
bool IsDone(const ChatContentData& row) {
  if (const ws::HelpInitiate* request = row.HelpRequest()) {
    // A request whose content hasn't arrived isn't done, since nothing is known about it yet.
    const ws::HelpContent* help = GameManager::GuildModule().GetHelpContentById(request->helpid());
    // A gift may still be refused.
    return help && help->currpg() >= help->targetpg() && !Underway::Has("help.click");
  }
  if (ChatList::KindFor(row) != ChatList::OrderHelp) return false;
  const OrderManager& own = GameManager::OrderManager();
  // For own calls the player's orders decide, by plane and by train. For others it is the flag
  // from the game server, which counts only once their data is there.
  if (SocialHelper::IsSelf(row.message.sendID))
    return !OrderHelpModule::IsAnyAsking(own.GetOrderList(OrderType::Plane)) &&
           !OrderHelpModule::IsAnyAsking(own.GetOrderList(OrderType::Train));
  const ws::UserInfoEx& caller = GameManager::FriendsDataManager().GetUserInfoEx(row.message.sendID);
  return caller.has_userinfo() && !caller.orderishelp();
}

void QueryNamesIn(const std::vector<ChatContentData>& items) {
  FriendsDataManager& people = GameManager::FriendsDataManager();
  // The set merges repeated senders: ten messages from two strangers lead to one query with two
  // ids.
  std::set<std::string> strangers;
  for (const ChatContentData& item : items)
    if (!people.GetNameByFriendId(item.message.sendID)) strangers.insert(item.message.sendID);
  if (!strangers.empty())
    people.QueryUserInfosForType({strangers.begin(), strangers.end()}, QueryUserInfoType::baseInfo);
}

}  // namespace

void ChatField::Enter(std::string sourceId, int sessionType) {
  // First of all, so that no handler of the earlier conversation runs with the new ids.
  ClearData();
  sourceId_ = std::move(sourceId);
  sessionType_ = sessionType;
  convId_ = ChatUtil::GetConvIDBySessionType(sourceId_, sessionType);
  chatInput->Setup(convId_, ChatConst::IsGroupChatType(sessionType) ? sourceId_ : "", Invitation());
  // Has to follow Setup, which may bring back a draft that quotes a message since revoked.
  CancelHiddenQuote();
  chatInput->DisableChatInput(WhyNotWrite());
  chatList->onMessageOperation = [this](Object& at, const MsgStruct& message) {
    CommonBaseBubble::CreateBubble<ChatMsgBubble>(at)->Show(
        message, [self = Ref(this), message](ChatOperationType chosen) {
          if (self) self->OnMsgOperation(message, chosen);
        });
  };
  // Comes before the loading: if the store has nothing, the server is asked, and its answer
  // arrives through onRecvHistory.
  ListenToChat();
  PreLoadHistoryMessage();
  // The flag is reset as it is read, so this extra request to the server is made once.
  if (std::exchange(GameManager::GuildModule().IsInitShowChat, false))
    Social().chatHandler.GetHistoryMessageListFromServer(sourceId_, sessionType_);
  MarkRead();
  Social().convHandler.ConvBatchGetSeq({convId_});
}

// Nobody shall tell the world what was meant for a friend.
Phrase ChatField::Invitation() const {
  if (sessionType_ == ChatConst::SingleChatType)
    return LanguageHelper::Format("talk_to_one", UserDB::GetUserInfo(sourceId_).DisplayName());
  if (sessionType_ == ChatConst::WorldChannelChatType) return LanguageHelper::Text("talk_to_world");
  return LanguageHelper::Text(sessionType_ == ChatConst::ClanChatType ? "talk_to_clan" : "talk_to_group");
}

void ChatField::ClearData() {
  subscriptions_.End();
  sourceId_.clear();
  // Must be emptied together with the list. Otherwise messages of a conversation opened again
  // would count as known and get no rows.
  msgHashSet_.clear();
  unheard_.clear();
  arrivals_.clear();
  chatList->SetItems({});
}

void ChatField::ListenToChat() {
  auto& chat = Social().chatNotify.listener;
  // Merely notes the message. Several changes to one message before the next Update leave just the
  // last, so its row is set once.
  const auto arrive = [this](const MsgStruct& message) {
    if (Belongs(message)) arrivals_[message.clientMsgID] = message;
  };
  // The notice is passed on as an arrival because it may have a row of its own, in place of the
  // message that RemoveHidden has dropped.
  const auto withdraw = [this, arrive](const MsgStruct& notice) {
    if (!Belongs(notice)) return;
    RemoveHidden();
    isOutdated_ = true;  // others may quote it
    CancelHiddenQuote();
    arrive(notice);
  };
  subscriptions_ += chat.onRecvNewMessage.Subscribe(arrive);
  subscriptions_ += chat.onOutgoing.Subscribe(arrive);
  subscriptions_ += chat.onRevokeMessage.Subscribe(withdraw);
  subscriptions_ += chat.onDeleteMessage.Subscribe(withdraw);
  subscriptions_ +=
      chat.onRecvHistory.Subscribe([this](const std::vector<MsgStruct>& past) { LoadHistoryMessages(past); });
  subscriptions_ +=
      chat.onSendMessageError.Subscribe([this](const sdk::MsgDataResp& reply, const MsgStruct* refused) {
        // An error may come without its message, or for another conversation. Neither is reported
        // here.
        if (!refused || !Belongs(*refused)) return;
        Toast(reply.errcode() == Constant::Error_1009  ? "is_not_friend"
              : reply.errcode() == Constant::Error_601 ? "no_longer_friend"
                                                       : "send_message_error");
      });
  subscriptions_ +=
      Social().translate.listener.translated.Subscribe([this](const SocialTranslateData& result) {
        if (!result.RequestSuccess()) Toast("chat_no_translation");
        // Refreshed after a failure too, so that the row stops showing its dots.
        RefreshMsgItem(result.translateMsg.clientmsgid());
      });
  subscriptions_ +=
      Social().socialSdkMsgDispatcher.onUserInfoUpdate.Subscribe([this](const auto&) { isOutdated_ = true; });
  subscriptions_ += GameManager::GuildModule().HelpContentChange.Subscribe([this] { RemoveDoneRequests(); });
  subscriptions_ += Subscribe<EventFriendRefrsh>([this](const EventFriendRefrsh&) { RemoveDoneRequests(); });
  subscriptions_ += chatInput->onSend.Subscribe([this] { OnSendMessage(); });
  // A pull with a positive sign loads older messages. PullComplete follows either way, so the list
  // is told that the pull is over.
  subscriptions_ += chatList->onPullReleased.Subscribe([this](int sign) {
    if (sign > 0) PreLoadHistoryMessage();
    chatList->PullComplete();
  });
}

bool ChatField::Belongs(const MsgStruct& message) const {
  // A friend is the sender of what they write and the receiver of what the player writes, so
  // either id may match. The session type keeps out what the same friend writes in a group.
  return message.sessionType == sessionType_ && (message.sendID == sourceId_ || message.recvID == sourceId_);
}

void ChatField::Update() {
  if (!arrivals_.empty()) ShowArrivals();
  // However many events have set the flag since the last Update, the rows are refreshed once.
  // Arrivals go first, so that they are included.
  if (std::exchange(isOutdated_, false)) chatList->Refresh();
  MakeRoomForQuote();
  emptyTip->SetActive(chatList->Count() == 0);
}

// What was taken back isn't quoted, nor in a draft from before that.
void ChatField::CancelHiddenQuote() {
  if (chatInput->Quoted() && IsHidden(*chatInput->Quoted())) chatInput->OnCancelQuote();
}

// The quoted words stand between the messages and the place to answer.
void ChatField::MakeRoomForQuote() {
  Box& list = chatList->GetBox();
  const float height = chatInput->Quoted() ? Box::Of(chatInput->quoteGroup)->Size().y : 0;
  // Runs at every Update, but goes on only when the height has changed: a quote was added, removed
  // or resized.
  if (std::exchange(quoteHeight_, height) == height) return;
  // Asked before the list is resized, because the new size changes the answer. A quote 60 high
  // raises the list's lower edge to 160, and a player who was reading the newest message still
  // sees it.
  const bool wasAtEnd = chatList->IsAtEnd();
  constexpr float kAboveInput = 100;
  list.Stretch(0, kAboveInput + height);
  if (wasAtEnd) chatList->ScrollToEnd();
}

// --- The list ---

// Pages are read by count and not by time, since many messages may share a time.
void ChatField::PreLoadHistoryMessage() {
  const int rows = chatList->Count();
  do {
    // Asks for what is known plus a page. With 40 ids seen and pages of 20 it reads 60, of which
    // LoadHistoryMessages skips the 40.
    const size_t offered = msgHashSet_.size();
    LoadHistoryMessages(
        Social().chatHandler.GetHistoryMessageList(sourceId_, sessionType_, int(offered) + OnePageMsgCount));
    // No new id means that the store has nothing older, so the server is asked and the loop ends.
    // Otherwise it goes on until the number of rows changes. Each further round has added ids, so
    // it can't run forever.
    const bool isStoreAtItsEnd = msgHashSet_.size() == offered;
    if (isStoreAtItsEnd) return Social().chatHandler.GetHistoryMessageListFromServer(sourceId_, sessionType_);
  } while (chatList->Count() == rows);  // lapsed requests for help have no rows
}

void ChatField::LoadHistoryMessages(const std::vector<MsgStruct>& messages) {
  std::vector<ChatContentData> items;
  // The id is recorded even if the message gets no row. PreLoadHistoryMessage counts these ids,
  // and would otherwise take a page of lapsed requests for the end of the store.
  for (const MsgStruct& message : messages)
    if (Belongs(message) && msgHashSet_.insert(message.clientMsgID).second &&
        !ChatList::IsWorthARow(items.emplace_back(message)))
      items.pop_back();
  if (items.empty()) return;
  QueryNamesIn(items);
  QueryHelpIn(items);
  chatList->AddItemsAt(0, items, true);
  // The page was put at the front, but it may belong between rows that are already there.
  PutInOrder();
}

void ChatField::ShowArrivals() {
  std::vector<ChatContentData> added;
  bool isFromServer = false;
  // The map is emptied before the loop, so whatever arrives during it waits for the next Update.
  for (auto& [id, message] : std::exchange(arrivals_, {})) {
    msgHashSet_.insert(id);
    // Noted before the checks below, so a numbered message without a row also leads to MarkRead.
    // An own message that has no number yet doesn't.
    isFromServer |= message.convSeq > 0;
    ChatContentData item(std::move(message));
    if (!ChatList::IsWorthARow(item) || IsHidden(item.message)) continue;
    // An own message is listed while it is being sent. Its later states replace that row instead
    // of adding a second one.
    if (const int index = chatList->IndexOf(id); index >= 0)
      chatList->SetItem(index, std::move(item));
    else
      added.push_back(std::move(item));
  }
  if (!added.empty()) {
    // The arrivals come in no order of time, since they were gathered by id.
    std::ranges::sort(added, IsEarlier);
    chatList->InsertItemsAtEnd(added);
    chatList->SmoothScrollTo(chatList->Count() - 1, 0.5f, 0, 1);  // to the end, with its margin
    QueryHelpIn(added);
  }
  PutInOrder();
  if (isFromServer) MarkRead();
}

// Some messages fill a gap, and an own one gets its place from the server. Of all calls for help with orders
// by one person only the last stays: each leads to the same island.
void ChatField::PutInOrder() {
  // The check spares the list a rebuild in the usual case where new messages simply follow the
  // old.
  if (!std::ranges::is_sorted(chatList->Data(), IsEarlier)) {
    std::vector<ChatContentData> items = chatList->Data();
    std::ranges::stable_sort(items, IsEarlier);
    chatList->SetItems(std::move(items), true);
  }
  std::set<std::string> callers;
  // Goes from the end, so the first call met is the person's latest. For calls by Ann, Bob and Ann
  // the rows 2 and 1 stay and row 0 goes. A removal also shifts only rows that were already
  // visited.
  for (int index = chatList->Count() - 1; index >= 0; --index) {
    const ChatContentData& item = chatList->Data()[size_t(index)];
    if (ChatList::KindFor(item) == ChatList::OrderHelp && !callers.insert(item.message.sendID).second)
      chatList->RemoveItemsFrom(index, 1, true);
  }
}

void ChatField::RemoveHidden() {
  // Backwards, so that a removal doesn't shift the rows still to be checked.
  for (int index = chatList->Count() - 1; index >= 0; --index)
    if (IsHidden(chatList->Data()[size_t(index)].message)) chatList->RemoveItemsFrom(index, 1);
}

void ChatField::QueryHelpIn(const std::vector<ChatContentData>& items) {
  std::vector<ws::HelpInitiate> requests;
  for (const ChatContentData& item : items) {
    // Marks the row as not yet judged by RemoveDoneRequests, which may remove it at the first look
    // even while it is in sight.
    unheard_.insert(item.message.clientMsgID);
    if (item.HelpRequest()) requests.push_back(*item.HelpRequest());
  }
  if (!requests.empty()) GuildModule::SendHelpQueryContent(requests);
}

// They would bury those that are still open. But one that the player has seen open stays as long as it is in
// sight: they may be about to tap another one.
void ChatField::RemoveDoneRequests() {
  const int before = chatList->Count();
  for (int index = before - 1; index >= 0; --index) {
    const ChatContentData& row = chatList->Data()[size_t(index)];
    const ws::HelpInitiate* request = row.HelpRequest();
    const bool isKnown = !request || GameManager::GuildModule().GetHelpContentById(request->helpid());
    // erase returns 1 the first time only, so a row is new just once. While the content of its
    // request is unknown the erase is skipped, and the row remains new until there is something to
    // judge.
    const bool isNew = isKnown && unheard_.erase(row.message.clientMsgID) > 0;
    // Row is null for an index without a visible row. A done request thus goes at its first
    // judgement or once it is out of sight.
    if (IsDone(row) && (isNew || !chatList->Row(index))) chatList->RemoveItemsFrom(index, 1, true);
  }
  // The removals may have left the list short, so older messages are loaded to fill it.
  if (chatList->Count() < before) PreLoadHistoryMessage();
}

void ChatField::RefreshMsgItem(const std::string& clientMsgId) {
  // Asked first, because a translation changes the row's height and would push the end out of
  // sight.
  const bool wasAtEnd = chatList->IsAtEnd();
  if (const int index = chatList->IndexOf(clientMsgId); index >= 0) chatList->Refresh(index);
  if (wasAtEnd) chatList->ScrollToEnd();
}

void ChatField::MarkRead() const { Social().convHandler.MarkConversationRead(convId_); }

// --- What the player does ---

std::optional<Phrase> ChatField::WhyNotWrite() const {
  if (sessionType_ == ChatConst::SingleChatType && !FriendDB::IsFriend(sourceId_))
    return LanguageHelper::Text("is_not_friend");
  if (sessionType_ == ChatConst::ClanChatType || sessionType_ == ChatConst::TeamChatType) {
    // A group that the player has left, or that is gone, isn't among the joined ones. Both cases
    // give the same reason.
    const auto group = GroupDB::GetJoinedGroup(sourceId_);
    if (!group) return LanguageHelper::Text("guild_not_exist");
    if (group->muteSwitch == Constant::SwitchOn) return LanguageHelper::Text("group_mute_switch_on");
  }
  if (sessionType_ != ChatConst::WorldChannelChatType) return {};
  const UnlockControlModule& gates = GameManager::UnlockControlModule();
  if (!gates.IfModuleUnlocked(UnlockModuleType::WorldChatSend))
    return LanguageHelper::Format("unlock_world_chat_send",
                                  gates.UnlockLevel(UnlockModuleType::WorldChatSend));
  // For the world channel the ban is checked last. An empty result means that the player may
  // write.
  return GameManager::WorldChatModule().GetIfBaned();
}

void ChatField::OnSendMessage() {
  // Checked again at each send, since a friendship, a mute or a ban may have changed since Enter.
  // The input is switched on or off to match.
  const std::optional<Phrase> reason = WhyNotWrite();
  chatInput->DisableChatInput(reason);
  if (reason) return EventTipMessageOnce::ShowTipMessage(*reason);
  MsgStruct message = chatInput->Composed();
  // Nothing is sent and the input isn't cleared.
  if (message.content.empty()) return;
  Social().integration.SendNormalMessage(std::move(message), sourceId_, sessionType_);
  chatInput->Clear();
}

void ChatField::OnMsgOperation(const MsgStruct& message, ChatOperationType operation) {
  switch (operation) {
    case ChatOperationType::Copy:
      if (SocialSdk::Get().copyToClipboardFunc(SocialSdk::Get().localization->GetContentText(message)))
        Toast("copy_success");
      return;
    case ChatOperationType::Quote:
      return chatInput->OnQuoteMessage(message);
    case ChatOperationType::Mention:
      return chatInput->OnMention(UserDB::GetUserInfo(message.sendID));
    case ChatOperationType::Revoke:
      return Social().integration.RevokeMsg(message, sourceId_, sessionType_);
    case ChatOperationType::Delete:
      Social().integration.DeleteMsg(message);
      // The store may not know it any more.
      if (const int index = chatList->IndexOf(message.clientMsgID); index >= 0)
        chatList->RemoveItemsFrom(index, 1);
      return;
    case ChatOperationType::Translate:
      return Translate(message);
    case ChatOperationType::Report:
      Toast("social_report_success");
      return FirebaseAnalyticsUtil::SendEvent(
          "worldChatReport",
          fmt::format("{}@{}@{}@{}", message.sendID, message.content, message.sendTime, message.clientMsgID));
  }
}

// A translation that is known already is shown and hidden in turn.
void ChatField::Translate(const MsgStruct& message) {
  TranslateHandler& translator = Social().translate;
  // A second tap while the translation is on its way starts no second request.
  if (translator.Translating(message.clientMsgID)) return;
  if (SocialTranslateData* known = translator.TranslateByCache(message.clientMsgID))
    known->displayable = !known->displayable;
  else
    translator.Translate(message.clientMsgID, SocialSdk::Get().localization->GetContentText(message),
                         LanguageManager::CurrentLang());
  // Shows the result of the tap at once: the dots of a new request, or a known translation that
  // appears or disappears.
  RefreshMsgItem(message.clientMsgID);
}

// --- With a title ---

void ChatPanel::Enter(const ChatPanelVM& conversation) {
  object->SetActive(true);
  titleText->Set(conversation.Title);
  guildAvatarBox->object->SetActive(!conversation.AvatarId.empty());
  guildAvatarBox->SetGuildAvatar(conversation.AvatarId);
  chatField->Enter(conversation.SourceId, conversation.SessionType);
}

void ChatPanel::Leave() {
  // Ends the subscriptions as well, so that a closed panel takes in no messages and marks none as
  // read.
  chatField->ClearData();
  object->SetActive(false);
}

}  // namespace game
