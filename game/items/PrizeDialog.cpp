#include "game/items/PrizeDialog.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/shell/GameManager.h"
#include "game/ui/CloseButton.h"
#include "game/ui/WindowMotion.h"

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
  constexpr double kMoment = 2;  // seconds
  if (last_ == 0) return false;
  while (!hidden_.empty()) Show(hidden_.begin()->first);
  return Run::Get<Clock>().Time() < seenSince_ + kMoment;
}

void PrizeDialog::Keep(ResourcesAddEvent won, Object& cells) {
  won_ = std::move(won);
  won_->shownIn = &cells;
}

void PrizeDialog::Dismiss() {
  constexpr float kCalm = 0.2f;  // seconds between the last landing and what comes next
  // Prizes that aren't there yet fly out of the middle, as the window goes.
  if (!won_ || won_->shownIn->Children().Count() == 0) return Close();
  HandOver();
  const auto landsIn = float(Run::Get<ResourceAnimController>().LandsIn());
  if (landsIn == 0) return Close();
  for (CloseButton* button : object->GetAllInChildren<CloseButton>()) button->object->SetActive(false);
  WindowMotion::Hide(*object);  // nobody needs to see it empty
  Invoke(landsIn + kCalm, [this] { Close(); });
}

void PrizeDialog::CloseStart() {
  HandOver();
  if (const auto afterwards = std::exchange(afterwards_, nullptr)) afterwards();
}

void PrizeDialog::HandOver() {
  std::optional<ResourcesAddEvent> won = std::exchange(won_, std::nullopt);
  if (!won) return;
  afterwards_ = std::exchange(won->webSendCallBack, nullptr);
  GameManager::PlayerData().AddPlayerResources(*won);
}

}  // namespace game::UI
