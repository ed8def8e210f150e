// Texts with more to them. Colours that run into each other are the engine's Gradient, and room between
// letters and lines is the Text's own.
#pragma once
#include "engine/ui/Text.h"

namespace game {

// Stands beside a Text and draws a line under it, or under parts of it.
class UGMTextPlus : public Visual {
 public:
  float lineHeight = 1.5f;         // how thick the line is
  float lineOffset = 0;            // how much lower it lies
  bool lineAlignToMiddle = false;  // through the letters instead of under them
  Color lineColor = palette::Ink;
  FIELDS(lineHeight, lineOffset, lineAlignToMiddle, lineColor)

  // The first and the last letter of each, in either order, as bytes of the text without its tags. None: all.
  std::vector<std::pair<size_t, size_t>> customLineIndexArray;

  // One for each line of the text that a range touches, in the object's coordinates.
  std::vector<Rect> Underlines() const;
  void Paint(Painter& painter) override;
};

struct UGMTextUtil {
  // 9999, 12.345K, 1.5M, 2.5B
  static std::string GetDisplayNum(int64_t count);
  // In the middle where it fits on one line, else from the left.
  static void UpdateTextByTextLength(Phrase text, Text& label);
};

}  // namespace game
