// What players have done to each other: everybody's feed, and how close two friends are.
#pragma once
#include "game/config/records/SocialConfig.h"
#include "game/rules/SocialRules.h"
#include "server/Realm.h"
#include "server/features/Items.h"

namespace server {

// Tells `to` what `from` has done. Purchases, gifts and help between friends also bring the two closer.
// A prop that had a part in it comes after the goods.
void Notify(Player& to, int from, game::SocialNotifyType type, const ItemCounts& items = {},
            Moment time = Now(), int prop = 0);

// The last heart that the two have filled; null before the first.
const game::IntimacyConfigConfData* HeartOf(Realm& realm, int one, int other);
int IntimacyOf(Realm& realm, int one, int other);

}  // namespace server
