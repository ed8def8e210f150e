// The glade in which the small games are played, behind those that are played on a window: woods all round,
// and what lies in their middle. Its lengths are those of the canvas, so that pieces lie where the window
// puts them. One that covers only a part of its window shows the same part of the glade.
#pragma once
#include "game/art/kit/Dice.h"
#include "game/art/land/StillPicture.h"

namespace game {

class GladePicture : public StillPicture {
 public:
  std::string things;     // that lie in the middle: "logs" for mushrooms, or a "garden"
  engine::Vec2 focus{0};  // the point of the glade that is seen in the canvas's middle
  float zoom = 1;
  FIELDS(things, focus, zoom)

  // Something that stands there besides, and may still be growing.
  struct Planted {
    std::string_view model;
    engine::Vec2 place;
    float size = 1, turn = 0;
    float part = 1;  // of its pieces are there, and the others are faint
    bool operator==(const Planted&) const = default;
  };
  // All there is. It's drawn anew only when it shows something else then.
  void Plant(std::vector<Planted> planted);
  // Where on the canvas a point of the glade is seen.
  engine::Vec2 OnCanvas(engine::Vec2 place) const { return (place - focus) * zoom; }

 protected:
  engine::Shot Arrange(engine::RenderWorld& world) override;

 private:
  // The point of the glade in the middle of this picture.
  engine::Vec2 Middle() const {
    return focus + (engine::Vec2(object->LocalPosition()) + GetBox().Local().Center()) / zoom;
  }
  void PlantWoods(const engine::Rect& clearing);
  void Put(std::string_view model, engine::Vec2 place, float turn = 0, float size = 1, int variant = 0);

  std::vector<Planted> planted_;
  engine::RenderWorld* world_ = nullptr;  // while it is filled
  Dice dice_{""};
};

}  // namespace game
