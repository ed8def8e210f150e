// Which features and dialogs are open for this player now.
#pragma once
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

#include "game/map/store/BuildRedPoint.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/UnlockModuleType.h"
#include "game/shell/BaseModule.h"

namespace game {

// For the player.
bool IsOpen(UnlockModuleType feature);

class UnlockControlModule : public BaseModule {
 public:
  UnlockControlModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // The server's table. A feature that isn't there is closed.
  void InitModuleConfig(const Repeated<ws::ModuleConfig>& list);
  // For the player, or for somebody of that level.
  bool IfModuleUnlocked(UnlockModuleType type) const;
  bool IfModuleUnlocked(UnlockModuleType type, int level) const;
  // The level that opens it; INT32_MAX when none does.
  int UnlockLevel(UnlockModuleType type) const;

  // When it may not open, a notice tells the player why.
  bool IfModuleDialogUnlock(std::string_view dialog) const;

  // Of the kinds of personal leagues.
  bool IsCanShow(int leagueMatchType) const;
  int LeagueUnlockLevel(int leagueMatchType) const;  // 0 for a kind that there isn't

  BuildRedPoint buildRedPoint;

 private:
  struct Gate {
    bool isLocked;  // for everybody
    int level;
  };
  std::unordered_map<UnlockModuleType, Gate> modules_;
  struct Refusal {
    std::string log;
    std::string_view toast;  // a text key
  };
  std::map<std::string, Refusal, std::less<>> closedDialogs_;
};

}  // namespace game
