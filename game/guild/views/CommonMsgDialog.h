// A message with up to two answers.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"

namespace game {

struct CommonMsgDialogCtx {
  Phrase title, msg;
  Phrase btnTxtPositive, btnTxtNegative;  // a button without a text is hidden
  std::function<void()> positiveAction, negativeAction, closeClickAction;
  bool showCloseBtn = false;  // a tap beside the window and the back key do the same as this button
  bool positiveClickClose = true, negativeClickClose = true;
  std::function<void()> onCloseAction;
  Vec2 alignmentOptions{0.5f};  // of the message
};

class CommonMsgDialog : public UI::DialogWith<CommonMsgDialogCtx> {
 public:
  // A question, to be confirmed or cancelled. Whoever closes it has answered neither yes nor no.
  static CommonMsgDialog* Ask(Phrase question, std::function<void()> yes, std::function<void()> no = nullptr,
                              std::string_view titleKey = "notice");

  Part<Text> titleTxt, msgTxt;
  Part<Button> positiveBtn, negativeBtn;
  Part<CloseButton> closeBtn;
  FIELDS(titleTxt, msgTxt, positiveBtn, negativeBtn, closeBtn)

  bool IfCanOpenMultiple() const override { return true; }
  void ShowStart() override;
  void Dismiss() override;

 private:
  void Answer(const std::function<void()>& action, bool closes);
};

}  // namespace game
