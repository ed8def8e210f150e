// Looking at other players' islands, and liking them.
#pragma once
#include <set>

#include "game/protocol/Game.h"
#include "server/Realm.h"
#include "server/Service.h"

namespace server {

// Lets a feature add what visitors see of it. Called in its FEATURE.
using ShowToVisitor = void (*)(Player& host, Player& visitor, ws::GetFriendAssetResp& island);
void OnVisit(Service& game, ShowToVisitor show);

// The same for their profile page: medals, the league.
using ShowOnProfile = void (*)(Player& owner, Player& visitor, ws::VisitUserSelfInfoResp& page);
void OnProfile(Service& game, ShowOnProfile show);

// The host hears of a guest once a day, and of a friend each time. Whether it is the guest's first visit on
// that day.
bool SignGuestBook(Player& host, int guest, Moment time);

// Whose island the player visits at the moment; null at home.
Player* HostOf(Player& guest);
// The guests who are there now, and the host unless they are somewhere else.
std::set<int> PeopleThere(Player& host);
// Tells the host and all who visit them now.
void PushToIsland(Player& host, std::string_view event, const google::protobuf::MessageLite& message);

// Doesn't make a neighbour move in.
int LikesOf(Realm& realm, int id);
// In the league. Guests who were made for the purpose bring few.
int LikesThatScore(Player& player);

}  // namespace server
