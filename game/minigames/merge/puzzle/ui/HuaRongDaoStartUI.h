// The screen over animal parking: the level, what is left of steps and time, and the panels with which a
// board begins and ends.
#pragma once
#include <array>

#include "engine/core/Holds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/minigames/hub/WonLevel.h"
#include "game/minigames/merge/puzzle/rules/PuzzleBoard.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {

// One of the list in which a developer chooses a board.
class SelectLevelSlot : public View {
 public:
  Part<Text> levelNum;
  Part<Button> levelBtn;
  FIELDS(levelNum, levelBtn)

  void Start() override;
  void SetItemInfo(int level);

 private:
  int levelId_ = 0;
};

class HuaRongDaoStartUI : public Dialogs::Dialog {
 public:
  Part<Object> tipInfo;  // holds the badges of steps and time
  Part<Text> Curlevel, remainingSteps, remainingTime;
  Part<Text> starSteps;  // in how many a win still brings one more star
  Part<Text> worth;      // how many stars the level brings, and why
  Part<Text> rules;      // that nobody could guess
  Part<Button> setBtn;
  Part<Object> setInfo;
  std::array<Part<Button>, 2> resumeBtn, replayBtn;
  Part<Button> homeBtn;
  Part<Object> defeatSettleUi;
  Part<Image> losers;
  Part<Text> defeatTipText, advice, victoryText;
  Part<Button> tryAgainBtn, giveUpBtn;
  Part<Text> victoryStarCount;  // what the board would have been worth
  Part<Object> victorySettleUi;
  Part<WonLevel> won;
  Part<Text> news;  // what the next levels bring
  Part<Button> nextBtn, leaveBtn;
  Part<Object> challengeLevel;
  Part<Button> continueBtn, skipBtn;
  Part<Object> selectPanel;
  List<SelectLevelSlot> levelContent;
  Part<Image> guideHand;
  FIELDS(tipInfo, Curlevel, remainingSteps, remainingTime, starSteps, worth, rules, setBtn, setInfo,
         resumeBtn, replayBtn, homeBtn, defeatSettleUi, losers, defeatTipText, advice, victoryText,
         tryAgainBtn, giveUpBtn, victoryStarCount, victorySettleUi, won, news, nextBtn, leaveBtn,
         challengeLevel, continueBtn, skipBtn, selectPanel, levelContent, guideHand)

  // The scene has begun a board.
  void ShowBoard();
  // Only the first of the two is shown.
  void ShowVictoryPanel(int points);
  void ShowFailurePanel(DefeatType reason, int points);
  bool IsPlayGame() const;
  // All boards, for developers.
  void ShowSelectPanel();

  bool IsModal() const override { return false; }
  // The back key.
  void Dismiss() override { SetButtonOnClick(); }
  void Show() override;
  void Update() override;

 private:
  void SetButtonOnClick();
  static void PopUp(Object& panel);
  void OpenPanel(Object& panel);
  void ShowRules(const PuzzleBoard& board);
  void ShowLimits();  // the moves and the time that are left
  void Settle();

  Subscriptions waits_;  // a hold, while something lies over the yard
};

}  // namespace game
