// The window in which the player has typed something. A lost line closes all others: nobody shall have to
// write anything twice.
#pragma once
#include <string_view>

namespace game {

// Its name, of the newest if there are several; empty when there is none.
std::string_view WrittenDialog();
// Closes everything else, frames too.
void CloseAllButWrittenDialog();

}  // namespace game
