// The base of the full-screen frames: editing the island, planting, harvesting. They are written and opened
// as dialogs are, see Dialog.h, but leave the island within reach.
#pragma once
#include "game/ui/Dialog.h"

namespace game {

class UIFrame : public BaseUI {
 public:
  void Close() final;

  // For UI::Show.
  static UIFrame* ShowByName(std::string_view name, std::any context);
};

template <class Context>
using UIFrameWith = WithContext<UIFrame, Context>;

}  // namespace game
