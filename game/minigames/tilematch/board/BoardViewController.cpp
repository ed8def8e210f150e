/*
 * Builds the board of a match and keeps the picture in step with its state. Init makes the ground,
 * the slots, the walls and the stacks, then calls Refresh, which goes through stacks, row and
 * balloons. Whatever piece is shown there gets the mark of that refresh, and those left without it
 * are sent away. Views are kept by the piece's number, so a piece that goes from a stack to the
 * row is the same object in motion. Taps go the other way, from a window point along a ray to the
 * nearest stack.
 */
#include "game/minigames/tilematch/board/BoardViewController.h"

#include "engine/physics/Collider.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Seen.h"
#include "game/minigames/tilematch/config/CommonResources.h"

namespace game::AnimalMatch {

namespace {

constexpr float kTileWidth = 4;                               // of the models
// For a hexagon 1 wide, the rows lie half the root of 3 apart, and the front corner is 1 / root of
// 3 from the middle.
constexpr float kRowStep = 0.866025f, kHalfDepth = 0.57735f;  // of hexagons, whose rows reach into each other
constexpr float kFrontEdge = AnimalModelView::kPath + AnimalModelView::kPathWidth / 2;
constexpr float kSlotPiece = 2.4f;
constexpr Vec3 kBalloons[] = {{-12.5f, 1, 57}, {-16.5f, 1, 58.5f}, {-12.5f, 1, 64.5f}};

// In tiles, from the middle of the first one.
Vec2 CellOf(const BoardController& board, ChessPosition at) {
  int line = 0;  // both rows of a wall share one
  for (int row = 1; row <= at.row; ++row) line += !(board.IsWallRow(row) && board.IsWallRow(row - 1));
  return {float(at.col) + (at.row % 2 ? 0.5f : 0), kRowStep * float(line)};
}

class Touchable : public Component, public PressTarget {
 public:
  std::function<void(Vec2 windowPoint)> onPress;
  // Calls onPress without asking whether there is one, so it has to be set right after the
  // component is added.
  void OnPointerDown(const PointerEvent& event) override { onPress(event.position); }
};

}  // namespace

void BoardViewController::Init(const BattleManager& match, Object* labels, std::function<void(int)> onPress,
                               std::function<void(int)> onBalloonPress) {
  // What an earlier match had built hangs below root_ and goes with it, so the lists that refer to
  // it are emptied as well.
  if (root_) root_->DestroyNow();
  views_.clear();
  walls_.clear();
  slots_.clear();
  pieces_.clear();
  seen_.clear();
  revives_ = rowLength_ = 0;
  onBalloonPress_ = std::move(onBalloonPress);

  const BoardController& board = match.boardController;
  frontWidth_ = board.curPlaceHolder.empty() ? 0 : int(board.curPlaceHolder[0].size());
  FitTiles(board);

  root_ = Object::Create("Match", object);
  tiles_ = Object::Create("Board", root_);
  tiles_->SetLocalPosition({kMiddle, kFirstSlot.y, kFrontEdge});
  row_ = Object::Create("StagingArea", root_);
  // One ground takes all taps: boxes round the animals would cover the tiles behind them.
  root_->Add<BoxCollider>(Vec3(1000, 0.1f, 1000), Vec3(0, -1, 0));
  root_->Add<Touchable>()->onPress = [this, onPress](Vec2 windowPoint) {
    const int holder = HolderSeenAt(windowPoint);
    if (holder < 0) return;
    onPress(holder);
    // The animal that was seen there goes, and no longer covers the one behind.
    const float finger = Run::Get<Pointers>().dragDistance;
    Run::Get<Seen>().ChangeScene(
        Rect{windowPoint.x - finger, windowPoint.y - finger, 2 * finger, 2 * finger});
  };
  MakeSlots();
  MakeWalls(board);
  for (int holder = 0; holder < int(board.holders.size()); ++holder) {
    const ChessPosition at = board.GetPlaceHolderRanks(holder);
    // A holder in a wall row gets an empty entry. Thus the index in views_ remains the holder's
    // number, on which ShowStack and HolderSeenAt rely.
    PlaceHolderView* view = nullptr;
    if (!board.IsWallRow(at.row)) {
      view = PlaceHolderView::Create(tiles_, width_, labels);
      view->MoveTo(PlaceOf(board, at), 0);
    }
    views_.emplace_back(view);
  }
  Refresh(match);
  constexpr float kHidden = 0.7f;  // so much of the ground behind it as anything is high
  // A stack at z 70 whose top is at 2, on tiles 4 wide, reaches back to 70 + 1.4 + 2 = 73.4.
  backEdge_ = 0;
  for (const PlaceHolderView* view : views_)
    if (view)
      backEdge_ = std::max(backEdge_, view->object->Position().z + view->Top().y * kHidden + width_ * 0.5f);
}

void BoardViewController::FitTiles(const BoardController& board) {
  // As wide as the row below, beside which the bars lie. A deeper board would make that row too small.
  constexpr Vec2 kRoom(kSlotWidth * BattleManager::kQueueCapacity, 24);
  Vec2 low(INFINITY), high(-INFINITY);
  for (int holder = 0; holder < int(board.holders.size()); ++holder) {
    const ChessPosition at = board.GetPlaceHolderRanks(holder);
    if (board.IsWallRow(at.row)) continue;
    low = glm::min(low, CellOf(board, at)), high = glm::max(high, CellOf(board, at));
  }
  // The cells are middles, so one whole tile is added to their span, which also keeps a single
  // tile from dividing by zero. Five lines are 4 * 0.866 + 1.155 = 4.62 deep and allow a width of
  // 24 / 4.62 = 5.2. The smaller of both widths fits either way.
  const Vec2 fits = kRoom / (high - low + Vec2(1, 2 * kHalfDepth));
  width_ = std::min(fits.x, fits.y);
  middle_ = (low.x + high.x) / 2;
}

Vec3 BoardViewController::PlaceOf(const BoardController& board, ChessPosition at) const {
  const Vec2 cell = CellOf(board, at);
  // The half depth brings the front corner of the first line, not its middle, to the front edge.
  return Vec3(cell.x - middle_, 0, cell.y + kHalfDepth) * width_;
}

void BoardViewController::MakeWalls(const BoardController& board) {
  for (int row = 0; row + 1 < int(board.curPlaceHolder.size()); ++row) {
    if (!board.IsWallRow(row) || !board.IsWallRow(row + 1)) continue;
    for (int i = 0; i < frontWidth_; ++i) {
      Object* part = AddShape(i == frontWidth_ / 2 ? "match_gate" : "match_wall", tiles_);
      part->SetLocalScale(width_ / kTileWidth);
      // PlaceOf moves odd rows half a tile to the right. That is taken off again, so a wall begins
      // at the same x whichever row it starts in.
      part->SetLocalPosition(PlaceOf(board, {row, 0}) +
                             Vec3(width_ * (float(i) - (row % 2 ? 0.5f : 0)), 0, 0));
      walls_.emplace_back(part);
    }
    // The second row belongs to this wall and must not begin another one.
    ++row;
  }
}

void BoardViewController::MakeSlots() {
  for (int i = 0; i < BattleManager::kAllQueueCapacity; ++i) {
    const bool revive = i >= BattleManager::kQueueCapacity;
    Object* slot =
        AddShape(ChessBoardController::GetBoardPrefab(revive ? BoardType::Revive : BoardType::Normal), row_);
    slot->SetLocalPosition(kFirstSlot + Vec3(kSlotWidth * float(i), 0, 0));
    // The revive slots exist from the start but stay hidden until ShowRevives opens them.
    slot->SetActive(!revive);
    slots_.emplace_back(slot);
  }
}

void BoardViewController::UnlockWall() {
  for (size_t i = 0; i < walls_.size(); ++i) {
    Object* part = walls_[i];
    // The parts lie in the list wall by wall, so the remainder is the column. The gate sinks
    // first: of 7 columns it is number 3, and the outermost wait 3 * 0.2 = 0.6 seconds.
    const float away = std::abs(float(int(i) % frontWidth_) - float(frontWidth_ / 2));
    Tween::Move(part, part->LocalPosition() - Vec3(0, 3.2f, 0), 0.8f,
                {.delay = std::min(away * 0.2f, 0.8f), .onComplete = [part = walls_[i]] {
                   if (part) part->Destroy();
                 }});
  }
  walls_.clear();
}

AnimalModelView& BoardViewController::PieceView(const ChessControl& piece, Object* parent) {
  // This mark saves the piece from the sweep at the end of Refresh. The parent counts just for a
  // new view; GoTo moves the others.
  seen_[piece.number] = refresh_;
  Ref<AnimalModelView>& view = pieces_[piece.number];
  if (!view) view = AnimalModelView::Create(piece, parent);
  return *view;
}

void BoardViewController::Refresh(const BattleManager& match) {
  const BoardController& board = match.boardController;
  // The new number makes all earlier marks stale. Everything that shows pieces has to run before
  // the sweep below, or pieces still in play would leave.
  ++refresh_;
  for (int row = 0; row < int(board.curPlaceHolder.size()); ++row)
    for (int col = 0; col < int(board.curPlaceHolder[row].size()); ++col) ShowStack(board, {row, col});
  ShowRow(match);
  ShowBalloons(match);
  ShowRevives(match.queueListLength - BattleManager::kQueueCapacity);
  std::vector<AnimalModelView*> leaving;
  std::erase_if(pieces_, [&](const auto& piece) {
    const auto& [number, view] = piece;
    const bool isGone = seen_[number] != refresh_;
    if (isGone && view) leaving.push_back(view);
    return isGone;
  });
  // Those who leave share this measure, and RunHome divides by it, so it must be complete before
  // the first one goes.
  float longestWay = 0;
  for (const AnimalModelView* view : leaving) longestWay = std::max(longestWay, view->WayHome());
  for (AnimalModelView* view : leaving) view->Vanish(longestWay);
}

int BoardViewController::HolderSeenAt(Vec2 windowPoint) const {
  const Ray ray = Run::Get<Stage>().MainCamera()->RayThrough(windowPoint);
  int seen = -1;
  float nearest = std::numeric_limits<float>::max();
  for (int holder = 0; holder < int(views_.size()); ++holder) {
    const float distance = views_[holder] ? views_[holder]->DistanceAlong(ray) : -1;
    // Negative means that the ray misses, and an empty entry counts as that too. Of two at the
    // same distance the lower number wins.
    if (distance < 0 || distance >= nearest) continue;
    seen = holder;
    nearest = distance;
  }
  return seen;
}

void BoardViewController::ShowStack(const BoardController& board, ChessPosition at) {
  const int holder = board.HolderAt(at);
  PlaceHolderView* view = views_[holder];
  if (!view) return;
  const PlaceHolder& stack = board.holders[holder];
  view->MoveTo(PlaceOf(board, at), refresh_ == 1 ? 0 : 0.7f);
  const ChessControl* top = stack.GetTopChess();
  // A blank top counts as no piece. It gets no mark, so a view it may have had leaves with this
  // refresh.
  if (!top || top->chessData.id == ChessId::kBlank) return view->Refresh(stack, nullptr);
  // Has to be asked before PieceView, which makes the entry and would turn the answer into no.
  const bool appears = refresh_ > 1 && !pieces_.contains(top->number);
  AnimalModelView& piece = PieceView(*top, view->object);
  view->Refresh(stack, &piece);
  piece.GoTo(view->object, view->Top(), view->PieceSize(), 0.5f, 4);
  if (!appears) return;
  piece.GrowIn(kMoveSeconds);
  view->Rest(kMoveSeconds);
}

void BoardViewController::ShowRow(const BattleManager& match) {
  const auto& row = match.stagingAreaController.animalsPlaceHolderList;
  // When three or more have gone since the last time, the rest wait before they close up. From 7
  // to 4 is 4 + 3 <= 7, so they wait; from 7 to 6 is 9 <= 7, so they don't.
  const float gapCloses =
      int(row.size()) + 3 <= std::exchange(rowLength_, int(row.size())) ? kClearSeconds : 0;
  for (int i = 0; i < int(row.size()); ++i) {
    AnimalModelView& piece = PieceView(row[i], row_);
    // In the row a piece is lit and bare, whatever it was on the board. The change is made to a
    // copy, and the match keeps its own.
    ChessControl shown = row[i];
    shown.isNotHide = true;
    shown.chessData.element.clear();
    piece.Refresh(shown, false);
    piece.SetBalloon(false);
    // It may have come back from a balloon. Its box and handler must go, or it would still take
    // taps as a lifted one.
    if (auto* balloon = piece.object->GetExact<Touchable>()) {
      piece.object->Remove(balloon);
      piece.object->Remove(piece.object->Get<Collider>());
    }
    piece.GoTo(row_, kFirstSlot + Vec3(kSlotWidth * float(i), 0.3f, -0.6f), kSlotPiece, kMoveSeconds, 2,
               gapCloses);
  }
}

void BoardViewController::ShowBalloons(const BattleManager& match) {
  const auto& lifted = match.lastThreeAnimalChess;
  for (int i = 0; i < int(lifted.size()); ++i) {
    AnimalModelView& piece = PieceView(lifted[i], row_);
    // The Touchable is also the sign that the piece hangs already, so nothing is added twice.
    if (piece.object->GetExact<Touchable>()) continue;
    piece.SetBalloon(true);
    piece.object->Add<BoxCollider>(Vec3(1.3f, 2, 1.3f), Vec3(0, 0.8f, 0));
    // Keeps the number and not the index, which may mean another piece once the list has changed.
    piece.object->Add<Touchable>()->onPress = [this, number = lifted[i].number](Vec2) {
      onBalloonPress_(number);
    };
    piece.GoTo(row_, kBalloons[i % 3], kSlotPiece, 1, 4);
  }
}

void BoardViewController::ShowRevives(int count) {
  // Goes upwards only, so an equal, smaller or negative count does nothing. If there are more
  // revives than slots, the last slot springs up again instead of the index running past the end.
  for (; revives_ < count; ++revives_) {
    Object* slot = slots_[std::min(size_t(BattleManager::kQueueCapacity + revives_), slots_.size() - 1)];
    slot->SetActive(true);
    slot->SetLocalScale(0);
    Tween::Scale(slot, 1, 1, {.ease = Ease::OutBack});
  }
}

void BoardViewController::Refuse(const BoardController& board, int holder) {
  // A stack number below 0, an empty stack and a top without a view all give null, so one test is
  // enough for the callers.
  const auto topOf = [&](int stack) -> AnimalModelView* {
    const ChessControl* top = stack < 0 ? nullptr : board.holders[size_t(stack)].GetTopChess();
    const auto piece = top ? pieces_.find(top->number) : pieces_.end();
    return piece == pieces_.end() ? nullptr : piece->second.Get();
  };
  AnimalModelView* refused = topOf(holder);
  if (!refused) return;
  refused->ShakeHead();
  if (refused->IsLit()) return;  // only the row has no room for it
  const ChessPosition at = board.GetPlaceHolderRanks(holder);
  // Of the neighbours the lit ones hop, since those can be taken now to clear the way.
  for (const ChessPosition near : BoardController::GetOddNumberAdjacentCoordinates(at.row, at.col))
    if (AnimalModelView* piece = topOf(board.HolderAt(near)); piece && piece->IsLit()) piece->Hop();
}

void BoardViewController::PlaceLabels(const Camera& camera) {
  for (const Ref<PlaceHolderView>& view : views_)
    if (view) view->PlaceLabel(camera);
}

}  // namespace game::AnimalMatch
