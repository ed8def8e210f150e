#include "game/art/land/GameGround.h"

#include "engine/core/Run.h"
#include "engine/stage/Stage.h"
#include "game/art/land/HomeLand.h"

namespace game {

// The boards' paths have wide corners: coarse ground shows them as well.
GameGround::GameGround(const Rect& land) : terrain_(MakeGround(land, 1)) {
  constexpr float kBeyond = 40;  // no shore comes into sight
  terrain_->Paint(Terrain::Land, Terrain::Box(Around(land, kBeyond), 1));
}

GameGround::~GameGround() {
  Stage* stage = Run::Find<Stage>();
  if (stage && stage->world.terrain == terrain_) stage->world.terrain = nullptr;
}

void GameGround::Show() { Run::Get<Stage>().world.terrain = terrain_; }

}  // namespace game
