// Leads the player to where something can be had.
#pragma once
#include <vector>

#include "game/config/records/ItemConf.h"

namespace game {

struct ItemJumps {
  // Closes what is open and goes there: to a building that makes the item, the harbor, the fishing spot, …
  static void JumpToTar(int itemId);
  // For who lacks that many. What waits in the temporary store is taken out there, over all that is open: the
  // player comes back to where it was missing.
  static void JumpToTar(ItemConf lacking);
  // The same for what the player can do first to get all of them.
  static void GetItemJump(const std::vector<ItemConf>& items);
  // What can be done first to get all of them: to collect what is ready, else to begin what can be begun, be
  // it an ingredient. What is on its way comes by itself.
  struct Step {
    int itemId;
    bool isNow;  // it can be done; else there is only something to wait for
  };
  static Step FirstStep(const std::vector<ItemConf>& missing);
  // The building to go to for an item; the item itself when none makes it.
  static int GetItemInfoUID(int itemId);
  // The text key for the button that goes there; "" for items that have none.
  static std::string_view JumpLabel(int itemId);
  // The same for the one of several to which GetItemJump leads.
  static std::string_view JumpLabel(const std::vector<ItemConf>& items);
};

}  // namespace game
