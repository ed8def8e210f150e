// The base of all dialogs that hand over what the player has won. As one closes, each thing flies out of its
// own cell to where it is kept, over whatever opens next. Some show their prizes bit by bit: an impatient tap
// beside them shows all the rest at once, and they stay until the player has had a moment to see it. Then any
// tap collects it.
//
//   class ChestDialog : public UI::PrizeDialogWith<ChestContext> { … };
//
//   void ChestDialog::ShowStart() {
//     Reveal(2, [this] { sparkles->Burst(); });
//     Reveal(3 + kAdmired, [this] { exitBtn->object->SetActive(true); });
//     Keep({.itemList = dialogContext.rewards, .addData = AddData::Done}, *cells->object);
//   }
#pragma once
#include <functional>
#include <map>
#include <optional>

#include "game/player/ResourcesAddEvent.h"
#include "game/ui/Dialog.h"

namespace game::UI {

class PrizeDialog : public Dialog {
 public:
  bool TakesTapBeside() final;
  // Whatever closes it, nothing that was won is lost.
  void CloseStart() override;

 protected:
  // Seconds between the last prize and the button that closes the dialog. It takes no tap before it has been
  // seen, either: it may come right under a finger that is on its way to what was there before.
  static constexpr float kAdmired = 0.25f;

  // Shows the next thing, so many seconds from now. What is called later has to come later.
  void Reveal(float seconds, std::function<void()> show);
  // What the player takes along, and where it is shown. Its callback is called as the dialog closes, and may
  // open the next one.
  void Keep(ResourcesAddEvent won, Object& cells);

 private:
  void Show(int place);

  std::map<int, std::function<void()>> hidden_;  // by their order
  int last_ = 0;
  double closesFrom_ = -1;                // by a tap beside it
  std::optional<ResourcesAddEvent> won_;  // until it is handed over
};

template <class Context>
using PrizeDialogWith = WithContext<PrizeDialog, Context>;

}  // namespace game::UI
