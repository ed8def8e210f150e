// The buffs of the premium track, and how far the player has come with each.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

class BenefitItem : public View {
 public:
  Part<StateRoot> look;  // NoPass, Ahead, Claimable, Rising, Highest
  Part<Button> button, collectBtn;
  Part<Image> buffIcon;
  Part<Text> buffName, buffTip;
  FIELDS(look, button, collectBtn, buffIcon, buffName, buffTip)

  void Awake() override;
  void SetItemData(int buffId);

 private:
  int buffId_ = 0;
};

class GoldPassBenefitPanel : public TabPanelBase {
 public:
  List<BenefitItem> benefits;
  FIELDS(benefits)

  void OpenPanel() override;
};

}  // namespace game
