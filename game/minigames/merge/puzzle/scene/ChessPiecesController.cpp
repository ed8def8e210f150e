#include "game/minigames/merge/puzzle/scene/ChessPiecesController.h"

#include "engine/stage/MeetShape.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"

namespace game {

ChessPiecesController::ChessPiecesController(PuzzleScene* scene, Camera* camera)
    : scene_(scene), camera_(camera) {}

Vec2 ChessPiecesController::MousePositionTo3D(Vec2 windowPoint) const {
  const Ray ray = camera_->RayThrough(windowPoint);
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
  return seen >= 0 ? seen : scene_->Yard().PieceAt(MousePositionTo3D(windowPoint));
}

void ChessPiecesController::OnPointerDown(const PointerEvent& event) {
  selected_ = SelectChessPieces(event.position);
  startTouchPos_ = MousePositionTo3D(event.position);
}

void ChessPiecesController::OnPointerUp(const PointerEvent&) {
  if (const int kept = std::exchange(selected_, -1); kept >= 0) scene_->ShakeChessPieces(kept);
}

void ChessPiecesController::OnDrag(const PointerEvent& event) {
  constexpr float kSwipeThreshold = 0.5f;  // units
  if (selected_ < 0) return;
  const Vec2 swipe = MousePositionTo3D(event.position) - startTouchPos_;
  if (std::abs(swipe.x) <= kSwipeThreshold && std::abs(swipe.y) <= kSwipeThreshold) return;
  if (scene_->SlideChessPieces(selected_, swipe)) selected_ = -1;
}

}  // namespace game
