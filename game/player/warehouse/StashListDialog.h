// For developers only, behind their panel: a warehouse and the temporary store as two pages beside each
// other.
#pragma once
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/rules/StashType.h"
#include "game/ui/widgets/SlideList.h"

namespace game {

class StashListItem : public SlidingNode {
 public:
  Part<Text> title;
  FIELDS(title)

  // `data`: the StashType.
  void RefreshData(const std::any& data, int index) override;
};

class StashListDialog : public WithContext<SlidDialogList, StashType> {
 public:
  // The temporary store opens on its own page, beside the barn.
  static void ShowDialog(StashType type) { UI::Show<StashListDialog>(type); }

  std::array<Part<Toggle>, 2> tab;
  FIELDS_OF(SlidDialogList, tab)

  void Awake() override;
  void ShowStart() override;
};

}  // namespace game
