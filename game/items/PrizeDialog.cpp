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
  seenSince_ = Run::Get<Clock>().Time();
  next.mapped()();
}

bool PrizeDialog::TakesTapBeside() {
  constexpr float kMoment = 2;  // seconds
  if (last_ == 0) return false;
  while (!hidden_.empty()) Show(hidden_.begin()->first);
  return Run::Get<Clock>().Time() < seenSince_ + kMoment;
}

void PrizeDialog::Keep(ResourcesAddEvent won, Object& cells) {
  won_ = std::move(won);
  won_->shownIn = &cells;
}

void PrizeDialog::CloseStart() {
  std::optional<ResourcesAddEvent> won = std::exchange(won_, std::nullopt);
  if (!won) return;
  const auto afterwards = std::exchange(won->webSendCallBack, nullptr);
  GameManager::PlayerData().AddPlayerResources(*won);
  if (afterwards) afterwards();
}

}  // namespace game::UI
