// Builds another player's island, to be looked at. The registry of the player's own knows nothing of it.
#pragma once
#include <map>
#include <memory>

#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "game/protocol/GameFwd.h"

namespace game {

using PlotsByUid = std::map<int64_t, Ref<Object>>;

struct VisitedIsland {
  // The host's id for a building there, which doesn't carry it itself. 0 when it is none.
  static int64_t IdOf(const Object& building);
  // Has the models of its buildings built while the clouds close, those round that place first.
  static void BuildAhead(const ws::GetFriendAssetResp& island, Vec3 middle);
  // Below `root`, behind the clouds. To tear it down, stop the task and destroy the root.
  static Task<> StartInitFriendAssetOnScene(std::shared_ptr<const ws::GetFriendAssetResp> island,
                                            Ref<Object> root, std::stop_token stop);
  // The host has gone on playing: builds anew what has changed since, and leaves all else alone. While the
  // island is still being built, only its fields change.
  static Task<> Follow(std::shared_ptr<const ws::GetFriendAssetResp> island, Ref<Object> root,
                       std::stop_token stop);
};

}  // namespace game
