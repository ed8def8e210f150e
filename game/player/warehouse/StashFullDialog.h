// A warehouse is full and can't become larger. It leads there, since something in it has to go.
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/rules/StashType.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"

namespace game {

struct StashFullDialogContext {
  StashType stashType = StashType::Crop;
};

class StashFullDialog : public UI::DialogWith<StashFullDialogContext> {
 public:
  // For whoever has goods that don't fit. True: they can't be taken now. False: go on, what is too much goes
  // to the temporary store.
  static bool ShowDialog(StashType type);

  Part<Text> title;
  Part<Image> icon;
  Part<CloseButton> confirm;  // and opens the warehouse
  FIELDS(title, icon, confirm)

  void ShowStart() override;
};

}  // namespace game
