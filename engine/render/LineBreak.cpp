/*
 * Decides from two neighbouring characters alone whether a line may end between them, using fixed
 * ranges and lists.
 */
#include "engine/render/LineBreak.h"

#include <string_view>

namespace engine {
namespace {

constexpr std::u32string_view kOpening = U"([{“‘（〔［｛〈《「『【〖￥$";
constexpr std::u32string_view kClosing =
    U")]}”’,.!?:;%、。，．！？：；％）〕］｝〉》」』】〗…—·・ー々ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ";

// Written without spaces between words. Korean has them.
bool StandsAlone(char32_t c) {
  return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFF66) ||
         (c >= 0x20000 && c < 0x32000);
}

}  // namespace

bool IsBreakingSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || c == 0x200B; }

bool MayBreakBetween(char32_t left, char32_t right) {
  constexpr char32_t kNoBreakSpace = 0xA0;
  // Must come before the test of the left side: in a run of spaces, the line ends only after the
  // last.
  if (IsBreakingSpace(right) || right == kNoBreakSpace || left == kNoBreakSpace) return false;
  if (IsBreakingSpace(left)) return true;
  // Keeps -5 whole, while well-known may part after its hyphen.
  if (left == '-' || left == 0x2010) return !(right >= '0' && right <= '9');
  if (!StandsAlone(left) && !StandsAlone(right)) return false;
  return kOpening.find(left) == kOpening.npos && kClosing.find(right) == kClosing.npos;
}

}  // namespace engine
