// Nets and dogs that guard plots against other players' raccoons.
#pragma once
#include "game/protocol/Game.h"
#include "server/Realm.h"

namespace server {

using MountMessages = google::protobuf::Map<int64_t, ws::UnitMount>;  // by plots

// Puts one from the player's stock onto that plot of theirs. Refuses when something guards it already.
void MountProp(Player& player, int64_t plot, int prop, MountMessages& told);
// One of the plot's defences is used up. Returns the prop's item, or 0 when nothing guards the plot.
int TriggerProp(Player& owner, int64_t plot);

}  // namespace server
