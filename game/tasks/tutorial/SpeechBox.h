// How large a box has to be for what is said in it.
#pragma once
#include "engine/ui/Text.h"

namespace game {

struct SpeechBox {
  static constexpr float DefaultHeight = 204;

  // `margin`: how much wider than its lines a small box is; a large one is wider still.
  static Vec2 SizeFor(float widestLine, float lineHeight, int lines, float margin) {
    const float height = std::max(lineHeight * float(lines) + 86, DefaultHeight);
    return {widestLine + margin + (height > DefaultHeight ? 55 : 0), height};
  }
  // Makes the box fit its text, which has a free width and height.
  static void Fit(Object& box, Text& text, float margin) {
    text.Fit();
    const TextLayout& words = text.Layout();
    if (words.LineCount() == 0) return;
    Box::Of(&box)->SetSize(SizeFor(words.Size().x, words.CaretAt(0).height, words.LineCount(), margin));
  }
};

}  // namespace game
