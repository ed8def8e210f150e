/*
 * Locks and lights the top pieces of the front rows at the levels that teach. Treat darkens part
 * of row 0 and highlights what the lesson is about, CloseMask ends the highlight and lights the
 * columns listed for the level, and Click opens more at levels 1 and 3 by the count of taps.
 * Nothing is remembered here between calls: the marks live in the pieces themselves.
 */
#include "game/minigames/tilematch/rules/SpecialLevelSystem.h"

#include <initializer_list>

#include "game/minigames/tilematch/rules/BattleManager.h"

namespace game::AnimalMatch {

namespace {

// `locked` counts columns from 0, while `unlocked` names them, so CloseMask may leave some dark:
// at level 24 all six are locked, and 1 and 4 aren't lit again.
struct Lesson {
  int level;
  int locked;  // so many stacks of the front row, until the text has been read
  std::vector<ChessPosition> about;
  std::vector<int> unlocked;  // of the front row, afterwards
};

const Lesson* Find(int level) {
  static const Lesson lessons[] = {
      {2, 3, {}, {0, 1, 2, 3, 4, 5}},
      {3, 4, {}, {0}},
      {4, 4, {{1, 1}}, {0, 1, 2, 3, 4, 5}},
      {8, 5, {{1, 2}}, {0, 1, 2, 3, 4}},
      {24, 6, {{3, 2}}, {0, 2, 3, 5}},
      {40, 6, {{1, 2}}, {0, 1, 2, 3, 4}},
      {60, 6, {{2, 2}}, {1, 2, 3, 4}},
      {80, 6, {{2, 2}}, {1, 2, 3, 4}},
      {120, 6, {{2, 2}, {3, 2}}, {0, 1, 2, 3, 4, 5}},
  };
  for (const Lesson& lesson : lessons)
    if (lesson.level == level) return &lesson;
  return nullptr;
}

ChessControl* Top(BattleManager& match, int row, int col) {
  PlaceHolder* holder = match.boardController.GetChess(row, col);
  return holder ? holder->GetTopChess() : nullptr;
}

// An empty place is left alone, and so is a piece that can't be selected. Locking takes the rest,
// but lighting is only for normal pieces and normal stars.
void Light(BattleManager& match, int row, int col, bool lit) {
  ChessControl* top = Top(match, row, col);
  if (!top || !top->CanSelect() || (lit && !top->IsNormal() && !top->IsNormalStar())) return;
  top->isNotHide = lit;
  if (lit && top->IsStar()) top->isStarActive = true;
}

}  // namespace

void SpecialLevelSystem::Treat(BattleManager& match) {
  if (match.level == 1) Light(match, 0, 3, false);
  const Lesson* lesson = Find(match.level);
  if (!lesson) return;
  for (ChessPosition at : lesson->about)
    if (ChessControl* top = Top(match, at.row, at.col)) top->highlighted = true;
  for (int col = 0; col < lesson->locked; ++col) Light(match, 0, col, false);
}

void SpecialLevelSystem::Click(BattleManager& match, int taps) {
  if (match.level == 1 && taps == 2) {
    Light(match, 0, 3, true);  // it stands beside an emptied place by now
    for (int col = 0; col < 6; ++col) Light(match, 1, col, true);
  }
  // At level 3 Treat locks columns 0 to 3 and CloseMask lights only column 0; the first tap opens
  // the others.
  if (match.level == 3 && taps == 0)
    for (int col = 1; col < 6; ++col) Light(match, 0, col, true);
}

void SpecialLevelSystem::CloseMask(BattleManager& match) {
  const Lesson* lesson = Find(match.level);
  if (!lesson) return;
  for (ChessPosition at : lesson->about)
    if (ChessControl* top = Top(match, at.row, at.col)) top->highlighted = false;
  for (int col : lesson->unlocked) Light(match, 0, col, true);
}

void SpecialLevelSystem::TreatmentLevel21Display(BattleManager& match) {
  for (PlaceHolder& holder : match.boardController.holders)
    if (ChessControl* top = holder.GetTopChess()) top->highlighted = true;
}

}  // namespace game::AnimalMatch
