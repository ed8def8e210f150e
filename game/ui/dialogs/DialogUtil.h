// A second kind of dialogs: one stack of its own, where each says what becomes of the one below it. Chat,
// clan and friends use them, and the mini-games with a pipeline of their own.
//
//   Run::Get<DialogUtil>().ShowDialog<ChatDialog>(std::make_shared<ChatContext>(receiver));
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/ui/View.h"

namespace game {

// What a new dialog does to the one on top.
enum class DialogShowOption {
  kStack,           // hides it until the new one closes
  kReplaceCurrent,  // closes it
  kToast,           // leaves it in sight
  ignoreQueue       // nothing: the new one isn't stacked at all
};

// The parameters of one showing. Dialogs that take more derive from it.
struct DialogContext {
  virtual ~DialogContext() = default;
  std::function<void()> onCloseAction;
};

namespace Dialogs {

class Dialog : public View {
 public:
  DialogShowOption showOption = DialogShowOption::kStack;

  // Keeps the context, then shows it.
  void ShowWithContext(std::shared_ptr<DialogContext> context);
  // Fills the view.
  virtual void Show() {}
  // Whether the back key may close it.
  virtual bool HandleBackEvent() { return true; }
  virtual bool Closable() { return true; }
  virtual void LoseFocus() {}
  virtual void RestoreFocus() {}
  virtual void OnHide() { object->SetActive(false); }
  virtual void OnRestore() { object->SetActive(true); }
  virtual void Open();
  virtual void Close();

 protected:
  // Null when there is none or it is of another type.
  template <class T>
  T* Context() const {
    return dynamic_cast<T*>(context_.get());
  }

 private:
  std::shared_ptr<DialogContext> context_;
};

}  // namespace Dialogs

// Where dialogs come from and how they open and end. This one takes them from the views by their class.
class DialogPipeline {
 public:
  virtual ~DialogPipeline() = default;
  // Null when there is none of that class.
  virtual Dialogs::Dialog* LoadDialog(std::string_view dialogClass);
  virtual void OpenDialog(Dialogs::Dialog& dialog) {}
  virtual void CloseDialog(Dialogs::Dialog& dialog);
};

class DialogUtil {
 public:
  // Null, with a line in the log, when the pipeline has none of that class.
  template <class T>
  T* ShowDialog(std::shared_ptr<DialogContext> context = nullptr,
                DialogShowOption option = DialogShowOption::kStack) {
    return static_cast<T*>(ShowDialog(TypeName<T>(), std::move(context), option, [](Dialogs::Dialog* made) {
      return dynamic_cast<T*>(made) != nullptr;
    }));
  }
  // The topmost one of exactly that class.
  template <class T>
  void CloseDialog() {
    if (Dialogs::Dialog* dialog = Find(kComponentType<T>)) dialog->Close();
  }
  // The framework's side of Dialog::Close.
  void CloseDialog(Dialogs::Dialog& dialog);
  // From the top down, with everything that belongs to them.
  void CloseAll();

  void Startup(std::unique_ptr<DialogPipeline> pipeline) { pipeline_ = std::move(pipeline); }
  DialogPipeline& Pipeline() { return *pipeline_; }
  // Dialogs that open from now on belong to that scene.
  void SetActiveScene(const std::string& scene) { activeScene_ = scene; }

  bool HasVisibleDialog() const { return !stack_.empty(); }
  template <class T>
  bool IsDialogShowing() {
    return Find(kComponentType<T>) != nullptr;
  }
  Dialogs::Dialog* GetTopMostDialog() const { return stack_.empty() ? nullptr : stack_.back().Get(); }
  // Hides all dialogs of the active scene, and brings them back.
  void HidePrevious();
  void ShowPreviousDialog();
  // The back key: false when there is nothing to close.
  bool ProcessEscapeRequest();

  Signal<Dialogs::Dialog&> onDialogClosed;                // at the start of every close
  Signal<Dialogs::Dialog&, bool> onDialogStackOperation;  // true: it came, false: it went

 private:
  Dialogs::Dialog* ShowDialog(std::string_view dialogClass, std::shared_ptr<DialogContext> context,
                              DialogShowOption option, bool (*isOfClass)(Dialogs::Dialog*));
  void Push(Dialogs::Dialog& dialog);
  Dialogs::Dialog* Find(const ComponentType& type);
  void RestoreTop();
  Object& Container();
  Object& Unstacked();

  std::vector<Ref<Dialogs::Dialog>> stack_;        // the top is last
  std::map<std::string, Ref<Object>> containers_;  // by scene
  Ref<Object> unstacked_;                          // holds those that ignore the queue
  std::unique_ptr<DialogPipeline> pipeline_ = std::make_unique<DialogPipeline>();
  std::string activeScene_;
};

}  // namespace game
