#include "game/shell/GameManager.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIFrame.h"
#include "game/ui/UIModule.h"

namespace game {

void UI::Dialog::Close() { GameManager::UIModule().CloseDialog(*this, CloseImmediately()); }

void UI::Dialog::CloseImmediate() { GameManager::UIModule().CloseDialog(*this, true); }

void UIFrame::Close() { GameManager::UIModule().CloseUIFrame(*this); }

}  // namespace game
