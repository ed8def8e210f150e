// A second kind of dialogs, which only animal tiles, animal parking and some developers' windows use. All
// other windows are those of game/ui/Dialog.h. Here each new dialog says what becomes of the one below it.
//
//   Run::Get<DialogUtil>().ShowDialog<CommonPopDialog>({.content = "Saved"});   // a Dialogs::DialogWith<…>
//
// They are written as those of Dialog.h are, but fill themselves in Show.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "game/ui/BaseUI.h"

namespace game {

// What a new dialog does to the one on top.
enum class DialogShowOption {
  kStack,           // hides it until the new one closes
  kReplaceCurrent,  // closes it
  kToast,           // leaves it in sight
  ignoreQueue       // nothing: the new one isn't stacked at all
};

// The parameters of one showing. Dialogs that take more derive from it, or have that field too.
struct DialogContext {
  std::function<void()> onCloseAction;
};

namespace Dialogs {

class Dialog : public BaseUI {
 public:
  DialogShowOption showOption = DialogShowOption::kStack;

  // Fills the view.
  virtual void Show() {}
  // False for one that leaves what lies behind it within reach, such as a mini-game's own screen.
  virtual bool IsModal() const { return true; }
  // False for one whose question is about what lies behind it.
  virtual bool Darkens() const { return true; }
  // Whether the back key or a tap beside it may close it.
  virtual bool HandleBackEvent() { return true; }
  virtual bool Closable() { return true; }
  virtual void LoseFocus() {}
  virtual void RestoreFocus() {}
  virtual void OnHide() { object->SetActive(false); }
  virtual void OnRestore() { object->SetActive(true); }
  virtual void Open();
  void Close() final;

 private:
  void ShowStart() final { Show(); }
};

template <class Context>
using DialogWith = WithContext<Dialog, Context>;

}  // namespace Dialogs

// A component of a dialog that derives from it plays the opening.
class IDialogOpenWidget {
 public:
  virtual void Show() = 0;
};

// Where dialogs come from and how they open and end. This one takes them from the views by their class.
class DialogPipeline {
 public:
  virtual ~DialogPipeline() = default;
  // Null when there is none of that class.
  virtual Dialogs::Dialog* LoadDialog(std::string_view dialogClass);
  virtual void OpenDialog(Dialogs::Dialog& dialog);
  virtual void CloseDialog(Dialogs::Dialog& dialog);
};

class DialogUtil {
 public:
  // Null, with a line in the log, when the pipeline has none of that class.
  template <class T>
  T* ShowDialog(typename T::Context context, DialogShowOption option = DialogShowOption::kStack) {
    return static_cast<T*>(ShowDialog(TypeName<T>(), std::move(context), option, [](Dialogs::Dialog* made) {
      return dynamic_cast<T*>(made) != nullptr;
    }));
  }
  template <class T>
    requires std::is_same_v<typename T::Context, UI::NoContext>
  T* ShowDialog(DialogShowOption option = DialogShowOption::kStack) {
    return ShowDialog<T>({}, option);
  }
  // The topmost one of exactly that class, or null.
  template <class T>
  T* GetDialog() const {
    return static_cast<T*>(Find(kComponentType<T>));
  }
  template <class T>
  void CloseDialog() {
    if (T* dialog = GetDialog<T>()) dialog->Close();
  }
  // Closes the dialog and takes it off the stack; the one below comes back.
  void CloseDialog(Dialogs::Dialog& dialog);
  // From the top down, with everything that belongs to them.
  void CloseAll();
  // Both without closing anything: Destroy takes the dialogs away, ReloadDomain only forgets where they hang.
  void Destroy();
  void ReloadDomain() { containers_.clear(); }
  // Those that are open. The top is last.
  std::vector<Ref<Dialogs::Dialog>> GetStack() const;

  void Startup(std::unique_ptr<DialogPipeline> pipeline) { pipeline_ = std::move(pipeline); }
  DialogPipeline& Pipeline() { return *pipeline_; }
  // Dialogs that open from now on belong to that scene.
  void SetActiveScene(const std::string& scene) { activeScene_ = scene; }

  bool HasVisibleDialog() const { return GetTopMostDialog(); }
  template <class T>
  bool IsDialogShowing() const {
    return GetDialog<T>();
  }
  Dialogs::Dialog* GetTopMostDialog() const;
  // Hides all dialogs of the active scene, and brings them back.
  void HidePrevious();
  void ShowPreviousDialog();
  // The back key: false when there is nothing to close.
  bool ProcessEscapeRequest();

  Signal<Dialogs::Dialog&> onDialogClosed;                // at the start of every close
  Signal<Dialogs::Dialog&, bool> onDialogStackOperation;  // true: it came, false: it went

 private:
  Dialogs::Dialog* ShowDialog(std::string_view dialogClass, std::any context, DialogShowOption option,
                              bool (*isOfClass)(Dialogs::Dialog*));
  Dialogs::Dialog* Find(const ComponentType& type) const;
  void RestoreTop();
  void ClearContainers();
  Object& Container();
  Object& Unstacked();

  std::map<std::string, Ref<Object>> containers_;  // by scene
  Ref<Object> unstacked_;                          // holds those that ignore the queue
  std::unique_ptr<DialogPipeline> pipeline_ = std::make_unique<DialogPipeline>();
  std::string activeScene_;
};

}  // namespace game
