// Medals on profile pages, and the window that shows one stage by stage.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/AchievementConfig.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/SwipeArea.h"

namespace game {

class AchievementMedal : public View {
 public:
  Part<StateRoot> look;  // Empty, Won
  Part<Button> medalBtn;
  Part<Image> medalIcon;
  Part<Text> countNum;  // how often the best rank was won
  FIELDS(look, medalBtn, medalIcon, countNum)

  // A medal that the configuration doesn't know leaves the place empty.
  void SetMedalData(const ws::MedalInfoV2& medal);
};

class MedalStage : public View {
 public:
  Part<Image> medalIcon;
  FIELDS(medalIcon)
};

class MedalInfoDialog : public UI::DialogWith<ws::MedalInfoV2> {
 public:
  static void ShowDialog(const ws::MedalInfoV2& medal) { UI::Show<MedalInfoDialog>(medal); }

  Part<Object> medalAdapter;  // a strip of all stages
  Part<Text> medalDesText, medalProgressText;
  Part<Object> completeObj;
  Part<Button> subArrow, addArrow;
  Part<SwipeArea> swipe;
  FIELDS(medalAdapter, medalDesText, medalProgressText, completeObj, subArrow, addArrow, swipe)

  void ShowStart() override;

 private:
  // By 1 or -1, where there is such a stage.
  void Turn(int step);
  void ShowStage(int stage, float seconds);
  void ShowMedalInfo();

  MedalInfoConfData config_;
  std::vector<Ref<MedalStage>> stages_;
  int curStage_ = 0, curViewStage_ = 1;  // from 1; 0: none is reached
};

// Only its looks so far: the rows of experience lead here.
class SwitchMedalDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<SwitchMedalDialog>(); }
};

}  // namespace game
