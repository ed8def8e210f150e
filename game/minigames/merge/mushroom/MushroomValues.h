// What the server keeps of the mushroom game: its bed and its handbook. The game changes them here, and they
// are sent together now and then, the sweeps first: the server pays for each. A part of CollectModule.
#pragma once
#include <map>

#include "engine/core/Holds.h"
#include "engine/core/Math.h"
#include "game/minigames/hub/PlayValues.h"
#include "game/minigames/merge/mushroom/MushroomSavedData.h"
#include "game/rules/MushroomOffers.h"

namespace game {

class MushroomValues {
 public:
  std::map<int, MushroomSavedData> mushroomSavedDataDic;  // by place
  std::map<int, HandbookSavedData> handbookDic;           // by kind
  int wiltCountdown = 0;                                  // when the last one has begun
  int rewardCount = 0;                                    // harvests that were paid today
  MushroomMarks marks;                                    // and what those have brought
  bool isMushroomLoaded = false;  // the server's values are here; before that nothing is sent

  virtual ~MushroomValues() = default;

  // --- Loading ---
  // The tables are on the device: reads them, and asks for the values.
  void LoadMushroomData();
  static void SendGetMushroomDataData();
  static void SendGetMushroomRewardCount();
  // Takes all values, with which the bed goes on, or only what was paid today and bought.
  void SaveMushroomData(const PlayPairs& values);
  // Whether there is a bed at all: a new player has none.
  bool HasSavedData() const { return mushroomSavedDataDic.contains(0); }

  // --- Changes by the game ---
  void UpdateMushroomData(int slot, const MushroomSavedData& data) { mushroomSavedDataDic[slot] = data; }
  // These are sent at once.
  void UpdateMushroomData(const std::vector<MushroomSavedData>& slots);
  void UpdateHandbookData(int kind, const HandbookSavedData& data) { handbookDic[kind] = data; }
  // Returns its gold.
  int AddSweep(const std::vector<MushroomPath::Step>& path);
  void SendUpdateRewardCount() { ++rewardCount; }
  void UpdateWiltCountdown();
  // Everything is grown, and picking it is paid; or the player has never been there, where the first ones
  // wait.
  static bool HasMushroomReward();
  // What that much gold is worth to the player, which is all that they see of it.
  static int CoinsOf(int gold);
  // Sends all that there is.
  void SyncMushroomData();
  // The player leaves with that much gold. It is shown as coins as soon as the server has paid them.
  void PayOut(int gold);
  // The server has taken what was sent.
  void ShowPayment();
  // The server has refused what was sent. Its values come back, since it would refuse whatever builds on
  // ours. If there were harvests, the player is told that the mushrooms are there again.
  void RollBackMushrooms(const ws::PlayDataActionReq& refused);

  // --- How rarities look; above the highest, that one counts ---
  static engine::Color GetNameColorByRarity(int rarity);
  static engine::Color GetShadowColorByRarity(int rarity);
  static engine::Color GetSBgColorByRarity(int rarity) { return GetShadowColorByRarity(rarity); }
  static std::string GetBgPathByRarity(int rarity);

 protected:
  virtual void Send(const std::vector<DataAction>& changes);

 private:
  void InitMushroomDataByConf();
  // The server knows nothing of what was picked: those mushrooms are there again, and nobody pays for them.
  void DropHarvests();

  std::vector<MushroomSweep> sweeps_;  // that the server hasn't been told
  int lastSweep_ = 0;                  // its number
  int gold_ = 0;                       // to be shown
  engine::Hold payment_;               // until then, the purse doesn't count it
};

}  // namespace game
