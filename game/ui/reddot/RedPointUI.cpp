/*
 * Polls the function given to Follow and turns its answer into a hidden badge, a bare dot or a
 * number. Follow, Know and the timed LateUpdate all end in Look, which compares toKnow_ with what
 * the player has seen.
 */
#include "game/ui/reddot/RedPointUI.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace game {

VIEW(RedPointUI, View)

void RedPointUI::Follow(std::function<Waiting()> waiting) {
  waiting_ = std::move(waiting);
  Look();
}

void RedPointUI::Know() {
  // Takes the number of the last look, so whatever came after it still counts as new.
  known_ = toKnow_;
  if (waiting_) Look();
}

void RedPointUI::LateUpdate() {
  constexpr double kBetweenLooks = 0.1;  // seconds
  const double now = Run::Get<Clock>().UnscaledTime();
  if (!waiting_ || now < nextLook_) return;
  nextLook_ = now + kBetweenLooks;
  Look();
}

void RedPointUI::Look() {
  const Waiting waits = waiting_();
  toKnow_ = waits.toKnow;
  // After 5 were known and only 2 are left, known_ drops to 2, and a third lights the badge again.
  // If it stayed at 5, the badge would remain dark until a sixth.
  known_ = std::min(known_, toKnow_);
  SetRedPointVisible(waits.toCollect > 0 || toKnow_ > known_, waits.isDot           ? 0
                                                              : waits.toCollect > 0 ? waits.toCollect
                                                                                    : toKnow_);
}

void RedPointUI::SetRedPointVisible(bool visible, int count) {
  redCount->object->SetActive(visible);
  const std::string text = count == 0 ? "" : count < 100 ? std::to_string(count) : "99+";
  redCount->Set(text);
  // As wide as the count needs it. Most buttons have a bare dot at some time: all together they stay calm.
  const float height = Box::Of(object)->Size().y;
  constexpr float kWiden[] = {0, 0, 0.36f, 0.8f};
  Box::Of(redCount->object)
      ->SetSize(text.empty() ? Vec2(height * 0.55f) : Vec2(height * (1 + kWiden[text.size()]), height));
}

}  // namespace game
