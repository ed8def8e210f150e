// The glade in which the small games are played, behind those that are played on a window: woods all round,
// and what lies in their middle. Its lengths are those of the canvas, so that pieces lie where the window
// puts them.
#pragma once
#include "game/art/kit/Dice.h"
#include "game/art/land/StillPicture.h"

namespace game {

class GladePicture : public StillPicture {
 public:
  std::string things;  // that lie in the middle: "logs" for mushrooms, or a "table"
  FIELDS(things)

 protected:
  engine::Shot Arrange(engine::RenderWorld& world) override;

 private:
  void PlantWoods(const engine::Rect& clearing);
  void Put(std::string_view model, engine::Vec2 place, float turn = 0, float size = 1, int variant = 0);

  engine::RenderWorld* world_ = nullptr;  // while it is filled
  Dice dice_{""};
};

}  // namespace game
