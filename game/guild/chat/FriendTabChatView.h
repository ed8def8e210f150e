// The conversations with friends, and beside them the chosen one.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/bridge/ClanHeadFrame.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/guild/chat/ChatField.h"
#include "game/socialsdk/chat/ChatRecords.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/general/TabPanelBase.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

struct ConversationViewModelUtil {
  static ConversationViewModel Transfer(const LocalConv& conv);
};

// Pins, mutes or deletes a conversation.
class ConversationItemBubble : public CommonBaseBubble {
 public:
  Part<Button> pinBtn, muteBtn, deleteBtn;
  FIELDS(pinBtn, muteBtn, deleteBtn)

  void Setup(const ConversationViewModel& conversation);
};

// A tap chooses it, and a long press offers more.
class FriendConversationItem : public View {
 public:
  Part<UGMButton> cell;
  Part<StateRoot> look;
  Part<Image> userHead;
  Part<ClanHeadFrame> groupHead;  // one of the two, for a user or a group
  Part<Text> userName, lastMessage, lastMessageTime;
  Part<RedPointUI> unread;
  Part<Object> pined, doNotDisturb;
  FIELDS(cell, look, userHead, groupHead, userName, lastMessage, lastMessageTime, unread, pined, doNotDisturb)

  void Setup(const ConversationViewModel& conversation, bool isChosen, std::function<void()> choose);
  void Awake() override;

 private:
  ConversationViewModel conversation_;
  std::function<void()> choose_;
};

class FriendTabChatView : public TabPanelBase {
 public:
  List<FriendConversationItem> conversations;
  Part<ChatPanel> chatPanel;
  Part<Text> friendChatCountText;
  Part<Object> empty;
  FIELDS(conversations, chatPanel, friendChatCountText, empty)

  void OpenPanel() override;
  void ClosePanel() override;
  void Update() override;
  // Forgets the chosen conversation. Until then the choice outlasts a look at other pages.
  void ClearConversationViewModel() { curUserId_.clear(); }

 private:
  void Refresh();

  std::string curUserId_, shownUserId_;
  bool isBegun_ = false;  // there are messages in the chosen one
  bool isStale_ = false;
};

}  // namespace game
