// The game's fonts: which file has a character, how wide it is and what it looks like. Needs no graphics
// card.
#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

enum class FontWeight : uint8_t { Bold, ExtraBold };

// One drawn sign. Its lengths are in em: multiply them by the text's size.
struct Glyph {
  uint16_t font;      // which of the fonts
  uint32_t index;     // which sign of that font
  uint32_t position;  // the byte of the text where its character begins
  float advance;      // from this pen position to the next
  Vec2 offset;        // from the pen to where it stands: accents move
};

// How much of each pixel a glyph covers, 0 to 255. Rows from the bottom up.
struct GlyphImage {
  IVec2 size{0};
  IVec2 corner{0};  // the lower left pixel, counted from the pen on the base line
  std::vector<uint8_t> coverage;
};

class Fonts {
 public:
  struct Files {
    std::string bold, extraBold;
    std::string fallback;  // for the characters that the other two lack
  };
  // The fonts of the game, wherever the system keeps them. A missing or broken one is logged by name and
  // another stands in; with none at all, text is drawn as boxes.
  Fonts();
  explicit Fonts(const Files& files);
  ~Fonts();

  // Appends the glyphs of plain text without line breaks, from left to right. An accent comes with the
  // position of the character that carries it.
  void Shape(std::string_view text, FontWeight weight, std::vector<Glyph>& glyphs) const;

  // `size` is the text's size in pixels, `shift` moves the glyph right by a part of a pixel. With `outline`
  // it grows by that many pixels all round, its corners rounded.
  GlyphImage Draw(int font, uint32_t index, float size, float outline = 0, float shift = 0) const;

 private:
  struct File;
  struct Library;
  int Choose(std::string_view text, FontWeight weight) const;

  std::unique_ptr<Library> library_;
  std::vector<std::unique_ptr<File>> files_;  // Bold, ExtraBold, fallback; null where none could be opened
};

}  // namespace engine
