// What greets the player: the daily sign-in, what the workers have earned meanwhile, the daily gift. One
// comes at the start. The others wait as all news do, see CacheDialog::isNews.
#pragma once
#include <functional>
#include <map>

#include "game/shell/BaseModule.h"
#include "game/ui/UIModule.h"

namespace game {

// A feature's turn. True: it has shown something, and the others wait. False: the next may try.
using ILandingShowDialog = std::function<bool()>;

// The player has come home.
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
  // While something is open, the greeting waits until the player is idle.
  static void SendLandingDialogCloseEvent();

 private:
  struct FirstLandingShowDialogInfo {
    ILandingShowDialog show;
    int unlockLevel;
  };
  void AddCalendar();
  void Greet();
  void ShowNext();
  static CacheDialog Next();
  static bool IsDue(const std::pair<const int, FirstLandingShowDialogInfo>& entry);

  std::map<int, FirstLandingShowDialogInfo> queue_;  // who still waits for their turn
};

}  // namespace game
