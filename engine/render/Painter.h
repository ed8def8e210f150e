// Draws everything flat: shapes, pictures and text, in the order of the calls and in few batches.
//   painter.Begin(target, {0, 0, 1920, 1080});
//   painter.Box({40, 40, 300, 92}, 30, Color::Hex(0x6DB944));
//   painter.End();
// Lengths are in units of the canvas, y upwards.
#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Math.h"
#include "engine/render/Palette.h"
#include "engine/render/Pictures.h"
#include "engine/render/TextLayout.h"

namespace engine {

namespace gl {
class Framebuffer;
class Texture;
}  // namespace gl

// One colour, or two that run into each other.
struct Fill {
  Fill(Color color) : top(color), bottom(color) {}
  Fill(Color top, Color bottom) : top(top), bottom(bottom) {}
  Color top, bottom;
};

// The radius of each corner of a box.
struct Corners {
  Corners(float all) : topLeft(all), topRight(all), bottomRight(all), bottomLeft(all) {}
  Corners(float topLeft, float topRight, float bottomRight, float bottomLeft)
      : topLeft(topLeft), topRight(topRight), bottomRight(bottomRight), bottomLeft(bottomLeft) {}
  float topLeft, topRight, bottomRight, bottomLeft;
};

struct TextLook {
  Color color = palette::Ink;
  Color outline;
  float outlineWidth = 0;  // 0: none
  float drop = 0;          // how much lower the outline reaches, like a thick edge
};

// How much of a picture is seen, and from which side it grows.
struct PictureFill {
  enum class Way : uint8_t { Whole, Horizontal, Vertical, Radial90, Radial180, Radial360 };
  Way way = Way::Whole;
  float amount = 1;
  // Horizontal: left, right. Vertical: bottom, top. Radial90: the corner it turns about, from the lower left
  // one clockwise. Radial180: the side it turns about, and Radial360: the side it begins at: bottom, left,
  // top, right.
  int origin = 0;
  bool clockwise = true;
};

struct PictureLook {
  Color tint;
  float grey = 0;    // 1: without colour
  float slice = 0;   // above 0: so much of the picture's edge keeps its size, the rest is stretched
  float radius = 0;  // rounds the corners
  PictureFill fill;
};

class Painter {
 public:
  // Needs the run's open window.
  Painter();
  // One that needs no window and no Begin, draws nothing, and tells what it is asked to draw.
  struct Witness {
    std::function<void(const TextLayout&)> onText;
    std::function<void(PictureId)> onPicture;
  };
  explicit Painter(Witness witness);
  bool Draws() const;
  ~Painter();

  // Everything up to End lands in `target`, all of which shows `canvas`. Another picture may be painted in
  // between.
  void Begin(const gl::Framebuffer& target, const Rect& canvas);
  void End();

  void Box(const Rect& rect, const Corners& corners, const Fill& fill);
  // Only the edge of a box, `width` inwards.
  void Frame(const Rect& rect, const Corners& corners, float width, const Fill& fill);
  // The soft shadow of a box; `blur` is how far it fades out.
  void Shadow(const Rect& rect, float radius, float blur, Color color);
  // A part of a ring, or all of it, `width` inwards; a width of the radius makes a slice of a disc. Angles
  // are in turns, clockwise from the top.
  void Ring(Vec2 center, float radius, float width, const Fill& fill, float start = 0, float length = 1);
  // With round ends.
  void Line(Vec2 from, Vec2 to, float width, Color color);

  void Picture(PictureId picture, const Rect& rect, const PictureLook& look = {});
  // A picture that lives on the graphics card: the blurred island behind a window.
  void Picture(const gl::Texture& texture, const Rect& rect, const PictureLook& look = {});

  // `corner` is the upper left one of the text's box.
  void Text(const TextLayout& text, Vec2 corner, const TextLook& look = {});

  // What follows here is taken back when the scope ends:
  //   { Painter::Scope keep(painter);  painter.Clip(rect);  ... }
  class Scope {
   public:
    explicit Scope(Painter& painter);
    ~Scope();
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

   private:
    Painter& painter_;
  };
  // Nothing is drawn outside of the rectangle, nor of those that clip already.
  void Clip(const Rect& rect, float radius = 0);
  // What comes near an edge of the rectangle fades: so far within the left, lower, right and upper one.
  void Soften(const Rect& rect, const Vec4& within);
  void Fade(float alpha);
  // What follows, but for the outlines of texts, has the fill's colour at its height in the rectangle.
  void Shade(const Rect& rect, const Fill& fill);
  // Grows what follows about a point and turns it counter-clockwise.
  void Transform(Vec2 pivot, Vec2 scale, float degrees = 0);
  // Slants what follows about a point: `by.x` to the right for each unit of height, `by.y` up for each of
  // width.
  void Slant(Vec2 pivot, Vec2 by);
  // What follows is in the coordinates of this matrix instead of the canvas's own: UI objects paint round
  // their pivot. Clip follows it too.
  void SetTransform(const Mat4& toCanvas);
  // Where on the canvas that would be drawn.
  Vec2 ToCanvas(Vec2 point) const;

  // What the last frame cost.
  struct Cost {
    int shapes = 0, batches = 0;
  };
  Cost LastCost() const;

 private:
  struct Data;
  std::unique_ptr<Data> data_;
};

}  // namespace engine
