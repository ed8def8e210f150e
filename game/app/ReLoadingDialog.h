// Waits for the connection.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/ui/Dialog.h"

namespace game {

class ReLoadingDialog : public UI::Dialog {
 public:
  // With showReconnectIfTimeout it gives up after a while and asks again.
  static void ShowDialog(bool closeAllDialogs, bool showReconnectIfTimeout);
  static void CloseThisDialog();

  Part<Button> confirmButton;  // leaves the game
  Part<Image> loadingImage;
  float rotationDuration = 2;  // seconds for a turn
  FIELDS(confirmButton, loadingImage, rotationDuration)

  void ShowStart() override;
  bool IsCanCloseByClickMask() const override { return false; }
  bool CloseImmediately() const override { return true; }

 private:
  Task<> GiveUp(std::stop_token stop);
};

}  // namespace game
