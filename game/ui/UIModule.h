// Opens, stacks, masks and closes every dialog and every full-screen frame, and keeps popups waiting until
// the player has nothing else open.
#pragma once
#include <any>
#include <deque>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Holds.h"
#include "engine/core/Run.h"
#include "game/shell/BaseModule.h"
#include "game/ui/Dialog.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIFrame.h"

namespace game {

// A popup that waits its turn.
struct CacheDialog {
  std::string DialogName;
  std::function<void()> ShowAction;
  // It doesn't come of what the player has just done, and can wait: after each such window they have some
  // minutes for their island.
  bool isNews = false;
};

class UIModule : public BaseModule {
 public:
  static constexpr bool kRenewed = false;  // the dialogs of the sign-in are its own

  static constexpr int AnimTime = 200;  // milliseconds in which the mask fades, and a closed window

  UIModule();

  // --- Dialogs. The last one opened is the top dialog ---
  // UI::Show opens a dialog by its class. This is for a dialog that only a table names. It returns null as
  // Show does, and with an error in the log when the context is of another type than the dialog's. Without a
  // context the dialog gets an empty one.
  UI::Dialog* ShowDialogWithContext(std::string_view fullPath, std::any context);
  UI::Dialog* ShowDialogByName(std::string_view dialogName, std::any context = {}) {
    return ShowDialogWithContext(dialogName, std::move(context));
  }
  // Somebody wants to show one. It may yet be refused.
  Signal<> ShowDialogAction;
  // Whether the player may see the dialog of that class yet; tells them why when not. UnlockControlModule
  // sets it.
  std::function<bool(std::string_view dialog)> isUnlocked;
  void CloseDialog(UI::Dialog& dialog);
  void CloseDialog(std::string_view dialogName);
  UI::Dialog* GetDialogByName(std::string_view name) const;
  template <class T>
  T* FindDialog() const {
    const std::vector<Ref<T>> open = All<T>();
    return open.empty() ? nullptr : open.front().Get();
  }
  bool IsDialogOpen(std::string_view name) const { return Named<UI::Dialog>(name); }
  UI::Dialog* GetTopDialog() const { return Top<UI::Dialog>(); }
  int GetDiaLogCount() const { return static_cast<int>(All<UI::Dialog>().size()); }
  bool HasDialogOpen() const { return GetTopDialog(); }
  bool IsExistFullScreenDialog() const;
  // For whoever is about to go to a game or a place, where no window goes along: call what this returns when
  // they leave it. That leads back to the island, and opens the lobbies again through which they went.
  std::function<void()> WayBack() const;
  // What the back key does to the top dialog, and a tap beside it.
  void CloseTopDialogByMask();
  void CloseAllDialogs();
  void CloseAllUIDialogAndFrame();
  // Closes everything but the dialogs of those names.
  void CloseAllUIDialogAndFrameNoName(std::span<const std::string_view> names);
  // Closes everything, and what belongs to it: for a change of scenes.
  void CloseAll();
  void RefreshAllUIDialogAndFrame();
  // While it is held, neither the mask nor the back key closes a dialog.
  Hold BlockMaskClick() { return maskClickBlocked_.Take(); }
  bool CanMaskClick() const { return !maskClickBlocked_; }
  Signal<> CloseAllDialogAction;

  // --- Frames ---
  UIFrame* ShowUIFrameWithContext(std::string_view fullPath, std::any context);
  UIFrame* ShowUIFrameByName(std::string_view frameName, std::any context = {}) {
    return ShowUIFrameWithContext(frameName, std::move(context));
  }
  void CloseUIFrame(UIFrame& frame);
  void CloseUIFrame(std::string_view frameName);
  void CloseAllUIFrames();
  UIFrame* GetUIFrameByName(std::string_view name) const { return Named<UIFrame>(name); }
  template <class T>
  T* FindFrame() const {
    return FindDialog<T>();
  }
  UIFrame* GetTopUIFrame() const { return Top<UIFrame>(); }
  // Of the oldest open frame, or nothing.
  std::string_view GetUIFrameName() const { return HasFrameOpen() ? All<UIFrame>().front()->Name() : ""; }
  bool HasFrameOpen() const { return GetTopUIFrame(); }
  // Neither a dialog nor a frame lies over the island. Bubbles and panels may: see OpenThings.
  bool IsIslandInFront() const { return !HasDialogOpen() && !HasFrameOpen(); }
  bool CheckUIFrameShowing(std::string_view name) const { return IsFrameIn(name, UI::UIState::Showing); }
  bool CheckUIFrameHolding(std::string_view name) const { return IsFrameIn(name, UI::UIState::Holding); }
  // No other frame than that of planting, or of harvesting, is open.
  bool IfPlantUIFrame() const { return OnlyFrame("PlantPanel"); }
  bool IfCollectUIFrame() const { return OnlyFrame("HarvestDialog"); }
  // A frame is open that is used on the main screen.
  bool HasShowMainUiFrameOpen() const;
  void ClosePlantAndCollectFrame();

  // --- Where they hang ---
  Object& GetUIParent();
  Object& DialogParent();
  // The scene has changed, and the canvas with it.
  void ResetCanvas();

  // --- Popups that wait ---
  // For whatever opens without having been asked for. It waits, unless one of that name does already, until
  // the player is free. Nothing ever leads the view away without having been asked for: what happens
  // elsewhere is told, and a tap leads there.
  void ShowModuleDialogOrCache(CacheDialog entry);
  // The same at once, at a moment that the caller has found right.
  void Open(const CacheDialog& popup);
  // Gives the next of them its chance.
  void OpenCacheDialog();
  // Whether one may open now: see game/scene/Attention.h. TheUI sets it.
  std::function<bool()> isPlayerFree;
  // No finger and no mouse button is down, nor has been for so many seconds, and the mouse has stayed where
  // it is.
  bool HasRested(double seconds) const;
  // No frame has been open for so long.
  bool HasRestedFromWork(double seconds) const;
  // A dialog has just closed: the player has finished something, and looks for what comes next.
  bool HasJustClosed() const;
  bool IfCanOpenDialog() const;
  bool IfInMainScene() const;
  const std::deque<CacheDialog>& GetModulesDialogCache() const { return waiting_; }

  void Init() override { waiting_.clear(); }
  void ModuleUpdate() override;
  void Destroy() override;

 private:
  Object* Create(std::string_view fullPath, Object& parent);
  // Those that are open, the oldest first.
  template <class T>
  static std::vector<Ref<T>> All() {
    return Run::Get<OpenThings>().All<T>();
  }
  template <class T>
  static T* Top() {
    const std::vector<Ref<T>> open = All<T>();
    return open.empty() ? nullptr : open.back().Get();
  }
  template <class T>
  static T* Named(std::string_view name) {
    for (const Ref<T>& open : All<T>())
      if (open->Name() == name) return open;
    return nullptr;
  }
  static bool IsFrameIn(std::string_view name, UI::UIState state) {
    const UIFrame* frame = Named<UIFrame>(name);
    return frame && frame->State() == state;
  }
  bool OnlyFrame(std::string_view name) const;
  Object& Layer(Ref<Object>& layer, std::string_view name, int place);

  Holds maskClickBlocked_;
  std::deque<CacheDialog> waiting_;
  bool opensUnasked_ = false;                                       // one of them, now
  double nextPopup_ = 0;                                            // when the first of them may open
  int64_t nextNews_ = 0;                                            // the same of news, in Unix seconds
  double lastTouch_ = -100, lastDialog_ = -100, lastFrame_ = -100;  // when there was one
  Ref<Object> canvas_, dialogLayer_, frameLayer_;
  Subscriptions presses_;
};

}  // namespace game
