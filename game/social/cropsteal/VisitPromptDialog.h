// A word about the nets and dogs on somebody's island: that there are some, or that one has caught a raccoon.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/ui/Dialog.h"

namespace game {

enum class PromptNpcType { Trap, StealFail };

struct VisitPromptDialogData {
  Phrase Title, Desc, ConfirmText = {};  // without the last one the button says what it always does
  game::PromptNpcType PromptNpcType = game::PromptNpcType::Trap;
  std::function<void()> CloseAction = {};  // when the player has confirmed, after it has closed
};

class VisitPromptDialog : public UI::DialogWith<VisitPromptDialogData> {
 public:
  static void ShowDialog(VisitPromptDialogData data) { UI::Show<VisitPromptDialog>(std::move(data)); }

  Part<StateRoot> look;  // Trap, StealFail
  Part<Text> titleText, descText;
  Part<Button> confirm, cancelBtn;
  FIELDS(look, titleText, descText, confirm, cancelBtn)

  void ShowStart() override;
  // A catch is told while the player is at something else: a tap for that would close it unread.
  bool IsCanCloseByClickMask() const override { return dialogContext.PromptNpcType == PromptNpcType::Trap; }
};

}  // namespace game
