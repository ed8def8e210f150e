// The windows of the institute: all goods by their kind, the mastery of one, and all its levels.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ConfigEnums.h"
#include "game/config/records/Tables.h"
#include "game/events/CareerMasterModule.h"
#include "game/ui/Dialog.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

// Draws from the module and keeps just the item's id. RefreshItemView must come before a tap can
// lead to a real item.
class CareerMasterItem : public View {
 public:
  Part<StateRoot> look;  // Usual, Ready
  Part<Button> button;
  Part<Image> itemImage;
  Part<Text> itemName, levelText;
  Part<Slider> progress;
  FIELDS(look, button, itemImage, itemName, levelText, progress)

  void Awake() override;
  void RefreshItemView(int itemId);

 private:
  // Read by the tap and the refresh event; 0 until the first RefreshItemView.
  int itemId_ = 0;
};

// Whoever opens the window can choose the tab it starts on; left alone, it starts with planting.
struct CareerMasterDialogContext {
  CareerMasterType Type = CareerMasterType::Planting;  // the goods that it opens with
};

class CareerMasterDialog : public UI::DialogWith<CareerMasterDialogContext> {
 public:
  // Each toggle belongs with the red point of the same kind. ShowStart pairs them, so a new kind
  // needs both, and a call of AddTab.
  Part<Toggle> plantingTab, factoryTab, animalTab;
  Part<RedPointUI> plantingPoint, factoryPoint, animalPoint;
  List<CareerMasterItem> grid;
  FIELDS(plantingTab, factoryTab, animalTab, plantingPoint, factoryPoint, animalPoint, grid)

  bool IfAddLog() const override { return false; }
  void ShowStart() override;

 private:
  // Adds a subscription, so it is called once for each tab in ShowStart and not on a redraw.
  void AddTab(Toggle& tab, RedPointUI& point, CareerMasterType type);
  void RefreshTypePanelShow(CareerMasterType type);
};

// What a level brings.
class GainContent : public View {
 public:
  Part<Text> levelText, gainText, probabilityText;
  FIELDS(levelText, gainText, probabilityText)

  // What is better than in `before` is green. Dashes stand for a level that there isn't.
  void SetGainShow(const CareerMasterData* gain, const CareerMasterData* before = nullptr);
};

// Shared by the detail window and the table of levels, which lets the first pass its context
// straight to the second.
struct CareerMasterContext {
  int ItemId = 0;
};

class CareerMasterDetailDialog : public UI::DialogWith<CareerMasterContext> {
 public:
  Part<Text> titleText, levelText;
  Part<Image> itemImage;
  Part<Slider> upgradeProgress;
  // The same view twice: nextGain is given the current level to compare with, currentGain is not.
  Part<GainContent> currentGain, nextGain;
  Part<Button> upgradeButton, infoButton;
  FIELDS(titleText, levelText, itemImage, upgradeProgress, currentGain, nextGain, upgradeButton, infoButton)

  bool IfAddLog() const override { return false; }
  void ShowStart() override;

 private:
  // Sets texts and looks without adding handlers, so it can run on each refresh event.
  void RefreshPanel();
  void OnClickEvent();
};

class CareerMasterGainDialog : public UI::DialogWith<CareerMasterContext> {
 public:
  Part<Text> titleText;
  // Filled once in ShowStart with copies of the records, one row for each level.
  List<GainContent> gains;
  FIELDS(titleText, gains)

  bool IfAddLog() const override { return false; }
  void ShowStart() override;
};

}  // namespace game
