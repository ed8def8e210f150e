/*
 * Lists the conversations and keeps the list current. Events merely set isStale_, and the next
 * Update clears it and calls Refresh, which reads, filters and shows everything anew. OpenPanel
 * calls Refresh itself, so the first list doesn't wait for an event.
 */
#include "game/guild/page/ConversationPanel.h"

#include "game/guild/GuildModule.h"
#include "game/rules/ChatConst.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/chat/ConversationHandler.h"

namespace game {

VIEW(ConversationPanel, View)

namespace {

// A clan chat of group 7 is left out while the player is in group 9. Kinds other than team and
// clan pass.
bool IsListed(const LocalConv& conv) {
  return conv.conversationType != ChatConst::TeamChatType &&
         (conv.conversationType != ChatConst::ClanChatType || conv.groupID == GuildModule::GroupID());
}

}  // namespace

void ConversationPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  // Fifty changes before the next Update cost one reading of the database, not fifty.
  const auto outdate = [this](const auto&...) { isStale_ = true; };
  auto& conversations = SocialController::Instance().convHandler.listener;
  subscriptions_ += conversations.onConvChanged.Subscribe(outdate);
  subscriptions_ += conversations.onConvSync.Subscribe(outdate);
  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onUserInfoUpdate.Subscribe(outdate);
  Refresh();
}

void ConversationPanel::Update() {
  // The flag is cleared before Refresh, so a change told during it is kept for the next Update.
  if (std::exchange(isStale_, false)) Refresh();
}

void ConversationPanel::Refresh() {
  std::vector<ConversationViewModel> listed;
  for (const LocalConv& conv : ConversationDBUtil::GetAllLocalConversationList())
    if (IsListed(conv)) listed.push_back(ConversationViewModelUtil::Transfer(conv));
  empty->SetActive(listed.empty());
  conversationListPanel.Show(listed, &ConversationViewModel::conversationID,
                             [this](FriendConversationItem& row, const ConversationViewModel& conversation) {
                               row.Setup(conversation, false,
                                         [this, conversation] { showChatAction.Raise(conversation); });
                             });
}

}  // namespace game
