/*
 * Paints the text as single letters on a shallow arch, raised and tilted in a repeating pattern.
 * Arrange places them round the origin, and Paint moves them to the middle of the box and goes
 * over them three times: a wide wooden outline, a thinner white one, then the coloured faces. When
 * the painter doesn't draw, the plain Text handles the call.
 */
#include "game/account/login/GameTitle.h"

#include "engine/core/Utf8.h"
#include "engine/ui/View.h"

namespace game {

WIDGET(GameTitle)

namespace {

struct Letter {
  TextLayout layout;
  Vec2 corner, middle;  // the upper left one, and what it leans about
  float lean = 0;       // degrees
  int word = 0;
};

// In an arch round the origin.
std::vector<Letter> Arrange(std::string_view text, const TextStyle& style) {
  // Hops are parts of the font size and leans are degrees; both repeat after four letters. kArch
  // is the bend for each font size of distance from the middle.
  constexpr float kArch = 0.035f, kHops[] = {0, 0.05f, -0.02f, 0.04f}, kLeans[] = {3, -2, 2, -3};
  std::vector<Letter> letters;
  float width = 0;
  int word = 0;
  for (size_t at = 0; at < text.size();) {
    const size_t begin = at;
    // NextCharacter moves at past a whole character, so the piece from begin to at never splits
    // one of several bytes. It is also what advances the loop.
    if (NextCharacter(text, at) == ' ') {
      width += style.size * 0.35f;
      ++word;
      continue;
    }
    Letter& letter =
        letters.emplace_back(Letter{.layout{text.substr(begin, at - begin), style}, .word = word});
    letter.corner.x = width;
    width += letter.layout.Size().x + style.size * 0.02f;
  }
  for (size_t i = 0; i < letters.size(); ++i) {
    Letter& letter = letters[i];
    const Vec2 size = letter.layout.Size();
    // The full width is known only after the first loop, so the centring has to wait until here.
    letter.corner.x -= width / 2;
    // The distance from the middle in font sizes. At size 100, a letter centred 200 to the right
    // has 2: it sinks by 100 * 0.035 * 4 * 0.5 = 7 and leans about 4 degrees less, which follows
    // the slope of the arch.
    const float aside = (letter.corner.x + size.x / 2) / style.size;
    letter.corner.y = size.y / 2 + style.size * (kHops[i % 4] - kArch * aside * aside * 0.5f);
    letter.lean = kLeans[i % 4] - glm::degrees(kArch * aside);
    letter.middle = letter.corner + Vec2(size.x, -size.y) / 2.f;
  }
  return letters;
}

}  // namespace

void GameTitle::Paint(Painter& painter) {
  if (!painter.Draws()) return Text::Paint(painter);
  using palette::White;
  const Fill kWords[] = {{Color::Hex(0xFFE680), Color::Hex(0xF58A2C)},
                             {Color::Hex(0xCDF08A), Color::Hex(0x4F9F3C)}};
  const std::string name = text.Str();
  const std::vector<Letter> letters = Arrange(name, {.size = font, .weight = FontWeight::ExtraBold});
  const Vec2 middle = GetBox().Local().Center();
  // All of one layer before the next, or each letter would cut into the one before it.
  const auto paint = [&](const TextLook& look, bool isFace) {
    for (const Letter& letter : letters) {
      // Keeps one letter's turn from adding to the next one's.
      const Painter::Scope keep(painter);
      painter.Transform(middle + letter.middle, Vec2(1), letter.lean);
      const Vec2 corner = middle + letter.corner, size = letter.layout.Size();
      if (isFace)
        painter.Shade({corner.x, corner.y - size.y * 0.85f, size.x, size.y * 0.7f}, kWords[letter.word % 2]);
      // The corner is the untilted one, as the transform already does the leaning.
      painter.Text(letter.layout, corner, look);
    }
  };
  const Color wood = Color::Hex(0x7E5238);
  paint({wood, wood, font * 0.16f, font * 0.09f}, false);
  paint({White, White, font * 0.075f}, false);
  paint({}, true);
}

}  // namespace game
