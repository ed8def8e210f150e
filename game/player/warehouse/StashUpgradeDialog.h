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

class StashUpgradeDialog : public UI::Dialog {
 public:
  // Of a warehouse at its last level the player is told so instead.
  static void ShowDialog(StashType type, bool goodsWait = false);
  // For goods that didn't fit. Who can't pay for a larger warehouse is told how to make room instead.
  static void ShowForGoods(StashType type);

  Part<Text> title, capacity;  // what it will hold
  Part<Image> icon;
  List<MaterialSlot> materials;
  Part<Button> upgrade, close;
  Part<Object> passTip;  // the season pass makes warehouses larger, too
  FIELDS(title, capacity, icon, materials, upgrade, close, passTip)

  void Awake() override;
  void ShowStart() override;
  void UnSubscrible() override { subscriptions_.End(); }

 private:
  void ShowMaterials();
  void Upgrade();

  StashType stashType_ = StashType::Crop;
  Subscriptions subscriptions_;
};

}  // namespace game
