/*
 * Everything about a part hangs on one table: a name finds a row, and the row holds the shape that
 * paints it, its two colours, the kind of text on it and the room inside. Draw, ContentOf and
 * TextOn look the name up in the same way, so picture, layout and text agree as long as they are
 * given the same state. While TakeWindow runs its callback, Draw puts the first frame, awning,
 * title and cross into a list instead of painting them. All other parts are painted as usual.
 */
#include "engine/ui/Skin.h"

#include <utility>

#include "engine/core/Log.h"
#include "engine/render/Palette.h"
#include "engine/ui/SkinShapes.h"

namespace engine {
namespace {

using palette::Alert, palette::AlertEdge, palette::Cell, palette::CellEdge, palette::Choose,
    palette::ChooseEdge, palette::Chosen, palette::ChosenEdge, palette::Coral, palette::Disabled,
    palette::Frame, palette::FrameEdge, palette::Go, palette::GoEdge, palette::IdleEdge, palette::Ink,
    palette::Note, palette::Panel, palette::Paper, palette::Shadow, palette::Veil, palette::White;

// The room that is left inside each kind of part.
using Room = Rect (*)(const Rect& area, const SkinState& state);

Rect Everything(const Rect& area, const SkinState&) { return area; }
// The numbers are template arguments so that each pair makes a plain function that fits Room. They
// repeat what the shape passes to Framed: a panel has 12 and 8 there, so 12 are left out at the
// sides and the top, and 20 below. Change both together.
template <int edge, int lip>
Rect InFrame(const Rect& area, const SkinState&) {
  return skin::Inset(area, edge, edge + lip, edge, edge);
}
Rect OnBoard(const Rect& area, const SkinState&) {
  // The nails of Title are 28 from each end with a radius of 6, so they reach to 34, and 44 keeps
  // words clear of them. Below, 16 is the lip of 8 and the frame of 8.
  return skin::Inset(area, 44, 16, 44, 8);  // between the nails
}
Rect OnSlab(const Rect& area, const SkinState& state) {
  // Measured from the face and not from the area, so that the content sinks with a pressed button
  // and keeps its size.
  const Rect face = skin::Face(area, state);
  return skin::Inset(face, face.height * 0.16f, face.height * 0.1f, face.height * 0.16f, face.height * 0.1f);
}
Rect OnDisc(const Rect& area, const SkinState& state) {
  const Rect face = skin::Face(area, state);
  // A square inside a circle may have up to 0.707 of its diameter, so at 0.66 the corners still
  // lie on the disc.
  const float size = std::min(face.width, face.height) * 0.66f;
  return {face.Center().x - size / 2, face.Center().y - size / 2, size, size};
}
template <int share>
Rect Within(const Rect& area, const SkinState&) {
  // A percentage of the shorter side, the same on all sides: 200 by 50 with a share of 10 gives 5.
  // The multiplication comes first, in floats; share / 100 alone would be 0 in whole numbers.
  return skin::Inset(area, std::min(area.width, area.height) * share / 100);
}

// As wide as its words need, whoever makes it: see `fitWidth` of Text.
Rect OnToast(const Rect& area, const SkinState&) { return skin::Inset(area, 28, 8, 28, 8); }

// Outlined and Scene are both white with an outline. That of Outlined takes the style's edge
// colour, that of Scene is ink.
enum class Words { Ink, Outlined, White, Note, Scene };

}  // namespace

struct Skin::Style {
  std::string_view name;
  // Null for styles that only say how text looks; Draw tests for it.
  void (*draw)(const skin::Brush& brush);
  Color color, edge;
  Words words = Words::Ink;
  Room room = Everything;
  // Or -1 for what is always painted. Panel and card share place 0, so the first of either is the
  // window's frame.
  int ofWindow = -1;  // its place among WindowParts
};

const Skin::Style Skin::kStyles[] = {
    // Windows
    {"panel", skin::Panel, Panel, Frame, Words::Ink, InFrame<12, 8>, 0},
    {"card", skin::Card, Panel, Frame, Words::Ink, InFrame<10, 8>, 0},
    {"title", skin::Title, White, Frame, Words::Ink, OnBoard, 2},
    {"awning", skin::Awning, Coral, AlertEdge, Words::Outlined, Everything, 1},
    {"rays", skin::Rays, palette::BetweenRays, palette::Ray},
    {"glow", skin::Glow, palette::Chosen, palette::Ray, Words::Scene},
    {"ready", skin::Halo, palette::Chosen, palette::Chosen},
    {"veil", skin::Plain, Veil, Veil, Words::Scene},
    {"shade", skin::Plain, Shadow.WithAlpha(0.3f), Shadow, Words::Scene},
    {"bubble", skin::Bubble, Panel, FrameEdge, Words::Ink, Within<12>},
    {"toast", skin::Pill, Ink.WithAlpha(0.92f), Ink, Words::White, OnToast},
    {"toast/alert", skin::Pill, AlertEdge, AlertEdge, Words::White, OnToast},

    // Buttons
    {"button/green", skin::Slab, Go, GoEdge, Words::Outlined, OnSlab},
    {"button/teal", skin::Slab, Choose, ChooseEdge, Words::Outlined, OnSlab},
    {"button/gold", skin::Slab, Chosen, ChosenEdge, Words::Ink, OnSlab},
    {"button/coral", skin::Slab, Alert, AlertEdge, Words::Outlined, OnSlab},
    {"close", skin::CloseButton, Alert, AlertEdge, Words::Outlined, OnDisc, 3},
    {"round", skin::Ringed, Panel, Frame, Words::Ink, OnDisc},
    {"round/gold", skin::Ringed, Chosen, Frame, Words::Ink, OnDisc},
    {"round/green", skin::Ringed, Go, Frame, Words::Ink, OnDisc},
    {"round/coral", skin::Ringed, Alert, Frame, Words::Ink, OnDisc},
    {"tab", skin::Tab, Choose, ChooseEdge, Words::White, OnSlab},

    // In windows
    {"cell", skin::Cell, Cell, CellEdge, Words::Ink, Within<8>},
    {"cell/empty", skin::Cell, Cell.WithAlpha(0.5f), CellEdge.WithAlpha(0.3f)},
    {"cell/selected", skin::ChosenCell, Paper, Chosen, Words::Ink, Within<4>},
    {"cell/locked", skin::Cell, palette::Locked, Disabled, Words::Note, Within<8>},
    {"pill", skin::Pill, Paper, Cell, Words::Ink, Within<10>},
    {"pill/gold", skin::Pill, Chosen, ChosenEdge, Words::Ink, Within<10>},
    {"pill/sand", skin::Pill, palette::SunnySand, palette::Sand, Words::Ink, Within<10>},
    {"pill/grass", skin::Pill, palette::Grass, palette::Grass, Words::Ink, Within<10>},
    {"badge", skin::Badge, Alert, AlertEdge, Words::White, Within<14>},
    {"input", skin::Field, Paper, CellEdge, Words::Ink, Within<12>},
    {"line", skin::Pill, IdleEdge, IdleEdge},
    {"toggle", skin::Switch, Choose, ChooseEdge},
    {"check", skin::CheckBox, Go, GoEdge},

    // Amounts
    {"progress/teal", skin::Progress, Choose, ChooseEdge, Words::Scene, Within<10>},
    {"progress/green", skin::Progress, Go, GoEdge, Words::Scene, Within<10>},
    {"progress/gold", skin::Progress, Chosen, ChosenEdge, Words::Scene, Within<10>},
    {"progress/coral", skin::Progress, Alert, AlertEdge, Words::Scene, Within<10>},
    {"slider", skin::Slider, Choose, ChooseEdge},
    {"ring", skin::Ring, Go, GoEdge},
    {"spinner", skin::Spinner, Choose, ChooseEdge},
    {"scroll/track", skin::Pill, Cell, CellEdge},
    {"scroll/thumb", skin::Pill, Frame, FrameEdge},
    {"counter", skin::Counter, Panel, IdleEdge, Words::Ink, Within<10>},

    // Strokes
    {"stroke/plus", skin::Plus, White, Ink},
    {"stroke/minus", skin::Minus, White, Ink},
    {"stroke/close", skin::Cross, White, Ink},
    {"stroke/back", skin::Back, White, Ink},
    {"stroke/forward", skin::Forward, White, Ink},
    {"stroke/check", skin::Check, White, Ink},

    // Text alone
    {"note", nullptr, Note, Note, Words::Note},
    {"scene", nullptr, White, Ink, Words::Scene},
};

const Skin::Style& Skin::Find(std::string_view name) const {
  // It has no room function of its own, so the content of an unknown style gets the whole area.
  static constexpr Style kUnknown{"", skin::Field, Panel, Coral};
  for (const Style& style : kStyles) {
    if (style.name == name) return style;
  }
  // The set lets each wrong name through once, or a part that is drawn in every frame would fill
  // the log. An empty name is no mistake and isn't logged.
  if (!name.empty() && unknown_.emplace(name).second) LogError("the skin has no style '{}'", name);
  return kUnknown;
}

WindowParts Skin::TakeWindow(const std::function<void()>& paint) {
  WindowParts taken;
  // Draw writes through this pointer into a local, so it must be null again before the return. The
  // callback mustn't call TakeWindow itself: the inner call would end the taking for the outer one
  // too.
  taken_ = &taken;
  paint();
  taken_ = nullptr;
  return taken;
}

void Skin::Draw(Painter& painter, std::string_view style, const Rect& rect, const SkinState& state) const {
  const Style& found = Find(style);
  // Other things may lie below a frame that is not the first: it stays where it is.
  const bool isPart = taken_ && found.ofWindow >= 0 && (*taken_)[found.ofWindow].style.empty();
  // The other three are taken only once a frame has been, so a cross without a window is painted
  // where it is. A second panel is painted too, since its place in the list is filled.
  if (isPart && (found.ofWindow == 0 ? painter.LastCost().shapes == 0 : !(*taken_)[0].style.empty())) {
    const auto toCanvas = [&](Vec2 point) { return painter.ToCanvas(point); };
    // The name comes from the table, whose literals outlive the call; the caller's string may not.
    // Of the state only the point is kept, so a taken cross doesn't know that it is pressed.
    WindowPart& part = (*taken_)[found.ofWindow] = {found.name, rect.Moved(toCanvas)};
    if (state.pointsAt) part.pointsAt = toCanvas(*state.pointsAt);
    return;
  }
  // Shapes may rely on an area that isn't empty: Rays divides by its height.
  if (found.draw && rect.width > 0 && rect.height > 0)
    found.draw({painter, rect, state, found.color, found.edge});
}

Rect Skin::ContentOf(std::string_view style, const Rect& rect, const SkinState& state) const {
  return Find(style).room(rect, state);
}

TextLook Skin::TextOn(std::string_view style, const SkinState& state) const {
  const Style& on = Find(style);
  // This comes before the style is asked: disabled text looks the same on every part, and has no
  // outline.
  if (state.disabled) return {Lerp(Ink, Disabled, 0.35f)};
  switch (on.words) {
    case Words::Outlined:
      return {White, Lerp(on.edge, Ink, 0.15f), 5, 2};
    case Words::White:
      // Tabs are cream until they are chosen.
      return {on.draw == skin::Tab && !state.selected ? Ink : White};
    case Words::Note:
      return {Note};
    case Words::Scene:
      return {White, Ink, 5, 2};
    case Words::Ink:
      break;
  }
  return {Ink};
}

}  // namespace engine
