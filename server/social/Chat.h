// Conversations of two players and of groups. The world keeps the messages of each, numbered from 1, and each
// player has a seat in it: what they have read, pinned, muted and deleted.
#pragma once
#include "server/neighbours/Neighbour.h"
#include "server/social/Groups.h"

namespace server {

// These check no right. `content` is a text, or the bytes of the message that the type says.
void PostToUser(Realm& realm, int from, int to, const std::string& content, int type = sdk::Text);
void PostToGroup(Realm& realm, int from, const Group& group, const std::string& content,
                 int type = sdk::Text);
// When the message with that id was sent. 0 without any.
Moment TimeOfPost(Realm& realm, const std::string& id);
// "You are friends now", for both.
void NoteFriendship(Realm& realm, int accepter, int asker);
// One of the neighbour's lines, to that player alone. Only friends hear them.
void Speak(const Neighbour& neighbour, Occasion occasion, Player& listener);

// For a new member. What was said in the group until now stays among those who were in it, but for requests
// that are still open; everybody may read what was said to the world.
void TakeSeat(Realm& realm, int id, const Group& group);
// As the game keeps them.
sdk::ConversationBootSyncResp ConversationsOf(Player& player);
void TellConversations(Player& player);

// Until then the player may not write to the world: player.Edit<ChatBan>().until = …
struct ChatBan {
  Moment until = 0;
  FIELDS(until)
};

}  // namespace server
