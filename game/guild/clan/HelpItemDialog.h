// Asks the clan for goods.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/clan/ClanPickers.h"
#include "game/items/CostButton.h"
#include "game/rules/StashType.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

// ChoiceCell brings the frame, the label and the tap; the label shows how many the player owns.
class HelpGoodsCell : public ChoiceCell {
 public:
  Part<Image> icon;
  FIELDS_OF(ChoiceCell, icon)
};

class HelpItemDialog : public UI::Dialog {
 public:
  // What a player of that level may ask for, of that warehouse.
  static std::vector<int> Candidates(int level, StashType stash);

  // Only cropTab is listened to, so the two must work as a pair in which one goes off when the
  // other goes on.
  Part<Toggle> cropTab, productTab;
  List<HelpGoodsCell> goods;
  Part<StateRoot> phase;
  Part<Image> goodIcon;
  Part<Text> goodNumText;
  // Its formatter also updates costButton.
  Part<CountdownText> waitText;
  Part<AnimatedButton> addCountButton, subCountButton;
  Part<Button> requestBtn, speedBtn;
  Part<CostButton> costButton;
  FIELDS(cropTab, productTab, goods, phase, goodIcon, goodNumText, waitText, addCountButton, subCountButton,
         requestBtn, speedBtn, costButton)

  void ShowStart() override;

 private:
  void ShowGoods(StashType stash);
  void SetEditGoodData(int itemId);
  // Gives 0 for an item without a limit, and so also while nothing is chosen.
  int GetItemMaxCount() const;
  void RefreshPanelInfo();
  void SendItemHelp();
  void SpeedAd();

  // An item of 0 means none chosen, and the count is then 0 too. ShowGoods resets both together
  // and SetEditGoodData sets both; setting one alone would let the panel and the request disagree.
  int curItemId_ = 0, curGoodCount_ = 0;
};

}  // namespace game
