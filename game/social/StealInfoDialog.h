// A few lines that explain something, with one button: for any feature, not only for raccoons.
#pragma once
#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"

namespace game {

struct VegetealDialogContext {
  Phrase title, description, buttonText;
  std::function<void()> onClick = {};  // before the dialog closes
  bool isOnlyConfirmed = false;        // there is no other way to close it
};

class StealInfoDialog : public UI::DialogWith<VegetealDialogContext> {
 public:
  static void ShowDialog(VegetealDialogContext context) { UI::Show<StealInfoDialog>(std::move(context)); }

  Part<Text> titleText, descriptionText;
  Part<ScrollView> scrollRect;
  Part<CloseButton> confirm;
  FIELDS(titleText, descriptionText, scrollRect, confirm)

  void ShowStart() override;
  bool IsCanCloseByClickMask() const override { return !dialogContext.isOnlyConfirmed; }
};

}  // namespace game
