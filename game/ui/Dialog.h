// The base of every dialog. UIModule opens, stacks and closes them.
//
//   class QuitGameDialog : public UI::Dialog {
//     Part<Button> yes, no;
//     FIELDS(yes, no)
//     void ShowStart() override;
//   };
//   VIEW(QuitGameDialog, UI::Dialog, "Dialogs/QuitGame")      // in the .cpp
//   ...
//   GameManager::UIModule().ShowDialog<QuitGameDialog>();
#pragma once
#include "game/ui/BaseUI.h"

namespace game::UI {

class Dialog : public BaseUI {
 public:
  // A tap beside it or the back key closes it.
  virtual bool IsCanCloseByClickMask() const { return true; }
  // It opens also when the top dialog is of the same class.
  virtual bool IfCanOpenMultiple() const { return false; }
  // Its buttons are told to the analytics.
  virtual bool IfAddLog() const { return true; }
  // Opens and closes without a movement.
  virtual bool CloseImmediately() const { return closeImmediately_; }
  virtual void SetCloseImmediately(bool value) { closeImmediately_ = value; }
  // Darkens what lies behind it.
  virtual bool IfOpenShowDialogMask() const { return true; }
  virtual bool IsFullScreen() const { return false; }

  void Close() override;
  void CloseImmediate();
  // Runs first in every close.
  virtual void UnSubscrible() {}

 private:
  bool closeImmediately_ = false;
};

}  // namespace game::UI
