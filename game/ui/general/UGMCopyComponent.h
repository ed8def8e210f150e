// The bubble that offers to copy a text.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/View.h"

namespace game {

class UGMCopyComponent : public View {
 public:
  Part<Object> selected;  // marks what would be copied
  Part<Button> mask;      // takes the taps beside it
  Part<Group> copyPart;
  Part<Button> copyButton;
  bool needSelectedPanel = false;
  FIELDS(selected, mask, copyPart, copyButton, needSelectedPanel)

  void Awake() override;
  void ShowBubble() { Show(true); }
  void CloseBubble() { Show(false); }
  // `copy` does the copying; then the bubble goes.
  void CopyTextToClipboard(const std::function<void()>& copy);

 private:
  void Show(bool show);
};

}  // namespace game
