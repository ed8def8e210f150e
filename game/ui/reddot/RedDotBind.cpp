/*
 * Lists the paths a template may name and ties a RedDotBind to the one it names. The manager gets
 * a node whose UpdateUI wraps each new count in a function, and the RedPointUI polls that function
 * until the next count replaces it.
 */
#include "game/ui/reddot/RedDotBind.h"

#include "engine/core/Run.h"
#include "game/base/reddot/RedDotNodeUI.h"
#include "game/ui/reddot/RedDotConst.h"

namespace game {

VIEW(RedDotBind, View)

std::vector<std::string_view> RedDotOptions::RedDotPaths() {
  std::vector<std::string_view> paths;
  // Walks through the gaps in the numbering too: 18 to 99, for example, yield empty paths and are
  // skipped.
  for (int type = 0; type <= int(RedDotType::HomeCard); ++type)
    if (const std::string_view path = RedDotConst::GetPath(RedDotType(type)); !path.empty())
      paths.push_back(path);
  std::ranges::sort(paths);
  return paths;
}

void RedDotBind::RegisterRedDot() {
  struct Badge : RedDotNodeUI {
    explicit Badge(RedDotBind* bind) : bind(bind) {}
    void UpdateUI(int count) override {
      if (bind)
        bind->redDot->Follow([count, isDot = count == 1 || bind->fixedDefault] {
          return Waiting{.toCollect = count, .isDot = isDot};
        });
    }
    Ref<RedDotBind> bind;
  };
  if (!redDotPath.empty())
    Run::Get<RedDotManagerExt>().Manager.SetRedDotNodeCallback(redDotPath, nullptr,
                                                               std::make_shared<Badge>(this));
}

}  // namespace game
