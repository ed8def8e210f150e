// All of the player's conversations but those of teams and of clans that they have left.
// Only developers see it, in the social page of ExampleController.h; players have SocializePanel.
#pragma once
#include "engine/ui/ListView.h"
#include "game/guild/chat/FriendTabChatView.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

class ConversationPanel : public TabPanelBase {
 public:
  List<FriendConversationItem> conversationListPanel;
  Part<Object> empty;
  FIELDS(conversationListPanel, empty)

  Signal<const ConversationViewModel&> showChatAction;  // one was tapped
  void OpenPanel() override;
  void Update() override;

 private:
  void Refresh();
  bool isStale_ = false;
};

}  // namespace game
