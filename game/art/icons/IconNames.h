// What the names of pictures mean: "UIIcon/Icon_BlueCoin.png" asks for the model of a blue coin. Icons.h
// tells more of them.
#pragma once
#include <string>
#include <string_view>

namespace game {

// Empty for a name of which no word is known.
std::string ModelOfIcon(std::string_view path);
bool HasIcon(std::string_view path);
// Of the same chest with its lid up, and on the way there.
std::string OpenedIcon(std::string_view path);
std::string OpeningIcon(std::string_view path);

// "icon_fourl_leaf_clover_2" for "Icon_FourlLeafClover2".
std::string WordsOfIcon(std::string_view name);

}  // namespace game
