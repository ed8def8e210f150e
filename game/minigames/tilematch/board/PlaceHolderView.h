// One stack of animal tiles as it is seen: a hexagon, the piece on top, and what goes on round it. The tile
// is taller the more pieces are below.
#pragma once
#include <optional>

#include "engine/stage/Camera.h"
#include "engine/ui/Text.h"
#include "game/minigames/tilematch/board/AnimalModelView.h"

namespace game::AnimalMatch {

class PlaceHolderView : public Component {
 public:
  // On a board whose tiles are `width` wide.
  static PlaceHolderView* Create(Object* board, float width, Object* labels);

  // Shows what has changed. `top` shows the piece on top; null for an empty stack.
  void Refresh(const PlaceHolder& stack, AnimalModelView* top);
  // Slides there; while it does, taps wait.
  void MoveTo(Vec3 place, float seconds);
  // Where a piece stands on it.
  Vec3 Top() const { return {0, height_, 0}; }
  float PieceSize() const { return width_ * 0.8f; }
  // Taps wait for so long: the next piece of a stack grows in.
  void Rest(float seconds);
  bool IsMoving() const;
  // How far along the ray it is seen. Negative where it isn't, or where nothing stands on it any more.
  float DistanceAlong(const Ray& ray) const;
  // The number of pieces below, or the taps until the star leaves.
  void PlaceLabel(const Camera& camera);

  void OnDestroy() override;

 private:
  // What its tiles were last painted for.
  struct Paint {
    int material;
    bool isLit;
    bool operator==(const Paint&) const = default;
  };

  void SetHeight(int layers);
  void PutRock();  // in place of the tile
  void PaintTiles(const PlaceHolder& stack);
  void ShowLight(float light);  // 0 in the dark, 1 lit
  void ShowDoors(bool shown, bool open);
  void ShowPrison(const PlaceHolder& stack, bool shown);
  void ReverseBoard();
  void Sink();

  float width_ = 4, height_ = 0;
  int layers_ = 0;
  std::optional<Paint> paint_;  // none while they are new
  std::vector<Color> colors_;   // of the tiles in full light
  float light_ = 0;
  bool emptied_ = false, isGone_ = false, doorsOpen_ = false;
  bool sunk_[6]{};  // walls that may rise again
  Ref<Object> tiles_, doors_[2], walls_[6];
  Ref<Text> label_;
  Tween slide_, lighting_;
  double restsUntil_ = 0;
  Vec3 place_{0};
};

}  // namespace game::AnimalMatch
