// Steps through UTF-8 text one character at a time.
#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

// The character that begins at `at`, which moves on behind it. A byte that belongs to no character yields
// U+FFFD.
char32_t NextCharacter(std::string_view text, size_t& at);

void AppendCharacter(std::string& text, char32_t character);

int CountCharacters(std::string_view text);

// Of all alphabets that have capitals.
std::string UpperCase(std::string_view text);

}  // namespace engine
