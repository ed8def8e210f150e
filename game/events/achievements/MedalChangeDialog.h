// A medal has reached a new stage.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/Sparkles.h"

namespace game {

// Holds its own copy of the medal, so the caller's message needn't outlive the dialog.
struct MedalChangeContext {
  ws::MedalInfoV2 medal;
};

class MedalChangeDialog : public UI::DialogWith<MedalChangeContext> {
 public:
  Part<Image> medalIcon;
  Part<Text> medalText;
  Part<Sparkles> effect;
  FIELDS(medalIcon, medalText, effect)

  bool IfOpenShowDialogMask() const override { return false; }
  // Works the stage out from the medal itself, and closes at once if the configuration has no row
  // for it.
  void ShowStart() override;
};

}  // namespace game
