// How often players may reach others: a pace for each kind of request. Every event that a Service answers has
// it by itself. What asking takes of the server is another matter: see server/Turns.h.
#pragma once
#include <string>

#include "server/Realm.h"

namespace server {

// A request that is being answered. Refuses players who ask for that event too early or too often; and until
// its end, whatever is told to another person refuses those who have been heard too often.
class Asking {
 public:
  Asking(Player& player, const std::string& event);
  ~Asking();
  Asking(const Asking&) = delete;

 private:
  Realm& realm_;
};

// For whatever reaches one person who hasn't asked for it, such as a post on their board or an invitation:
// players can't keep anybody out. Refuses when `from` has turned to `to` too often lately, and beginners, who
// may be guests made for the purpose.
void Approach(Realm& realm, int from, int to);

// `to` gets to know of something that `from` did at that time. A neighbour was there then, whatever their
// hours; for anybody else nothing happens.
void NotePresence(Realm& realm, int from, int to, Moment time);
// When that neighbour was last noted; 0 for not within a day.
Moment LastNotedPresence(Realm& realm, int neighbour);

}  // namespace server
