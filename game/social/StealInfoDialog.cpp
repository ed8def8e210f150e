#include "game/social/StealInfoDialog.h"

#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(StealInfoDialog, UI::Dialog, "Common/StealInfoDialog")

void StealInfoDialog::ShowDialog(VegetealDialogContext context) {
  GameManager::UIModule().ShowDialog<StealInfoDialog>(std::move(context));
}

void StealInfoDialog::ShowStart() {
  UI::Dialog::ShowStart();
  const auto* context = Context<VegetealDialogContext>();
  if (!context) return;
  titleText->Set(context->title);
  descriptionText->Set(context->description);
  confirm->text = context->buttonText;
  confirm->onClick.Add([self = Ref(this), onClick = context->onClick] {
    if (onClick) onClick();
    if (self) self->Close();
  });
}

}  // namespace game
