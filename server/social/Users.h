// Players as the social socket shows them, and how they are told things there. Nothing here makes a neighbour
// move in, so everything goes by ids.
#pragma once
#include "game/protocol/Social.h"
#include "game/rules/ChatConst.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/Directory.h"

namespace server {

namespace sdk = ::social_sdk_ws;

// Refuses when there is nobody with that id.
sdk::UserInfo UserOf(Realm& realm, int id);
// The id in a request. Refuses one that is nobody's.
int ReadPlayerId(Realm& realm, std::string_view id);

// Both do nothing when the player isn't connected.
void Tell(Realm& realm, int id, std::string_view event, const google::protobuf::MessageLite& message);
void Notify(Realm& realm, int id, std::string_view event, int type,
            const google::protobuf::MessageLite& detail);
std::vector<int> Connected(Realm& realm);
// The player has called for help, or needs none any more: friends who play look anew.
void TellFriendsOfChange(Player& player);
// From now on `id` is told whether `other` is online.
void Introduce(Realm& realm, int id, int other);

// The player may wear that worker's face from now on.
void UnlockFace(Player& player, int face);

// Refuses with ParamError, or that code.
inline void Require(bool holds, const char* otherwise, int code = game::NetWorkErrorCode::ParamError) {
  if (!holds) throw Refusal{code, otherwise};
}
// Refuses a text with too few or too many characters, or with one that can't be seen. Ends of lines may be
// allowed.
void RequireText(std::string_view text, int least, int most, bool mayHaveLines = false);
// And one that is made of what names are made of.
void RequireName(std::string_view name, int least, int most);

}  // namespace server
