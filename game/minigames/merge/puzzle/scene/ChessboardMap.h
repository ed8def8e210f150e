// The ground of animal parking: the yard's floor, the road round it, the woods behind that, and the view
// of it all.
#pragma once
#include <optional>

#include "engine/render/RenderWorld.h"
#include "engine/stage/Camera.h"
#include "game/art/kit/Dice.h"
#include "game/art/land/GameGround.h"
#include "game/minigames/merge/puzzle/rules/PuzzleYard.h"

namespace game {

class ChessboardMap : public Component {
 public:
  explicit ChessboardMap(Camera* camera = nullptr) : camera_(camera) {}

  // For a board of that size, in place of the last one. The same board always looks the same.
  void DrawChessboardLine(int board, Cell size);
  // The line round the yard, until the board is won or another one drawn.
  void ShowOutline(bool shown);

  // So far that the road fits in.
  void FocusCamera(bool atOnce);

  void Awake() override;
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  struct Land;  // what it looks like round the yard
  static const Land kLands[];

  void PaintGround();
  void LayFloor();
  // Round the lane, open where that leads out, with a sign there.
  void PutUpFence();
  void AddFence(Vec2 from, Vec2 to);
  void AutoCreateRoad();
  // Along one side, for so many cells: flowers and bushes near the yard, else mostly trees.
  void CreateEdgeBuild(Vec2 from, Vec2 step, int cells, bool isNear);
  void CreateSpecialRoad(std::string_view model, Vec2 cell, float size);
  // Stands there without chance.
  void AddModel(std::string_view model, Vec2 place, float turn, Vec3 size);
  std::vector<int> GetRandomList(int cells);
  void Clear();

  Ref<Camera> camera_;
  Ref<Object> outline_;
  std::optional<GameGround> ground_;
  std::vector<engine::InstanceId> roads_;
  const Land* land_ = nullptr;
  Dice dice_{""};
  Cell size_{8};
  float aspect_ = 0;  // of the window that the view was made for
};

}  // namespace game
