// The clan's chat, at the side of the home screen.
#pragma once
#include "engine/ui/View.h"

namespace game {

// Pending
class SocializePanel : public View {
 public:
  bool panelIsOn = false;
  void CloseGuildChatPanel() {}
  void OpenGuildChatPanel(int tab) {}
};

}  // namespace game
