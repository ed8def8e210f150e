// A worker's skills, a page for each. On the first the player chooses what they work for.
#pragma once
#include "engine/ui/ListView.h"
#include "game/npc/ui/NpcWidgets.h"
#include "game/ui/Dialog.h"

namespace game {

// One of the targets.
class BaseSkillItem : public View {
 public:
  Part<StateRoot> look;
  Part<Button> button;
  Part<Image> icon;
  Part<Text> lockText;
  FIELDS(look, button, icon, lockText)

  // `level`: of the worker, which brings it.
  void SetData(const NpcInfoAllData& npc, int targetId, int level);
};

struct NpcSkillDialogContext {
  int npcId = 0;
  SkillType skill = SkillType::Base;  // whose page is open
};

class NpcSkillDialog : public UI::DialogWith<NpcSkillDialogContext> {
 public:
  static void ShowDialog(int npcId, SkillType skill) { UI::Show<NpcSkillDialog>({npcId, skill}); }

  Part<StateRoot> page;
  Part<Text> npcJoinText, skillName, skillDescription;
  List<SkillButton> tabs;
  List<BaseSkillItem> targets;
  Part<Image> skillIcon;
  Part<NpcUpgradeBtn> npcUpgradeBtn;
  Part<Object> resources;
  FIELDS(page, npcJoinText, skillName, skillDescription, tabs, targets, skillIcon, npcUpgradeBtn, resources)

  // A window on top of this one has purses of its own.
  void SetResourceOpen(bool isOpen) { resources->SetActive(isOpen); }

  void ShowStart() override;
  void Refresh() override;
  void CloseStart() override;

 private:
  const NpcInfoAllData& Npc() const;
  void ShowTargets();
  void ShowSkill();
  void ToggleTargetId(int targetId, int level);
  void Learn(const std::vector<ItemConf>& missing);
};

}  // namespace game
