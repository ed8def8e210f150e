// How a text bends the name or the number that it puts into a sentence. The text says so itself, in its
// place:
//
//   {0:small}      "bread": the name of a thing begins small
//   {0:a}          "a bakery", "an otter pool"
//   {0:day|days}   the first word after 1, the second after any other number
//   {0:times}      "3 × ", before the name of a thing; nothing for a single one
#pragma once
#include <string>
#include <string_view>

namespace game {

// Whether that is one of the above, and not a format of digits.
bool IsGrammar(std::string_view form);
// The value may hold tags.
std::string Bend(std::string value, std::string_view form);

}  // namespace game
