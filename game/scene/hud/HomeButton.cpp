/*
 * Runs the signs on a home button: its badge, its pulse and the pill with gains. Gains gather in a
 * list, and each new one restarts the single task that shows them all.
 */
#include "game/scene/hud/HomeButton.h"

#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "game/player/bars/ResourceAnimController.h"

namespace game {

VIEW(HomeButton, View)

void HomeButton::Awake() {
  button->onClick.Add([this] { redPoint->Know(); });
}

void HomeButton::Follow(const HomeEntry& entry, std::function<Waiting()> waiting) {
  // Asks IsKnown each time the badge is worked out, so the badge comes as soon as the player knows
  // the button, without another Follow.
  redPoint->Follow([entry, waiting = std::move(waiting)] { return entry.IsKnown() ? waiting() : Waiting(); });
}

void HomeButton::SetFlash(bool on, int beats) {
  if (flash->ActiveSelf() == on) return;
  flash->SetActive(on);
  // A pulse may have been stopped midway, so each change begins again from the plain size.
  flash->SetLocalScale(1);
  pulse_.Kill();
  if (on)
    pulse_ = Tween::Scale(flash, 1.12f, 0.5f, {.ease = Ease::InOutSine, .loops = beats, .alternate = true});
}

void HomeButton::ShowGain(const Phrase& what, int points, const std::string& icon) {
  const auto known = std::ranges::find(gains_, what, &Gain::first);
  // The same reason is summed up: +5 and then +3 show as +8, while another reason gets its own
  // part.
  known == gains_.end() ? void(gains_.emplace_back(what, points)) : void(known->second += points);
  gainIcon->sprite = icon;
  telling_.Stop();
  Forget(TellGain(telling_.Token()));
}

Task<> HomeButton::TellGain(std::stop_token stop) {
  constexpr float kStays = 1.6f, kPops = 0.25f;
  while (Run::Get<ResourceAnimController>().IsCounting()) co_await NextFrame(stop);
  Phrase all;
  for (const auto& [what, points] : gains_)
    all += (all.empty() ? "" : ", ") + what + fmt::format(" +{}", points);
  gain->Set(all);
  gainPill->SetActive(true);
  gainPill->SetLocalScale(0.6f);
  Tween::Scale(gainPill, 1, kPops, {.ease = Ease::OutBack});
  co_await Delay(kPops + kStays, stop);
  gainPill->SetActive(false);
  // Cleared only at the end, so a run that was stopped leaves its gains to the next one.
  gains_.clear();
}

}  // namespace game
