// What it takes to clear the next plot, beside what the player has, and the button that begins it.
#pragma once
#include <vector>

#include "engine/ui/ListView.h"
#include "game/items/MaterialSlot.h"
#include "game/ui/Dialog.h"

namespace game {

struct MapExDialogContext {
  int mapId = 0;
};

class MapExDialog : public UI::DialogWith<MapExDialogContext> {
 public:
  static void ShowDialog(int mapId);

  Part<Text> time, peopleNote;
  List<MaterialSlot> costs;
  Part<Button> extendBtn;
  FIELDS(time, peopleNote, costs, extendBtn)

  void Awake() override;
  void ShowStart() override;

 private:
  void RefreshData();
  void ExtendMap();
};

}  // namespace game
