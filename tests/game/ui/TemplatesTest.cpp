#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"

namespace game {
namespace {

// A template that names what isn't there opens nothing: the player would tap in vain.
TEST(TemplatesTest, EveryViewOfTheGameCanBeMade) {
  engine::Run run;
  for (const ViewClass& view : ViewClass::All()) {
    LogCapture log;
    if (!view.path.empty() && !run.Get<Views>().Pattern(view.name))
      ADD_FAILURE() << view.name << ": " << (log.Lines().empty() ? "" : log.Lines().front().text);
  }
}

}  // namespace
}  // namespace game
