// Tells that the connection is gone, and connects again when the player wants it. Rewards and other windows
// that open meanwhile lie behind it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"

namespace game {

struct ReConnectDialogContext {
  bool ifGetConfig = false;
  std::string content;
  bool isConnect = false;  // there is a connection: confirming only closes it
  bool couldShow = false;  // the home scene, before this question
};

class ReConnectDialog : public UI::DialogWith<ReConnectDialogContext> {
 public:
  // With ifGetConfig, and while the splash shows, the game starts over; else it goes on. `content` is the key
  // of the text that tells what is wrong.
  static void ShowDialog(bool ifGetConfig = false, std::string_view content = "connection_content");
  static void CloseThisDialog();
  // Takes the question back: the start goes on after all.
  static void Withdraw();
  static bool IsOpen();

  Part<CloseButton> closeButton;
  Part<Button> confirmButton;
  Part<Text> title, content;
  FIELDS(closeButton, confirmButton, title, content)

  void ShowStart() override;
  void Dismiss() override;
  int Layer() const override { return UILayerConst::HighLayer; }
  bool IsCanCloseByClickMask() const override { return false; }

 private:
  void OnClickConfirm();
};

}  // namespace game
