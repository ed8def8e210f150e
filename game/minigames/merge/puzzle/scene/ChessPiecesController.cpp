/*
 * Follows one press from down to up: the first touch picks a piece and keeps its place on the
 * ground, a drag hands a swipe that is long enough to the scene, and the release deals with what
 * is left. They share selected_, which goes back to -1 as soon as the scene accepts a slide, so
 * that the rest of the press does nothing.
 */
#include "game/minigames/merge/puzzle/scene/ChessPiecesController.h"

#include "engine/stage/MeetShape.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"

namespace game {

ChessPiecesController::ChessPiecesController(PuzzleScene* scene, Camera* camera)
    : scene_(scene), camera_(camera) {}

Vec2 ChessPiecesController::MousePositionTo3D(Vec2 windowPoint) const {
  const Ray ray = camera_->RayThrough(windowPoint);
  // Where the ray meets height 0: from 10 up with a direction.y of -0.5 it goes 20 directions far.
  // A level ray has no such point.
  const Vec3 point = ray.origin - ray.direction * (ray.origin.y / ray.direction.y);
  return {point.x, point.z};
}

int ChessPiecesController::SelectChessPieces(Vec2 windowPoint) const {
  const Ray ray = camera_->RayThrough(windowPoint);
  const auto& pieces = scene_->Yard().Board().Pieces();
  int seen = -1;
  float nearest = camera_->farthest;
  for (size_t i = 0; i < pieces.size(); ++i) {
    if (!pieces[i].IsMovable() || pieces[i].isMoveOut) continue;
    const float distance = MeetShape(scene_->ChessPiecesObjs()[i]->Figure(), ray);
    if (distance < 0 || distance > nearest) continue;
    nearest = distance;
    seen = int(i);
  }
  // A finger between the legs or beside a slim figure misses the shape, but still counts on its
  // cells.
  return seen >= 0 ? seen : scene_->Yard().PieceAt(MousePositionTo3D(windowPoint));
}

void ChessPiecesController::OnPointerDown(const PointerEvent& event) {
  selected_ = SelectChessPieces(event.position);
  startTouchPos_ = MousePositionTo3D(event.position);
}

Vec2 ChessPiecesController::SwipeTo(Vec2 windowPoint) const {
  constexpr float kSwipeThreshold = 0.5f;  // units
  const Vec2 swipe = MousePositionTo3D(windowPoint) - startTouchPos_;
  return std::max(std::abs(swipe.x), std::abs(swipe.y)) > kSwipeThreshold ? swipe : Vec2(0);
}

void ChessPiecesController::OnPointerUp(const PointerEvent& event) {
  const int kept = std::exchange(selected_, -1);
  if (kept < 0) return;
  if (SwipeTo(event.position) == Vec2(0))
    scene_->TapChessPieces(kept);
  else
    scene_->ShakeChessPieces(kept);  // the swipe went across its way
}

void ChessPiecesController::OnDrag(const PointerEvent& event) {
  if (selected_ < 0) return;
  const Vec2 swipe = SwipeTo(event.position);
  // If the scene refuses, the piece stays held and the finger may still find its way.
  if (swipe != Vec2(0) && scene_->SlideChessPieces(selected_, swipe)) selected_ = -1;
}

}  // namespace game
