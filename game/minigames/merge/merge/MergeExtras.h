// Parts of the merge garden that no player meets: a rising notice, a bar of progress, and an outline for
// boards that are no rectangle.
#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {

struct CommonPopCtx : DialogContext {
  std::string content;
};
// Rises, fades and closes by itself.
class CommonPopDialog : public Dialogs::DialogWith<CommonPopCtx> {
 public:
  Part<Group> bg;
  Part<Text> tmp;
  FIELDS(bg, tmp)

  void Show() override;
};

class MergeLoadingDialog : public Dialogs::Dialog {
 public:
  Part<Image> fill;
  Part<Object> bottomPanel;
  FIELDS(fill, bottomPanel)

  void Show() override { SetStart(); }
  // Fills nine tenths of the bar by itself.
  void SetStart();
  void SetProgress(float share);
  // Fills the rest, closes, and then calls back.
  void SetEnd(std::function<void()> onEnd);

 private:
  Tween curTween_;
};

// What outlines one cell of a board whose grid has 1 for a cell and -1 for none.
class ShowWall : public Visual {
 public:
  using BoardState = std::vector<std::vector<int>>;
  // Where a piece stands: `row` and `col` are -1 for the upper or left side, 1 for the lower or right one,
  // and 0 along a whole edge.
  struct Piece {
    enum Kind { Edge, Round, TopBottomSide, LeftRightSide } kind;
    int row, col;
    auto operator<=>(const Piece&) const = default;
  };

  void SetShow(const BoardState& board, int row, int col) { pieces_ = PiecesOf(board, row, col); }
  static std::set<Piece> PiecesOf(const BoardState& board, int row, int col);

  void Paint(Painter& painter) override;

 private:
  std::set<Piece> pieces_;
};

}  // namespace game
