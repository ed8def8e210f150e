/*
 * Lists the player's conversations with single users and keeps the chat panel on the chosen one.
 * Events from the conversation handler and the message dispatcher just mark the tab as stale;
 * Update then calls Refresh, which builds the list anew, settles which user is current, moves the
 * chat panel there if needed and fills the rows. A tap on a row takes the same way through
 * Refresh. An empty conversationID marks a friend with whom no conversation exists yet, and
 * several steps depend on that.
 */
#include "game/guild/chat/FriendTabChatView.h"

#include <ranges>

#include "game/config/language/LanguageHelper.h"
#include "game/guild/bridge/SocialTexts.h"
#include "game/guild/views/CommonMsgDialog.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ChatConst.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/chat/ConversationHandler.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/users/LocalUser.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {

VIEW(ConversationItemBubble, View)
VIEW(FriendConversationItem, View)
VIEW(FriendTabChatView, View)

namespace {

ConversationHandler& Conversations() { return SocialController::Instance().convHandler; }

Phrase Preview(const ConversationViewModel& conversation) {
  if (conversation.latestMsg.empty()) return "--";
  constexpr int kLetters = 18;
  const Phrase beginning = ChatViewExt::Excerpt(conversation.latestMsg, kLetters);
  Phrase mentions;
  // The two bits are independent: a value of 3 puts both tags, in red, before the excerpt.
  if (conversation.groupAtType & 1) mentions += "[" + LanguageHelper::Text("chat_at_me") + "]";
  if (conversation.groupAtType & 2) mentions += "[" + LanguageHelper::Text("chat_at_all") + "]";
  return mentions.empty() ? beginning : Phrase::Colored("#ff0000", mentions) + beginning;
}

// The one that another window has asked for comes first, even before its first message. Friends with whom
// nothing was said yet come last, and among them the newest first: a tap begins it.
std::vector<ConversationViewModel> ConversationsOfTwo() {
  // Stored conversations without a text to show wait in silent unless they are pinned. They come
  // back through the friend list below, so one with a user who is no friend is left out.
  std::vector<ConversationViewModel> all, silent;
  for (const LocalConv& conv : ConversationDBUtil::GetAllLocalConversationList()) {
    if (conv.conversationType != ChatConst::SingleChatType) continue;
    const ConversationViewModel one = ConversationViewModelUtil::Transfer(conv);
    (one.latestMsg.empty() && !one.isPinned ? silent : all).push_back(one);
  }
  for (const auto& [id] : std::views::reverse(FriendDB::GetFriendList())) {
    if (std::ranges::count(all, id, &ConversationViewModel::userID) > 0) continue;
    const auto known = std::ranges::find(silent, id, &ConversationViewModel::userID);
    const LocalUser user = UserDB::GetUserInfo(id);
    // The stored entry is preferred because it has its conversationID; a friend without one gets a
    // bare model with that id empty.
    all.push_back(known != silent.end() ? *known
                                        : ConversationViewModel{.sessionType = ChatConst::SingleChatType,
                                                                .name = user.DisplayName(),
                                                                .faceUrl = user.faceURL,
                                                                .userID = id});
  }
  // If the wanted user is listed already, that entry moves to the front and the rest keep their
  // order: A B C D with C wanted becomes C A B D.
  if (const ConversationViewModel* wanted = GameManager::FriendsDataManager().GetFriendChatPanelData()) {
    const auto found = std::ranges::find(all, wanted->userID, &ConversationViewModel::userID);
    if (found == all.end())
      all.insert(all.begin(), *wanted);
    else
      std::rotate(all.begin(), found, found + 1);
  }
  return all;
}

}  // namespace

ConversationViewModel ConversationViewModelUtil::Transfer(const LocalConv& conv) {
  // The fields set below replace what was adapted. A group that isn't among the joined ones keeps
  // its adapted name and picture.
  auto model = game::Transfer::Adapt<ConversationViewModel>(conv);
  model.sessionType = conv.conversationType;
  if (conv.conversationType == ChatConst::SingleChatType) {
    const LocalUser user = UserDB::GetUserInfo(conv.userID);
    model.name = user.DisplayName();
    model.faceUrl = user.faceURL;
  } else if (const auto group = GroupDB::GetJoinedGroup(conv.groupID)) {
    const bool isWorld = conv.conversationType == ChatConst::WorldChannelChatType;
    model.name = isWorld ? LanguageHelper::Text("world_chat_title").Str() : group->groupName;
    model.faceUrl = group->faceURL;
  }
  // What was revoked or deleted since isn't shown again.
  constexpr int kRecent = 20;
  const auto recent =
      ChatDbUtil::GetMessageList(conv.conversationID, kRecent, std::max<int64_t>(0, conv.latestMsgSendTime));
  // The search runs from the back, where the newest message is, and stops at the first one not
  // marked as deleted.
  const auto newest = std::find_if(recent.rbegin(), recent.rend(), [](const MsgStruct& message) {
    return message.contentType != Constant::DeleteV3;
  });
  if (newest != recent.rend()) model.latestMsg = SocialSdk::Get().localization->GetContentText(*newest);
  return model;
}

void ConversationItemBubble::Setup(const ConversationViewModel& conversation) {
  // Any option other than plain receiving counts as muted. The state is captured with the click,
  // so the button does what its text said when the bubble was filled.
  const bool isMuted = conversation.recvMsgOpt != ChatConst::ReceiveMessage;
  pinBtn->text = LanguageHelper::Text(conversation.isPinned ? "msg_top_cancel" : "msg_top");
  muteBtn->text = LanguageHelper::Text(isMuted ? "msg_notify" : "msg_notify_cancel");
  pinBtn->onClick.Add([id = conversation.conversationID] { Conversations().MarkConversationPinned(id); });
  muteBtn->onClick.Add([id = conversation.conversationID, isMuted] {
    Conversations().MarkConversationRecvMsgOpt(
        id, isMuted ? ChatConst::ReceiveMessage : ChatConst::ReceiveNotNotifyMessage);
  });
  // The conversation is copied, as the answer may come after this bubble has closed.
  deleteBtn->onClick.Add([conversation] {
    CommonMsgDialog::Ask(LanguageHelper::Text("msg_delete_sure"), [conversation] {
      // The request from the other window has to be dropped too, or ConversationsOfTwo would put
      // the deleted conversation back on top.
      GameManager::FriendsDataManager().ClearFriendChatPanelData(conversation.userID);
      Conversations().DeleteConversation(conversation.conversationID);
    });
  });
  for (Button* button : {pinBtn.Get(), muteBtn.Get(), deleteBtn.Get()})
    button->onClick.Add([this] { CloseBubble(); });
}

void FriendConversationItem::Awake() {
  cell->onClick.Add([this] {
    const auto choose = choose_;  // choosing fills the cell anew
    choose();
  });
  cell->onLongPress.Add([this] {
    // A friend without a conversation has nothing to pin, mute or delete.
    if (conversation_.conversationID.empty()) return;
    CommonBaseBubble::CreateBubble<ConversationItemBubble>(*object)->Setup(conversation_);
  });
}

void FriendConversationItem::Setup(const ConversationViewModel& conversation, bool isChosen,
                                   std::function<void()> choose) {
  conversation_ = conversation;
  choose_ = std::move(choose);
  look->SetCurrentState(isChosen ? "Chosen" : "Normal");
  // A group without a picture of its own falls back to the user head with the "people" sprite.
  const bool isGroup = !conversation.groupID.empty(), hasBadge = isGroup && !conversation.faceUrl.empty();
  userHead->object->SetActive(!hasBadge);
  groupHead->object->SetActive(hasBadge);
  groupHead->Setup(hasBadge ? conversation.faceUrl : "");
  userHead->sprite = isGroup ? "people" : ItemArt::GetAvatarSprite(conversation.faceUrl, conversation.userID);
  userName->Set(conversation.DisplayName());
  lastMessage->Set(Preview(conversation));
  // The send time is in milliseconds and the server's clock in seconds: a message sent at 940000
  // with the clock at 1000 is 60 seconds old.
  const int64_t age = SocialSdk::Get().getServerTimestampFunc() - conversation.latestMsgSendTime / 1000;
  lastMessageTime->Set(conversation.latestMsg.empty() ? Phrase()
                                                      : SocialSdkViewUtils::GetIntervalByStamp(age));
  // The chosen conversation is open in the chat panel, so its row shows no unread count.
  unread->Follow([count = isChosen ? 0 : conversation.unreadCount] { return Waiting{.toCollect = count}; });
  pined->SetActive(conversation.isPinned);
  doNotDisturb->SetActive(conversation.recvMsgOpt != ChatConst::ReceiveMessage);
}

void FriendTabChatView::OpenPanel() {
  TabPanelBase::OpenPanel();
  // The events only set a flag, so a burst of them within one frame costs a single Refresh.
  const auto outdate = [this](const auto&...) { isStale_ = true; };
  subscriptions_ += Conversations().listener.onConvChanged.Subscribe(outdate);
  subscriptions_ += Conversations().listener.onConvSync.Subscribe(outdate);
  subscriptions_ += Conversations().listener.onConvAllSync.Subscribe(outdate);
  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onUserInfoUpdate.Subscribe(outdate);
  Refresh();
}

void FriendTabChatView::ClosePanel() {
  TabPanelBase::ClosePanel();
  chatPanel->Leave();
  // Forgetting the shown user makes the next Refresh enter the chat panel again, even for the same
  // user. curUserId_ stays, so the tab reopens on the same conversation.
  shownUserId_.clear();
}

void FriendTabChatView::Update() {
  // The flag is cleared before the refresh, so an event raised during it leads to another one in
  // the next frame.
  if (std::exchange(isStale_, false)) Refresh();
}

void FriendTabChatView::Refresh() {
  const std::vector<ConversationViewModel> all = ConversationsOfTwo();
  auto current = std::ranges::find(all, curUserId_, &ConversationViewModel::userID);
  // A conversation that was deleted makes way for the next one.
  if (current == all.end() || (isBegun_ && current->conversationID.empty())) current = all.begin();
  // Remembers whether the current conversation had an id. If it has lost it by the next Refresh,
  // it was deleted, though the friend may still be listed without one.
  isBegun_ = !all.empty() && !current->conversationID.empty();
  curUserId_ = all.empty() ? "" : current->userID;
  if (all.empty())
    chatPanel->Leave();
  else if (shownUserId_ != curUserId_)
    chatPanel->Enter({current->DisplayName(), curUserId_, ChatConst::SingleChatType});
  shownUserId_ = curUserId_;

  conversations.Show(all, &ConversationViewModel::conversationID,
                     [this](FriendConversationItem& row, const ConversationViewModel& conversation) {
                       row.Setup(conversation, conversation.userID == curUserId_,
                                 [this, id = conversation.userID] {
                                   // The id is captured by value, because the list that this row
                                   // was filled from is gone by the time of the tap.
                                   curUserId_ = id;
                                   // The tapped friend may have no conversation yet. With the flag
                                   // still set from the previous choice, Refresh would take that
                                   // for a deletion and jump to the first row.
                                   isBegun_ = false;
                                   Refresh();
                                 });
                     });
  empty->SetActive(all.empty());
  // Counts the rows with a conversation against the number of friends: two begun and five friends
  // give "2/5".
  const auto begun = std::ranges::count_if(
      all, [](const ConversationViewModel& conversation) { return !conversation.conversationID.empty(); });
  friendChatCountText->Set(LanguageHelper::Text("tag_friend") +
                           fmt::format(": {}/{}", begun, FriendDB::GetFriendListCount()));
}

}  // namespace game
