// All dialogs and frames on one picture, as their templates have them, to be judged by eye.
#pragma once
#include <string>

namespace game {

// Needs the run's open window. False when a template is broken or the file can't be written; the log says
// why.
bool SaveDialogSheet(const std::string& file);

}  // namespace game
