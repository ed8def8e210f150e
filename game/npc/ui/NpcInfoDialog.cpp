/*
 * Shows one worker with their model, skills and skins, and pages through the list the dialog was
 * opened with. The dialog context is the state: arrows change its npcId, tabs its infoType. After
 * either, RefreshNpcPanelShow sets up the model and the panel and then calls Refresh. Refresh
 * alone redraws texts and items for the same worker, which is what a RefreshNpcInfoDialogEvent
 * needs.
 */
#include "game/npc/ui/NpcInfoDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/npc/NpcSkinModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/ui/NpcSkillDialog.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/bubbles/CommonDownDescBubble.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(NpcInfoPanel, View)
VIEW(NpcLevelBubble, CommonBaseBubble)
VIEW(NpcInfoDialog, UI::Dialog)

void NpcInfoPanel::RefreshNpcInfoShow(const NpcInfoAllData& npc) {
  const NpcHelp help = Workers().HelpOf(npc.id);
  npcJoinText->Set(NpcDevelopmentInfo::GetProfession(npc.id));
  // An itemId of 0 means their work helps with no item, and the line is left blank.
  helpText->Set(help.itemId == 0 ? Phrase()
                                 : LanguageHelper::Format(
                                       "npc_help_with", ItemInfo::GetNameByUnitId(help.itemId),
                                       DateUtil::Duration(help.together), DateUtil::Duration(help.alone)));
  skillItemRate->SetSkillItem(npc, SkillType::Rate);
  skillItemPowerUp->SetSkillItem(npc, SkillType::PowerCount);
  npcUpgradeBtn->OfferLevel(npc.id);

  std::vector<ws::SkillInfo> all = SkillsOf(npc);
  // A placeholder at the end of the row; a click on it gives a toast instead of the skill window.
  all.push_back(MakeSkillInfo(SkillType::ComingSoon, 0));
  skills.Show(all, &ws::SkillInfo::skillid, [npc](SkillButton& cell, const ws::SkillInfo& skill) {
    cell.SetSkillButton(npc, skill);
    cell.button->onClick.Set([npcId = npc.id, type = TypeOf(skill)] {
      if (type != SkillType::ComingSoon) return NpcSkillDialog::ShowDialog(npcId, type);
      Toast("npc_skill_coming");
    });
  });
  // The list gives null past its last cell, which ends the loop. Only the first skill that can be
  // learnt pulses and gets the arrow.
  for (int index = 0; skills[index]; ++index) {
    if (!skills[index]->IsLearnable()) continue;
    skills[index]->Pulse();
    return GameManager::TaskModule().AddArrow(*skills[index]->object);
  }
}

void NpcLevelBubble::SetBubbleData(int level) {
  bubbleText->Set(LanguageHelper::Format("Current_level", level));
}

// Looked up afresh on each call, so a new npcId or level shows at once. The id must be known,
// which ShowStart checks before anything else uses this.
const NpcInfoAllData& NpcInfoDialog::Npc() const {
  return *GameManager::NpcDevelopmentModule().GetNpcInfoData(dialogContext.npcId);
}

void NpcInfoDialog::ShowStart() {
  if (!GameManager::NpcDevelopmentModule().GetNpcInfoData(dialogContext.npcId)) return Close();
  GameManager::NpcSkinModule().ShowNpcModel(true);
  // Set before the handlers are added, so choosing the first tab does not draw the panel; the last
  // line of ShowStart does that once.
  tab[size_t(dialogContext.infoType)]->Set(true);
  for (const NpcInfoType type : {NpcInfoType::Info, NpcInfoType::Skin}) {
    tab[size_t(type)]->onChanged.Add([this, type](bool isOn) {
      // The exchange stores the new tab and tells the old one in a single step, so a toggle set to
      // the tab already shown draws nothing.
      if (isOn && std::exchange(dialogContext.infoType, type) != type) RefreshNpcPanelShow();
    });
  }
  leftArrow->onClick.Add([this] { Page(-1); });
  rightArrow->onClick.Add([this] { Page(1); });
  typeButton->onClick.Add([this] { OnClickUpTypeBtn(); });
  levelButton->onClick.Add(
      [this] { CommonBaseBubble::Open<NpcLevelBubble>(*levelButton->object, ShownLevel()); });
  Listen<PushUpdataNpcInfoPanel>([this] { RefreshNpcPanelShow(); });
  Listen<RefreshNpcInfoDialogEvent>([this] { Refresh(); });
  RefreshNpcPanelShow();
}

void NpcInfoDialog::CloseStart() { GameManager::NpcSkinModule().ShowNpcModel(false); }

void NpcInfoDialog::RefreshNpcPanelShow() {
  NpcSkinModule& wardrobe = GameManager::NpcSkinModule();
  const bool isSkin = dialogContext.infoType == NpcInfoType::Skin;
  // Goes before the panels, which work on the model of the worker now chosen.
  wardrobe.InitNpcModelShow(Npc().id);
  npcInfoPanel->object->SetActive(!isSkin);
  npcSkinPanel->object->SetActive(isSkin);
  // The info page lets the model turn; the skin page sets up its own show.
  isSkin ? npcSkinPanel->RefreshNpcSkinShow(Npc().id) : wardrobe.ShowCtrl().RotationNpcModel(true);
  Refresh();
}

// What is being tried on stays.
void NpcInfoDialog::Refresh() {
  npcNameText->Set(NpcDevelopmentInfo::GetNpcName(Npc().id));
  levelButton->text = LanguageHelper::Format("level_lv", ShownLevel());
  typeButton->sprite = NpcDevelopmentInfo::GetTargetIdSprite(NpcDevelopmentInfo::GetTargetId(Npc()));
  dialogContext.infoType == NpcInfoType::Skin ? npcSkinPanel->RefreshNpcSkinItem()
                                              : npcInfoPanel->RefreshNpcInfoShow(Npc());
}

void NpcInfoDialog::Page(int step) {
  const std::vector<int>& ids = dialogContext.npcIdList;
  const auto shown = std::ranges::find(ids, dialogContext.npcId);
  // An id outside the list has no neighbours, and an empty list must not reach the division below.
  if (shown == ids.end()) return;
  // The size is added so that a step back from the first stays positive. With 5 ids, from index 0
  // back is (0 - 1 + 5) % 5 = 4, and from 4 onward is (4 + 1 + 5) % 5 = 0.
  dialogContext.npcId = ids[size_t(shown - ids.begin() + step + std::ssize(ids)) % ids.size()];
  RefreshNpcPanelShow();
}

void NpcInfoDialog::OnClickUpTypeBtn() const {
  constexpr float kWidthLimit = 436;
  CommonBaseBubble::Open<CommonDownDescBubble>(
      *typeButton->object,
      {LanguageHelper::Text(NpcDevelopmentInfo::GetNpcExpertLanguageKey(Npc().jobId)), true, kWidthLimit});
}

}  // namespace game
