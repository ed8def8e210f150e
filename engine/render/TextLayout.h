// Text broken into lines, measured and ready to be drawn. Needs no graphics card.
// Positions are counted from the upper left corner of the text's box, y upwards: lines lie below 0.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Font.h"
#include "engine/render/RichText.h"

namespace engine {

enum class TextAlign : uint8_t { Left, Center, Right };
enum class TextOverflow : uint8_t { Show, Cut, Ellipsis };

// Whoever draws text that may have to shrink: smaller letters than these are hard to read.
constexpr float kSmallestText = 18;

struct TextStyle {
  float size = 28;
  float minSize = 0;  // above 0: text that doesn't fit its box shrinks, down to this size
  FontWeight weight = FontWeight::ExtraBold;
  TextAlign align = TextAlign::Left;
  TextOverflow overflow = TextOverflow::Show;  // what happens to lines that don't fit
  bool wrap = true;
  bool tags = true;  // read tags, see RichText.h
  int maxLines = 0;  // 0: as many as the box holds
  float lineHeight = 1.25f;
  float letterSpacing = 0;  // more room behind each
};

class TextLayout {
 public:
  // A sign of the text, or a picture in it, where it stands.
  struct Sign {
    uint16_t font;
    uint32_t index;
    float size;
    Vec2 pen;                    // on the base line
    std::optional<Color> color;  // else whatever the text is drawn in
    int picture = -1;  // into Pictures(): drawn `size` wide and high, its lower left corner at `pen`
  };

  TextLayout() = default;
  // A box side of 0 is without limit. Needs a run, for its Fonts.
  TextLayout(std::string_view text, const TextStyle& style, Vec2 box = Vec2(0));

  // Of the text that is seen, not of its box.
  Vec2 Size() const { return size_; }
  // Of that, the air above the first line and below the last one, together. It needs no room in the box.
  float Air() const { return air_ * fontSize_; }
  // The size that its letters have, smaller than the style's when it shrank to fit.
  float FontSize() const { return fontSize_; }
  int LineCount() const { return static_cast<int>(lines_.size()); }
  const std::vector<Sign>& Signs() const { return signs_; }
  const std::vector<std::string>& Pictures() const { return text_.pictures; }

  // Positions in the text are bytes of it without its tags.
  const std::string& Text() const { return text_.text; }
  // How much of it is seen; less than all of it when it was cut.
  size_t VisibleBytes() const { return visible_; }

  // Where the caret stands before that position: a rectangle without width, as high as the line.
  Rect CaretAt(size_t position) const;
  // The caret's position nearest to a point.
  size_t PositionAt(Vec2 point) const;
  // The caret's next position to the right or left; accents stay with their letter.
  size_t PositionAfter(size_t position) const;
  size_t PositionBefore(size_t position) const;
  // The link under a point, or nothing.
  std::string_view LinkAt(Vec2 point) const;

 private:
  // One character with its accents: lines and carets never part it.
  struct Cluster {
    uint32_t position = 0;
    uint32_t firstGlyph = 0;
    uint32_t span = 0;
    float width = 0;  // in em
    bool space = false, newline = false, breakAfter = false;
    float x = 0;  // once it stands in a line
  };
  struct Line {
    uint32_t begin = 0, end = 0;  // clusters
    float width = 0;              // without the spaces at its end
    float height = 0;
    float top = 0;
  };

  void Shape(FontWeight weight);
  void BreakLines(const TextStyle& style, Vec2 box);
  float Height() const { return lines_.back().height - lines_.back().top; }
  bool IsTooHigh(Vec2 box) const;
  bool Fits(const TextStyle& style, Vec2 box) const;
  // Drops what doesn't fit and returns the glyphs of the dots that stand for it, if any.
  std::vector<Glyph> Cut(const TextStyle& style, Vec2 box);
  void Place(const TextStyle& style, float boxWidth, const std::vector<Glyph>& dots);
  float WidthOf(const Cluster& cluster) const;
  size_t ClusterAt(size_t position) const;
  const Line& LineAt(float y) const;

  RichText text_;
  std::vector<Glyph> glyphs_;
  std::vector<Cluster> clusters_{Cluster()};  // the last one is empty: it stands behind the text
  std::vector<Line> lines_{Line()};
  std::vector<Sign> signs_;
  float fontSize_ = 0, letterSpacing_ = 0;
  float air_ = 0;  // in em
  Vec2 size_{0};
  size_t visible_ = 0;
};

}  // namespace engine
