// How many of each kind of mushroom were collected. The hub keeps the entries.
#pragma once
#include "game/minigames/merge/mushroom/MushRoomConfDataManager.h"
#include "game/minigames/merge/mushroom/MushroomSavedData.h"
#include "game/shell/PerSignIn.h"

namespace game {

class MushroomValues;

// The first of its kind was collected.
struct UnlockNewMushroom {
  int kind;
};

class HandbookModel : public PerSignIn {
 public:
  void Init(MushroomValues& hub) { hub_ = &hub; }

  bool CheckHasCollectedByMushroomId(int kind) const { return Find(kind); }
  int GetCollectNumByMushroomId(int kind) const;
  // To be collected until that kind is found; 0 or less when it may come.
  int GetMissingNum(const UnlockConf& kind) const;
  // The kind that takes the fewest more of what the player has found already. Null when all may come.
  const UnlockConf* GetNextKind() const;
  // Nobody has looked at the entry yet.
  bool GetMushroomIsNew(int kind) const;
  bool CheckHasNewMushroom() const;
  void SetAllMushroomNotNew();

  void OnCollectMushroom(int kind);

 private:
  const HandbookSavedData* Find(int kind) const;

  MushroomValues* hub_ = nullptr;  // lives as long
};

}  // namespace game
