// A sound as a list of notes, and how it becomes samples. The same score always sounds the same.
#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

enum class Instrument : uint8_t {
  Harp,
  Marimba,
  Bell,
  Flute,
  Strings,  // soft and held
  Horn,
  Knock,   // wood on wood
  Rustle,  // short noise round the pitch
  Surf,    // noise that swells and ebbs away
  Animal   // a throat: see Note::throat
};

// The shape of a mouth: where its two strongest resonances lie, in Hz, at the start, in the middle and at the
// end.
struct Throat {
  float low[3], high[3];
  float tremble = 0;  // how often its voice shakes in a second
  float rough = 0;    // 0 to 1
};

struct Note {
  Instrument instrument;
  float start, length;  // seconds; instruments that ring go on a little longer
  float pitch;          // Hz
  float gain = 1;
  float bend = 1;  // the pitch at its end, compared with that at its start
  float pan = 0;   // -1 left, 1 right
  Throat throat = {};
};

struct Score {
  std::vector<Note> notes;
  float seconds = 0;
  float echo = 0;        // how much of a room is heard, 0 to 1
  bool loops = false;    // its end runs into its beginning
  bool isMusic = false;  // `loudness` is meant for the whole piece, not for its loudest moment
  float loudness = -23;  // see Loudness.h

  void Add(const Note& note) { notes.push_back(note); }
};

constexpr int kSampleRate = 44100;

// Left and right in turn.
using Samples = std::vector<int16_t>;
Samples Render(const Score& score);

// The key on a piano of a note such as "F#5"; 0 when there is no such note.
int KeyOf(std::string_view note);
float PitchOf(int key);

}  // namespace engine
