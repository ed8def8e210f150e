// Whether a player's level has opened a feature of features.csv. A sheet may move a feature to a later level:
// that is for those who come then, and takes it from nobody who has been told of an earlier one.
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

int UnlockLevel(Player& player, Gate gate);
// Tells the player's game of all levels, and stands by them from then on.
void TellUnlockLevels(Player& player, ws::GetGameConfigResp& config);

inline bool HasPassed(Player& player, Gate gate) {
  return CountItem(player, game::kLevelKey) >= UnlockLevel(player, gate);
}

inline void RequirePassed(Player& player, Gate gate) {
  if (!HasPassed(player, gate)) throw Refusal{game::NetWorkErrorCode::ErrUnlock, "the level is too low"};
}

// Called for each request: refuses those of a feature that the player's level hasn't opened. See Gates.cpp.
void RequireOpen(Player& player, std::string_view event);

}  // namespace server
