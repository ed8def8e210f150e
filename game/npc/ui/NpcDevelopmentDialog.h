// All workers on one page, and the stamina of those who are hired on another.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Toggle.h"
#include "game/npc/ui/StaminaStateItem.h"
#include "game/ui/Dialog.h"

namespace game {

class NpcDevelopItem : public View {
 public:
  Part<StateRoot> look;
  Part<Button> cultivateBtn;
  Part<Image> npcIcon, typeIcon;
  Part<Text> nameText, expertText, levelText, lockLabelText;
  Part<Object> helps;
  Part<Image> productIcon;
  Part<Text> helpText;
  FIELDS(look, cultivateBtn, npcIcon, typeIcon, nameText, expertText, levelText, lockLabelText, helps,
         productIcon, helpText)

  void SetItemData(int npcId);

 private:
  Tween sway_;
};

enum class NpcDevelopmentType { Npc, Power };

struct NpcDevelopmentDialogContent {
  NpcDevelopmentType type = NpcDevelopmentType::Npc;
  int targetNpcId = 0;  // whom an arrow points at
};

class NpcDevelopmentDialog : public UI::DialogWith<NpcDevelopmentDialogContent> {
 public:
  static void ShowDialog(NpcDevelopmentType type, int targetNpcId) {
    UI::Show<NpcDevelopmentDialog>({type, targetNpcId});
  }

  std::array<Part<Toggle>, 2> tab;
  Part<Text> whoComesNext;  // and what that takes, once somebody is hired
  List<NpcDevelopItem> workers;
  List<StaminaStateItem> stamina;
  FIELDS(tab, whoComesNext, workers, stamina)

  bool IsFullScreen() const override { return true; }
  void ShowStart() override;
  void Refresh() override;

 private:
  void OnTabSelect(NpcDevelopmentType type);
  void RefreshGridLayout();
  void PointAtTarget();

  NpcDevelopmentType shown_ = NpcDevelopmentType::Npc;
};

}  // namespace game
