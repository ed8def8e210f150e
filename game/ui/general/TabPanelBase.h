// A page of a window with tabs. What it listens to lasts while it is open.
#pragma once
#include "engine/ui/View.h"

namespace game {

class TabPanelBase : public View {
 public:
  // Whoever overrides one calls this first.
  virtual void OpenPanel() {
    subscriptions_.End();
    object->SetActive(true);
  }
  virtual void ClosePanel() {
    subscriptions_.End();
    object->SetActive(false);
  }
};

}  // namespace game
