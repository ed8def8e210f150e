// The base of every dialog. UIModule opens, stacks and closes them.
//
//   struct GiftContext {
//     int itemId = 0;
//     std::function<void()> onCloseAction;                    // optional: called on every way out
//   };
//   class GiftDialog : public UI::DialogWith<GiftContext> {   // UI::Dialog where it takes nothing
//    public:
//     Part<Text> count;
//     Part<Button> send;
//     FIELDS(count, send)
//     void ShowStart() override;
//   };
//
//   VIEW(GiftDialog, UI::Dialog)                              // in the .cpp
//   void GiftDialog::ShowStart() {
//     send->onClick.Add([this] { Send(dialogContext.itemId); });
//     Listen<PlayerDataChangeEvent>([this] { ShowCount(); });            // until it closes
//     subscriptions_ += Run::Get<TheCamera>().SetCameraStatic();         // a hold, likewise
//   }
//
//   UI::Show<GiftDialog>({.itemId = kWheat});                 // anywhere
//
// A line `CloseButton` in its template is all that the close button needs. BaseUI.h has the other hooks.
#pragma once
#include "game/ui/BaseUI.h"
#include "game/ui/UILayerConst.h"

namespace game::UI {

class Dialog : public BaseUI {
 public:
  // A tap beside it or the back key closes it.
  virtual bool IsCanCloseByClickMask() const { return true; }
  // A tap beside it is for the dialog itself, and doesn't close it.
  virtual bool TakesTapBeside() { return false; }
  // It opens also when the top dialog is of the same class.
  virtual bool IfCanOpenMultiple() const { return false; }
  // Its buttons are told to the analytics.
  virtual bool IfAddLog() const { return true; }
  // Darkens what lies behind it. That takes no taps either way.
  virtual bool IfOpenShowDialogMask() const { return true; }
  virtual bool IsFullScreen() const { return false; }
  // Games begin here, and whoever leaves one is here again. See UIModule::WayBack.
  virtual bool IsLobby() const { return false; }
  // The lowest that it may lie in.
  virtual int Layer() const { return UILayerConst::Dialog; }

  void Close() final;
  // The same: every window ends at once, and what still leaves the screen is only its last picture.
  void CloseImmediate() { Close(); }

  // For Show.
  static Dialog* ShowByName(std::string_view name, std::any context);
};

template <class Context>
using DialogWith = WithContext<Dialog, Context>;

// Opens a dialog or a frame. Null when it is locked, when the same dialog is on top already, when it is
// broken, or when it has closed again at once.
template <class T>
T* Show(typename T::Context context) {
  return static_cast<T*>(T::ShowByName(TypeName<T>(), std::move(context)));
}
template <class T>
requires std::is_same_v<typename T::Context, NoContext> T* Show() { return Show<T>({}); }

}  // namespace game::UI
