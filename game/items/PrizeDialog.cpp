/*
 * Holds prizes back until their time comes or a tap asks for them, and hands them over on closing.
 * Timers and taps both go through Show, which takes an entry out of hidden_ before running it, so
 * none runs twice. CloseStart empties won_ the same way.
 */
#include "game/items/PrizeDialog.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"

namespace game::UI {

void PrizeDialog::Reveal(float seconds, std::function<void()> show) {
  hidden_[++last_] = std::move(show);
  Invoke(seconds, [this, place = last_] { Show(place); });
}

void PrizeDialog::Show(int place) {
  const auto next = hidden_.extract(place);
  if (next.empty()) return;  // a tap was faster
  closesFrom_ = Run::Get<Clock>().Time() + kAdmired;
  next.mapped()();
}

bool PrizeDialog::TakesTapBeside() {
  constexpr double kAgain = 0.8;  // seconds in which a hurried hand taps once more
  const double now = Run::Get<Clock>().Time();
  if (!hidden_.empty()) {
    while (!hidden_.empty()) Show(hidden_.begin()->first);
    closesFrom_ = now + kAgain;
  }
  return now < closesFrom_;
}

void PrizeDialog::Keep(ResourcesAddEvent won, Object& cells) {
  won_ = std::move(won);
  won_->shownIn = &cells;
}

void PrizeDialog::CloseStart() {
  std::optional<ResourcesAddEvent> won = std::exchange(won_, std::nullopt);
  if (!won) return;
  // Taken off first and called last, so the goods are already added when it opens another window.
  const auto afterwards = std::exchange(won->webSendCallBack, nullptr);
  GameManager::PlayerData().AddPlayerResources(*won);
  if (afterwards) afterwards();
}

}  // namespace game::UI
