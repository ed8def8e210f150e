// Who is whose friend. Whoever ends a friendship leaves the other's list too, so that either may ask again.
// Nothing here makes a neighbour move in.
#pragma once
#include <vector>

#include "server/Realm.h"

namespace server {

// The neighbour whom everybody has for a friend from the start, and keeps. settings.json names her too.
constexpr int kSystemFriend = 90'001;

// The system friend first, then in the order in which they became friends.
std::vector<int> FriendsOf(Realm& realm, int id);
bool HasFriend(Realm& realm, int id, int other);
// Each is on the other's list.
bool AreFriends(Realm& realm, int one, int other);
// 0 when nobody knows any more.
int64_t FriendsSince(Realm& realm, int one, int other);
// `from` waits for an answer of `to`.
bool HasAskedForFriendship(Realm& realm, int from, int to);

// As the requests do, with their refusals. A neighbour who is asked accepts after a moment.
void AskForFriendship(Realm& realm, int from, int to);
// Without asking.
void Befriend(Realm& realm, int one, int other);

// Seconds for which neighbours leave it to the player's friends what they ask for or offer: none while no
// friend who really plays is there.
int64_t HeadStartOfFriends(Player& player);

// Both whole lists, on entering.
void TellFriends(Player& player);

}  // namespace server
