// Digests, and bytes as text.
#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Digests of the bytes in lower-case hexadecimal.
std::string Md5(std::string_view bytes);
std::string Sha256(std::string_view bytes);

// Base64 in the standard alphabet, with padding. White space in the text doesn't count; anything else that
// doesn't belong there gives nothing.
std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine
