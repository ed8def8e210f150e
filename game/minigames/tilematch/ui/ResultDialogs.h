// How a match of animal tiles ends: won, lost, or nearly lost.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/minigames/hub/WonLevel.h"
#include "game/minigames/tilematch/ui/MainDialog.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game::AnimalMatch {

class VictoryDialog : public Dialogs::Dialog {
 public:
  Part<Button> homeBtn, closeBtn;  // to the next level; to the island
  Part<WonLevel> won;
  Part<Text> news;  // the next level that brings some
  Part<Group> buttonCanvas;
  FIELDS(homeBtn, closeBtn, won, news, buttonCanvas)
  bool Closable() override { return false; }
  void Show() override;
};

class DefeatDialog : public Dialogs::Dialog {
 public:
  Part<Button> homeBtn, btn_replay;
  Part<Group> buttonCanvas;
  Part<Image> animals;
  Part<Text> reason;
  FIELDS(homeBtn, btn_replay, buttonCanvas, animals, reason)
  bool Closable() override { return false; }
  void Show() override;
};

// The row is full. Once in a match there is one more place to buy, and props that the player has may make
// room. Each is offered only where it helps, and the board stays in sight: it tells what to choose.
class PurchaseLifeDialog : public Dialogs::Dialog {
 public:
  static constexpr int kCost = 50;
  Part<Button> buyBtn, quitBtn;
  Part<Text> question, costCoinNumText, playerCoinText;
  Part<MatchPropButton> hourGlassProp, balloonProp;
  FIELDS(buyBtn, quitBtn, question, costCoinNumText, playerCoinText, hourGlassProp, balloonProp)
  // Whether it has anything to offer.
  static bool CanHelp();
  bool Darkens() const override { return false; }
  // Only its buttons give the level up: a tap beside it was meant for an animal, or missed a button.
  bool Closable() override { return false; }
  void Dismiss() override { Quit(); }
  void Show() override;

 private:
  void Buy();
  void Quit();
};

}  // namespace game::AnimalMatch
