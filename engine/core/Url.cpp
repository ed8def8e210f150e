/*
 * Works byte by byte without regard to the text's encoding: a multi-byte UTF-8 character becomes
 * one %xx group per byte, and decoding joins them again.
 */
#include "engine/core/Url.h"

#include <charconv>

namespace engine {

std::string UrlEncode(std::string_view text) {
  std::string result;
  for (const char byte : text) {
    // Bit 0x20 folds capitals onto small letters: 'A' is 0x41 and becomes 0x61.
    const char lower = static_cast<char>(byte | 0x20);
    if (byte == ' ')
      result += '+';
    else if ((lower >= 'a' && lower <= 'z') || (byte >= '0' && byte <= '9') ||
             std::string_view("-_.!*()").find(byte) != std::string_view::npos)
      result += byte;
    else
      result += fmt::format("%{:02x}", static_cast<unsigned char>(byte));
  }
  return result;
}

std::string UrlDecode(std::string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    uint8_t byte = 0;
    const char* digits = text.data() + i + 1;
    if (text[i] == '+') {
      result += ' ';
    } else if (text[i] == '%' && i + 2 < text.size() &&
               std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
      result += static_cast<char>(byte);
      // The loop's own step skips the third: "%41" at 0 goes on at 3.
      i += 2;
    } else {
      result += text[i];
    }
  }
  return result;
}

}  // namespace engine
