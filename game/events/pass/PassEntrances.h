// The ways into the season pass from other places.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"

namespace game {

// Makes the ticket on the home screen golden while rewards wait.
class GoldenPassHomeBtn : public View {
 public:
  void Start() override;
  void Update() override;
};

// Stands in the window of what a buff helps with. It leads to the buff, or tells what that is worth.
class GoldPassBuffShowBtn : public View {
 public:
  int buffType = 0;      // BuffType
  Part<StateRoot> look;  // NoPass, Ahead, Owned
  Part<Button> button;
  Part<Text> label, levelText;
  FIELDS(buffType, look, button, label, levelText)

  void Start() override;

 private:
  void ShowState();
  void OnClickBuffBtn();
};

// Tells of a buff, until the player has the premium track.
class BpGuideTipBar : public View {
 public:
  int buffType = 0;  // BuffType
  Part<Text> bpBuffText;
  FIELDS(buffType, bpBuffText)

  void Start() override;
};

}  // namespace game
