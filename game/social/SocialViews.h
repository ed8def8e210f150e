// What all windows about other players need.
#pragma once
#include "engine/core/Phrase.h"

namespace game {

// The picture of that avatar.
std::string FaceOf(int faceURL);
// 0 for what is no id.
int UserNumber(std::string_view userId);
// "2 h ago", for Unix seconds.
Phrase TimeSince(int64_t time);
// Where rewards fly from.
Vec2 ScreenMiddle();

}  // namespace game
