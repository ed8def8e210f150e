// One worker on the turntable, with their skills and their wardrobe. Arrows lead to the others.
#pragma once
#include "game/npc/skin/NpcInfoShowCtrl.h"
#include "game/npc/ui/NpcSkinPanel.h"
#include "game/npc/ui/NpcWidgets.h"
#include "game/ui/Dialog.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

class NpcInfoPanel : public View {
 public:
  Part<Text> npcJoinText, helpText;  // helpText: what their work does for the farm
  List<SkillButton> skills;
  Part<SkillItem> skillItemRate, skillItemPowerUp;
  Part<NpcUpgradeBtn> npcUpgradeBtn;
  FIELDS(npcJoinText, helpText, skills, skillItemRate, skillItemPowerUp, npcUpgradeBtn)

  void RefreshNpcInfoShow(const NpcInfoAllData& npc);
};

class NpcLevelBubble : public CommonBaseBubble {
 public:
  static constexpr Side kUsualSide = Side::Down;
  Part<Text> bubbleText;
  FIELDS(bubbleText)

  void SetBubbleData(int level);
};

struct NpcInfoDialogContent {
  int npcId = 0;
  std::vector<int> npcIdList;  // that the arrows go through
  NpcInfoType infoType = NpcInfoType::Info;
};

class NpcInfoDialog : public UI::DialogWith<NpcInfoDialogContent> {
 public:
  static void ShowDialog(int npcId, std::vector<int> npcIdList, NpcInfoType infoType) {
    UI::Show<NpcInfoDialog>({npcId, std::move(npcIdList), infoType});
  }

  Part<Text> npcNameText;
  Part<Button> levelButton, typeButton, leftArrow, rightArrow;
  Part<NpcShowPanelModelCtrl> model;
  std::array<Part<Toggle>, 2> tab;
  Part<NpcInfoPanel> npcInfoPanel;
  Part<NpcSkinPanel> npcSkinPanel;
  Part<Object> resources;
  FIELDS(npcNameText, levelButton, typeButton, leftArrow, rightArrow, model, tab, npcInfoPanel, npcSkinPanel,
         resources)

  // A window on top of this one has purses of its own.
  void SetResourceOpen(bool isOpen) { resources->SetActive(isOpen); }

  void ShowStart() override;
  void Refresh() override;
  void CloseStart() override;

 private:
  const NpcInfoAllData& Npc() const;
  int ShownLevel() const { return std::max(Npc().currentLevel, 1); }
  void RefreshNpcPanelShow();
  void Page(int step);
  void OnClickUpTypeBtn() const;
};

}  // namespace game
