// Makes up the sounds that have no file, by the words in their names: "coinAppear" rings, "cow_sound" moos,
// and whatever holds "music" or "bgm" is a calm piece of its own.
#pragma once
#include <string_view>

#include "engine/audio/Score.h"

namespace engine {

Score Compose(std::string_view name);
// Loops. Each name has its own key, chords and tune.
Score ComposeMusic(std::string_view name);

// Of a note on the piano; 69 is the A of 440 Hz.
float PitchOf(int key);

}  // namespace engine
