// Text in a box.
#pragma once
#include "engine/render/Painter.h"
#include "engine/render/Palette.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace engine {

class Text : public Visual {
 public:
  Phrase text;
  std::string skin;  // what it is written on, such as "pill"
  float font = 28;   // the size of the letters
  Color color = palette::Ink;
  Color outlineColor = palette::Ink;
  float outline = 0;
  Vec2 align{0.5f, 0.5f};  // (0,1) is the upper left
  bool bold = true;        // the heavier of the two weights
  bool wrap = true, ellipsis = true;
  int maxLines = 0;
  bool fitWidth = false, fitHeight = false;  // the object becomes as large as the text
  float maxWidth = 0;                        // above 0: but no wider than that
  float wordSpace = 0, lineSpace = 0;        // more room behind each letter, and between lines
  FIELDS(text, skin, font, color, outlineColor, outline, align, bold, wrap, ellipsis, maxLines, fitWidth,
         fitHeight, maxWidth, wordSpace, lineSpace)

  // The same as changing `text`, and the layout around it follows in the same frame.
  void Set(Phrase value);
  // Takes the size that fitWidth and fitHeight ask for now, instead of when it is painted.
  void Fit();
  // Laid out for the box as it is now.
  const TextLayout& Layout() const;
  // The link under a window point, or nothing.
  std::string_view LinkAt(Vec2 windowPoint) const;

  void OnEnable() override { Fit(); }
  void Paint(Painter& painter) override;

 private:
  // The part of the box that is written on.
  Rect Area() const;
  Vec2 Corner(const TextLayout& layout) const;
  TextLook Look() const;

  // What layout_ was made for.
  struct Made {
    std::string text;
    float font = 0;
    Vec2 size{-1};
    float align = 0;
    bool bold = false, wrap = false, ellipsis = false;
    int maxLines = 0;
    float maxWidth = 0, wordSpace = 0, lineSpace = 0;
    bool operator==(const Made&) const = default;
  };
  mutable Made made_;
  mutable TextLayout layout_;
};

}  // namespace engine
