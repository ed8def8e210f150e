/*
 * An answer takes the action out of the context, so the no that CloseStart gives after a tap on
 * the button finds nothing left to call.
 */
#include "game/items/ExtensionPopupDialog.h"

namespace game {

VIEW(ExtensionPopupDialog, UI::Dialog)

void ExtensionPopupDialog::ShowDialog(Phrase tipText, int index, std::function<void(int, bool)> action,
                                      Phrase title) {
  UI::Show<ExtensionPopupDialog>({std::move(title), std::move(tipText), std::move(action), index});
}

void ExtensionPopupDialog::ShowStart() {
  if (!dialogContext.title.empty()) titleText->Set(dialogContext.title);
  tipText->Set(dialogContext.tipText);
  sureBtn->onClick.Add([this] { SureOnclick(); });
}

void ExtensionPopupDialog::SureOnclick() {
  // The listener may close all windows, this one too.
  const Ref self(this);
  Answer(true);
  if (self) Close();
}

void ExtensionPopupDialog::Answer(bool isConfirmed) {
  // The field is emptied before the call, so an action that closes this window can't be called
  // again from within.
  if (const auto action = std::exchange(dialogContext.action, nullptr))
    action(dialogContext.index, isConfirmed);
}

}  // namespace game
