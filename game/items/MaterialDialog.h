// The materials that something takes, beside those that the player has. Who has all of them can go on; the
// others can be bought with gems.
#pragma once
#include <functional>

#include "engine/ui/ListView.h"
#include "game/items/MaterialSlot.h"
#include "game/ui/Dialog.h"

namespace game {

struct MaterialDialogContext {
  int unitId = 0;  // the building to finish or to repair, or 0
  std::vector<ItemConf> costs;
  std::function<void()> onSure;  // the player has it all and wants to pay
  Phrase title;                  // empty: the building's name
  int seconds = 0;               // that the work will take; 0: none
  Phrase note;                   // what else it brings
};

class MaterialDialog : public UI::DialogWith<MaterialDialogContext> {
 public:
  static void ShowDialog(MaterialDialogContext context);

  Part<Text> title;
  Part<Object> people;
  Part<Text> peopleCount;  // that a community building brings
  Part<Text> timeText, note;
  Part<Image> picture;  // of the building
  List<MaterialSlot> materials;
  Part<Button> confirm;
  FIELDS(title, people, peopleCount, timeText, note, picture, materials, confirm)

  void Awake() override;
  void ShowStart() override;

 protected:
  // The title, and what else is said of it.
  virtual void InitData();
  // Has the player buy all that is missing.
  virtual void JumpLackAllMaterial();
  void Pay();

 private:
  void ShowMaterials();
  void Confirm();
};

}  // namespace game
