#include "server/features/Snapshot.h"

#include "game/protocol/game/session.pb.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "server/features/Unlocks.h"

namespace server {

ws::GetUserAssetResp TakeSnapshot(Player& player) {
  ws::GetUserAssetResp state;
  // Each feature adds what it keeps.
  for (auto* add : {AddItems, AddIsland, AddUnlocks, AddProduction}) add(player, state);
  return state;
}

}  // namespace server
