// The board of animal tiles: rows of stacks on hexagons, odd rows half a cell further to the right. These are
// the rules alone: whoever shows them looks at what has changed, and a copy can be played ahead.
#pragma once
#include <string>

#include "game/minigames/tilematch/rules/PlaceHolder.h"

namespace engine {
class Random;
}

namespace game::AnimalMatch {

struct ChessPosition {
  int row = -1, col = -1;
  bool operator==(const ChessPosition&) const = default;
};

class BoardController {
 public:
  static constexpr int kNone = -1;
  static constexpr int kRowsInReach = 8;  // of the robotic arm

  // Each row of the level's table is a row of the board. One with a single cell is a wall, and takes two.
  static std::vector<ChessMsg> ParseNewBoard(const std::vector<std::string>& rows);
  // The cells in the order of their rows. `starTaps`: how long a star stays.
  void Init(const std::vector<ChessMsg>& cells, int starTaps);

  // Stacks are known by their places in `holders`, which never change; the rows tell where each stands now.
  std::vector<PlaceHolder> holders;
  std::vector<std::vector<int>> curPlaceHolder;  // the front row first
  int hideBlankRows = 0;                         // that have left at the front

  // --- Where ---
  // Round a cell, in the order in which a rotating board moves them. Some may lie outside.
  static std::array<ChessPosition, 6> GetOddNumberAdjacentCoordinates(int x, int y);
  int HolderAt(ChessPosition at) const;  // kNone outside
  PlaceHolder* GetChess(int row, int col);
  ChessPosition GetPlaceHolderRanks(int holder) const;  // -1, -1 for one that is on the board no more
  bool IsWallRow(int row) const { return curPlaceHolder[row].size() == 1; }

  // --- What is left ---
  int GetRemainChessCount() const;
  int GetAnimalCount() const;    // in all stacks
  int GetOccupiedCount() const;  // stacks with something to take, now or later
  bool CheckBoardHasEmptyChessPosition() const { return GetTargetChessPosition() != kNone; }
  int GetTargetChessPosition() const;  // the first empty stack, or kNone

  // --- Props ---
  // The hourglass: a piece of that kind on top of the stack, without elements. It keeps its number.
  void SetChessInfo(int holder, const ChessControl& piece);
  // The loudspeaker mixes the normal pieces that never were in a stack. Cells stay as lit as they were.
  bool CheckCanRearrange() const { return !GetNormalChess().empty(); }
  void Rearrange(engine::Random& random);
  // The robotic arm takes a single piece that isn't lit. While it is held out, only such pieces are.
  int GetUnLockChess() const;
  void ShowCanGetChess();
  void HideCanGetChess();

  // Takes emptied rows away at the front, but for the last. True when the board moves forward.
  bool RefreshChessboardRows();
  // Opens every wall, and lights what stands behind next to an emptied stack.
  void OpenWalls();

 private:
  static bool CanBeGrabbed(const PlaceHolder& holder);
  std::vector<int> GetNormalChess() const;
  bool ShouldReturnResult(int row, int index) const;
  int CheckIsHaveRotateBoard(int blankRows) const;
  bool CheckCanLockBehind(ChessPosition at) const;
  void ProcessTurntable(int firstBehindChess);

  int pieces_ = 0;  // numbers given away
};

}  // namespace game::AnimalMatch
