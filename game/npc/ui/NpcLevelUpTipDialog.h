// Before a worker is trained: what that brings, and what it takes. Whoever hires one has read that already.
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
  // Hires or trains the worker, or tells what is missing.
  static void LevelUp(int npcId, std::function<void()> onDone = {});

  Part<StateRoot> condition;
  Part<Text> titleText, buildName, unLocKSkillText, targetText;
  Part<SkillItem> upRateSkillItem, upPowerCountSkillItem;
  Part<Image> buildIcon, unLocKSkillImage, targetImage;
  Part<Object> skillPreview, targetPreview;
  Part<NpcUpgradeBtn> npcUpgradeBtn;
  FIELDS(condition, titleText, buildName, unLocKSkillText, upRateSkillItem, upPowerCountSkillItem, buildIcon,
         unLocKSkillImage, skillPreview, targetText, targetImage, targetPreview, npcUpgradeBtn)

  void ShowStart() override;
  void CloseStart() override;

 private:
  void SetCondition(const UpgradeCost& cost);
  void ShowSkillInfo(const NpcInfoAllData& npc);
  void ShowNewTarget(const NpcInfoAllData& npc);
};

}  // namespace game
