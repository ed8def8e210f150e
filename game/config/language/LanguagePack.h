// The form of the text packs: rows of a key and its text.
#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

namespace game {

// Adds the rows of a pack to the texts, in place of older ones. Rows without a text are passed over.
void ReadLanguagePack(std::string_view pack, std::unordered_map<std::string, std::string>& texts);

}  // namespace game
