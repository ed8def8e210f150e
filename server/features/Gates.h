// Whether a player's level has opened a feature of features.csv.
#pragma once
#include "game/config/records/ConfigRows.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/UnlockModuleType.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Items.h"

namespace server {

using Gate = game::UnlockModuleType;

// The game takes a feature without a row for closed, too.
inline int UnlockLevel(Gate gate) {
  const Feature* feature = game::FindRow(Data().features, &Feature::module, int(gate));
  return feature ? feature->level : INT32_MAX;
}

inline bool HasPassed(Player& player, Gate gate) {
  return CountItem(player, game::kLevelKey) >= UnlockLevel(gate);
}

inline void RequirePassed(Player& player, Gate gate) {
  if (!HasPassed(player, gate)) throw Refusal{game::NetWorkErrorCode::ErrUnlock, "the level is too low"};
}

// Called for each request: refuses those of a feature that the player's level hasn't opened. See Gates.cpp.
void RequireOpen(Player& player, std::string_view event);

}  // namespace server
