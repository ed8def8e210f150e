/*
 * Turns each call into one or more Shapes in pixels of the target and hands them to a ShapeBatch.
 * Boxes, frames, shadows, rings and pictures start from BoxShape, letters from AddGlyph, and all
 * end in Data::Add, which drops what can't be seen and puts clip, fade and shade on the rest.
 * Sprites come from the cache through MakeRoomFor. Begin and End swap the whole Sheet, while a
 * Scope saves and restores only the State in it. A painter with a Witness has neither cache nor
 * batch, so drawing methods ask Draws() before they touch either.
 */
#include "engine/render/Painter.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/ShapeBatch.h"
#include "engine/render/SpriteCache.h"

namespace engine {
namespace {

constexpr float kStickerEdge = 3.5f;
// Clip compares with exactly this value to learn whether anything clips yet.
constexpr Rect kNoClip{-Shape::kEverywhere, -Shape::kEverywhere, 2 * Shape::kEverywhere,
                       2 * Shape::kEverywhere};

// Leaves the shown part of a picture that is filled from one side.
void Shorten(const PictureFill& fill, float amount, Rect& rect, Vec2& low, Vec2& high) {
  using enum PictureFill::Way;
  if (fill.way != Horizontal && fill.way != Vertical) return;
  const int axis = fill.way == Vertical;
  float& start = axis ? rect.y : rect.x;
  float& length = axis ? rect.height : rect.width;
  // With an amount of 0.25 and origin 0, a width of 100 becomes 25 and `high` moves to a quarter
  // of the way from `low`. With origin 1 `low` moves up to three quarters instead, and the
  // rectangle starts 75 further on.
  const float hidden = 1 - amount;
  (fill.origin ? low : high)[axis] += (high - low)[axis] * hidden * (fill.origin ? 1 : -1);
  // Comes before `length` shrinks, since `hidden` is a part of the full length.
  if (fill.origin) start += length * hidden;
  length *= amount;
}

// How a picture that is filled like a clock turns: about which point, from where and how far.
struct Turn {
  Vec2 pivot;          // from its middle, in halves of its size
  float start, whole;  // of a full turn
};
Turn TurnOf(const PictureFill& fill) {
  // By origin: the lower left corner and the bottom come first, then clockwise.
  constexpr Vec2 kCorners[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}},
                 kSides[] = {{0, -1}, {-1, 0}, {0, 1}, {1, 0}};
  // Turns count clockwise from the top. Origin 0 of Radial180 turns about the bottom, from 0.75,
  // the left, over the top to the right; origin 0 of Radial360 begins at 0.5, the bottom. The mask
  // keeps the index within the four entries.
  const auto origin = static_cast<size_t>(fill.origin & 3);
  const float turned = static_cast<float>(origin) / 4;
  switch (fill.way) {
    case PictureFill::Way::Radial90:
      return {kCorners[origin], turned, 0.25f};
    case PictureFill::Way::Radial180:
      return {kSides[origin], 0.75f + turned, 0.5f};
    default:
      return {Vec2(0), 0.5f + turned, 1};
  }
}

struct State {
  Vec2 right{1, 0}, up{0, 1}, move{0};  // from the canvas as it is to the canvas as it is seen
  float alpha = 1;
  std::optional<Fill> shade;
  float shadeBottom = 0, shadeHeight = 1;  // in pixels
  Rect clip = kNoClip;                     // in pixels, as is the window
  float clipRadius = 0;
  Vec4 softEdges{0}, softWithin{0};
  // Handed to the batch beside the shape, while `clip` travels in the shape itself.
  Rect window;  // what `clip` has no room for: changing it parts batches
  float zoom = 1;
  bool sharp = true;
  float fineness = 1;  // the zoom that sprites are made for

  // Neither turned nor stretched to one side.
  bool IsUpright() const { return right.y == 0 && up.x == 0 && right.x == up.y && up.y > 0; }
};

// A picture that is being painted.
struct Sheet {
  // Null outside of Begin and End, by which Begin knows whether it interrupts another picture.
  const gl::Framebuffer* target = nullptr;
  Rect canvas;
  float scale = 1;
  State state;
  bool cleared = false;  // the cache, since it was begun
  // The zooms that were asked for in the last picture on that target, and in this one.
  std::vector<float> lastZooms, *zooms = nullptr;
};

}  // namespace

struct Painter::Data : Sheet {
  // Without a Begin, as for a witness, ZoomChanged still needs a list to write to.
  Data() { zooms = &zoomsOf[nullptr]; }

  Vec2 ToScreen(Vec2 p) const {
    return (state.right * p.x + state.up * p.y + state.move - Vec2(canvas.x, canvas.y)) * scale;
  }
  // Pixels of the window for each unit.
  float Pixels() const { return scale * state.zoom; }
  // The size in pixels of the upright box round the rectangle.
  Vec2 SizeOnScreen(const Rect& rect) const {
    // A box of 100 by 50 turned by a quarter covers 50 by 100 units.
    return (glm::abs(state.right) * rect.width + glm::abs(state.up) * rect.height) * scale;
  }
  // What keeps its zoom is drawn sharply, on whole pixels.
  void ZoomChanged() {
    // The geometric mean of both axes: stretched by 2 and 0.5 the zoom stays 1. It never falls
    // below 0.01, as shapes divide by it.
    const float zoom = std::sqrt(std::max(glm::length(state.right) * glm::length(state.up), 1e-4f));
    const auto same = [&](float other) { return std::abs(other - zoom) < 1e-4f * zoom; };
    if (std::none_of(zooms->begin(), zooms->end(), same)) zooms->push_back(zoom);
    // A zoom is steady when the last picture on this target had it too. With no last picture every
    // zoom counts as steady, so a first picture is sharp at once.
    const bool steady = lastZooms.empty() || std::any_of(lastZooms.begin(), lastZooms.end(), same);
    state.zoom = zoom;
    // Only upright things can stand on whole pixels. For the others a zoom up to about 1.12 uses
    // sprites made for 1, and a zoom of 1.2 those made for 1.41.
    state.sharp = steady && state.IsUpright();
    // Steps of half an octave, so that a button that swells for a moment needs no new letters.
    state.fineness = state.sharp ? zoom : std::exp2(std::ceil(std::log2(zoom) * 2 - 0.35f) / 2);
  }

  Shape BoxShape(const Rect& rect, const Corners& corners) const;
  void AddPicture(const gl::Texture& texture, Vec2 low, Vec2 high, Rect rect, const PictureLook& look,
                  float softness = 1);
  void AddSliced(const gl::Texture& texture, Vec2 low, Vec2 high, Vec2 natural, const Rect& rect,
                 const PictureLook& look);
  void AddGlyph(const SpriteCache::Sprite& sprite, Vec2 pen, Color color);
  void AddGlyphs(const TextLayout& text, Vec2 corner, const TextLook& look, bool outline);
  void Add(Shape& shape, const Fill& fill, const gl::Texture& texture);
  // Whether any of what reaches so far round a point of the screen can be seen.
  bool Sees(Vec2 center, Vec2 reach) const {
    const Rect bounds{center.x - reach.x, center.y - reach.y, 2 * reach.x, 2 * reach.y};
    return state.alpha > 0 && bounds.Overlaps(state.clip) && bounds.Overlaps(state.window);
  }
  template <class Find>
  const SpriteCache::Sprite* MakeRoomFor(Find find);

  // Sheets point into these lists. An unordered_map leaves its values where they are when it
  // grows, so the pointers last while other targets are added.
  std::unordered_map<const gl::Framebuffer*, std::vector<float>> zoomsOf;
  std::optional<SpriteCache> cache;  // these two, or the witness
  std::optional<ShapeBatch> batch;
  Witness witness;
  // One stack for all sheets: a Scope has to end between the same Begin and End in which it was
  // opened, or it puts back the state of another picture.
  std::vector<State> kept;
  std::vector<Sheet> outer;  // those in whose midst another picture is painted
};

Painter::Painter() {
  Run::Get<Window>();  // outlives everything that is drawn in it
  data_ = std::make_unique<Data>();
  data_->cache.emplace();
  data_->batch.emplace();
}
Painter::Painter(Witness witness) : data_(std::make_unique<Data>()) { data_->witness = std::move(witness); }
// Stands here because unique_ptr can only delete Data where the type is complete.
Painter::~Painter() = default;

bool Painter::Draws() const { return data_->batch.has_value(); }

void Painter::Begin(const gl::Framebuffer& target, const Rect& canvas) {
  Data& d = *data_;
  // Copies only the Sheet part of Data, with transform, clip and fade, for End to put back.
  if (d.target) d.outer.push_back(d);
  const Vec2 size(target.Size());
  std::vector<float>& zooms = d.zoomsOf[&target];
  // Assigns only the Sheet part too, so cache, batch and kept states live on. The scale comes from
  // the width alone: the canvas needs the same proportions as the target. The list of zooms starts
  // again with 1, the zoom of whatever isn't transformed.
  static_cast<Sheet&>(d) = {.target = &target,
                            .canvas = canvas,
                            .scale = size.x / canvas.width,
                            .state = {.window = {0, 0, size.x, size.y}},
                            .lastZooms = std::exchange(zooms, {1.f}),
                            .zooms = &zooms};
  d.batch->PaintOn(d.target);
}

void Painter::End() {
  Data& d = *data_;
  if (d.outer.empty()) {
    d.target = nullptr;
  } else {
    // Brings back the interrupted picture's state as it was at the inner Begin.
    static_cast<Sheet&>(d) = d.outer.back();
    d.outer.pop_back();
  }
  d.batch->PaintOn(d.target);
}

Painter::Cost Painter::LastCost() const { return {data_->batch->ShapeCount(), data_->batch->BatchCount()}; }

void Painter::Data::Add(Shape& shape, const Fill& fill, const gl::Texture& texture) {
  // Half the upright box round the turned shape, and as much more as its soft edge spreads.
  const Vec2 reach =
      glm::abs(shape.right * shape.half.x) + glm::abs(shape.up * shape.half.y) + shape.softness;
  if (shape.half.x <= 0 || shape.half.y <= 0 || !Sees(shape.center, reach)) return;
  shape.clipCenter = state.clip.Center();
  shape.clipHalf = state.clip.Size() / 2.f;
  shape.clipRadius = state.clipRadius;
  shape.softEdges = state.softEdges;
  shape.softWithin = state.softWithin;
  // The shade replaces the shape's own colours. Each shape takes the two colours found at its own
  // top and bottom, so the letters of a text share one run of colour. With the shade's bottom at
  // 100 and a height of 200, y = 150 lies a quarter of the way up.
  if (state.shade) {
    const auto at = [&](float y) {
      const float up = std::clamp((y - state.shadeBottom) / state.shadeHeight, 0.f, 1.f);
      return Lerp(state.shade->bottom, state.shade->top, up);
    };
    shape.SetColors(at(shape.center.y + shape.half.y), at(shape.center.y - shape.half.y), state.alpha);
  } else {
    shape.SetColors(fill.top, fill.bottom, state.alpha);
  }
  batch->Add(shape, texture, state.window);
}

// The zoom goes into `half`, and the axes keep just the turn and any uneven stretch: grown by 2
// both ways, `half` doubles and the axes keep length 1.
Shape Painter::Data::BoxShape(const Rect& rect, const Corners& c) const {
  Shape shape;
  shape.center = ToScreen(rect.Center());
  shape.half = rect.Size() * (Pixels() / 2);
  shape.right = state.right / state.zoom;
  shape.up = state.up / state.zoom;
  // A larger radius would make the corners overlap, so a huge one simply gives round ends.
  const float largest = std::min(shape.half.x, shape.half.y);
  shape.corners = glm::min(Vec4(c.topLeft, c.topRight, c.bottomRight, c.bottomLeft) * Pixels(), largest);
  // One point of the cache's texture: plain shapes then use the same texture as its sprites.
  shape.low = shape.high = cache->White();
  return shape;
}

void Painter::Box(const Rect& rect, const Corners& corners, const Fill& fill) {
  if (!Draws()) return;
  Shape shape = data_->BoxShape(rect, corners);
  data_->Add(shape, fill, data_->cache->Texture());
}

void Painter::Frame(const Rect& rect, const Corners& corners, float width, const Fill& fill) {
  if (!Draws()) return;
  Shape shape = data_->BoxShape(rect, corners);
  shape.edge = width * data_->Pixels();
  data_->Add(shape, fill, data_->cache->Texture());
}

void Painter::Shadow(const Rect& rect, float radius, float blur, Color color) {
  if (!Draws()) return;
  Shape shape = data_->BoxShape(rect, radius + blur / 2);
  // Softness is the whole width of the fading edge in pixels; without blur the usual one pixel
  // remains. A blur of 10 at one pixel per unit gives 20, and the radius grows by 5.
  shape.softness = std::max(2 * blur * data_->Pixels(), 1.f);
  data_->Add(shape, color, data_->cache->Texture());
}

void Painter::Ring(Vec2 center, float radius, float width, const Fill& fill, float start, float length) {
  if (length <= 0 || !Draws()) return;
  // A box whose corners are as round as half its side is a circle.
  Shape shape = data_->BoxShape({center.x - radius, center.y - radius, 2 * radius, 2 * radius}, radius);
  shape.edge = width * data_->Pixels();
  shape.Slice(Vec2(0), start, length);
  data_->Add(shape, fill, data_->cache->Texture());
}

void Painter::Line(Vec2 from, Vec2 to, float width, Color color) {
  const Vec2 center = (from + to) / 2.f;
  // Half a width more at each end makes room for the round ends. From (0, 0) to (30, 40) with a
  // width of 10 the box is 60 long and lies flat about (15, 20), until Transform turns it by 53
  // degrees. Equal points give a dot.
  const float length = glm::distance(from, to) + width;
  Scope keep(*this);
  Transform(center, Vec2(1), glm::degrees(std::atan2(to.y - from.y, to.x - from.x)));
  Box({center.x - length / 2, center.y - width / 2, length, width}, width / 2, color);
}

// `find` returns null when the cache is full: then everything that needs the cache is drawn, and the cache
// starts afresh.
template <class Find>
const SpriteCache::Sprite* Painter::Data::MakeRoomFor(Find find) {
  if (const SpriteCache::Sprite* sprite = find()) return sprite;
  // Has to come before Clear: the shapes that wait still refer to places in the cache's texture.
  // The second `find` may return null as well, and then callers leave the sprite out.
  batch->Flush();
  cache->Clear(cleared);
  cleared = true;
  return find();
}

void Painter::Data::AddGlyph(const SpriteCache::Sprite& sprite, Vec2 pen, Color color) {
  if (sprite.size.x == 0) return;
  Shape shape;
  shape.right = state.right / state.zoom;
  shape.up = state.up / state.zoom;
  // Pixels of the screen for each pixel of the sprite: 1 when sharp, else for instance 1.2 / 1.41
  // = 0.85. `pen` is in screen pixels already.
  const float pixel = state.zoom / state.fineness;
  const Vec2 middle = (Vec2(sprite.corner) + Vec2(sprite.size) / 2.f) * pixel;
  shape.half = Vec2(sprite.size) * (pixel / 2);
  shape.center = pen + shape.right * middle.x + shape.up * middle.y;
  shape.low = sprite.low;
  shape.high = sprite.high;
  Add(shape, color, cache->Texture());
}

void Painter::Text(const TextLayout& text, Vec2 corner, const TextLook& look) {
  if (!Draws()) data_->witness.onText(text);
  if (Draws() && look.outlineWidth > 0) {
    // All outlines come before the first letter, so none covers its neighbour. The shade is set
    // aside for them and put back for the letters.
    const std::optional<Fill> shade = std::exchange(data_->state.shade, std::nullopt);
    data_->AddGlyphs(text, corner, look, true);
    data_->state.shade = shade;
  }
  if (Draws()) data_->AddGlyphs(text, corner, look, false);
  for (const TextLayout::Sign& sign : text.Signs()) {
    // Signs with a picture are squares with `pen` as lower left corner. They go through Picture,
    // so a witness hears of them as well.
    if (sign.picture < 0) continue;
    const Vec2 low = corner + sign.pen;
    const std::string& name = text.Pictures()[size_t(sign.picture)];
    Picture(Run::Get<Pictures>().Find(name), {low.x, low.y, sign.size, sign.size});
  }
}

void Painter::Data::AddGlyphs(const TextLayout& text, Vec2 corner, const TextLook& look, bool outline) {
  const float fine = scale * state.fineness;
  const bool plain = state.sharp;
  const float width = outline ? look.outlineWidth * fine : 0;
  for (const TextLayout::Sign& sign : text.Signs()) {
    if (sign.picture >= 0) continue;
    Vec2 pen = ToScreen(corner + sign.pen);
    // A generous guess at the letter's reach, made before the cache is asked, so that hidden
    // letters take no room in it.
    if (!Sees(pen, Vec2(2 * sign.size * fine))) continue;
    int quarter = 0;
    if (plain) {  // letters stand on whole pixels, and between two of them at quarters
      // 10.3 becomes 10.25: the pen stands at 10 and the sprite is the one for quarter 1. 10.9
      // becomes 11 with quarter 0.
      const float x = std::floor(pen.x * 4 + 0.5f) / 4;
      quarter = static_cast<int>((x - std::floor(x)) * 4);
      pen = {std::floor(x), std::round(pen.y)};
    }
    const auto* sprite = MakeRoomFor(
        [&] { return cache->FindGlyph(sign.font, sign.index, sign.size * fine, width, quarter); });
    if (!sprite) continue;
    if (!outline) {
      AddGlyph(*sprite, pen, sign.color.value_or(look.color));
      continue;
    }
    AddGlyph(*sprite, pen, look.outline);
    // A second copy, lower along the text's own upward axis and by whole pixels, so that it stays
    // as sharp as the first.
    if (look.drop > 0)
      AddGlyph(*sprite, pen - state.up / state.zoom * std::round(look.drop * Pixels()), look.outline);
  }
}

void Painter::Picture(PictureId id, const Rect& rect, const PictureLook& look) {
  Data& d = *data_;
  // Told before the check for visibility, so a witness hears of clipped and faded pictures too.
  if (!Draws()) return d.witness.onPicture(id);
  if (!d.Sees(d.ToScreen(rect.Center()), d.SizeOnScreen(rect))) return;
  // Each halving makes sprites half as fine; they are then drawn larger to fill the same
  // rectangle.
  const float fine = std::ldexp(d.scale * d.state.fineness, -Run::Get<SpriteCache::Settings>().halvings);
  const Pictures::Picture& source = Run::Get<Pictures>().Get(id);
  // A sliced picture is made at its own size, one unit for each pixel of the source, and stretched
  // later by AddSliced.
  const Vec2 natural = look.slice > 0 ? Vec2(source.image.size) : rect.Size();
  const IVec2 pixels(glm::round(natural * fine));
  if (pixels.x <= 0 || pixels.y <= 0) return;
  // Large ones have a texture of their own, shown from 0 to 1, and take no place among the
  // sprites.
  if (SpriteCache::IsLarge(pixels)) {
    const gl::Texture& texture = d.cache->LargePicture(id);
    return look.slice > 0 ? d.AddSliced(texture, Vec2(0), Vec2(1), natural, rect, look)
                          : d.AddPicture(texture, Vec2(0), Vec2(1), rect, look);
  }
  const float edge = source.sticker ? kStickerEdge * fine : 0;
  const auto* sprite = d.MakeRoomFor([&] { return d.cache->FindPicture(id, pixels, edge); });
  if (!sprite) return;
  if (look.slice > 0) return d.AddSliced(d.cache->Texture(), sprite->low, sprite->high, natural, rect, look);

  // As large as it was made for, and on whole pixels: nothing blurs it.
  Vec2 corner(rect.x, rect.y);
  // Moves by less than a pixel: a corner at 10.3 with 2 pixels for each unit shifts by -0.15
  // units.
  if (d.state.sharp) corner += (glm::round(d.ToScreen(corner)) - d.ToScreen(corner)) / d.Pixels();
  corner += Vec2(sprite->corner) / fine;
  const Vec2 size = Vec2(sprite->size) / fine;
  d.AddPicture(d.cache->Texture(), sprite->low, sprite->high, {corner.x, corner.y, size.x, size.y}, look);
}

void Painter::Picture(const gl::Texture& texture, const Rect& rect, const PictureLook& look) {
  if (!Draws()) return;
  data_->AddPicture(texture, Vec2(0), Vec2(1), rect, look);
}

void Painter::Data::AddPicture(const gl::Texture& texture, Vec2 low, Vec2 high, Rect rect,
                               const PictureLook& look, float softness) {
  const PictureFill& fill = look.fill;
  const float amount = std::clamp(fill.amount, 0.f, 1.f);
  Shorten(fill, amount, rect, low, high);
  Shape shape = BoxShape(rect, look.radius);
  // Relies on the order of the enum, in which the radial ways come last.
  if (fill.way >= PictureFill::Way::Radial90) {
    const Turn turn = TurnOf(fill);
    const float length = turn.whole * amount;
    if (length <= 0) return;
    // A full turn hides nothing and needs no slice. Counter-clockwise the slice ends where the
    // clockwise one would begin: a quarter of Radial360 from the top starts at 1.75, the left, and
    // ends at the top.
    if (length < 1)
      shape.Slice(turn.pivot * shape.half, fill.clockwise ? turn.start : turn.start + turn.whole - length,
                  length, shape.half);
  }
  shape.low = low;
  shape.high = high;
  shape.grey = look.grey;
  shape.softness = softness;
  Add(shape, look.tint, texture);
}

void Painter::Data::AddSliced(const gl::Texture& texture, Vec2 low, Vec2 high, Vec2 natural, const Rect& rect,
                              const PictureLook& look) {
  constexpr float kHard = 0.01f;  // soft edges would show where the parts meet
  // In a rectangle too small for both edges they shrink to meet in the middle. The parts between
  // them are then empty, and Add drops them.
  const float slice = std::min({look.slice, rect.width / 2, rect.height / 2});
  // Taken from the slice that was asked for, not the shrunken one: a small corner still shows all
  // of its part of the picture. With a slice of 20 in a natural 100 it is a fifth of the texture's
  // range.
  const Vec2 inner = Vec2(look.slice) / natural * (high - low);
  const float x[] = {rect.x, rect.x + slice, rect.Right() - slice, rect.Right()};
  const float y[] = {rect.y, rect.y + slice, rect.Top() - slice, rect.Top()};
  const Vec2 part[] = {low, low + inner, high - inner, high};
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      AddPicture(texture, {part[column].x, part[row].y}, {part[column + 1].x, part[row + 1].y},
                 {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                 {.tint = look.tint, .grey = look.grey}, kHard);
    }
  }
}

Painter::Scope::Scope(Painter& painter) : painter_(painter) {
  painter.data_->kept.push_back(painter.data_->state);
}

Painter::Scope::~Scope() {
  painter_.data_->state = painter_.data_->kept.back();
  painter_.data_->kept.pop_back();
}

void Painter::Shade(const Rect& rect, const Fill& fill) {
  State& state = data_->state;
  state.shade = fill;
  // At least one pixel, because Add divides by it. Kept in pixels, the shade stays in place when a
  // later Transform moves what is drawn.
  state.shadeHeight = std::max(data_->SizeOnScreen(rect).y, 1.f);
  state.shadeBottom = data_->ToScreen(rect.Center()).y - state.shadeHeight / 2;
}

// Fades multiply: half within half leaves a quarter. At 0 Sees turns everything away.
void Painter::Fade(float alpha) { data_->state.alpha *= alpha; }

void Painter::Transform(Vec2 pivot, Vec2 scale, float degrees) {
  State& s = data_->state;
  const float angle = glm::radians(degrees);
  const Vec2 right = Vec2(std::cos(angle), std::sin(angle)) * scale.x;
  const Vec2 up = Vec2(-std::sin(angle), std::cos(angle)) * scale.y;
  // Keeps the pivot in its place: grown by 2 about x = 10 the move is -10, so 10 stays 10 and 15
  // goes to 20.
  const Vec2 move = pivot - right * pivot.x - up * pivot.y;
  const auto turn = [&](Vec2 v) { return s.right * v.x + s.up * v.y; };
  // Uses the axes from before this call, so it comes before they change; `newRight` waits for the
  // same reason, as `turn` still reads `s.right`.
  s.move += turn(move);
  const Vec2 newRight = turn(right);
  s.up = turn(up);
  s.right = newRight;
  data_->ZoomChanged();
}

void Painter::Slant(Vec2 pivot, Vec2 by) {
  State& s = data_->state;
  const Vec2 right = s.right + s.up * by.y, up = s.up + s.right * by.x;
  // Takes back how far the slant would carry the pivot, again with the old axes.
  s.move -= s.up * by.y * pivot.x + s.right * by.x * pivot.y;
  s.right = right;
  s.up = up;
  data_->ZoomChanged();
}

// Replaces the transform instead of adding to it. Only the x and y of the matrix's two axes and
// its move are used.
void Painter::SetTransform(const Mat4& toCanvas) {
  State& s = data_->state;
  s.right = toCanvas[0];
  s.up = toCanvas[1];
  s.move = toCanvas[3];
  data_->ZoomChanged();
}

Vec2 Painter::ToCanvas(Vec2 point) const {
  const State& s = data_->state;
  return s.right * point.x + s.up * point.y + s.move;
}

void Painter::Soften(const Rect& rect, const Vec4& within) {
  // No width at all leaves an earlier softening as it is; any other call replaces it.
  if (within == Vec4(0)) return;
  State& s = data_->state;
  const Vec2 center = data_->ToScreen(rect.Center()), half = data_->SizeOnScreen(rect) / 2.f;
  s.softEdges = {center - half, center + half};
  s.softWithin = within * data_->Pixels();
}

void Painter::Clip(const Rect& rect, float radius) {
  State& s = data_->state;
  // Turned clips hide what lies outside of the upright box round them.
  const Vec2 center = data_->ToScreen(rect.Center());
  const Vec2 half = data_->SizeOnScreen(rect) / 2.f;
  const Rect clip{center.x - half.x, center.y - half.y, 2 * half.x, 2 * half.y};
  // A shape has room for one clip. While that one is rounded, a plain rectangle narrows the window
  // instead, which may part batches.
  if (radius <= 0 && s.clipRadius > 0) {
    s.window = s.window.Intersect(clip);
  } else if (radius <= 0) {
    s.clip = s.clip.Intersect(clip);
  } else {
    // The rounded clip takes the place in the shape, and the one that stood there goes on as a
    // plain box in the window.
    if (s.clip != kNoClip) s.window = s.window.Intersect(s.clip);
    s.clip = clip;
    s.clipRadius = std::min(radius * data_->Pixels(), std::min(half.x, half.y));
  }
}

}  // namespace engine
