// Tracks of progress with rewards on the way.
#pragma once
#include <map>

#include "engine/core/Signal.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class ProgKey { dragon, islandtask, planeTask, energyConsume, themeCard, guildLeague, deliverLeague };
enum class ProgState { UnClaimable, Claimable, Claimed };

struct ProgDataItem {
  int sid = 0;                      // of its period
  std::map<int, ProgState> status;  // by the progress that a reward takes
  int prog = 0;                     // how far the player has come

  ProgState StateOf(int prog) const {
    return status.contains(prog) ? status.at(prog) : ProgState::UnClaimable;
  }
};

// Pending: it keeps tracks, but neither hears nor tells the server of them.
class ProgDataModule : public BaseModule {
 public:
  ProgDataModule() : BaseModule(ModuleType::Common) {}

  void GetGameUserProg(const ws::GameUserProg& message) {}
  ProgDataItem& GetProgDataItem(ProgKey key) { return tracks_[key]; }
  void SendProgClaimReq(int prog, int sid, ProgKey key) {}
  // Ahead of the server's answer.
  void SetProgClaim(int prog, int sid, ProgKey key) {
    if (ProgDataItem& track = tracks_[key]; track.sid == sid) track.status[prog] = ProgState::Claimed;
    OnProgChange.Raise();
  }
  Signal<> OnProgChange;

 private:
  std::map<ProgKey, ProgDataItem> tracks_;
};

}  // namespace game
