// What dialogs and full-screen frames have in common: they are views that open with a context.
#pragma once
#include <any>

#include "engine/ui/View.h"

namespace game {

namespace UI {
enum class UIState { Showing, Holding, Closing, Hide, Refresh };
}

class BaseUI : public View {
 public:
  // What the opener hands over. Read it with Context().
  std::any dialogContext;

  virtual std::string_view Name() const { return Type().name; }

  // Overrides call the base first, so that the state stays right. A view fills itself in ShowStart and draws
  // itself anew in Refresh.
  virtual void ShowStart() { state_ = UI::UIState::Showing; }
  virtual void ShowComplete() { state_ = UI::UIState::Holding; }
  virtual void CloseStart() { state_ = UI::UIState::Closing; }
  virtual void CloseComplete() { state_ = UI::UIState::Hide; }
  virtual void Refresh() { state_ = UI::UIState::Refresh; }
  virtual void Close() = 0;

  UI::UIState State() const { return state_; }
  void SetContext(std::any context) { dialogContext = std::move(context); }

 protected:
  // Null when there is none or it is of another type.
  template <class T>
  const T* Context() const {
    return std::any_cast<T>(&dialogContext);
  }

 private:
  UI::UIState state_ = UI::UIState::Showing;
};

}  // namespace game
