// A picture, a plain colour or a piece of the skin.
#pragma once
#include "engine/render/Painter.h"
#include "engine/ui/Visual.h"

namespace engine {

class Image : public Visual {
 public:
  std::string sprite;  // a picture or a stroke of the skin; empty shows the skin, or the colour alone
  std::string skin;    // a style of the skin, such as "panel"
  Color color;         // tints the picture or the stroke
  float radius = 0;    // of the corners
  float slice = 0;     // so much of the picture's edge keeps its size when it is stretched
  float amount = 1;    // how much of it is seen, see PictureFill
  int way = 0;         // PictureFill::Way
  int origin = 0;
  bool clockwise = true;
  bool keepShape = true;         // as large as fits, instead of stretched
  bool grey = false;             // without colours
  bool catchesTaps = false;      // pictures let touches through
  std::optional<Vec2> pointsAt;  // for cards and bubbles: the place that their tail reaches towards
  FIELDS(sprite, skin, color, radius, slice, amount, way, origin, clockwise, keepShape, grey, catchesTaps)

  void Paint(Painter& painter) override;
  Hit Test(Vec2 point) const override;

 private:
  std::string found_;  // the sprite that picture_ is
  PictureId picture_ = PictureId::None;
};

}  // namespace engine
