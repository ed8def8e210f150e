// What all windows about other players need.
#pragma once
#include "engine/core/Phrase.h"
#include "game/protocol/GameFwd.h"

namespace game {

struct LocalUser;

std::string FaceOf(const ws::UserInfo& user);
std::string FaceOf(const LocalUser& user);
// 0 for what is no id.
int UserNumber(std::string_view userId);
// "2 h ago", for Unix seconds.
Phrase TimeSince(int64_t time);
// Where rewards fly from.
Vec2 ScreenMiddle();

}  // namespace game
