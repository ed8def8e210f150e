// The team's chat, and the way to the hall.
#pragma once
#include "engine/ui/Button.h"
#include "game/guild/chat/ChatField.h"
#include "game/ui/Dialog.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

class TeamPreviewDialog : public UI::Dialog {
 public:
  Part<ChatPanel> chatPanel;
  Part<Object> emptyPanel;
  Part<Button> hallBtn;
  FIELDS(chatPanel, emptyPanel, hallBtn)

  void ShowStart() override;
  void CloseStart() override { chatPanel->Leave(); }

 private:
  void SetView();
};

// What is unread in the team's chat, on the button that opens it.
class TeamHomeTip : public View {
 public:
  Part<RedPointUI> redPointUI;
  FIELDS(redPointUI)

  static Waiting Unread();
  void Awake() override;
};

}  // namespace game
