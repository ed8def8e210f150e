/*
 * Reads a piece of music from text and turns it into a Score. Parse hands the text line by line to
 * a Reader, which either changes what holds from there on or adds bars, each with its own copy of
 * the players of that moment. Arrange lets an Arranger go through the bars in order and write the
 * notes of each player in that player's manner. Time is counted in eighths until a note or the
 * whole length goes into the score. Whatever is wrong in a line is thrown where it is noticed, and
 * Parse puts the line's number before it.
 */
#include "engine/audio/Tune.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "engine/core/Numbers.h"

namespace engine {
namespace {

using Manner = Tune::Manner;

// How loud a player plays the tune and the accompaniment, and where they sit.
struct Seat {
  std::string_view name;
  Instrument instrument;
  float tune, chords, pan;
};
// Add looks a seat up by its instrument, so an instrument can stand here only once.
constexpr Seat kSeats[] = {
    {"harp", Instrument::Harp, 0.6f, 0.3f, -0.35f},  {"marimba", Instrument::Marimba, 0.68f, 0.3f, 0.3f},
    {"bells", Instrument::Bell, 0.4f, 0.12f, 0.45f}, {"flute", Instrument::Flute, 0.34f, 0.1f, 0.1f},
    {"strings", Instrument::Strings, 0.3f, 0.1f, 0}, {"horn", Instrument::Horn, 0.33f, 0.1f, -0.15f}};

// The empty manner is that of a player without further words.
constexpr std::pair<std::string_view, Manner> kManners[] = {{"", Manner::Tune},
                                                            {"in quarters", Manner::Quarters},
                                                            {"in eighths", Manner::Eighths},
                                                            {"off the beat", Manner::OffTheBeat},
                                                            {"in chords", Manner::Chords}};

// --- Reading ---

std::string_view Trimmed(std::string_view text) {
  const size_t from = text.find_first_not_of(" \t\r"), to = text.find_last_not_of(" \t\r");
  return from == text.npos ? "" : text.substr(from, to - from + 1);
}

// Takes what comes before the sign off the text.
std::string_view Cut(std::string_view& text, char sign) {
  // Without the sign, the whole text is taken and nothing is left, which is what ends the loops
  // that call this.
  const size_t end = text.find(sign);
  const std::string_view before = text.substr(0, end);
  text = end == text.npos ? "" : text.substr(end + 1);
  return Trimmed(before);
}

[[noreturn]] void Complain(std::string_view about, std::string_view why) {
  throw std::runtime_error(fmt::format("'{}' {}", about, why));
}

int ReadNumber(std::string_view text, int least, int most) {
  // What can't be read becomes a number just below the range, so one check catches both mistakes.
  const int number = ParseNumber<int>(text).value_or(least - 1);
  if (number < least || number > most) Complain(text, fmt::format("is no number from {} to {}", least, most));
  return number;
}

// The letter at the beginning of a chord, taken off the text.
int ReadRoot(std::string_view& text, std::string_view chord) {
  // A second letter b is a flat, so "Bb7" gives "Bb" and leaves "7". The octave 4 is there only
  // because KeyOf wants one; the remainder by 12 drops it again.
  const size_t length = text.size() > 1 && (text[1] == '#' || text[1] == 'b') ? 2 : 1;
  const int key = KeyOf(fmt::format("{}4", text.substr(0, length)));
  if (key == 0) Complain(chord, "is no chord");
  text.remove_prefix(length);
  return key % 12;
}

Tune::Chord ReadChord(std::string_view chord) {
  // "D/F#" leaves "F#" in over and "D" in kind. Without a slash over is empty, and the root stays
  // the bass.
  std::string_view over = chord, kind = Cut(over, '/');
  const int root = ReadRoot(kind, chord);
  const bool isMinor = kind.starts_with('m');
  if (isMinor) kind.remove_prefix(1);
  // Third and fifth are counted in semitones and wrapped into one octave: Em has the root 4 and
  // becomes 4, 7, 11. D7 adds (2 + 10) % 12 = 0, a C.
  Tune::Chord read{root, {root, (root + (isMinor ? 3 : 4)) % 12, (root + 7) % 12}};
  if (kind == "7")
    read.keys.push_back((root + 10) % 12);
  else if (!kind.empty())
    Complain(chord, "is no chord");
  if (!over.empty()) read.bass = ReadRoot(over, chord);
  // ReadRoot has taken its letter off, so anything still there is too much.
  if (!over.empty()) Complain(chord, "is no chord");
  return read;
}

std::vector<Tune::TuneNote> ReadNotes(std::string_view text, int eighths) {
  std::vector<Tune::TuneNote> notes;
  int at = 0;
  for (text = Trimmed(text); !text.empty(); text = Trimmed(text)) {
    const std::string_view note = Cut(text, ' ');
    // Several blanks may stand between a note and its length; without this, Cut would stop at the
    // first and give an empty number.
    text = Trimmed(text);
    const int length = ReadNumber(Cut(text, ' '), 1, eighths), key = note == "-" ? 0 : KeyOf(note);
    if (note != "-" && key == 0) Complain(note, "is no note");
    // A rest adds no note but still moves the time on below.
    if (key != 0) notes.push_back({key, at, length});
    at += length;
  }
  // No notes at all is a rest for the whole bar. Otherwise they must fill it: with 4 beats, 3 + 1
  // + 4 = 8 eighths.
  if (at != 0 && at != eighths)
    throw std::runtime_error(fmt::format("the notes of this bar last {} eighths, not {}", at, eighths));
  return notes;
}

std::vector<Tune::Player> ReadPlayers(std::string_view text) {
  std::vector<Tune::Player> players;
  while (!text.empty()) {
    const std::string_view player = Cut(text, ',');
    std::string_view manner = player;
    // Only the first blank divides, so "harp in quarters" gives "harp" and "in quarters".
    const std::string_view name = Cut(manner, ' ');
    const auto seat = std::ranges::find(kSeats, name, &Seat::name);
    const auto known = std::ranges::find(kManners, Trimmed(manner), [](const auto& m) { return m.first; });
    if (seat == std::end(kSeats) || known == std::end(kManners)) Complain(player, "is no player");
    players.push_back({seat->instrument, known->second});
  }
  return players;
}

class Reader {
 public:
  void Read(std::string_view line) {
    // Any word but the four settings is read as a chord, so a misspelt setting is reported as no
    // chord.
    const std::string_view word = Cut(line, ':'), value = Trimmed(line);
    if (word == "speed")
      tune.speed = float(ReadNumber(value, 30, 240));
    else if (word == "beats")
      tune.beats = ReadNumber(value, 2, 6);
    else if (word == "players")
      players_ = ReadPlayers(value);
    else if (word == "bars")
      Repeat(value);
    else
      tune.bars.push_back({ReadChord(word), ReadNotes(value, tune.beats * 2), players_});
  }

  Tune tune;

 private:
  void Repeat(std::string_view range) {
    // Counted before any copy is added, so a range can name only bars that stand above this line.
    const int count = int(tune.bars.size());
    std::string_view last = range;
    const int from = ReadNumber(Cut(last, '-'), 1, count), to = ReadNumber(last, from, count);
    for (int bar = from; bar <= to; ++bar) {
      tune.bars.push_back(Tune::Bar(tune.bars[size_t(bar - 1)]));
      // Chord and notes stay as they were; only the players are those of now.
      tune.bars.back().players = players_;
    }
  }

  std::vector<Tune::Player> players_;
};

// --- Playing ---

class Arranger {
 public:
  // A minute has 60 / speed seconds to the beat and half of that to the eighth: 0.357 seconds at
  // speed 84.
  explicit Arranger(const Tune& tune) : tune_(tune), eighth_(30 / tune.speed) {}

  Score Write() {
    score_ = {.seconds = float(tune_.bars.size()) * float(Eighths()) * eighth_,
              .echo = 0.5f,
              .loops = true,
              .isMusic = true,
              .loudness = -22};
    for (const Tune::Bar& bar : tune_.bars) {
      for (const Tune::Player& player : bar.players) {
        player_ = &player;
        Play(bar);
      }
      // Only after all players, since they play the bar together. A bar without players still
      // takes its time, in silence.
      begins_ += Eighths();
    }
    // This empties score_, and begins_ stays at the end, so an Arranger writes only once.
    return std::move(score_);
  }

 private:
  int Eighths() const { return tune_.beats * 2; }

  // A note of the player whose turn it is.
  void Add(int key, int start, int length, float loud = 1) {
    const Seat& seat = *std::ranges::find(kSeats, player_->instrument, &Seat::instrument);
    const float gain = player_->manner == Manner::Tune ? seat.tune : seat.chords;
    // A note stops a little before its length is over, which sets it apart from the next one.
    score_.Add({seat.instrument, float(begins_ + start) * eighth_, float(length) * eighth_ * 0.94f,
                PitchOf(key), gain * loud, 1, seat.pan});
  }

  void Play(const Tune::Bar& bar) {
    constexpr int kLow = 40, kMiddle = 55;  // E2 and G3
    // From 40 up, the bass of G (7) is 43 and the F sharp of D/F# (6) is 42. Above adds 12 before
    // its second remainder because key - from is negative here, and so is its first remainder.
    const int bass = Above(kLow, bar.chord.bass);
    // Upwards, and as many as one may ask for.
    std::vector<int> chord;
    // For G this gives 55, 59, 62, 67, 71 and 74. Six are enough for the longest bar that Parse
    // allows, 6 beats: Eighths then climbs to index 5, Quarters to 4.
    for (int key = kMiddle; chord.size() < 6; ++key)
      if (bar.chord.Has(key)) chord.push_back(key);

    switch (player_->manner) {
      case Manner::Tune: {
        // Players who share the tune play more softly.
        const bool isShared = std::ranges::count(bar.players, Manner::Tune, &Tune::Player::manner) > 1;
        const float loud = isShared ? 0.8f : 1;
        // The note that opens the bar is a little louder than the rest.
        for (const Tune::TuneNote& note : bar.notes)
          Add(note.key, note.start, note.length, note.start == 0 ? loud : loud * 0.88f);
        return;
      }
      case Manner::Quarters:
        Add(bass, 0, Eighths(), 1.6f);
        // The bass has the first beat, so the chord climbs from the second: with 4 beats, its
        // three lowest keys at the eighths 2, 4 and 6.
        for (int beat = 1; beat < tune_.beats; ++beat) Add(chord[size_t(beat - 1)], beat * 2, 2);
        return;
      case Manner::Eighths:
        Add(bass, 0, Eighths(), 1.6f);
        // Up and down again: with 8 eighths the indices are 0, 1, 2, 3, 2, 1, 0. Those on the beat
        // are slightly louder.
        for (int at = 1; at < Eighths(); ++at)
          Add(chord[size_t(std::min(at - 1, Eighths() - 1 - at))], at, 1, at % 2 ? 0.7f : 0.85f);
        return;
      case Manner::OffTheBeat:
        for (int beat = 0; beat < tune_.beats; ++beat) {
          // Four beats have a second strong one, which takes the chord's fifth as its bass. With 3
          // beats only the first is strong, and two chords follow.
          const bool isStrong = beat == 0 || (beat == 2 && tune_.beats == 4);
          if (isStrong) Add(beat == 0 ? bass : Above(kLow, bar.chord.keys[2]), beat * 2, 1, 1.7f);
          for (size_t i = 0; i < 3 && !isStrong; ++i) Add(chord[i], beat * 2, 1, 0.6f);
        }
        return;
      case Manner::Chords:
        for (size_t i = 0; i < 3; ++i) Add(chord[i], 0, Eighths());
        return;
    }
  }
  // The lowest such key from there on.
  static int Above(int from, int key) { return from + ((key - from) % 12 + 12) % 12; }

  const Tune& tune_;
  const float eighth_;  // in seconds
  const Tune::Player* player_ = nullptr;
  int begins_ = 0;  // the bar that is written, in eighths
  Score score_;
};

}  // namespace

// The keys are kept within one octave, so the asked key is brought there too.
bool Tune::Chord::Has(int key) const { return std::ranges::find(keys, key % 12) != keys.end(); }

Tune Tune::Parse(std::string_view text) {
  Reader reader;
  // Empty lines and comments count too, so that the number matches the one in an editor.
  for (int number = 1; !text.empty(); ++number) {
    // Cut also trims, so a carriage return at the end does no harm and a comment may be indented.
    const std::string_view line = Cut(text, '\n');
    try {
      if (!line.empty() && line[0] != '#') reader.Read(line);
    } catch (const std::runtime_error& wrong) {
      throw std::runtime_error(fmt::format("line {}: {}", number, wrong.what()));
    }
  }
  if (reader.tune.bars.empty()) throw std::runtime_error("there is no bar in it");
  return std::move(reader.tune);
}

Score Tune::Arrange() const { return Arranger(*this).Write(); }

}  // namespace engine
