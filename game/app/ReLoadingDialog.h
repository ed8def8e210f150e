// The spinner that the player sees while the game waits for the connection.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/ui/Dialog.h"

namespace game {

struct ReLoadingDialogContext {
  bool showReconnectIfTimeout = false;
};

class ReLoadingDialog : public UI::DialogWith<ReLoadingDialogContext> {
 public:
  // With showReconnectIfTimeout it gives up after a while and asks again.
  static void ShowDialog(bool closeAllDialogs, bool showReconnectIfTimeout);
  static void CloseThisDialog();

  Part<Button> confirmButton;  // leaves the game
  Part<Image> loadingImage;
  float rotationDuration = 2;  // seconds for a turn
  FIELDS(confirmButton, loadingImage, rotationDuration)

  void ShowStart() override;
  int Layer() const override { return UILayerConst::HighLayer; }
  bool IsCanCloseByClickMask() const override { return false; }

 private:
  Task<> GiveUp(std::stop_token stop);
};

}  // namespace game
