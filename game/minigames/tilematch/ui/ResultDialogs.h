// How a match of animal tiles ends: won, lost, or nearly lost.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game::AnimalMatch {

class VictoryDialog : public Dialogs::Dialog {
 public:
  Part<Button> homeBtn, closeBtn;  // to the next level; to the island
  Part<Text> starNumText;
  Part<Group> buttonCanvas;
  Part<Image> animals;
  FIELDS(homeBtn, closeBtn, starNumText, buttonCanvas, animals)
  bool Closable() override { return false; }
  void Show() override;
};

class DefeatDialog : public Dialogs::Dialog {
 public:
  Part<Button> homeBtn, btn_replay;
  Part<Group> buttonCanvas;
  Part<Image> animals;
  FIELDS(homeBtn, btn_replay, buttonCanvas, animals)
  bool Closable() override { return false; }
  void Show() override;
};

// The row is full. Once in a match there is one more place to buy.
class PurchaseLifeDialog : public Dialogs::Dialog {
 public:
  static constexpr int kCost = 50;
  Part<Button> buyBtn, quitBtn;
  Part<Text> costCoinNumText;
  FIELDS(buyBtn, quitBtn, costCoinNumText)
  void Dismiss() override { Quit(); }
  void Show() override;

 private:
  void Buy();
  void Quit();
};

}  // namespace game::AnimalMatch
