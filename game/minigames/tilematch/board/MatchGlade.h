// The glade in which a match is played: worn ground under the board, and woods round it.
#pragma once
#include <random>

#include "engine/render/Terrain.h"
#include "engine/scene/Object.h"

namespace game::AnimalMatch {

class MatchGlade : public Component {
 public:
  // Round a board that reaches so far back. Each level has a glade of its own, the same at every visit.
  void Plant(int level, float backEdge);
  void OnDestroy() override;

 private:
  void PaintGround(float backEdge);
  void PlantOne(std::string_view model, Vec2 place, float size);

  std::shared_ptr<Terrain> ground_;
  Ref<Object> woods_;
  std::minstd_rand dice_;
};

}  // namespace game::AnimalMatch
