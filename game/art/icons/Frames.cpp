// Plain pieces of the interface, seen from straight ahead: square, so that they can be stretched between
// their corners.
#include "game/art/Catalogue.h"
#include "game/art/kit/Wrappings.h"

namespace game {
namespace {

using namespace palette;

// Goes round counter-clockwise from the right, with Steps + 1 points to a corner. For half 0.5 and
// corner 0.3 the first arc has its centre at (0.2, 0.2) and runs from (0.5, 0.2) to (0.2, 0.5);
// the next begins at (-0.2, 0.5), so the straight edge is simply the gap between two arcs.
std::vector<Vec2> RoundSquare(float half, float corner) {
  constexpr int Steps = 8;
  std::vector<Vec2> outline;
  for (int i = 0; i < 4 * (Steps + 1); i++) {
    const float turn = float(i / (Steps + 1)) + float(i % (Steps + 1)) / Steps, a = turn * 1.5708f;
    const Vec2 sign = i / (Steps + 1) == 0   ? Vec2(1, 1)
                      : i / (Steps + 1) == 1 ? Vec2(-1, 1)
                      : i / (Steps + 1) == 2 ? Vec2(-1, -1)
                                             : Vec2(1, -1);
    outline.push_back(sign * (half - corner) + Vec2(std::cos(a), std::sin(a)) * corner);
  }
  return outline;
}

// A face on a darker rim that is thicker below.
void Piece(MeshBuilder& m, Color color, float corner, float rim) {
  {
    auto back = m.At({0, 0.5f, 0.1f});
    m.Plate(RoundSquare(0.5f, corner), 0.05f, Lerp(color, Ink, 0.28f), 0);
  }
  // Raising the smaller face by half a rim leaves 1.5 rims below it and 0.5 above: 0.0675 and
  // 0.0225 for a button.
  auto front = m.At({0, 0.5f + rim / 2, 0});
  m.Plate(RoundSquare(0.5f - rim, std::max(0.05f, corner - rim)), 0.04f, {color, Lerp(color, White, 0.18f)},
          0.02f);
}

void Button(MeshBuilder& m, Color color) { Piece(m, color, 0.3f, 0.045f); }
void Panel(MeshBuilder& m, Color color) { Piece(m, color, 0.16f, 0.03f); }
// At 0.5 neighbouring arcs would share an end point; 0.499 keeps those ends 0.002 apart.
void Disc(MeshBuilder& m, Color color) { Piece(m, color, 0.499f, 0.03f); }

// Meanings in IconNames.cpp refers to these names, so a renamed entry needs its rows changed too.
// Being listed here also makes Request::IsFrame true, which means a view without a turn and no
// draining of color.
constexpr ModelEntry kFrameModels[] = {
    {"green_button", [](MeshBuilder& m) { Button(m, Go); }},
    {"grey_button", [](MeshBuilder& m) { Button(m, Disabled); }},
    {"blue_button", [](MeshBuilder& m) { Button(m, Choose); }},
    {"green_bar", [](MeshBuilder& m) { Disc(m, Go); }},
    {"yellow_bar", [](MeshBuilder& m) { Disc(m, Chosen); }},
    {"red_bar", [](MeshBuilder& m) { Disc(m, Alert); }},
    {"white_dot", [](MeshBuilder& m) { Disc(m, White); }},
    {"grey_dot", [](MeshBuilder& m) { Disc(m, Disabled); }},
    {"cream_panel", [](MeshBuilder& m) { Panel(m, Cell); }},
    {"gold_panel", [](MeshBuilder& m) { Panel(m, Lerp(Chosen, White, 0.35f)); }},
    {"green_panel", [](MeshBuilder& m) { Panel(m, Lerp(Go, White, 0.45f)); }},
    {"blue_panel", [](MeshBuilder& m) { Panel(m, Lerp(Water, White, 0.45f)); }},
    {"indigo_panel", [](MeshBuilder& m) { Panel(m, Lerp(Lerp(DeepWater, Lilac, 0.5f), White, 0.4f)); }},
    {"violet_panel", [](MeshBuilder& m) { Panel(m, Lerp(Lilac, White, 0.3f)); }},
    {"red_panel", [](MeshBuilder& m) { Panel(m, Lerp(Coral, White, 0.4f)); }},
    {"grey_panel", [](MeshBuilder& m) { Panel(m, Lerp(Disabled, White, 0.3f)); }},
};

}  // namespace

ModelList Frames() { return kFrameModels; }

}  // namespace game
