/*
 * Animates a notice and a loading bar, and works out and draws the outline of boards with gaps.
 * The loading bar keeps one tween: the start and the end each replace it, so that two never pull
 * at the same fill. For the outline, the neighbours of a cell are turned into a set of pieces,
 * which painting later turns into boxes without looking at the board again.
 */
#include "game/minigames/merge/merge/MergeExtras.h"

#include "engine/render/Painter.h"
#include "engine/render/Palette.h"

namespace game {

VIEW(CommonPopDialog, Dialogs::Dialog)
VIEW(MergeLoadingDialog, Dialogs::Dialog)

void CommonPopDialog::Show() {
  constexpr float kRise = 1, kHide = 0.4f, kHeight = 400;
  if (!dialogContext.content.empty()) tmp->Set(dialogContext.content);
  Box* box = &bg->GetBox();
  Tween::To<&Box::Position, &Box::SetPosition>(box, box->Position() + Vec2(0, kHeight), kRise,
                                               {.ease = Ease::Linear});
  // The fade waits 0.4 and lasts 0.6, so it ends together with the rise at 1, when Close() is due.
  Tween::To<&Group::alpha>(bg.Get(), 0, kRise - kHide, {.ease = Ease::Linear, .delay = kHide});
  Invoke(kRise, [this] { Close(); });
}

void MergeLoadingDialog::SetStart() {
  fill->amount = 0;
  bottomPanel->SetActive(true);
  curTween_.Kill();
  curTween_ = Tween::To<&Image::amount>(fill.Get(), 0.9f, 1);
}

void MergeLoadingDialog::SetProgress(float share) { fill->amount = share; }

void MergeLoadingDialog::SetEnd(std::function<void()> onEnd) {
  curTween_.Kill();
  // The callback is copied to a local before Close(), so that calling it afterwards does not lean
  // on what the tween has captured.
  curTween_ = Tween::To<&Image::amount>(fill.Get(), 1, 0.2f, {.onComplete = [this, onEnd = std::move(onEnd)] {
                                          const auto end = onEnd;
                                          Close();
                                          if (end) end();
                                        }});
}

std::set<ShowWall::Piece> ShowWall::PiecesOf(const BoardState& board, int row, int col) {
  constexpr int kNone = -1, kCell = 1;
  const auto at = [&](int r, int c) {
    // Sizes are cast to int because a negative index compared with an unsigned size would count as
    // huge. Places beyond the grid read as kNone, so cells at its border get an outline too.
    const bool isInside = r >= 0 && r < int(board.size()) && c >= 0 && c < int(board[size_t(r)].size());
    return isInside ? board[size_t(r)][size_t(c)] : kNone;
  };
  std::set<Piece> pieces;
  for (const int r : {-1, 1}) {
    for (const int c : {-1, 1}) {
      const int above = at(row + r, col), beside = at(row, col + c), across = at(row + r, col + c);
      // An empty cell draws the inner corner between two neighbouring cells. With cells above and
      // to the left of it, it gets {Round, -1, -1}.
      if (at(row, col) == kNone && above == kCell && beside == kCell) pieces.insert({Piece::Round, r, c});
      if (at(row, col) != kCell) continue;
      if (above == kNone) {
        // Both values of `c` come by here with the same edge; the set keeps one.
        pieces.insert({Piece::Edge, r, 0});
        // The corner is round if the side is open too; if the outline runs on along the next cell,
        // it is a straight TopBottomSide. With a cell across there is no piece here: the empty
        // neighbour draws that corner as its own.
        if (across == kNone) pieces.insert({beside == kNone ? Piece::Round : Piece::TopBottomSide, r, c});
      }
      if (beside == kNone) {
        pieces.insert({Piece::Edge, 0, c});
        if (across == kNone && above == kCell) pieces.insert({Piece::LeftRightSide, r, c});
      }
    }
  }
  return pieces;
}

void ShowWall::Paint(Painter& painter) {
  constexpr float kWidth = 10;
  const Rect area = GetBox().Local();
  // Along each axis a piece covers the whole cell, or a strip at its end.
  const auto span = [](float start, float length, int side) {
    // For a start of -50 and a length of 100, side -1 gives a strip from -50 to -40, side 1 one
    // from 40 to 50, and side 0 the whole length.
    return side == 0 ? Vec2(start, length) : Vec2(side < 0 ? start : start + length - kWidth, kWidth);
  };
  for (const Piece& piece : pieces_) {
    // Rows count downwards but y grows upwards, hence the minus: row -1 lands at the upper end.
    const Vec2 x = span(area.x, area.width, piece.col), y = span(area.y, area.height, -piece.row);
    painter.Box({x.x, y.x, x.y, y.y}, piece.kind == Piece::Round ? kWidth / 2 : 0, palette::FrameEdge);
  }
}

}  // namespace game
