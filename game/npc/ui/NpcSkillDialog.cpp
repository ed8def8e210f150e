/*
 * Shows one worker's skills as tabs over a single page. The open tab lives in dialogContext.skill;
 * Refresh() draws the tabs, then hands over to ShowTargets() for the Base skill or to ShowSkill()
 * for another. Both pages share npcUpgradeBtn, so each has to set its click anew. A new target
 * goes to Workers() and comes back as a RefreshNpcInfoDialogEvent, while learning a skill closes
 * the window.
 */
#include "game/npc/ui/NpcSkillDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/ui/NpcInfoDialog.h"
#include "game/npc/ui/VioletDiamondBuyDialog.h"
#include "game/shell/GameManager.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(BaseSkillItem, View)
VIEW(NpcSkillDialog, UI::Dialog)

namespace {

void ShowInfoPurses(bool isShown) {
  if (auto* info = GameManager::UIModule().FindDialog<NpcInfoDialog>()) info->SetResourceOpen(isShown);
}

}  // namespace

void BaseSkillItem::SetData(const NpcInfoAllData& npc, int targetId, int level) {
  // The level is tested first, so Locked wins even over the current target. A worker of level 3
  // sees a level 5 target as Locked, with 5 in its text.
  look->SetCurrentState(npc.currentLevel < level ? "Locked" : npc.targetId == targetId ? "Chosen" : "Open");
  icon->sprite = NpcDevelopmentInfo::GetTargetIdSprite(targetId);
  lockText->Set(LanguageHelper::Format("level_lv", level));
}

// Looked up afresh on each call and dereferenced unchecked: ShowStart() closes the window when the
// worker has no data, before it calls this.
const NpcInfoAllData& NpcSkillDialog::Npc() const { return *Workers().GetNpcInfoData(dialogContext.npcId); }

void NpcSkillDialog::ShowStart() {
  if (!Workers().GetNpcInfoData(dialogContext.npcId)) return Close();
  ShowInfoPurses(false);
  npcJoinText->Set(NpcDevelopmentInfo::GetProfession(Npc().id));
  Listen<RefreshNpcInfoDialogEvent>([this] { Refresh(); });
  Refresh();
}

void NpcSkillDialog::CloseStart() { ShowInfoPurses(true); }

void NpcSkillDialog::Refresh() {
  tabs.Show(SkillsOf(Npc()), &ws::SkillInfo::skillid, [this](SkillButton& tab, const ws::SkillInfo& skill) {
    tab.SetSkillButton(Npc(), skill);
    tab.object->Find("chosen")->SetActive(TypeOf(skill) == dialogContext.skill);
    tab.button->onClick.Set([this, type = TypeOf(skill)] {
      dialogContext.skill = type;
      Refresh();
    });
  });
  skillName->Set(NpcDevelopmentInfo::GetSkillName(Npc(), dialogContext.skill));
  dialogContext.skill == SkillType::Base ? ShowTargets() : ShowSkill();
}

// --- What they work for ---

void NpcSkillDialog::ShowTargets() {
  page->SetCurrentState("Targets");
  skillDescription->Set(
      LanguageHelper::Format(NpcDevelopmentInfo::GetSkillDescriptionKey(Npc(), SkillType::Base),
                             NpcDevelopmentInfo::GetNpcParam(Npc())));
  // Maps a level to a target id, so a level brings at most one target and the cells come in rising
  // order of level. The id is `second`, hence the swapped arguments below.
  const std::map<int, int> byLevel = NpcConf().GetNpcBuffIdsAndLeveByIdAndLevel(Npc().id);
  targets.Show(std::vector<std::pair<int, int>>(byLevel.begin(), byLevel.end()), &std::pair<int, int>::second,
               [this](BaseSkillItem& cell, std::pair<int, int> entry) {
                 cell.SetData(Npc(), entry.second, entry.first);
                 cell.button->onClick.Set([this, entry] { ToggleTargetId(entry.second, entry.first); });
               });
  npcUpgradeBtn->OfferLevel(Npc().id);
}

void NpcSkillDialog::ToggleTargetId(int targetId, int level) {
  // Both refusals return before anything changes. On success the event reaches this window's own
  // listener, whose redraw moves the Chosen look.
  if (Npc().currentLevel < level)
    return EventTipMessage::ShowTipMessage(LanguageHelper::Format("upgrade_Npc_unlock", level));
  if (!Workers().CheckNpcToggleTarget(Npc().id, targetId))
    return Toast("working_cannot_switched_temporarily");
  Workers().ChangeNpcTarget(Npc().id, targetId);
  Publish(RefreshNpcInfoDialogEvent{});
}

// --- What they learn ---

void NpcSkillDialog::ShowSkill() {
  const NpcConf conf;
  const SkillType skill = dialogContext.skill;
  const int npcId = Npc().id, level = Workers().GetSkillLevel(npcId, skill);
  page->SetCurrentState("Skill");
  skillIcon->sprite = NpcDevelopmentInfo::GetSkillNpcIcon(npcId, MakeSkillInfo(skill, level));
  const bool isAboutTarget = skill == SkillType::ReduceTime && Npc().jobId == NpcType::Worker;
  // Level 0 is raised to 1 here, so an unlearnt skill is described by what its first level gives.
  skillDescription->Set(LanguageHelper::Format(
      NpcDevelopmentInfo::GetSkillDescriptionKey(Npc(), skill),
      isAboutTarget ? NpcDevelopmentInfo::GetNpcParam(Npc()) : NpcDevelopmentInfo::GetNpcName(npcId),
      fmt::format("{}%", conf.GetSkillPercent(npcId, skill, std::max(level, 1)))));

  // Clears the click left by OfferLevel() or by another skill: the two locked returns below set
  // none, and a tap would still run the old one.
  npcUpgradeBtn->button->onClick.Set([] {});
  const SkillUpgrade* next = conf.GetSkillUpgrade(skill, level + 1);
  if (!next || level >= conf.GetNpcSkillLevelMax(npcId, skill))
    return npcUpgradeBtn->SetLocked(LanguageHelper::Text("Max_level"));
  if (const int needed = conf.GetNpcSkillUnlockLevel(npcId, skill, level + 1); Npc().currentLevel < needed)
    return npcUpgradeBtn->SetLocked(LanguageHelper::Format("upgrade_Npc_unlock", needed));
  // SetData() writes a label of its own, so the wording for a first level has to follow it.
  npcUpgradeBtn->SetData(next->costs, false);
  if (level == 0) npcUpgradeBtn->labelText->Set(LanguageHelper::Text("npc_skill_learn"));
  // The costs are copied because the click comes after this call has ended. The window may be gone
  // when the payment is settled, hence the tested Ref.
  npcUpgradeBtn->button->onClick.Set([this, costs = next->costs] {
    VioletDiamondBuyDialog::Pay(costs, [self = Ref(this)](const std::vector<ItemConf>& missing) {
      if (self) self->Learn(missing);
    });
  });
}

void NpcSkillDialog::Learn(const std::vector<ItemConf>& missing) {
  Workers().UpNpcSkillLevel(dialogContext.npcId, dialogContext.skill, missing);
  Close();
  Publish(PushUpdataNpcInfoPanel{dialogContext.npcId});
  Publish(PushUpdateTask{{TaskType::NpcUnlock}});
}

}  // namespace game
