// Texts made ready for labels.
#pragma once
#include <string>
#include <string_view>

#include "engine/ui/Text.h"

namespace game {

struct TextKit {
  static constexpr std::string_view NonBreakingSpace = "\u00A0";

  // Every space becomes one at which no line ends.
  static std::string ReplaceToNBSP(std::string_view str);
  // The same, but for links (<a href=target>text</a>), which keep their ordinary spaces.
  static std::string ReplaceHrefToNBSP(std::string_view str);

  // As much of the text as a box of that size shows, with "..." for the rest.
  static std::string EllipsisText(std::string_view value, engine::TextStyle style, engine::Vec2 extents);

  // Shows the text in the middle where it fits on one line, else from the left.
  static void AutoAdjustAlignment(engine::Phrase text, engine::Text& label);

  // Replaces `find` at most `count` times (-1: everywhere) from the byte startAt on. In the replacement $0
  // and
  // $& stand for what was found, $` and $' for what lies before and behind it, $_ for all, and $$ for "$".
  static std::string ReplaceText(std::string_view text, std::string_view find, std::string_view replacement,
                                 bool ignoreCase = false, size_t startAt = 0, int count = -1);

  // For 1 to 3999; what lies outside counts as the nearest of these.
  static std::string IntToRoman(int num);
};

}  // namespace game
