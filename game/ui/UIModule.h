// Opens, stacks and closes the dialogs and full-screen frames.
#pragma once
#include <string_view>

#include "game/shell/BaseModule.h"

namespace game {

// Pending
class UIModule : public BaseModule {
 public:
  UIModule() : BaseModule(ModuleType::Common) {}

  void CloseAll() {}
  void CloseAllDialogs() {}
  void CloseAllUIDialogAndFrame() {}
  void CloseDialog(std::string_view name) {}
  // The next of those that wait until nothing else is open.
  void OpenCacheDialog() {}
  bool HasDialogOpen() const { return false; }
  bool HasFrameOpen() const { return false; }
  // The scene has changed, and the canvases with it.
  void ResetCanvas() {}
};

}  // namespace game
