// Before a worker is hired or trained: what that brings, and what it takes.
#pragma once
#include "game/npc/ui/NpcWidgets.h"
#include "game/ui/Dialog.h"

namespace game {

struct NpcLevelUpTipDialogContext {
  int npcId = 0;
};

class NpcLevelUpTipDialog : public UI::DialogWith<NpcLevelUpTipDialogContext> {
 public:
  static void ShowDialog(int npcId) { UI::Show<NpcLevelUpTipDialog>({npcId}); }

  Part<StateRoot> condition;
  Part<Text> titleText, buildName, unLocKSkillText;
  Part<SkillItem> upRateSkillItem, upPowerCountSkillItem;
  Part<Image> buildIcon, unLocKSkillImage;
  Part<Object> skillPreview;
  Part<NpcUpgradeBtn> npcUpgradeBtn;
  FIELDS(condition, titleText, buildName, unLocKSkillText, upRateSkillItem, upPowerCountSkillItem, buildIcon,
         unLocKSkillImage, skillPreview, npcUpgradeBtn)

  void ShowStart() override;
  void CloseStart() override;

 private:
  void SetCondition(const UpgradeCost& cost);
  void ShowSkillInfo(const NpcInfoAllData& npc);
  void OnClick();
  void UpRefresh(const std::vector<ItemConf>& missing);
};

}  // namespace game
