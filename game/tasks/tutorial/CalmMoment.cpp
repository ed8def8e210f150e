/*
 * Counts up the frame time while the island is in front, no work is about to end and the caller's
 * own condition holds. One frame in which any of these fails sets the count back to zero, so short
 * calm moments never add up.
 */
#include "game/tasks/tutorial/CalmMoment.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

// What the player has paid for is about to be finished, and they wait to see it.
bool IsWorkEnding() {
  constexpr int kSoon = 15;  // seconds
  const int64_t now = DateUtil::NewDate();
  const auto endsSoon = [now](BuildState state, int64_t end) {
    // An end that has already passed doesn't count, or work nobody collects would hold the wait
    // forever. At now = 100, ends from 101 to 115 count.
    return state == BuildState::InBuilding && end > now && end <= now + kSoon;
  };
  return std::ranges::any_of(GameManager::AreaModule().ListArea(),
                             [&](const MapArea& area) { return endsSoon(area.state, area.finishTime); }) ||
         std::ranges::any_of(Run::Get<BuildDataManager>().builtConstructions, [&](const auto& entry) {
           return endsSoon(entry.second.buildState, entry.second.finishTime);
         });
}

bool IsIslandInFront() {
  const UIModule& ui = GameManager::UIModule();
  return !ui.HasDialogOpen() && !ui.HasFrameOpen();
}

}  // namespace

Task<> CalmMoment::Wait(float seconds, std::function<bool()> isFree, std::stop_token stop,
                        std::function<bool()> isUrgent) {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  // The urgent case is asked first, so it can return without waiting a frame. A moving mouse
  // prolongs the wait but doesn't reset the count.
  for (float calm = 0; !isUrgent() && (calm < seconds || pointer.IsMovingMouse(seconds));) {
    co_await NextFrame(stop);
    calm = IsIslandInFront() && !IsWorkEnding() && isFree() ? calm + Run::Get<Clock>().FrameTime() : 0;
  }
}

}  // namespace game
