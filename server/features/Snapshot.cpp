/*
 * Builds the player's whole state by letting the functions registered in Hooks::snapshot add to
 * one reply.
 */
#include "server/features/Snapshot.h"

#include "game/protocol/game/session.pb.h"
#include "server/Hooks.h"

namespace server {

ws::GetUserAssetResp TakeSnapshot(Player& player) {
  ws::GetUserAssetResp state;
  // They run in the order of that list and share one message, so a later function sees what the
  // earlier ones have written.
  for (auto* add : player.realm.Shared<Hooks>().snapshot) add(player, state);
  return state;
}

}  // namespace server
