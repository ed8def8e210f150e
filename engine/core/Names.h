// The names of types, as they stand in the source.
#pragma once
#include <string>
#include <string_view>

namespace engine {

// "StashDialog" for game::StashDialog: the class's name without its namespaces. Never a call at run time:
// hundreds of classes register before main, and each would bring in a page of the program.
template <class T>
consteval std::string_view TypeName() {
  std::string_view text = __PRETTY_FUNCTION__;  // "... TypeName() [T = game::StashDialog]"
  text.remove_prefix(text.find("T = ") + 4);
  text.remove_suffix(1);
  if (size_t arguments = text.find('<'); arguments != text.npos) text = text.substr(0, arguments);
  if (size_t colon = text.rfind(':'); colon != text.npos) text.remove_prefix(colon + 1);
  return text;
}

}  // namespace engine
