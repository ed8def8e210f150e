// A question that is answered by yes or no.
#pragma once
#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/Dialog.h"

namespace game {

struct ExtensionPopupDialogContext {
  Phrase title, tipText;
  std::function<void(int index, bool isConfirmed)> action;
  int index = 0;
};

class ExtensionPopupDialog : public UI::DialogWith<ExtensionPopupDialogContext> {
 public:
  // `action` is called once, with the index: every way out but the button is a no. An empty title leaves the
  // usual one.
  static void ShowDialog(Phrase tipText, int index, std::function<void(int, bool)> action, Phrase title = {});

  Part<Text> titleText, tipText;
  Part<Button> sureBtn;
  FIELDS(titleText, tipText, sureBtn)

  void ShowStart() override;
  void CloseStart() override { Answer(false); }

 private:
  void SureOnclick();
  void Answer(bool isConfirmed);
};

}  // namespace game
