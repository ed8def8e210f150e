#include "game/social/StealInfoDialog.h"

namespace game {

VIEW(StealInfoDialog, UI::Dialog, "Common/StealInfoDialog")

void StealInfoDialog::ShowStart() {
  titleText->Set(dialogContext.title);
  descriptionText->Set(dialogContext.description);
  confirm->text = dialogContext.buttonText;
  confirm->onClick.Add([self = Ref(this), onClick = dialogContext.onClick] {
    if (onClick) onClick();
    if (self) self->Close();
  });
}

}  // namespace game
