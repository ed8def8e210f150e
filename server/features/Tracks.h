// Tracks of progress with rewards on the way, as the game's ProgDataModule knows them. A feature adds its own
// in its FEATURE; pushing, claiming and beginning anew are done here.
//
//   AddTrack(game, {.key = "planeTask", .cycle = kDays, .stages = stages, .counts = {Verb::FilledCrate}});
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/config/records/ActivityConfig.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/Service.h"
#include "server/features/Gates.h"

namespace server {

// How far those are who fill a track together, the level that its stages are set for, and how far they were
// when the player came: the player's stages begin there.
struct CommonProgress {
  int progress = 0, level = 0, start = 0;
};

struct Track {
  std::string key;  // as the game's ProgKey spells it. Stored.
  Cycle cycle;      // each period begins at 0; what was reached in the one before, and not claimed, is sent
  std::vector<game::DragonGiftRewardConfig> stages;  // by rising progress
  Deed counts;                                       // moves it on; without one only AdvanceTrack does
  int id = 1;                                        // of its row in the game's configuration
  bool isChain = false;  // its stages are 1, 2, 3…: the first waits at once, and each claim opens the next
  bool isInMinutes = false;  // of the player's work, as rewards are told in sheets: game/rules/Worth.h
  // Of several players in that period. AdvanceTrack only notes who of them has taken part: what they haven't
  // claimed by its end is sent to them.
  std::function<CommonProgress(Player&, int period)> common = nullptr;
  std::optional<Gate> gate = std::nullopt;         // nothing can be claimed before that level
  std::function<void(Player&)> changed = nullptr;  // called after each step and each claim
};
void AddTrack(Service& game, Track track);

// In the present period. All throw for a key that wasn't added.
int TrackProgress(Player& player, const std::string& key);
bool HasStageWaiting(Player& player, const std::string& key);  // a reward can be claimed
// Whether the last so many points have filled a stage.
bool HasFilledStage(Player& player, const std::string& key, int lastPoints);
void AdvanceTrack(Player& player, const std::string& key, int amount);
// The same in that period. When it has just ended, this still counts: what it has brought is sent a little
// later.
void AdvanceTrack(Player& player, const std::string& key, int amount, int period);
// Sends what the player has reached there and not claimed, before they leave those who fill it with them.
void SendReached(Player& player, const std::string& key);
// Tells the player how the track stands, when others have moved it on.
void TellTrack(Player& player, const std::string& key);

}  // namespace server
