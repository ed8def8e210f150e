// The glade in which animal tiles is played: worn ground under the board, and woods round it.
#pragma once
#include <optional>

#include "engine/scene/Object.h"
#include "game/art/kit/Dice.h"
#include "game/art/land/GameGround.h"

namespace game::AnimalMatch {

class MatchGlade : public Component {
 public:
  // Round a board that reaches so far back. Each level has a glade of its own, the same at every visit.
  void Plant(int level, float backEdge);

 private:
  void PaintGround(float backEdge);
  Task<> PlantWoods(float backEdge, std::stop_token stop);
  void PlantOne(std::string_view model, Vec2 place);

  std::optional<GameGround> ground_;
  Ref<Object> woods_;
  Dice dice_{""};
};

}  // namespace game::AnimalMatch
