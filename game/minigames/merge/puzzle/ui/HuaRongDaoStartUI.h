// The screen over animal parking: the level, what is left of steps and time, and the panels with which a
// board begins and ends.
#pragma once
#include <array>
#include <limits>

#include "engine/core/Holds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/minigames/hub/WonLevel.h"
#include "game/minigames/merge/puzzle/rules/PuzzleBoard.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {

// A level in the list, with a place for each star that can be won there.
class SelectLevelSlot : public View {
 public:
  // With a star that is still missing, with all of them, the one to win next, and those after it.
  enum class Look { Missing, Complete, Next, Locked };
  Part<StateRoot> look;
  Part<Text> levelNum;
  Part<Button> levelBtn;
  std::array<Part<Image>, 5> stars;
  FIELDS(look, levelNum, levelBtn, stars)

  void Start() override;
  void SetItemInfo(int level, bool canBePlayed);

 private:
  int levelId_ = 0;
};

class HuaRongDaoStartUI : public Dialogs::Dialog {
 public:
  Part<Object> tipInfo;  // holds the badges of steps and time
  Part<Text> Curlevel, remainingSteps, remainingTime;
  Part<Text> starSteps;  // how many are left for one more star
  Part<Text> worth;      // how many stars the level brings, and why
  Part<Text> rules;      // that nobody could guess
  Part<Button> setBtn, levelsBtn;
  Part<Object> setInfo;
  std::array<Part<Button>, 3> resumeBtn, replayBtn;
  Part<Button> homeBtn;
  Part<Object> defeatSettleUi;
  Part<Image> losers;
  Part<Text> defeatTipText, advice, victoryText;
  Part<Button> tryAgainBtn, giveUpBtn;
  Part<Text> victoryStarCount;  // what the board would have been worth
  Part<Object> victorySettleUi;
  Part<WonLevel> won;
  Part<Text> moves;  // how many were too many for one more star
  Part<Text> news;   // what the next levels bring
  Part<Button> nextBtn, leaveBtn;
  Part<Object> challengeLevel;
  Part<Button> continueBtn, skipBtn;
  Part<Object> selectPanel;
  List<SelectLevelSlot> levelContent;
  Part<Image> guideHand;
  FIELDS(tipInfo, Curlevel, remainingSteps, remainingTime, starSteps, worth, rules, setBtn, levelsBtn,
         setInfo, resumeBtn, replayBtn, homeBtn, defeatSettleUi, losers, defeatTipText, advice, victoryText,
         tryAgainBtn, giveUpBtn, victoryStarCount, victorySettleUi, won, moves, news, nextBtn, leaveBtn,
         challengeLevel, continueBtn, skipBtn, selectPanel, levelContent, guideHand)

  // The scene has begun a board.
  void ShowBoard();
  // Only the first of the two is shown.
  void ShowVictoryPanel(int freshStars);
  void ShowFailurePanel(DefeatType reason);
  bool IsPlayGame() const;
  // All levels. Players can choose them up to that one, developers any.
  void ShowSelectPanel(int last = std::numeric_limits<int>::max());

  bool IsModal() const override { return false; }
  // The back key.
  void Dismiss() override { SetButtonOnClick(); }
  void Show() override;
  void Update() override;

 private:
  void SetButtonOnClick();
  void ClosePanels();
  static void PopUp(Object& panel);
  void OpenPanel(Object& panel);
  void ShowRules(const PuzzleBoard& board);
  void ShowLimits();  // the moves and the time that are left
  void Settle();
  int StarsToWin() const;  // without the one for few moves

  Subscriptions waits_;  // a hold, while something lies over the yard
  int reckonedAt_ = -1;  // the moves that were made then
  bool isStarInReach_ = false;
};

}  // namespace game
