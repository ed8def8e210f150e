/*
 * Paints the shapes of the interface from boxes, rings, lines and soft shadows, the lowest layer
 * first. Each gets a brush with the painter, the area, the state and two colours, and keeps
 * nothing between calls. Y grows upwards, so lips and shadows lie at the smaller y. Buttons share
 * RaisedBox, wooden frames share Framed, and strokes share Pen; Face tells both the shapes and the
 * layout of their content where the top of a button is. Whatever clips or transforms opens a
 * Painter::Scope first.
 */
#include "engine/ui/SkinShapes.h"

#include "engine/render/Palette.h"

namespace engine::skin {
namespace {

constexpr Color kGloss = palette::White.WithAlpha(0.24f);

// Works on its own copy, so the caller's area stays. Shadows pass a negative number to lie lower.
Rect Move(Rect rect, float up) { return rect.y += up, rect; }
Rect Around(Vec2 center, Vec2 size) { return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y}; }
float Shorter(const Rect& rect) { return std::min(rect.width, rect.height); }
// Lit from above.
Fill Lit(Color color) { return {Lerp(color, palette::White, 0.16f), color}; }

// How thick a button is, and how far a finger presses it down.
float Lip(const Rect& area) { return std::clamp(area.height * 0.09f, 2.f, 8.f); }
float Sunk(const Rect& area, const SkinState& state) {
  // A quarter of the lip still shows under a pressed button: at a height of 60 the lip is 5.4 and
  // the face sinks by 4.05. A disabled one doesn't move.
  return state.pressed && !state.disabled ? Lip(area) * 0.75f : 0;
}

void RaisedBox(const Brush& b, float radius) {
  const bool dead = b.state.disabled;
  const float sunk = Sunk(b.area, b.state);
  // The body keeps its lower edge and loses height at the top, while the face slides down over it.
  // At a height of 100 the lip is 8: pressed, the body is 94 high, and the face, 92 high as
  // before, starts 2 above the bottom instead of 8.
  const Rect body = Inset(b.area, 0, 0, 0, sunk), face = Face(b.area, b.state);
  Color color = dead ? palette::Disabled : b.color;
  if (b.state.hover && !dead) color = Lerp(color, palette::White, 0.06f);
  b.painter.Shadow(Move(body, -5), radius, 9, palette::Shadow.WithAlpha(0.3f));
  b.painter.Box(body, radius, dead ? palette::DisabledEdge : b.edge);
  b.painter.Box(face, radius, dead ? Fill(color) : Lit(color));
  // What is disabled gets no gloss, and so looks flat.
  if (dead) return;
  const float edge = Shorter(face) * 0.05f;
  const float high = face.height * 0.42f;
  Painter::Scope keep(b.painter);
  // The gloss is a low band, and can't hold corners that are rounder than it is high; then the
  // clip gives it the curve of the face. A disc of 100 has 50 - 4.6 = 45.4 against a height of
  // 38.6, and is clipped. A wide slab of 100 has 33 - 4.6 = 28.4, and needs no clip.
  if (radius - edge > high) b.painter.Clip(Inset(face, edge), radius - edge);
  b.painter.Box(
      {face.x + edge, face.Top() - edge - high, face.width - 2 * edge, high},
      Corners(radius - edge, radius - edge, std::min(radius, high * 0.6f), std::min(radius, high * 0.6f)),
      kGloss);
}

// A wooden frame round the part's colour, with a lip below.
void Framed(const Brush& b, float radius, float width, float lip, float shadow) {
  b.painter.Shadow(Move(b.area, -shadow / 2), radius, shadow, palette::Shadow.WithAlpha(0.45f));
  b.painter.Box(b.area, radius, palette::FrameEdge);
  // The wood starts above the lower edge, and the darker box below it shows there as the lip.
  const Rect wood = Inset(b.area, 0, lip, 0, 0);
  b.painter.Box(wood, radius, {palette::FrameLight, palette::Frame});
  // The radius shrinks by the width of the frame, so that the wood is as thick round the corners
  // as along the sides.
  b.painter.Box(Inset(wood, width), radius - width, b.color);
}

// A square standing on its corner at the edge of the area, on the side of the point. Where that lies beside
// the area, the tail leans towards it, and reaches further. What is drawn after it covers its inner half.
void Tail(const Brush& b, const Rect& area, float size, Color color) {
  if (!b.state.pointsAt) return;
  const Vec2 to = *b.state.pointsAt;
  // Half the area is the most that may be kept clear. In a small one the lower limit of the clamp
  // below would otherwise pass the upper one.
  const Vec2 low(area.x, area.y), keep = glm::min(Vec2(size + 10), area.Size() / 2.f);  // clear of corners
  Vec2 at = glm::clamp(to, low + keep, low + area.Size() - keep);
  // How far the point lies outside on each axis, negative if it is within; the larger one chooses
  // the side. With an area of 200 by 100 at the origin and the point at (260, 84) that is (60,
  // -16), so the tail leaves on the right. With a size of 36 it starts at (200, 54), as 46 are
  // kept clear of the corner.
  const Vec2 beyond = glm::max(Vec2(area.x, area.y) - to, to - Vec2(area.Right(), area.Top()));
  Vec2 outwards(0);
  if (beyond.x > beyond.y) {
    at.x = to.x < area.x ? area.x : area.Right();
    outwards.x = to.x < area.x ? -1.f : 1.f;
  } else {
    at.y = to.y < area.y ? area.y : area.Top();
    outwards.y = to.y < area.y ? -1.f : 1.f;
  }
  constexpr float kMost = 1.2f, kReaches = 0.8f;
  // In the same example (60, 30) / 60 gives (1, 0.5). The 1 in the list keeps the divisor above
  // zero for a point on the edge or inside.
  const Vec2 aside = (to - at) / std::max({beyond.x, beyond.y, 1.f});
  // Swapping the axes of the direction leaves only the part along the edge, here (0, 0.5). A point
  // straight ahead gives no lean at all.
  const Vec2 lean = glm::clamp(aside, -kMost, kMost) * Vec2(outwards.y, outwards.x);
  Painter::Scope keepState(b.painter);
  b.painter.Slant(at, lean);
  // The axes are swapped once more, so that the tail grows outwards and not along the edge: a lean
  // of 0.5 makes it 1.4 times as long.
  b.painter.Transform(at, 1.f + kReaches * glm::abs(Vec2(lean.y, lean.x)));
  b.painter.Transform(at, Vec2(1), 45);
  b.painter.Box(Around(at, Vec2(size)), 6, color);
}

// Strokes are given in units from -1 to 1 round the centre. One unit is 28% of the shorter side,
// so in an area of 100 a line from -1 to 1 is 56 long and 13 thick. It keeps a reference to the
// brush, and so must not outlive it.
struct Pen {
  explicit Pen(const Brush& b)
      : b(b), center(b.area.Center()), reach(Shorter(b.area) * 0.28f), width(Shorter(b.area) * 0.13f) {}
  void Line(Vec2 from, Vec2 to) const {
    b.painter.Line(center + from * reach, center + to * reach, width, b.state.color.value_or(b.color));
  }
  const Brush& b;
  Vec2 center;
  float reach, width;
};

}  // namespace

Rect Inset(const Rect& r, float left, float bottom, float right, float top) {
  // The size stops at zero if the margins are larger than the area, so no shape gets a negative
  // one. Negative margins widen it.
  return {r.x + left, r.y + bottom, std::max(0.f, r.width - left - right),
          std::max(0.f, r.height - bottom - top)};
}

// --- Windows ---

void Panel(const Brush& b) { Framed(b, 44, 12, 8, 34); }

void Card(const Brush& b) {
  // The tail comes first, as the frame has to cover its inner half.
  Tail(b, b.area, 44, palette::Frame);
  Framed(b, 36, 10, 8, 24);
}

void Title(const Brush& b) {
  Framed(b, 28, 8, 8, 14);
  // Raised by half the lip of 8: that is the middle of the wood, not of the whole area.
  const Vec2 center = b.area.Center() + Vec2(0, 4);
  for (float side : {-1.f, 1.f})
    b.painter.Ring(center + Vec2(side * (b.area.width / 2 - 28), 0), 6, 6, palette::Frame);
}

void Awning(const Brush& b) {
  // An odd number of stripes, so that both ends are alike.
  const int count = std::max(1, int(b.area.width / 78 / 2)) * 2 + 1;
  // A width of 800 gives 11 stripes of about 73, and 200 gives 3 of about 67. There are never
  // fewer than 3.
  const float width = b.area.width / float(count), round = width / 2;
  // All shadows come before all stripes, or the shadow of one would fall on its neighbour.
  for (int pass = 0; pass < 2; ++pass) {
    for (int i = 0; i < count; ++i) {
      const Rect stripe{b.area.x + float(i) * width, b.area.y, width, b.area.height};
      // The lower corners are round by half a stripe, which makes the scalloped hem. Only the two
      // outer stripes have round corners at the top.
      const Corners corners(i == 0 ? 28.f : 0.f, i == count - 1 ? 28.f : 0.f, round, round);
      if (pass == 0) {
        b.painter.Box(Move(stripe, -8), corners, palette::Shadow.WithAlpha(0.15f));
        continue;
      }
      const bool colored = i % 2 == 0;
      b.painter.Box(stripe, corners,
                    colored ? Fill(Lerp(b.color, palette::White, 0.08f), Lerp(b.color, b.edge, 0.55f))
                            : Fill(palette::White, palette::Canvas));
      if (!colored) continue;
      // The highlight stays 12 away from the outer ends, where the corner curves away.
      const float left = i == 0 ? 12.f : 0.f, right = i == count - 1 ? 12.f : 0.f;
      b.painter.Box({stripe.x + left, stripe.Top() - 16, width - left - right, 12},
                    Corners(left / 2, right / 2, right / 2, left / 2), palette::White.WithAlpha(0.3f));
    }
  }
}

// Each ray takes half of its twelfth of the circle, and starts a quarter of a step early to be
// centred. An amount that runs from 0 to 1 carries each ray to the place of the next, so the
// movement can start again without a jump.
void Rays(const Brush& b) {
  constexpr int kRays = 12;
  b.painter.Box(b.area, 24, b.color);
  Painter::Scope keep(b.painter);
  b.painter.Clip(b.area, 24);
  // In a wide banner those at the sides would be slabs: all are stretched until they are alike.
  const float stretch = std::sqrt(b.area.width / b.area.height);
  b.painter.Transform(b.area.Center(), {stretch, 1});
  // The whole diagonal surely reaches every corner from the centre, and the clip cuts off the
  // rest. In a tall area the stretch is below 1 and would shorten the rays, so they are made
  // longer by as much.
  const float reach = glm::length(b.area.Size()) / std::min(stretch, 1.f);
  // The first one points straight up, so that both sides are alike.
  for (int i = 0; i < kRays; ++i)
    b.painter.Ring(b.area.Center(), reach, reach, b.edge, (float(i) - 0.25f + b.state.amount) / kRays,
                   0.5f / kRays);
}

void Glow(const Brush& b) {
  constexpr int kBeams = 12;
  const Vec2 middle = b.area.Center();
  const float reach = Shorter(b.area) / 2;
  // A box of half the radius with a shadow that is soft for the other half: together they fade out
  // at the radius.
  const auto disc = [&](float radius, const Color& color) {
    b.painter.Shadow({middle.x - radius / 2, middle.y - radius / 2, radius, radius}, radius / 2, radius / 2,
                     color);
  };
  disc(reach, b.color.WithAlpha(0.45f));
  for (int i = 0; i < kBeams; ++i) {
    Painter::Scope keep(b.painter);
    b.painter.Transform(middle, Vec2(1), 360.f * float(i) / kBeams);
    // Every second beam is thinner and shorter.
    const float wide = reach * (i % 2 ? 0.1f : 0.16f), soft = wide * 0.8f;
    const float end = reach * (i % 2 ? 0.74f : 0.92f);
    b.painter.Shadow({middle.x - wide / 2, middle.y, wide, end}, wide / 2, soft, b.edge.WithAlpha(0.16f));
  }
  // This one comes last, to cover the place where the beams meet.
  disc(reach * 0.62f, b.edge.WithAlpha(0.55f));
}

void Halo(const Brush& b) {
  // Core and softness add up to half the shorter side, so the light ends at the edge of the area.
  const float reach = Shorter(b.area) / 2, core = reach * 0.7f, soft = reach - core;
  const Vec2 corner = b.area.Center() - core;
  b.painter.Shadow({corner.x, corner.y, 2 * core, 2 * core}, core, soft, b.color);
}

void Bubble(const Brush& b) {
  b.painter.Shadow(Move(b.area, -6), 28, 14, palette::Shadow.WithAlpha(0.35f));
  Tail(b, b.area, 38, b.edge);
  b.painter.Box(b.area, 28, b.edge);
  const Rect inside = Inset(b.area, 4);
  // The second tail is drawn over the box in the edge colour, and opens the outline where the tail
  // leaves the bubble. What still shows of the first one is the outline of the tail.
  Tail(b, inside, 36, b.color);
  b.painter.Box(inside, 24, b.color);
}

// --- What can be pressed ---

Rect Face(const Rect& area, const SkinState& state) {
  const float sunk = Sunk(area, state);
  // What is taken from the bottom and the top always adds up to the lip, so pressing moves the
  // face without changing its height.
  return Inset(area, 0, Lip(area) - sunk, 0, sunk);
}

void Slab(const Brush& b) { RaisedBox(b, Shorter(b.area) * 0.33f); }
void Disc(const Brush& b) { RaisedBox(b, Shorter(b.area) / 2); }

void CloseButton(const Brush& b) {
  Disc(b);
  const SkinState state;
  // The cross is laid out in the face, so it sinks with the button. The fresh state keeps a stroke
  // colour in the button's state from changing its white.
  Cross({b.painter, Face(b.area, b.state), state, palette::White, palette::White});
}

void Ringed(const Brush& b) {
  const float size = Shorter(b.area), radius = size / 2;
  // A square from the middle, so that it stays a circle in an area that isn't one.
  const Rect area = Around(b.area.Center(), Vec2(size));
  const Rect wood = Face(area, b.state);
  b.painter.Shadow(Move(area, -5), radius, 12, palette::Shadow.WithAlpha(0.4f));
  b.painter.Box(Inset(area, 0, 0, 0, Sunk(area, b.state)), radius, palette::FrameEdge);
  b.painter.Box(wood, radius, {palette::FrameLight, palette::Frame});
  const Color inside = b.state.disabled ? palette::Disabled : b.color;
  b.painter.Box(Inset(wood, size * 0.08f), radius, {Lerp(inside, palette::White, 0.5f), inside});
}

void Tab(const Brush& b) {
  // Only the chosen tab stands out like a button; the others lie flat, and show no press.
  if (b.state.selected) return RaisedBox(b, 28);
  b.painter.Box(b.area, 28, palette::IdleEdge);
  b.painter.Box(Inset(b.area, 0, 3, 0, 0), 28,
                b.state.hover ? Lerp(palette::Idle, palette::White, 0.3f) : palette::Idle);
}

void Switch(const Brush& b) {
  // The track is 1.8 times as wide as high and must fit both ways: an area of 100 by 80 gives a
  // height of 55.6.
  const float height = std::min(b.area.height, b.area.width / 1.8f);
  const Rect track = Around(b.area.Center(), {height * 1.8f, height});
  const bool on = b.state.selected;
  const Color color = b.state.disabled ? palette::Disabled : on ? b.color : palette::Trough;
  b.painter.Box(track, height / 2, palette::IdleEdge);
  // Darker above, the other way round from Lit, so that the track looks hollow.
  b.painter.Box(Inset(track, 4), height / 2, {Lerp(color, palette::Shadow, 0.12f), color});
  const float knob = height * 0.8f;
  // The knob's centre is half the height from the end. With a knob of 0.8 of the height, a tenth
  // stays free around it.
  const float x = on ? track.Right() - height / 2 : track.x + height / 2;
  const Rect place = Around({x, track.Center().y}, Vec2(knob));
  b.painter.Shadow(Move(place, -3), knob / 2, 6, palette::Shadow.WithAlpha(0.4f));
  b.painter.Box(place, knob / 2, {palette::White, palette::Cell});
}

void CheckBox(const Brush& b) {
  const Rect box = Around(b.area.Center(), Vec2(Shorter(b.area)));
  const float radius = box.width * 0.28f;
  b.painter.Box(box, radius, b.state.selected ? b.edge : palette::CellEdge);
  b.painter.Box(Inset(box, 4), radius - 4, b.state.selected ? Lit(b.color) : Fill(palette::Paper));
  if (b.state.selected) Check({b.painter, box, {}, palette::White, palette::White});
}

// --- What lies in windows ---

void Plain(const Brush& b) { b.painter.Box(b.area, 0, b.color); }
void Pill(const Brush& b) {
  constexpr float kRoundest = 40;  // round ends would squeeze the first and the last of several lines
  b.painter.Box(b.area, std::min(Shorter(b.area) / 2, kRoundest), b.color);
}

void Cell(const Brush& b) {
  const float radius = std::min(26.f, Shorter(b.area) / 3);
  // Pressed goes before hover, since a cell can be both.
  const Color color = b.state.pressed ? Lerp(b.color, b.edge, 0.6f)
                      : b.state.hover ? Lerp(b.color, palette::White, 0.3f)
                                      : b.color;
  b.painter.Box(b.area, radius, b.edge);
  // The edge shows as a strip of 4 along the top; when pressed, the fill covers it.
  b.painter.Box(b.state.pressed ? b.area : Inset(b.area, 0, 0, 0, 4), radius, color);
}

void ChosenCell(const Brush& b) {
  // It reaches 5 beyond its area on each side. Neighbours need a gap for that, and a clip to the
  // area would cut it off.
  const Rect area = Inset(b.area, -5);
  b.painter.Shadow(Move(area, -5), 31, 12, palette::Shadow.WithAlpha(0.3f));
  b.painter.Box(area, 31, b.edge);
  b.painter.Box(Inset(area, 7), 24, b.color);
}

void Badge(const Brush& b) {
  const float radius = Shorter(b.area) / 2;
  b.painter.Shadow(Move(b.area, -3), radius, 6, palette::Shadow.WithAlpha(0.35f));
  b.painter.Box(b.area, radius, palette::Paper);
  b.painter.Box(Inset(b.area, radius * 0.14f), radius, b.color);
}

void Field(const Brush& b) {
  const float radius = std::min(24.f, Shorter(b.area) / 3);
  b.painter.Box(b.area, radius, b.state.selected ? palette::Choose : b.edge);
  // While it is typed in, the field has a border of 4 all round, and its inner radius shrinks by
  // as much. Otherwise only a strip along the top shows.
  b.painter.Box(b.state.selected ? Inset(b.area, 4) : Inset(b.area, 0, 0, 0, 4),
                b.state.selected ? radius - 4 : radius, b.state.disabled ? palette::Disabled : b.color);
}

void Counter(const Brush& b) {
  const float radius = Shorter(b.area) / 2;
  b.painter.Shadow(Move(b.area, -4), radius, 10, palette::Shadow.WithAlpha(0.35f));
  b.painter.Box(b.area, radius, b.edge);
  b.painter.Box(Inset(b.area, 3), radius, b.color);
}

// --- Amounts ---

void Progress(const Brush& b) {
  const Rect inside = Inset(b.area, std::min(4.f, b.area.height * 0.1f));
  const float radius = inside.height / 2;
  b.painter.Box(b.area, b.area.height / 2, palette::IdleEdge);
  b.painter.Box(inside, radius, palette::Trough);
  const float amount = std::clamp(b.state.amount, 0.f, 1.f);
  if (amount <= 0) return;
  Painter::Scope keep(b.painter);
  b.painter.Clip(inside, radius);
  // Never narrower than high: a small amount comes in from the left as a part of its round end.
  Rect filled{inside.x, inside.y, std::max(inside.width * amount, inside.height), inside.height};
  // The part that is too wide is pushed out to the left, where the clip hides it. In a room of 200
  // by 20, an amount of 0.05 needs 10: the fill is 20 wide, starts 10 further left, and ends where
  // it should. The gloss relies on that least width too, or its own could become negative.
  filled.x -= filled.width - inside.width * amount;
  b.painter.Box(filled, radius, {Lerp(b.color, palette::White, 0.2f), b.color});
  const float gloss = inside.height * 0.2f;
  b.painter.Box({filled.x + radius * 0.8f, filled.Top() - 2 * gloss, filled.width - radius * 1.6f, gloss},
                gloss / 2, palette::White.WithAlpha(0.3f));
}

void Slider(const Brush& b) {
  const float knob = std::min(b.area.height, 64.f), bar = knob * 0.45f;
  const Rect track{b.area.x, b.area.Center().y - bar / 2, b.area.width, bar};
  Progress({b.painter, track, b.state, b.color, b.edge});
  // The knob stays within the bar: 200 wide with a knob of 40, its centre runs from 20 to 180. The
  // inner max keeps the upper limit from falling below the lower one in a narrow area, which
  // std::clamp doesn't allow.
  const float x = std::clamp(track.x + track.width * b.state.amount, track.x + knob / 2,
                             std::max(track.x + knob / 2, track.Right() - knob / 2));
  RaisedBox(
      {b.painter, Around({x, b.area.Center().y}, Vec2(knob)), b.state, palette::Chosen, palette::ChosenEdge},
      knob / 2);
}

void Ring(const Brush& b) {
  const float radius = Shorter(b.area) / 2, width = radius * 0.24f;
  b.painter.Ring(b.area.Center(), radius, width, palette::IdleEdge);
  // Leaves a rim of 3 on both sides of the band. The band is 0.24 of the radius, so that needs a
  // radius above 25.
  b.painter.Ring(b.area.Center(), radius - 3, width - 6, palette::Trough);
  if (b.state.amount > 0)
    b.painter.Ring(b.area.Center(), radius - 3, width - 6, Lit(b.color), 0, std::min(b.state.amount, 1.f));
}

// The dots go clockwise from the top, and their alpha rises from 0.2 to 0.9. The state isn't read,
// so it stands still unless whoever draws it turns the painter.
void Spinner(const Brush& b) {
  constexpr int kDots = 8;
  const float radius = Shorter(b.area) / 2, dot = radius * 0.2f;
  for (int i = 0; i < kDots; ++i) {
    const float angle = float(i) / kDots * 6.2832f;
    const Vec2 place = b.area.Center() + Vec2(std::sin(angle), std::cos(angle)) * (radius - dot);
    b.painter.Ring(place, dot, dot, b.color.WithAlpha(0.2f + 0.1f * float(i)));
  }
}

// --- Strokes ---

void Plus(const Brush& b) {
  Minus(b);
  Pen(b).Line({0, -1}, {0, 1});
}
void Minus(const Brush& b) { Pen(b).Line({-1, 0}, {1, 0}); }
void Cross(const Brush& b) {
  Pen(b).Line({-0.8f, -0.8f}, {0.8f, 0.8f});
  Pen(b).Line({-0.8f, 0.8f}, {0.8f, -0.8f});
}
void Back(const Brush& b) {
  // Both lines meet in the tip at (-0.5, 0), which has to be the same in both, or the arrow breaks
  // apart. Forward is its mirror image.
  Pen(b).Line({0.4f, 0.9f}, {-0.5f, 0});
  Pen(b).Line({-0.5f, 0}, {0.4f, -0.9f});
}
void Forward(const Brush& b) {
  Pen(b).Line({-0.4f, 0.9f}, {0.5f, 0});
  Pen(b).Line({0.5f, 0}, {-0.4f, -0.9f});
}
void Check(const Brush& b) {
  // The corner at (-0.3, -0.7) is the lowest point, and belongs to both lines.
  Pen(b).Line({-0.95f, -0.05f}, {-0.3f, -0.7f});
  Pen(b).Line({-0.3f, -0.7f}, {0.95f, 0.7f});
}

}  // namespace engine::skin
