// Makes a warehouse larger, for materials.
#pragma once
#include "engine/ui/ListView.h"
#include "game/items/MaterialSlot.h"
#include "game/rules/StashType.h"
#include "game/ui/Dialog.h"

namespace game {

struct StashUpgradeDialogContext {
  StashType stashType = StashType::Crop;
  bool goodsWait = false;  // it is open because something didn't fit
};

class StashUpgradeDialog : public UI::DialogWith<StashUpgradeDialogContext> {
 public:
  // Of a warehouse at its last level the player is told so instead.
  static void ShowDialog(StashType type, bool goodsWait = false);
  // For goods that didn't fit. Who can't pay for a larger warehouse is told how to make room instead.
  static void ShowForGoods(StashType type);

  Part<Text> title, capacity;  // what it will hold
  Part<Image> icon;
  List<MaterialSlot> materials;
  Part<Button> upgrade;
  Part<Object> passTip;  // the season pass makes warehouses larger, too
  FIELDS(title, capacity, icon, materials, upgrade, passTip)

  void Awake() override;
  void ShowStart() override;

 private:
  void ShowMaterials();
  void Upgrade();
};

}  // namespace game
