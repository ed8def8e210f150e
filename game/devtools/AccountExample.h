// The account SDK by itself, for developers: one panel signs in, the other binds, signs out and deletes. It
// works on this device's real account, through the SDK as the game has started it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"

namespace game {

// Asks for an address, has a code sent there, and asks for that.
class ExampleEmailField : public View {
 public:
  Part<InputField> emailField;
  Part<Button> okButton;
  FIELDS(emailField, okButton)

  Signal<std::string, std::string> onCode;  // the address, and what was typed

  void Awake() override;
  void WaitEmail();

 private:
  Task<> SimulateEmailLogin(std::stop_token stop);

  std::string email_;
};

class AccountExample : public View {
 public:
  Part<StateRoot> panel;
  Part<Text> idText;
  std::array<Part<Button>, 4> ways;  // e-mail, Facebook, Google, Game Center
  Part<Button> logoutButton, deleteButton;
  Part<ExampleEmailField> emailField;
  FIELDS(panel, idText, ways, logoutButton, deleteButton, emailField)

  void Start() override;

 private:
  void UpdateView();
  // Shows what has come of it.
  template <class Result>
  void Do(Task<Result> operation, std::string_view done);
};

}  // namespace game
