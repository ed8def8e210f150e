// All views on one picture, as their templates have them, to be judged by eye: first dialogs and whatever
// else fills the screen, then cells, bubbles and other parts.
#pragma once
#include <string>

namespace game {

// Needs the run's open window. False when a template is broken or the file can't be written; the log says
// why.
bool SaveDialogSheet(const std::string& file);

}  // namespace game
