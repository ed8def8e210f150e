// One match of animal tiles: the board, the row below it and what the player has done so far. Whoever plays
// it calls, for each tap, Tap; then OpenWalls when a key was taken; and IsVictoryOrDefeat when the row has
// come to rest. A copy is a match of its own.
#pragma once
#include "game/minigames/tilematch/rules/BoardController.h"
#include "game/minigames/tilematch/rules/StagingAreaController.h"

namespace game::AnimalMatch {

class BattleManager {
 public:
  static constexpr int kQueueCapacity = 7, kAllQueueCapacity = 11;
  static constexpr int kRandomLevelStarts = 100;  // levels above have no table
  static constexpr int kLiftedByBalloon = 3;
  // From this level on a star that is in sight leaves after some taps.
  static constexpr int kStarsLeaveFrom = 3;

  void Init(int level, const std::vector<ChessMsg>& cells);

  int level = 1;
  std::vector<int> kinds;  // of animals, each once, as they stood on the board at first
  BoardController boardController;
  StagingAreaController stagingAreaController;
  std::vector<ChessControl> lastThreeAnimalChess;  // hang on balloons
  int clickNum = 0;                                // taps on the board
  int starNum = 0;                                 // collected
  int starsAtFirst = 0;                            // on the board
  int queueListLength = kQueueCapacity;
  int reviveTimes = 0;
  bool ifOverFlows = false;  // the row was found with more than fits: a revive adds two
  bool keyTaken = false;     // the walls are about to open

  // Collected, or still on the board.
  int StarsInReach() const;
  bool IsAnimalsPlaceHolderListFull() const { return stagingAreaController.Length() >= queueListLength; }
  // The top piece is lit, and there is room for it.
  bool CanTake(int holder) const;
  void Tap(int holder);
  void OpenWalls();

  enum class Judgement { GoesOn, RowIsFull, Victory };
  // Judges the match, and takes a triple away; the row moves then, and is to be judged again.
  Judgement IsVictoryOrDefeat();
  enum class Help { NotNeeded, MayRevive, TooLate };
  // For a row that stayed full: whether a revive can be offered. It costs nothing yet.
  Help HelpForFullRow();
  // The revive itself: one place more in the row.
  void ReviveShowQueueView() { ++reviveTimes, ++queueListLength; }

  // --- Props: false, and nothing done, when they are of no use now ---
  bool CanUseHourGlass() const;
  bool UseHourGlass();
  bool CanUseBalloon() const { return lastThreeAnimalChess.empty() && stagingAreaController.Length() > 0; }
  bool UseBalloon();
  // Back into the row, even when that is full.
  void TakeFromBalloon(int number);
  bool UseLoudSpeaker(engine::Random& random);
  // The arm takes a piece that isn't lit.
  bool CanGrab(int holder) const;
  void Grab(int holder);

 private:
  void CheckChess(int holder);
};

}  // namespace game::AnimalMatch
