// Moves goods from the temporary store into their warehouses: the player picks them one by one.
#pragma once
#include "engine/ui/ListView.h"
#include "game/player/warehouse/StashItem.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

class TemporarilyTakeDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<TemporarilyTakeDialog>(); }

  List<StashItem> store, taken;
  Part<Object> emptyTip, takeTip;      // while there is nothing, and while nothing is picked
  std::array<Part<Text>, 3> capacity;  // of kGrowingStashes, with what is picked
  std::array<Part<Image>, 3> stashIcon;
  Part<AnimatedButton> moveOut;
  FIELDS(store, taken, emptyTip, takeTip, capacity, stashIcon, moveOut)

  void Awake() override;
  void ShowStart() override;
  // What is still picked goes back.
  void CloseStart() override;

 private:
  void RefreshList();
  void ShowRoom();
  void MoveOut();
};

}  // namespace game
