#include "game/tasks/tutorial/AfterWindow.h"

#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/AreaModule.h"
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
    return state == BuildState::InBuilding && end > now && end <= now + kSoon;
  };
  return std::ranges::any_of(GameManager::AreaModule().ListArea(),
                             [&](const MapArea& area) { return endsSoon(area.state, area.finishTime); }) ||
         std::ranges::any_of(Run::Get<BuildDataManager>().builtConstructions, [&](const auto& entry) {
           return endsSoon(entry.second.buildState, entry.second.finishTime);
         });
}

}  // namespace

Task<bool> AfterWindow::Wait(std::stop_token stop) {
  co_await NextFrame(stop);  // the lesson may begin while the window is closing
  const UIModule& ui = GameManager::UIModule();
  co_await WaitUntil([&ui] { return ui.IsIslandInFront(); }, stop);
  const bool hasClosed = ui.HasJustClosed();
  co_await Delay(1.5 * UIModule::AnimTime / 1000, stop);  // until it lies over nothing any more
  co_return ui.IsIslandInFront() && hasClosed && !IsWorkEnding();
}

}  // namespace game
