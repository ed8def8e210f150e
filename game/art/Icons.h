// The pictures that the interface asks for by name. All are portraits of models:
//   "Product/wheat.png", "wheat"       the good itself
//   "UIIcon/Icon_BlueCoin.png"         whatever its words name: a blue coin
//   "Avatar/1010110.png"               where the file's name tells nothing, the folder's does: somebody
//   "GrayIcon/Product/wheat.png", "harvest_1_Locked.png"        without colours
#pragma once
#include "engine/render/Pictures.h"

namespace game {

// For Pictures::SetMaker. A name of which no word is known is logged, and gets a badge of its own.
engine::Pictures::Drawing DrawIcon(std::string_view name);

}  // namespace game
