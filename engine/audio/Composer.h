// Makes up the sounds that have no file. Composer.cpp lists for each clip what it sounds like and how loud;
// the music is written in assets/music, see Tune.h. `./play --sounds` measures them all.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/Score.h"

namespace engine {

struct ComposedSound {
  std::string_view kind;  // clips of one kind sound the same
  Score score;
};

// A clip is named without folder and ending. One that isn't listed gets a friendly chime.
ComposedSound Compose(std::string_view clip);

// All that are listed.
std::vector<std::string_view> ComposedClips();

// A table for those who can't listen: each sound's length, peak, and loudness beside the wanted one.
std::string ListSounds();

}  // namespace engine
