// What animal tiles is busy with: one status at a time, and the dialogs that it has opened.
//
//   Run::Get<ApplicationStatusManager>().DoEnterStatus<BattleStatus>();
//   CurrentStatus().OpenUI<PauseDialog>(DialogShowOption::kToast);
#pragma once
#include <map>

#include "engine/core/Task.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game::AnimalMatch {

class ApplicationStatusBase {
 public:
  virtual ~ApplicationStatusBase() = default;

  virtual void OnCreate() {}  // once in a run
  virtual void OnEnterStatus() {}
  virtual void EnterStatusTestData() {}
  virtual void OnExitStatus() {}  // its dialogs are closed already
  virtual void OnUpdate() {}
  // While another scene is on its way. Calls `handle` once; its failure is logged.
  virtual Task<> InChangeScene(std::function<void()> handle);

  // --- Dialogs ---
  template <class T>
  T* OpenUI(typename T::Context context, DialogShowOption option = DialogShowOption::kStack) {
    return engine::Run::Get<DialogUtil>().ShowDialog<T>(std::move(context), option);
  }
  template <class T>
    requires std::is_same_v<typename T::Context, UI::NoContext>
  T* OpenUI(DialogShowOption option = DialogShowOption::kStack) {
    return OpenUI<T>({}, option);
  }
  template <class T>
  void CloseUI() {
    engine::Run::Get<DialogUtil>().CloseDialog<T>();
  }
  void CloseAllUI() { engine::Run::Get<DialogUtil>().CloseAll(); }
  // Null when there is none of exactly that class.
  template <class T>
  T* GetUI() {
    return engine::Run::Get<DialogUtil>().GetDialog<T>();
  }
  // It is open, and no other one has taken its place.
  template <class T>
  bool IsUIOpen() {
    const T* dialog = GetUI<T>();
    return dialog && dialog->object->Active();
  }
  auto GetUIList() const { return engine::Run::Get<DialogUtil>().GetStack(); }
  int GetUIListCount() const { return int(GetUIList().size()); }
  Dialogs::Dialog* GetStatusTopUIWindow() { return engine::Run::Get<DialogUtil>().GetTopMostDialog(); }
};

// Each status is made when it is first wanted, and lives as long as the run.
class ApplicationStatusManager {
 public:
  template <class T>
  T& GetStatus() {
    std::unique_ptr<ApplicationStatusBase>& status = status_[TypeName<T>()];
    if (!status) {
      status = std::make_unique<T>();
      status->OnCreate();
    }
    return static_cast<T&>(*status);
  }
  // Leaves the present one first, even if it is the same.
  template <class T>
  void DoEnterStatus() {
    Enter(GetStatus<T>(), TypeName<T>());
  }
  // Closes no dialogs.
  template <class T>
  void EnterTestModel() {
    current_->OnExitStatus();
    current_ = &GetStatus<T>();
    currentName_ = TypeName<T>();
    current_->OnEnterStatus();
  }

  ApplicationStatusBase& Current() const { return *current_; }  // one that does nothing, at first
  std::string_view CurrentName() const { return currentName_; }
  Signal<ApplicationStatusBase&> onStatusChange;  // this one was entered

 private:
  void Enter(ApplicationStatusBase& status, std::string_view name);

  std::map<std::string_view, std::unique_ptr<ApplicationStatusBase>> status_;
  ApplicationStatusBase idle_;
  ApplicationStatusBase* current_ = &idle_;
  std::string_view currentName_;
};

inline ApplicationStatusBase& CurrentStatus() {
  return engine::Run::Get<ApplicationStatusManager>().Current();
}

// What goes on whatever the status is.
class ApplicationGlobalLogicBase {
 public:
  virtual ~ApplicationGlobalLogicBase() = default;
  virtual void Init() {}
  virtual void Update() {}
};

class GlobalLogicManager {
 public:
  // The second time there is only an error in the log. One whose Init fails stays all the same.
  template <class T>
  void InitLogic() {
    Init(TypeName<T>(), std::make_unique<T>());
  }
  // Null before InitLogic.
  template <class T>
  T* GetLogic() const {
    for (const auto& [name, logic] : logics_)
      if (name == TypeName<T>()) return static_cast<T*>(logic.get());
    return nullptr;
  }
  // In the order in which they came. The failure of one is logged, and the others go on.
  void OnUpdate();

 private:
  void Init(std::string_view name, std::unique_ptr<ApplicationGlobalLogicBase> logic);
  std::vector<std::pair<std::string_view, std::unique_ptr<ApplicationGlobalLogicBase>>> logics_;
};

}  // namespace game::AnimalMatch
