// A piece of music as written notes, in a text file that needs no programmer: assets/music/NAME.tune
//
//   speed: 84                           beats a minute
//   beats: 4                            of a bar
//
//   players: flute, harp in quarters    from here on
//   G:    G5 3  A5 1  B5 4              a bar: the chord, then the tune's notes with their lengths in eighths
//   D/F#: A5 3  -  1  D5 4              D major over an F sharp; "-" is a rest
//   Em:                                 the tune rests for the whole bar
//
//   players: flute, marimba, strings in chords
//   bars: 1-2                           the same bars again, for the players of now
//
// The players are harp, marimba, bells, flute, strings and horn. A player without further words has the tune.
// "In quarters" and "in eighths" means broken chords, "off the beat" oom-pah, and "in chords" long ones. A
// chord may be minor (Em) and have a seventh (D7, Em7). A line that begins with # is a comment. After the
// last bar the piece begins again.
#pragma once
#include <string_view>
#include <vector>

#include "engine/audio/Score.h"

namespace engine {

struct Tune {
  struct Chord {
    int bass;               // 0 to 11, from C up
    std::vector<int> keys;  // likewise, the root first

    bool Has(int key) const;  // in any octave
  };
  struct TuneNote {
    int key, start, length;  // the latter two in eighths
  };
  enum class Manner { Tune, Quarters, Eighths, OffTheBeat, Chords };
  struct Player {
    Instrument instrument;
    Manner manner;
  };
  struct Bar {
    Chord chord;
    std::vector<TuneNote> notes;
    std::vector<Player> players;
  };

  float speed = 90;
  int beats = 4;
  std::vector<Bar> bars;

  // Throws a std::runtime_error that tells the line and what is wrong there.
  static Tune Parse(std::string_view text);
  Score Arrange() const;
};

}  // namespace engine
