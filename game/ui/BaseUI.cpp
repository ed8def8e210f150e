#include "game/ui/BaseUI.h"

#include "engine/core/Log.h"

namespace game {

bool BaseUI::CheckContext(const std::any& context) const {
  if (!context.has_value() || Accepts(context)) return true;
  LogError("{} was not opened: it takes a context of another type", Name());
  return false;
}

bool BaseUI::RunShow(std::any context) {
  if (context.has_value()) SetContext(std::move(context));
  ShowStart();
  if (Gone() || IsClosed()) return false;
  state_ = UI::UIState::Holding;
  ShowComplete();
  return !Gone() && !IsClosed();
}

void BaseUI::RunRefresh() {
  state_ = UI::UIState::Refresh;
  Refresh();
}

void BaseUI::RunClose(const std::function<void()>& remove) {
  if (IsClosed()) return;
  const bool isSeen = state_ != UI::UIState::Showing;
  state_ = UI::UIState::Closing;
  subscriptions_.End();
  // A window that fails to close would keep the player from everything behind it.
  try {
    CloseStart();
    state_ = UI::UIState::Hide;
    CloseComplete();
  } catch (...) {
    LogFailure("closing a window", std::current_exception(), std::source_location::current());
  }
  const std::function<void()> action = CloseAction();
  if (!Gone()) {
    if (!isSeen) object->SetActive(false);  // it has found nothing to show, and leaves no picture
    remove();
  }
  if (action) action();
}

}  // namespace game
