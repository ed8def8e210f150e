/*
 * Finds the dialog that holds typed text and closes the others around it, or simply all when
 * nothing is typed.
 */
#include "game/ui/WrittenDialog.h"

#include "engine/ui/InputField.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

std::string_view WrittenDialog() {
  std::string_view name;
  // Doesn't stop at the first find: a later dialog overwrites the name, so the last one wins.
  for (const UI::Dialog* dialog : GameManager::UIModule().DialogParent().GetAllInChildren<UI::Dialog>())
    for (const InputField* field : dialog->object->GetAllInChildren<InputField>())
      if (!field->text.empty()) name = dialog->Name();
  return name;
}

void CloseAllButWrittenDialog() {
  const std::string_view written[] = {WrittenDialog()};
  if (written[0].empty())
    GameManager::UIModule().CloseAllUIDialogAndFrame();
  else
    GameManager::UIModule().CloseAllUIDialogAndFrameNoName(written);
}

}  // namespace game
