/*
 * Shows the message and buttons described by the context given to UI::Show. Both buttons and
 * Dismiss end in Answer, which runs the matching action and then closes the window if it should.
 */
#include "game/guild/views/CommonMsgDialog.h"

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"

namespace game {

VIEW(CommonMsgDialog, UI::Dialog)

CommonMsgDialog* CommonMsgDialog::Ask(Phrase question, std::function<void()> yes, std::function<void()> no,
                                      std::string_view titleKey) {
  return UI::Show<CommonMsgDialog>({.title = LanguageHelper::Text(titleKey),
                                    .msg = std::move(question),
                                    .btnTxtPositive = LanguageHelper::Text("confirm"),
                                    .btnTxtNegative = LanguageHelper::Text("cancel"),
                                    .positiveAction = std::move(yes),
                                    .negativeAction = std::move(no),
                                    .showCloseBtn = true});
}

void CommonMsgDialog::ShowStart() {
  // Without a message the window goes at once, and none of its actions is called.
  if (dialogContext.msg.empty()) return Close();
  titleTxt->Set(dialogContext.title);
  msgTxt->Set(dialogContext.msg);
  msgTxt->align = dialogContext.alignmentOptions;
  positiveBtn->text = dialogContext.btnTxtPositive;
  negativeBtn->text = dialogContext.btnTxtNegative;
  for (Button* button : {positiveBtn.Get(), negativeBtn.Get()})
    button->object->SetActive(!button->text.empty());
  closeBtn->object->SetActive(dialogContext.showCloseBtn);
  positiveBtn->onClick.Add(
      [this] { Answer(dialogContext.positiveAction, dialogContext.positiveClickClose); });
  negativeBtn->onClick.Add(
      [this] { Answer(dialogContext.negativeAction, dialogContext.negativeClickClose); });
}

void CommonMsgDialog::Dismiss() {
  // Without a close button this does nothing, so the player has to use one of the answers.
  if (dialogContext.showCloseBtn) Answer(dialogContext.closeClickAction, true);
}

void CommonMsgDialog::Answer(const std::function<void()>& action, bool closes) {
  // An empty action is allowed, and the button then only closes. With positiveClickClose false the
  // window stays, and a further tap runs the action again.
  if (action) action();
  if (closes) Close();
}

}  // namespace game
