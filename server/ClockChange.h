// A machine's clock may be far ahead for a while: somebody sets it so to make crops ripen, or mistypes the
// year. Once it is put right, all that the server has stored moves back with it: what is under way takes as
// long as it still had to, and what has happened lies in the past.
//
// No feature has to do anything for that: it stores its moments as a Moment, or in a message whose schema
// says so. Days and seasons are better stored as a moment in them, too: their numbers stay as they are. What
// the mini-games write is theirs, and they take a moment that lies ahead for the present.
#pragma once
#include "server/Realm.h"

namespace server {

// To be called now and then, between two requests. When the clock was set back, all who are connected have to
// come back and learn the new time.
void FollowClock(Realm& realm);

}  // namespace server
