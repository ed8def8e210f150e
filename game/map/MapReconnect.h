// Brings the island that is on the screen up to date with the player's state, as the server knows it after a
// lost connection or a refused request. What both sides agree on stays as it is.
#pragma once
#include <map>

#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"

namespace game {

class MapReconnect {
 public:
  void Reconnect(const ws::GetUserAssetResp& state);
  // Only the crops.
  void PlantUpdate(const Repeated<ws::UserProductInfo>& productList);

 private:
  void Merge(const ws::GetUserAssetResp& state);
  void UpdateConstructions(const ws::GetUserAssetResp& state);
  void RemoveLocalConstructions(const std::map<Uid, BuiltConstructionData>& units);
};

}  // namespace game
