// The window of the tasks has to show them anew. Published on the event bus.
#pragma once

namespace game {

struct TaskDialogUpdate {};

}  // namespace game
