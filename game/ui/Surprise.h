// A window has opened that nobody has asked for. Whoever was about to tap something else hasn't seen it yet:
// for a moment no press does anything, on the window or beside it, and neither does the back key.
//
//   OfferDialog::ShowDialog(offer);
//   Run::Get<Surprise>().Begin();
#pragma once
#include "game/ui/BaseUI.h"

namespace game {

class Surprise {
 public:
  // With the window on top. Does nothing without one: some popups are mere notices.
  void Begin();
  bool Lasts() const;
  // It is the latest window that has opened so. One that asks something isn't closed by a tap beside it:
  //
  //   bool TakesTapBeside() override { return Run::Get<Surprise>().Brought(*this); }
  bool Brought(const BaseUI& window) const { return window_ == &window; }
  // UIModule calls it in every frame.
  void Update();

 private:
  Ref<BaseUI> window_;
  bool isSeen_ = false;  // the frame in which the window has opened may have been a long one
  double until_ = 0;
};

}  // namespace game
