// The body scramble of the account service: each byte moves a few places on within 0 to 127. Other than 7-bit
// text doesn't survive it.
#pragma once
#include "game/rules/HttpSettings.h"

namespace game {

class HttpEncoder : public IEncoder {
 public:
  std::optional<std::string> Encode(std::string_view text) const override { return Shift(text, kShift); }
  std::optional<std::string> Decode(std::string_view bytes) const override {
    return Shift(bytes, 128 - kShift);
  }

 private:
  static constexpr int kShift = 17;  // the account service's

  static std::string Shift(std::string_view text, int places) {
    std::string result(text);
    for (char& byte : result) byte = static_cast<char>((byte + places) & 127);
    return result;
  }
};

}  // namespace game
