/*
 * Prepares strings for labels: swaps spaces for non-breaking ones, cuts text to a box, replaces
 * parts of it and writes Roman numerals. ReplaceText does the work for both space methods, with
 * Find locating each match and Substitute building what goes in its place. ReplaceHrefToNBSP
 * splits its input into links and the stretches between them and treats each in its own way.
 * Positions and lengths are counted in bytes, not characters.
 */
#include "game/base/kits/TextKit.h"

#include "engine/core/Utf8.h"

namespace game {

namespace {

// The length of the link that the text begins with, or 0.
size_t LinkLength(std::string_view text) {
  std::string_view rest = text;
  const auto take = [&](std::string_view head) {
    const bool found = rest.starts_with(head);
    if (found) rest.remove_prefix(head.size());
    return found;
  };
  // take shortens rest only when it matches, so these tests must run in this order. Either kind of
  // space is accepted, so a link whose spaces were already converted is still recognised.
  if (!take("<a") || !(take(" ") || take(TextKit::NonBreakingSpace)) || !take("href=")) return 0;
  const size_t target = rest.find('>');
  if (target == 0 || target == rest.npos) return 0;
  const std::string_view name = rest.substr(0, target);
  // White space of either kind within the target means that this is no link.
  if (name.find_first_of(" \t\r\n\v\f") != name.npos || name.find(TextKit::NonBreakingSpace) != name.npos)
    return 0;
  // Searches the whole text from the end of the opening tag on, so that end counts from the start
  // of the link. The 4 adds the closing tag itself.
  const size_t end = text.find("</a>", text.size() - rest.size() + target);
  return end == text.npos ? 0 : end + 4;
}

// The first part of the text that reads like `find`, or nothing.
std::string_view Find(std::string_view text, std::string_view find, bool ignoreCase) {
  // Without a match the position is npos, which min turns into the end of the text, so the result
  // is empty.
  if (!ignoreCase) return text.substr(std::min(text.find(find), text.size()), find.size());
  for (; !text.empty(); text.remove_prefix(1)) {
    size_t end = 0;
    // Takes as many characters as find has, not as many bytes, since the two cases of a letter can
    // differ in their UTF-8 length.
    for (int left = CountCharacters(find); left > 0 && end < text.size(); --left) NextCharacter(text, end);
    if (UpperCase(text.substr(0, end)) == UpperCase(find)) return text.substr(0, end);
  }
  return {};
}

std::string Substitute(std::string_view replacement, std::string_view text, size_t at, size_t length) {
  constexpr std::string_view kSigns = "0&`'_$";
  // In the order of kSigns, whose index picks the entry.
  const std::string_view meant[] = {text.substr(at, length),
                                    text.substr(at, length),
                                    text.substr(0, at),
                                    text.substr(at + length),
                                    text,
                                    "$"};
  std::string made;
  for (size_t i = 0; i < replacement.size(); ++i) {
    // A "$" at the very end, or before a character that is not in kSigns, is copied as it stands.
    const bool isMarked = replacement[i] == '$' && i + 1 < replacement.size();
    if (const size_t sign = isMarked ? kSigns.find(replacement[i + 1]) : kSigns.npos; sign != kSigns.npos) {
      made += meant[sign];
      ++i;
    } else {
      made += replacement[i];
    }
  }
  return made;
}

}  // namespace

std::string TextKit::ReplaceToNBSP(std::string_view str) { return ReplaceText(str, " ", NonBreakingSpace); }

std::string TextKit::ReplaceHrefToNBSP(std::string_view str) {
  std::string text;
  while (!str.empty()) {
    if (const size_t link = LinkLength(str)) {
      text += ReplaceText(str.substr(0, link), NonBreakingSpace, " ");
      str.remove_prefix(link);
    } else {
      // Searching from 1 makes each round take at least one byte, even at a "<" that begins no
      // link; from 0 the loop would never end there.
      const size_t next = std::min(str.find('<', 1), str.size());
      text += ReplaceToNBSP(str.substr(0, next));
      str.remove_prefix(next);
    }
  }
  return text;
}

std::string TextKit::EllipsisText(std::string_view value, TextStyle style, Vec2 extents) {
  style.overflow = TextOverflow::Ellipsis;
  const TextLayout layout(ReplaceToNBSP(value), style, extents);
  const std::string& text = layout.Text();
  // VisibleBytes counts in the converted text, where a non-breaking space takes two bytes, so the
  // cut must be made there and not in value.
  return layout.VisibleBytes() < text.size() ? text.substr(0, layout.VisibleBytes()) + "..." : text;
}

std::string TextKit::ReplaceText(std::string_view text, std::string_view find, std::string_view replacement,
                                 bool ignoreCase, size_t startAt, int count) {
  if (find.empty() || startAt > text.size()) return std::string(text);
  std::string replaced;
  size_t done = 0;
  // Since done starts at 0, the part before startAt is copied along with the first match. A count
  // of -1 only moves away from 0, so it sets no limit.
  for (std::string_view rest = text.substr(startAt); count != 0; --count) {
    const std::string_view found = Find(rest, find, ignoreCase);
    if (found.empty()) break;
    // Find returns a view into the same text, so the distance between the addresses is the offset.
    const size_t at = size_t(found.data() - text.data());
    replaced += text.substr(done, at - done);
    replaced += Substitute(replacement, text, at, found.size());
    // The search goes on behind the match in the original, so replacements are never searched
    // themselves: "aa" to "b" turns "aaa" into "ba".
    done = at + found.size();
    rest = text.substr(done);
  }
  return replaced.append(text.substr(done));
}

void TextKit::AutoAdjustAlignment(Phrase text, Text& label) {
  label.Set(std::move(text));
  // Must follow Set, because the lines are counted in the new text.
  label.align = {label.Layout().LineCount() > 1 ? 0.f : 0.5f, 0.5f};
}

std::string TextKit::IntToRoman(int num) {
  static constexpr std::pair<int, std::string_view> kSymbols[] = {
      {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
      {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
  num = std::clamp(num, 1, 3999);
  std::string roman;
  // Largest first, with pairs such as CM as symbols of their own, so subtraction is never needed:
  // 1994 gives M, CM, XC and IV.
  for (const auto& [value, symbol] : kSymbols) {
    for (; num >= value; num -= value) roman += symbol;
  }
  return roman;
}

}  // namespace game
