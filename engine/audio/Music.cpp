// A calm piece in four phrases of four bars: harp and strings under a tune that repeats its ideas.
#include <algorithm>
#include <cmath>
#include <random>

#include "engine/audio/Composer.h"

namespace engine {
namespace {

constexpr int kBars = 16, kBeats = 4;

// Three notes of the scale, counted from its first.
using Chord = int;  // its lowest step
constexpr Chord kPhrases[][4] = {{0, 4, 5, 3}, {0, 2, 3, 4}, {0, 5, 3, 4}, {0, 3, 1, 4}, {5, 3, 0, 4}};
// How long the notes of a bar are, in eighths.
constexpr int kRhythms[][6] = {{3, 1, 2, 2}, {2, 2, 4}, {4, 2, 2}, {2, 1, 1, 4}, {3, 3, 2}, {6, 2}};

class Piece {
 public:
  explicit Piece(std::string_view name)
      : dice_(static_cast<unsigned>(std::hash<std::string_view>()(name))),
        root_(55 + int(dice_() % 8)),
        beat_(60.f / float(70 + dice_() % 16)) {}

  Score Write() {
    score_.loops = true;
    score_.echo = 0.5f;
    score_.volume = 0.5f;
    score_.seconds = kBars * kBeats * beat_;
    const auto& first = kPhrases[dice_() % 5];
    const auto& second = kPhrases[dice_() % 5];
    const Idea idea = Invent(), answer = Invent(), other = Invent();
    for (int bar = 0; bar < kBars; ++bar) {
      const int phrase = bar / 4, place = bar % 4;
      const Chord chord = place == 3 && phrase % 2 ? 0 : (phrase == 2 ? second : first)[place];
      Accompany(bar, chord);
      // Each phrase comes to rest in its last bar; the third one brings something new.
      if (place == 3)
        Rest(bar, chord);
      else
        Sing(bar, chord, phrase == 2 ? other : place == 1 ? answer : idea);
    }
    return std::move(score_);
  }

 private:
  struct Idea {
    const int* rhythm;
    int steps[6];  // from one note to the next, on the scale
  };

  Idea Invent() {
    Idea idea{kRhythms[dice_() % 6], {}};
    constexpr int kSteps[] = {-2, -1, -1, 1, 1, 2};
    for (int& step : idea.steps) step = kSteps[dice_() % 6];
    return idea;
  }

  float Pitch(int step, int octave = 0) const {
    constexpr int kMajor[] = {0, 2, 4, 5, 7, 9, 11};
    const int around = (step % 7 + 7) % 7;
    return PitchOf(root_ + kMajor[around] + 12 * ((step - around) / 7 + octave));
  }
  float At(int bar, float eighth) const { return (float(bar * kBeats) + eighth / 2) * beat_; }

  void Accompany(int bar, Chord chord) {
    const float bars = kBeats * beat_;
    for (int note : {0, 2, 4})
      score_.Add({Instrument::Strings, At(bar, 0), bars * 0.9f, Pitch(chord + note), 0.16f, 1,
                  float(note - 2) * 0.25f});
    score_.Add({Instrument::Harp, At(bar, 0), beat_ * 2, Pitch(chord, -2), 0.6f});
    constexpr int kPattern[] = {0, 4, 7, 9, 11, 9, 7, 4};
    for (int eighth = 0; eighth < 8; ++eighth) {
      const float loud = eighth % 4 == 0 ? 0.3f : 0.2f;
      score_.Add({Instrument::Harp, At(bar, float(eighth)), beat_ / 2, Pitch(chord + kPattern[eighth], -1),
                  loud, 1, -0.3f});
    }
  }

  void Sing(int bar, Chord chord, const Idea& idea) {
    // Strong beats stand on the chord; between them the tune walks.
    int step = Nearest(chord, last_);
    int eighth = 0;
    for (int i = 0; eighth < 8; ++i) {
      if (eighth == 4) step = Nearest(chord, step);
      Tune(bar, eighth, idea.rhythm[i], step);
      last_ = step;
      step = std::clamp(step + idea.steps[i], 5, 16);
      eighth += idea.rhythm[i];
    }
  }
  void Rest(int bar, Chord chord) {
    last_ = Nearest(chord, last_);
    Tune(bar, 0, 6, last_);
  }

  void Tune(int bar, int eighth, int length, int step) {
    const float seconds = float(length) * beat_ / 2;
    score_.Add({Instrument::Flute, At(bar, float(eighth)), seconds * 0.92f, Pitch(step), 0.3f, 1, 0.2f});
    score_.Add({Instrument::Marimba, At(bar, float(eighth)), seconds, Pitch(step), 0.34f, 1, 0.2f});
  }

  static int Nearest(Chord chord, int step) {
    int best = step, distance = 99;
    for (int at = 5; at <= 16; ++at) {
      const int place = ((at - chord) % 7 + 7) % 7;
      if (place % 2 || place > 4 || std::abs(at - step) >= distance) continue;
      best = at;
      distance = std::abs(at - step);
    }
    return best;
  }

  std::minstd_rand dice_;
  int root_;    // the key on the piano that the scale begins with
  float beat_;  // seconds
  int last_ = 9;
  Score score_;
};

}  // namespace

Score ComposeMusic(std::string_view name) { return Piece(name).Write(); }

}  // namespace engine
