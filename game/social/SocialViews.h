// What all windows about other players need.
#pragma once
#include "engine/core/Phrase.h"
#include "game/protocol/GameFwd.h"

namespace game {

struct LocalUser;

// The picture and the name of somebody whom a message is from or about. Friends and members of the clan have
// those that they have by now, however old the message is.
std::string FaceOf(const ws::UserInfo& user);
// The figure with that face.
std::string FigureOf(const ws::UserInfo& user);
std::string NicknameOf(const ws::UserInfo& user);
std::string FaceOf(const LocalUser& user);
// 0 for what is no id.
int UserNumber(std::string_view userId);
// "2 h ago", for Unix seconds.
Phrase TimeSince(int64_t time);
// Where rewards fly from.
Vec2 ScreenMiddle();

}  // namespace game
