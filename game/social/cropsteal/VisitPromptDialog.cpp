/*
 * Fills a prompt from its context and wires both buttons: confirming closes it and runs the
 * caller's action, cancelling just closes it.
 */
#include "game/social/cropsteal/VisitPromptDialog.h"

namespace game {

VIEW(VisitPromptDialog, UI::Dialog)

void VisitPromptDialog::ShowStart() {
  // Picked by number, so the look's states must stand in the order of PromptNpcType.
  look->SetCurrentState(int(dialogContext.PromptNpcType));
  titleText->Set(dialogContext.Title);
  descText->Set(dialogContext.Desc);
  if (!dialogContext.ConfirmText.empty()) confirm->text = dialogContext.ConfirmText;
  cancelBtn->onClick.Add([this] { Close(); });
  confirm->onClick.Add([this, go = dialogContext.CloseAction] {
    Close();
    if (go) go();
  });
}

}  // namespace game
