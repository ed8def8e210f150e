// A window has opened that nobody has asked for. Whoever was about to tap something else hasn't seen it yet:
// for a moment no press does anything, on the window or beside it, and neither does the back key.
//
//   OfferDialog::ShowDialog(offer);
//   Run::Get<Surprise>().Begin();
#pragma once

namespace game {

class Surprise {
 public:
  void Begin();
  bool Lasts() const;
  // UIModule calls it in every frame.
  void Update();

 private:
  double until_ = 0;
};

}  // namespace game
