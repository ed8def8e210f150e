// The game's one tree of news counts, and badges that a template binds to a path of it:
//   RedDotBind top-right redDotPath=HomeTabMain.Menu.Mail
#pragma once
#include "game/base/reddot/RedDotManager.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

struct RedDotManagerExt {
  RedDotManager Manager;
};

// The paths that somebody who writes a template can choose from.
struct RedDotOptions {
  static std::vector<std::string_view> RedDotPaths();  // sorted
};

// A plain dot for 1, the number from 2 on.
class RedDotBind : public View {
 public:
  std::string redDotPath;
  bool fixedDefault = false;  // never shows a number
  Part<RedPointUI> redDot;
  bool registerOnEnable = false;  // takes its path back from another whenever it is shown
  FIELDS(redDotPath, fixedDefault, redDot, registerOnEnable)

  void Awake() override { RegisterRedDot(); }
  void OnEnable() override {
    if (registerOnEnable) RegisterRedDot();
  }
  // A path has one badge: the one that was bound last.
  void RegisterRedDot();
};

}  // namespace game
