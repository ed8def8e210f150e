/*
 * Writes the age of a stored moment into the label, anew with each Update(); before Since() it
 * leaves the text alone.
 */
#include "game/social/feed/AgeText.h"

#include "engine/ui/View.h"
#include "game/social/SocialViews.h"

namespace game {

WIDGET(AgeText)

void AgeText::Since(int64_t time) {
  time_ = time;
  Update();
}

void AgeText::Update() {
  if (time_) Set(TimeSince(*time_));
}

}  // namespace game
