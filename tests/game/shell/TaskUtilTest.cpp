/*
 * Wraps three tasks in HandleErrors and ends them differently within one frame: by success, by an
 * exception and by cancellation. An exception is logged and the wrapped task then counts as done
 * without failure, so whoever awaits it can go on. A cancellation is logged too but still leaves
 * the task failed.
 */
#include "game/shell/TaskUtil.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace game {
namespace {

Task<int> Walk(bool falls, std::stop_token stop) {
  co_await NextFrame(stop);
  if (falls) throw std::runtime_error("a stone in the way");
  co_return 7;
}

TEST(TaskUtilTest, AFailedStepIsLoggedAndTheRestGoesOn) {
  engine::Run run;
  LogCapture log;
  std::stop_source stop;
  Task<int> well = TaskUtil::HandleErrors(Walk(false, {}));
  Task<int> failing = TaskUtil::HandleErrors(Walk(true, {}));
  Task<int> cancelled = TaskUtil::HandleErrors(Walk(false, stop.get_token()));
  stop.request_stop();
  run.Get<Clock>().Step(0.02);
  run.Get<Scheduler>().Step();
  EXPECT_TRUE(well.Done() && !well.Failed());
  EXPECT_TRUE(failing.Done() && !failing.Failed());
  EXPECT_TRUE(cancelled.Failed());
  EXPECT_TRUE(log.Has("-----------任务已经被取消 (in "));
  EXPECT_TRUE(log.Has("-----------抛出错误 a stone in the way (in "));
  // One line each for the error and the cancellation; the task that went well adds none.
  EXPECT_EQ(log.Lines().size(), 2u);
}

}  // namespace
}  // namespace game
