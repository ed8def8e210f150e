/*
 * Previews a worker's next level and carries out the hiring or training. ShowStart fills the
 * preview from the worker's record and the cost of the next level, while the purses of the window
 * below are hidden until this one closes. The static LevelUp does the deed and can be called
 * without the dialog. It looks for a missing building first, then takes payment, then raises the
 * level and tells the other windows.
 */
#include "game/npc/ui/NpcLevelUpTipDialog.h"

#include "engine/core/Lookup.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/BuildConditionDialog.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/ui/NpcInfoDialog.h"
#include "game/npc/ui/NpcSkillDialog.h"
#include "game/npc/ui/VioletDiamondBuyDialog.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(NpcLevelUpTipDialog, UI::Dialog)

namespace {

// To where it is being built, else to the build store.
void BuildConditionDialogOnSure(int unitId) {
  // Windows go first, so that the jump or the build store is not covered by them.
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  TaskModule& tasks = GameManager::TaskModule();
  if (tasks.JumpToUnit(unitId, true)) return;
  // Set before the jump to the store, to name the building that the arrow is for.
  tasks.arrowInfo = unitId;
  tasks.JumpToBuildUI(BuildingType::Special);
}

// Shows or hides the purses of the window directly below; those further down are hidden already.
void ShowPursesBelow(bool isShown) {
  const UIModule& ui = GameManager::UIModule();
  // The skill window is asked first because it lies above the info window when both are open.
  if (auto* skills = ui.FindDialog<NpcSkillDialog>())
    skills->SetResourceOpen(isShown);
  else if (auto* info = ui.FindDialog<NpcInfoDialog>())
    info->SetResourceOpen(isShown);
}

}  // namespace

void NpcLevelUpTipDialog::ShowStart() {
  const NpcInfoAllData* npc = Workers().GetNpcInfoData(dialogContext.npcId);
  const UpgradeCost* cost = Workers().GetNpcNextLevelPiece(dialogContext.npcId);
  // Without a cost there is no next level to offer. Leaving here comes before the purses are
  // hidden.
  if (!npc || !cost) return Close();
  ShowPursesBelow(false);
  titleText->Set(LanguageHelper::Format("Rise_to_level", npc->currentLevel + 1));
  upRateSkillItem->SetNextLevel(*npc, SkillType::Rate);
  upPowerCountSkillItem->SetNextLevel(*npc, SkillType::PowerCount);
  SetCondition(*cost);
  ShowSkillInfo(*npc);
  ShowNewTarget(*npc);
  npcUpgradeBtn->SetData(cost->costs, npc->currentLevel == 0);
  // Comes after SetData so that this look is the one that stays. The button still works: LevelUp
  // then tells which building is missing.
  if (Workers().MissingBuilding(npc->id) != 0) npcUpgradeBtn->look->SetCurrentState("Waiting");
  // Payment may end after the dialog has gone, so the callback holds a Ref and tests it before
  // closing.
  npcUpgradeBtn->button->onClick.Add([self = Ref(this)] {
    LevelUp(self->dialogContext.npcId, [self] {
      if (self) self->Close();
    });
  });
}

void NpcLevelUpTipDialog::CloseStart() { ShowPursesBelow(true); }

void NpcLevelUpTipDialog::SetCondition(const UpgradeCost& cost) {
  if (cost.reqBuildings.empty()) return;
  condition->SetCurrentState(Workers().MissingBuilding(dialogContext.npcId) == 0 ? "Achieved" : "Missing");
  Phrase names;
  // The comma goes before each name but the first. The icon below shows just the first building.
  for (const int unitId : cost.reqBuildings)
    names += (names.empty() ? "" : ",") + NpcDevelopmentInfo::GetTargetName(unitId);
  buildName->Set(LanguageHelper::Format("task_timing_build_completed", names));
  buildIcon->sprite = ItemArt::GetItemSprite(cost.reqBuildings.front());
}

void NpcLevelUpTipDialog::ShowSkillInfo(const NpcInfoAllData& npc) {
  // Asks for the level being offered: at level 2 it looks for a skill unlocked at 3, and hides the
  // preview if there is none.
  const WorkerRules::Skill* skill = NpcConf().GetNpcSkillUnlockLevel(npc.id, npc.currentLevel + 1);
  skillPreview->SetActive(skill);
  if (!skill) return;
  const SkillType type = SkillType(skill->skillId);
  unLocKSkillImage->sprite = NpcDevelopmentInfo::GetSkillNpcIcon(npc.id, MakeSkillInfo(type, 1));
  unLocKSkillText->Set(LanguageHelper::Format("Unlock_skill", NpcDevelopmentInfo::GetSkillName(npc, type)));
}

void NpcLevelUpTipDialog::ShowNewTarget(const NpcInfoAllData& npc) {
  // A level that brings no new target yields 0, which hides the preview.
  const int target = ValueOr(NpcConf().GetNpcBuffIdsAndLeveByIdAndLevel(npc.id), npc.currentLevel + 1);
  targetPreview->SetActive(target != 0);
  if (target == 0) return;
  targetImage->sprite = NpcDevelopmentInfo::GetTargetIdSprite(target);
  targetText->Set(LanguageHelper::Format("npc_new_target", NpcDevelopmentInfo::GetTargetName(target)));
}

void NpcLevelUpTipDialog::LevelUp(int npcId, std::function<void()> onDone) {
  // Zero means that no building is missing. Otherwise nothing is paid, and onDone does not run.
  if (const int unitId = Workers().MissingBuilding(npcId))
    return BuildConditionDialog::ShowDialog(
        {OperationType::BuildCondition, unitId, [unitId] { BuildConditionDialogOnSure(unitId); }});
  const UpgradeCost* cost = Workers().GetNpcNextLevelPiece(npcId);
  if (!cost) return;
  VioletDiamondBuyDialog::Pay(cost->costs, [npcId, onDone](const std::vector<ItemConf>& missing) {
    // The level is raised before onDone and the events, so that whoever redraws on them reads the
    // new level.
    Workers().LevelUp(npcId, missing);
    if (onDone) onDone();
    Publish(PushUpdataNpcInfoPanel{npcId});
    Publish(PushUpdateTask{{TaskType::NpcUnlock}});
    Publish(RefreshNpcInfoDialogEvent{});
  });
}

}  // namespace game
