/*
 * Fills a dialog with the title, text and button from its context, and lays the text out by its
 * height.
 */
#include "game/social/StealInfoDialog.h"

namespace game {

VIEW(StealInfoDialog, UI::Dialog)

void StealInfoDialog::ShowStart() {
  titleText->Set(dialogContext.title);
  descriptionText->Set(dialogContext.description);
  // Short words stand in the middle, long ones can be scrolled.
  descriptionText->object->SetParent(scrollRect->Content().object, false);
  // Has to come before the height is read, which decides position, content size and dragging.
  descriptionText->Fit();
  const Vec2 frame = scrollRect->GetBox().Size();
  const float height = descriptionText->GetBox().Size().y;
  // In a frame 300 high, a text of 100 moves down by 100; one of 400 starts at the top and can be
  // dragged.
  descriptionText->GetBox().SetPosition({0, -std::max(0.f, frame.y - height) / 2});
  scrollRect->Content().SetSize({frame.x, std::max(frame.y, height)});
  scrollRect->draggable = height > frame.y;
  confirm->text = dialogContext.buttonText;
  if (dialogContext.onClick) confirm->onClick.Add(dialogContext.onClick);
}

}  // namespace game
