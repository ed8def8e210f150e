// The grass on which a small game is played. The game paints the path on it where its board lies:
//
//   GameGround ground(land);
//   ground->Paint(Terrain::Path, board);
//   ground.Show();
#pragma once
#include "engine/render/Terrain.h"

namespace game {

class GameGround {
 public:
  explicit GameGround(const engine::Rect& land);
  // The island may be back already, with its own.
  ~GameGround();
  GameGround(const GameGround&) = delete;

  // In place of any other ground.
  void Show();
  engine::Terrain* operator->() const { return terrain_.get(); }

 private:
  std::shared_ptr<engine::Terrain> terrain_;
};

}  // namespace game
