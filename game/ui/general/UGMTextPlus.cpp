/*
 * Draws lines where the laid-out text really stands, so they follow its wrapping and alignment.
 * Underlines turns ranges of bytes into rectangles, one for each row touched, and Paint fills
 * them. The two helpers at the end stand apart from this: one shortens large numbers, the other
 * passes a text on to TextKit.
 */
#include "game/ui/general/UGMTextPlus.h"

#include "engine/ui/View.h"
#include "game/base/kits/TextKit.h"

namespace game {

WIDGET(UGMTextPlus)

std::vector<Rect> UGMTextPlus::Underlines() const {
  const Text* label = object->Get<Text>();
  if (!label) return {};
  const TextLayout& layout = label->Layout();
  const Rect area = GetBox().Local();
  // The upper left corner of the text. Height that is left over is shared out by align.y: a text
  // 40 high in an area of 100, aligned at 0.5, begins 30 below the top.
  const Vec2 corner(area.x, area.y + area.height - (area.height - layout.Size().y) * (1 - label->align.y));
  std::vector<Rect> lines;
  const auto underline = [&](size_t first, size_t last) {
    std::optional<float> row;
    // Steps from letter to letter, since one may take several bytes. The second limit also holds a
    // range that goes past the end of the text.
    for (size_t at = first; at <= last && at < layout.VisibleBytes(); at = layout.PositionAfter(at)) {
      const Rect left = layout.CaretAt(at), right = layout.CaretAt(layout.PositionAfter(at));
      if (left.y != right.y) continue;  // a line ends here
      const float y = corner.y + left.y + left.height * (lineAlignToMiddle ? 0.5f : 0.1f) - lineOffset;
      // `row` is empty at first, so the first letter always begins a rectangle, and lines.back()
      // below has one to widen. Each further row begins another.
      if (std::exchange(row, left.y) != left.y)
        lines.push_back({corner.x + left.x, y - lineHeight / 2, 0, lineHeight});
      lines.back().width = corner.x + right.x - lines.back().x;
    }
  };
  if (customLineIndexArray.empty()) underline(0, layout.VisibleBytes());
  for (const auto& [a, b] : customLineIndexArray) underline(std::min(a, b), std::max(a, b));
  return lines;
}

void UGMTextPlus::Paint(Painter& painter) {
  for (const Rect& line : Underlines()) painter.Box(line, 0, lineColor);
}

std::string UGMTextUtil::GetDisplayNum(int64_t count) {
  constexpr int64_t kThousand = 1000, kMillion = 1'000'000, kBillion = 1'000'000'000;
  const auto in = [count](int64_t unit, char letter) {
    return fmt::format("{}{}", float(double(count) / double(unit)), letter);
  };
  // The largest unit is tried first. Thousands begin only at 10000, so 9999 is written in full, as
  // are negative numbers.
  if (count >= kBillion) return in(kBillion, 'B');
  if (count >= kMillion) return in(kMillion, 'M');
  return count >= 10 * kThousand ? in(kThousand, 'K') : std::to_string(count);
}

void UGMTextUtil::UpdateTextByTextLength(Phrase text, Text& label) {
  TextKit::AutoAdjustAlignment(std::move(text), label);
}

}  // namespace game
