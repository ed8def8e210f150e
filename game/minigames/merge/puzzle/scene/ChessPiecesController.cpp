#include "game/minigames/merge/puzzle/scene/ChessPiecesController.h"

#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"

namespace game {

ChessPiecesController::ChessPiecesController(PuzzleScene* scene, Camera* camera)
    : scene_(scene), camera_(camera) {}

Vec2 ChessPiecesController::MousePositionTo3D(Vec2 windowPoint, float height) const {
  const Ray ray = camera_->RayThrough(windowPoint);
  const Vec3 point = ray.origin + ray.direction * ((height - ray.origin.y) / ray.direction.y);
  return {point.x, point.z};
}

int ChessPiecesController::SelectChessPieces(Vec2 windowPoint) const {
  // Backs are seen before feet.
  for (const float height : {3.5f, 2.5f, 1.5f, 0.f})
    if (const int piece = scene_->Yard().PieceAt(MousePositionTo3D(windowPoint, height)); piece >= 0)
      return piece;
  return -1;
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
