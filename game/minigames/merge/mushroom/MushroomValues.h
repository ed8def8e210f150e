// What the server keeps of the mushroom game: its bed and its handbook. The game changes them here, and they
// are sent together now and then. A part of CollectModule.
#pragma once
#include <map>

#include "engine/core/Math.h"
#include "game/minigames/hub/PlayValues.h"
#include "game/minigames/merge/mushroom/MushroomSavedData.h"

namespace game {

class MushroomValues {
 public:
  std::map<int, MushroomSavedData> mushroomSavedDataDic;  // by place
  std::map<int, HandbookSavedData> handbookDic;           // by kind
  int wiltCountdown = 0, rewardCount = 0;
  bool isMushroomLoaded = false;  // the server's values are here; before that nothing is sent

  // --- Loading ---
  // The tables are here: asks for the values and readies the game.
  void LoadMushroomData();
  static void SendGetMushroomDataData();
  static void SendGetMushroomRewardCount();
  // A reply changes only what it names. One that has more than the count of rewards begins the game's objects
  // anew.
  void SaveMushroomData(const PlayPairs& values);
  void InitMushroomDataByConf();
  void SetMushRoomData();

  // --- Changes by the game ---
  void UpdateMushroomData(int slot, const MushroomSavedData& data) { mushroomSavedDataDic[slot] = data; }
  // These are sent at once.
  void UpdateMushroomData(const std::vector<MushroomSavedData>& slots);
  void UpdateHandbookData(int kind, const HandbookSavedData& data);
  void SendUpdateRewardCount() { ++rewardCount; }
  void UpdateWiltCountdown();
  // Mushrooms wait to be picked, and none is growing.
  bool HasMushroomReward() const { return false; }  // Pending
  // Sends all that there is.
  void SyncMushroomData();

  // --- How rarities look; above the highest, that one counts ---
  static engine::Color GetNameColorByRarity(int rarity);
  static engine::Color GetShadowColorByRarity(int rarity);
  static engine::Color GetSBgColorByRarity(int rarity) { return GetShadowColorByRarity(rarity); }
  static std::string GetBgPathByRarity(int rarity);

 private:
  struct MushroomSendReq {
    std::string key, value;
  };
  std::vector<MushroomSendReq> mushroomSendReqs_;  // of the handbook
};

}  // namespace game
