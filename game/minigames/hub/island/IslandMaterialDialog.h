// The materials for what is to be repaired at a place of the expedition. What is missing is bought by the
// activity's own request.
#pragma once
#include "game/items/ItemCells.h"
#include "game/items/MaterialDialog.h"

namespace game {

class IslandMaterialDialog : public MaterialDialog {
 public:
  static void ShowDialog(int layoutId, std::vector<ItemConf> costs, std::function<void()> onSure);

  List<CommonRewardItem> rewards, finds;  // of the repair itself, and in the area that it opens
  Part<Object> behind;                    // with those finds
  FIELDS_OF(MaterialDialog, rewards, finds, behind)

  std::string_view Name() const override { return "MaterialDialog"; }

 protected:
  void InitData() override;
  void JumpLackAllMaterial() override;
};

}  // namespace game
