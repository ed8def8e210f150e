// The account's page of the settings: its id, the outside identities that it is tied to, sign-out, deletion.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/Dialog.h"

namespace game {

class BindAccountDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<BindAccountDialog>(); }

  Part<Text> title, account;
  Part<Object> noServices;  // in place of the buttons of outside services
  Part<Button> bindFbButton, bindGoogleButton, bindAppleButton, bindVelqButton;
  Part<Button> logOutButton, deleteButton;
  Part<Object> fbSuccessObj, googleSuccessObj, appleSuccessObj, successObj;  // marks of what is tied
  FIELDS(title, account, noServices, bindFbButton, bindGoogleButton, bindAppleButton, logOutButton,
         deleteButton, fbSuccessObj, googleSuccessObj, appleSuccessObj, bindVelqButton, successObj)

  void ShowStart() override;

 private:
  void RefreshAccountData();
  void Bind(int type, std::string_view name);
  static Task<> BindAccount(Ref<BindAccountDialog> dialog, int type);
  void BindVelq();
  void Logout();
  void OnClickDeleteAccount();
};

}  // namespace game
