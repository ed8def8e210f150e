// What lies in the temporary store has changed. Published on the event bus.
#pragma once

namespace game {

struct SthshDialogRefreshUiEvent {};

}  // namespace game
