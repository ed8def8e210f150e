// What dialogs of both kinds and full-screen frames have in common: they open with a context, and however
// they close, their subscriptions and holds end and CloseStart runs, once. Dialog.h shows how one is written.
#pragma once
#include <any>
#include <functional>

#include "engine/ui/View.h"

namespace game {

namespace UI {
enum class UIState { Showing, Holding, Closing, Hide, Refresh };
// The context of a window that takes none.
struct NoContext {};
}  // namespace UI

class BaseUI : public View {
 public:
  using Context = UI::NoContext;

  virtual std::string_view Name() const { return Type().name; }

  // The window fills itself in ShowStart, and draws itself anew in Refresh, when the server's whole state has
  // come.
  virtual void ShowStart() {}
  virtual void ShowComplete() {}
  virtual void Refresh() {}
  // The place for all that it must do when it closes: these run on every way out.
  virtual void CloseStart() {}
  virtual void CloseComplete() {}

  // The player wants the window gone: by its CloseButton, a tap beside it or the back key. For a window that
  // asks first, or plays something before it closes.
  virtual void Dismiss() { Close(); }
  // Nothing happens the second time.
  virtual void Close() = 0;

  UI::UIState State() const { return state_; }
  bool IsClosed() const { return state_ == UI::UIState::Closing || state_ == UI::UIState::Hide; }

 private:
  friend class UIModule;
  friend class DialogUtil;

  virtual bool Accepts(const std::any& context) const { return context.type() == typeid(UI::NoContext); }
  virtual void SetContext(std::any context) {}
  virtual std::any CopyContext() const { return {}; }
  // What its opener wants done once it has closed.
  virtual std::function<void()> CloseAction() const { return nullptr; }

  // --- For the stacks ---
  // With an error in the log when the context is of another type. None at all stands for an empty one.
  bool CheckContext(const std::any& context) const;
  // False when it has found that there is nothing to show, and has closed.
  bool RunShow(std::any context);
  void RunRefresh();
  // `remove` takes it off the screen.
  void RunClose(const std::function<void()>& remove);

  UI::UIState state_ = UI::UIState::Showing;
};

// A window of the kind `Base` that is opened with a C. Where that has a function `onCloseAction`, it is
// called after the window has closed.
template <class Base, class C>
class WithContext : public Base {
 public:
  using Context = C;
  // What the opener has handed over; there from ShowStart on.
  C dialogContext{};

 private:
  bool Accepts(const std::any& context) const final { return context.type() == typeid(C); }
  void SetContext(std::any context) final { dialogContext = std::any_cast<C>(std::move(context)); }
  std::any CopyContext() const final { return dialogContext; }
  std::function<void()> CloseAction() const final {
    if constexpr (requires { dialogContext.onCloseAction(); }) return dialogContext.onCloseAction;
    return nullptr;
  }
};

}  // namespace game
