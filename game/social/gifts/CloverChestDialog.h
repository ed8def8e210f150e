// The chests that clovers open: the offer, the odds, and the question before one is bought.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/ItemInfoSlot.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class ChestSlot : public View {
 public:
  Part<StateRoot> look;  // Normal, Mysterious, Opened
  Part<Text> nameText, cloverCount;
  Part<CountdownText> timeOutText;
  Part<Image> chestIcon;
  Part<Button> goToInfo, chestSlot;
  FIELDS(look, nameText, cloverCount, timeOutText, chestIcon, goToInfo, chestSlot)

  void SetChestInfo(const ws::CloverExchangeBox& chest);
};

class CloverChestDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<CloverChestDialog>(); }

  Part<Text> cloverAmount;
  List<ChestSlot> chestSlots;
  FIELDS(cloverAmount, chestSlots)

  void ShowStart() override;
  void Refresh() override;
};

struct ChestInfoDialogContext {
  int ChestId = 0;
};

class ChestInfoDialog : public UI::DialogWith<ChestInfoDialogContext> {
 public:
  List<ItemInfoSlot> rewardContent;
  FIELDS(rewardContent)

  void ShowStart() override;
};

struct OnSureCloverChestDialogContext {
  int Number = 0;  // clovers
  int ChestId = 0;
  std::string ChestIconPath;
};

// Clovers that are missing can be bought with gems on the way.
class OnSureCloverChestDialog : public UI::DialogWith<OnSureCloverChestDialogContext> {
 public:
  Part<Image> chestIcon;
  Part<Text> costNum, exchangeTxt;
  Part<Button> confirmBtn;
  FIELDS(chestIcon, costNum, exchangeTxt, confirmBtn)

  void ShowStart() override;
};

}  // namespace game
