// Texts inside addresses, as HTML forms write them: a blank is "+", and whatever could mean something is
// "%xx".
#pragma once
#include <string>
#include <string_view>

namespace engine {

std::string UrlEncode(std::string_view text);
// A "%" that no two digits follow stands for itself.
std::string UrlDecode(std::string_view text);

}  // namespace engine
