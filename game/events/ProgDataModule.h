// Tracks of progress with rewards on the way. The server sends them whole; what is changed here ahead of it
// lasts until its next word. ProgRewardPanel shows one.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"
#include "game/shell/Modules.h"

namespace game {

struct DragonGiftDetail;

// Their names are the tracks' keys.
enum class ProgKey { dragon, islandtask, planeTask, energyConsume, themeCard, guildLeague, deliverLeague };
enum class ProgState { UnClaimable, Claimable, Claimed };

struct ProgDataItem {
  struct Stage {
    int prog = 0;  // its threshold, by which it is known
    std::vector<ItemConf> rewards;
  };

  int sid = 0;                      // of its period
  std::map<int, ProgState> status;  // by threshold
  int prog = 0;                     // how far the player has come
  int64_t endTime = 0;
  int id = 0;  // of its row in the configuration
  std::vector<Stage> stageInfo;

  ProgState StateOf(int threshold) const {
    return status.contains(threshold) ? status.at(threshold) : ProgState::UnClaimable;
  }
  // The lowest threshold in that state, and the highest of all; 0 when there is none.
  int Lowest(ProgState state) const;
  int Goal() const;
  // How much of a bar is full, from 0 to 1, on which each stage has the same length.
  float Fill() const;
};

// The server has sent tracks. Published on the event bus.
struct GameUserProgChange {};

class ProgDataModule : public BaseModule {
 public:
  // A track's key, from its kind or as a text.
  struct Key : std::string {
    Key(ProgKey kind);
    Key(std::string text) : std::string(std::move(text)) {}
  };

  ProgDataModule() : BaseModule(ModuleType::Common) {}

  // Tracks that it doesn't name stay as they are.
  void GetGameUserProg(const ws::GameUserProg& message);
  // After the server's word and after each claim.
  Signal<> OnProgChange;

  // An empty one when the server hasn't sent it.
  const ProgDataItem& GetProgDataItem(const Key& key) const;
  // Null when the configuration has no row for it.
  const DragonGiftDetail* GetDragonGiftDetail(ProgKey kind) const;
  // Adds to the track without raising OnProgChange.
  void AddProg(ProgKey kind, int amount);

  // --- Claims ---

  // The first threshold whose reward waits, or 0.
  int GetCanRewardIndex(ProgKey kind) const { return GetProgDataItem(kind).Lowest(ProgState::Claimable); }
  // The first threshold whose reward waits, or else the next to be reached.
  int CanGetIndex(ProgKey kind) const;
  bool IsCanGet(ProgKey kind, int threshold) const { return threshold == CanGetIndex(kind); }
  void SendProgClaimReq(int threshold, int sid, const Key& key);
  // Marks a reward as claimed ahead of the server's answer, if the track is still of that period.
  void SetProgClaim(int threshold, int sid, const Key& key);

  // --- The seasons of the expedition's cards, each with a track of its own ---

  const ProgDataItem& GetProgDataItemBySeasonId(int season) const { return GetProgDataItem(KeyOf(season)); }
  int GetIslandCardSeasonSlider(int season) const { return GetProgDataItemBySeasonId(season).prog; }
  int GetIslandCardSeasonMaxSlider(int season) const { return GetProgDataItemBySeasonId(season).Goal(); }
  ProgState GetIslandCardSeasonProgState(int season, int threshold) const {
    return GetProgDataItemBySeasonId(season).StateOf(threshold);
  }
  void SendIslandProgClaimReq(int season, int threshold);

 private:
  static Key KeyOf(int season);
  // Adds the thresholds that only the configuration has.
  void InitProgDataItems(ProgKey kind);

  std::map<std::string, ProgDataItem> progDataItems_;
};

inline ProgDataModule& ProgressTracks() { return Modules::ProgDataModule(); }

}  // namespace game
