// How the parts of the interface look: drawn by code, by name, in the colours of the palette.
//   Run::Get<Skin>().Draw(painter, "button/green", rect, {.pressed = true});
//
// Windows     panel, card, title, awning, rays, glow, veil, shade, bubble, toast
// Buttons     button/green, /teal, /gold and /coral, close, round, tab
// In windows  cell, cell/empty, cell/selected, cell/locked, pill, pill/gold, badge, input, line
// Choices     toggle (a switch), check, tab
// Amounts     progress/green, /teal, /gold and /coral, slider, ring, spinner, scroll/track, scroll/thumb
// On the HUD  counter
// Strokes     stroke/plus, /minus, /close, /back, /forward and /check
#pragma once
#include <array>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/core/Math.h"
#include "engine/render/Painter.h"

namespace engine {

// What a part is doing right now. Each style reads what concerns it.
struct SkinState {
  bool hover = false, pressed = false, disabled = false;
  bool selected = false;         // tabs, toggles, and the field that is typed in
  float amount = 0;              // progress bars and sliders: 0 to 1; rays: on their way to the next
  std::optional<Vec2> pointsAt;  // bubbles and cards: their tail reaches towards this point
  std::optional<Color> color;    // strokes; else white
};

// A part that makes a window one, whatever is in it. Without a style there is none.
struct WindowPart {
  std::string_view style;
  Rect place;
  std::optional<Vec2> pointsAt;  // as in its state
};
// The lowest first: the frame, the awning, the title's board and the cross.
using WindowParts = std::array<WindowPart, 4>;

class Skin {
 public:
  // An unknown style is logged and drawn as an empty frame.
  void Draw(Painter& painter, std::string_view style, const Rect& rect, const SkinState& state = {}) const;

  // The first of each that `paint` would draw is left out of that, and returned: with its place on the
  // canvas.
  WindowParts TakeWindow(const std::function<void()>& paint);

  // The room inside a part, without its frame and lip. That of a pressed button sinks with it.
  Rect ContentOf(std::string_view style, const Rect& rect, const SkinState& state = {}) const;

  // How text looks on a part: ink on cream, white with an outline on colour. "note" is for side notes,
  // "scene" for text that stands right on the island.
  TextLook TextOn(std::string_view style, const SkinState& state = {}) const;

 private:
  struct Style;
  static const Style kStyles[];
  const Style& Find(std::string_view name) const;

  mutable std::set<std::string, std::less<>> unknown_;  // that were logged
  WindowParts* taken_ = nullptr;                        // while it takes them
};

}  // namespace engine
