// Choosing a face and a name. Both only ask the social server; what it answers is what holds.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListView.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/protocol/SocialFwd.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

class AvatarCell : public View {
 public:
  Part<StateRoot> look;  // Open, Chosen, Locked
  Part<Button> cell;
  Part<Image> face;
  FIELDS(look, cell, face)
};

struct SetAvatarDialogContext {
  std::string CurAvatarId;
};

// The choice is sent when it closes.
class SetAvatarDialog : public UI::DialogWith<SetAvatarDialogContext> {
 public:
  static void ShowDialog(std::string curAvatarId) { UI::Show<SetAvatarDialog>({std::move(curAvatarId)}); }

  List<AvatarCell> faces;
  FIELDS(faces)

  void ShowStart() override;
  void CloseStart() override;

 private:
  void Choose(const std::string& avatarId);

  std::string curAvatarId_;
};

struct SetNameDialogContext {
  std::string UserName;
  std::function<void()> goOn = {};  // once the player has answered, or wants to be left alone
};

// The setting "PreServerCode", typed as a name, leads developers to the pre-release server instead.
class SetNameDialog : public UI::DialogWith<SetNameDialogContext> {
 public:
  static void ShowDialog(std::string userName) { UI::Show<SetNameDialog>({std::move(userName)}); }
  // Once a sign-in, a player without a name is asked for one, and then goes on, whatever they have answered.
  // False when there is nothing to ask.
  static bool AskTheNameless(std::function<void()> goOn);
  // It is the one that everybody begins with.
  static bool IsGivenName(std::string_view userName);

  Part<InputField> inputField;
  Part<Text> problem;  // with the name that was tried last
  Part<AnimatedButton> sureButton;
  FIELDS(inputField, problem, sureButton)

  void ShowStart() override;
  void Dismiss() override;

 private:
  void OnInputValueChanged(const std::string& text);
  void ConfimName();
  void TellProblem(const Phrase& text);
  void OnAnswer(const sdk::GeneralMsgData& reply);
};

}  // namespace game
