// Workers' clothes that have been tried on and aren't the player's yet, with their price. Pieces can be put
// back.
#pragma once
#include "engine/ui/Cells.h"
#include "game/npc/ui/NpcSkinPanel.h"
#include "game/npc/ui/NpcWidgets.h"
#include "game/ui/Dialog.h"

namespace game {

class SkinBuyFashionItem : public View {
 public:
  Part<NpcSkinBox> fashion;
  Part<Button> deleteBtn;
  FIELDS(fashion, deleteBtn)

  // Without `deleteAction` it can't be put back.
  void SetFashionItem(const NpcFashionsData& data, std::function<void()> deleteAction);
};

struct NpcSkinBuyDialogContent {
  int npcId = 0;
  std::vector<int> npcFashionIdList;
};

class NpcSkinBuyDialog : public UI::DialogWith<NpcSkinBuyDialogContent> {
 public:
  static void ShowDialog(int npcId, std::vector<int> fashionIds) {
    UI::Show<NpcSkinBuyDialog>({npcId, std::move(fashionIds)});
  }

  Part<Text> contentDes;
  Cells<SkinBuyFashionItem> pieces;
  Part<NpcUpgradeBtn> confirm;
  FIELDS(contentDes, pieces, confirm)

  void ShowStart() override;

 private:
  std::vector<ItemConf> Price() const;  // a sum for each currency
  void RefreshNpcFashionItem();
  void OnClickOnConfirmBtn();
};

}  // namespace game
