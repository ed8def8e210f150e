// The row of dialogs that greet the player after the start, one at a time: what the workers have earned
// meanwhile, the daily sign-in, the daily gift.
#pragma once
#include <functional>
#include <map>

#include "engine/core/Task.h"
#include "game/shell/BaseModule.h"

namespace game {

// A feature's turn. True: it has shown something, and the others wait. False: the next may try.
using ILandingShowDialog = std::function<bool()>;

// The screen is free for the next greeting.
struct LandingDialogCloseEvent {
  int Index = 0;
};

class LandingShowDialogModule : public BaseModule {
 public:
  LandingShowDialogModule() : BaseModule(ModuleType::Common) {}

  void Init() override;
  // Each has one turn in a sign-in, the lowest key first, once the player has that level.
  void RegisterFirstLandingShowDialog(ILandingShowDialog show, int key, int unlockLevel);
  // A new day has begun. Unless the calendar of gifts still waits for its turn in this sign-in, it has
  // another one, once the player is idle.
  void OfferCalendar();
  // A greeting calls it from its `onCloseAction`. While something else is open, or a lesson runs, the next
  // one waits for its end.
  static void SendLandingDialogCloseEvent();

 private:
  struct FirstLandingShowDialogInfo {
    ILandingShowDialog show;
    int unlockLevel;
  };
  void AddCalendar();
  void ShowNext();
  // What the last greeting gave lands before the next one comes.
  Task<> ShowOnceLanded(std::stop_token stop);
  static bool IsDue(const std::pair<const int, FirstLandingShowDialogInfo>& entry);
  static void GoOnWhenIdle();

  std::map<int, FirstLandingShowDialogInfo> queue_;  // who still waits for their turn
};

}  // namespace game
