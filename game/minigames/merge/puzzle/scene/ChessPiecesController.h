// Turns swipes over the yard of animal parking into moves: where a finger comes down it takes hold of a
// piece, and the way that it then goes counts. A tap is enough for a piece with only one way to go. One press
// is one move at most.
#pragma once
#include "engine/stage/Camera.h"
#include "engine/ui/Pointer.h"

namespace game {

class PuzzleScene;

class ChessPiecesController : public Component, public PressTarget, public DragTarget {
 public:
  ChessPiecesController() = default;
  ChessPiecesController(PuzzleScene* scene, Camera* camera);

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

 private:
  // On the ground.
  Vec2 MousePositionTo3D(Vec2 windowPoint) const;
  // From where the finger came down; zero while it has hardly moved.
  Vec2 SwipeTo(Vec2 windowPoint) const;
  // The piece that is seen there, or on whose cells the finger is; -1 for none.
  int SelectChessPieces(Vec2 windowPoint) const;

  Ref<PuzzleScene> scene_;
  Ref<Camera> camera_;
  int selected_ = -1;
  Vec2 startTouchPos_{0};
};

}  // namespace game
