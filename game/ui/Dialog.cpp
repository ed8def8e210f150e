/*
 * Passes the opening and closing of dialogs and frames on to the UIModule, so that windows need
 * not know it themselves.
 */
#include "game/ui/Dialog.h"

#include "game/shell/GameManager.h"
#include "game/ui/UIFrame.h"
#include "game/ui/UIModule.h"

namespace game {

UI::Dialog* UI::Dialog::ShowByName(std::string_view name, std::any context) {
  return GameManager::UIModule().ShowDialogByName(name, std::move(context));
}

void UI::Dialog::Close() { GameManager::UIModule().CloseDialog(*this); }

UIFrame* UIFrame::ShowByName(std::string_view name, std::any context) {
  return GameManager::UIModule().ShowUIFrameByName(name, std::move(context));
}

void UIFrame::Close() {
  // IsClosed already holds while CloseStart runs, so a Close called from there ends here.
  if (!IsClosed()) GameManager::UIModule().CloseUIFrame(*this);
}

}  // namespace game
