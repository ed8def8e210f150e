/*
 * Paints the skin's style first and the sprite on top of it; the plain colour is used when both
 * are empty. The gradient's scope is opened before them, so it covers whichever is painted.
 */
#include "engine/ui/Image.h"

#include "engine/core/Run.h"
#include "engine/ui/Gradient.h"
#include "engine/ui/Skin.h"
#include "engine/ui/View.h"

namespace engine {

WIDGET(Image)

namespace {

// The largest rectangle of that shape in the middle of the area.
Rect FitShape(const Rect& area, Vec2 shape) {
  if (shape.x <= 0 || shape.y <= 0) return area;
  // A shape of 200 by 100 in an area of 300 by 300 takes the smaller factor, 1.5, and becomes 300
  // by 150.
  const Vec2 size = shape * std::min(area.width / shape.x, area.height / shape.y);
  const Vec2 corner = area.Center() - size / 2.f;
  return {corner.x, corner.y, size.x, size.y};
}

}  // namespace

void Image::Paint(Painter& painter) {
  Rect area = GetBox().Local();
  const Gradient::Scope gradient(*object, painter, area);
  if (!skin.empty())
    Run::Get<Skin>().Draw(painter, skin, area, {.amount = amount, .pointsAt = pointsAt, .color = color});
  if (sprite.empty()) {
    // An image that waits for its picture shows nothing.
    if (skin.empty() && color != Color()) painter.Box(area, radius, color);
    return;
  }
  if (sprite.starts_with("stroke/")) return Run::Get<Skin>().Draw(painter, sprite, area, {.color = color});
  // The picture is looked up again when the sprite's name has changed, not at each painting.
  if (found_ != sprite) {
    found_ = sprite;
    picture_ = Run::Get<Pictures>().Find(sprite);
  }
  // A sliced picture is there to be stretched, so it keeps the whole area.
  if (keepShape && slice == 0) {
    const Bitmap& pixels = Run::Get<Pictures>().Get(picture_).image;
    area = FitShape(area, {float(pixels.size.x), float(pixels.size.y)});
  }
  PictureLook look{
      color, grey ? 1.f : 0.f, slice, radius, {PictureFill::Way(way), amount, origin, clockwise}};
  painter.Picture(picture_, area, look);
}

Visual::Hit Image::Test(Vec2 point) const {
  return catchesTaps && GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
}

}  // namespace engine
