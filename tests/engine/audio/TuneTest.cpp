/*
 * Checks how Tune::Parse reads text and whether the pieces in assets/music are worth hearing. Two
 * tests feed it short texts and compare the bars or the exact complaint, which arrives as a
 * std::runtime_error. The last one parses the real pieces, counts their notes, then sends them
 * through Arrange, Render and MeasureLoudness.
 */
#include "engine/audio/Tune.h"

#include <filesystem>
#include <map>

#include "engine/audio/Loudness.h"
#include "engine/core/Files.h"

namespace engine {
namespace {

std::map<std::string, Tune> AllTunes() {
  std::map<std::string, Tune> tunes;
  for (const std::string& file : Files::Names(Files::Project("assets/music"))) {
    try {
      // The names come from the project folder, the text from the built-in files. The right side
      // is evaluated first, so a piece that fails to parse leaves no entry behind.
      tunes[file] = Tune::Parse(Files::BuiltIn("music/" + file).value());
    } catch (const std::runtime_error& wrong) {
      ADD_FAILURE() << file << ": " << wrong.what();
    }
  }
  return tunes;
}

TEST(TuneTest, ReadsBarsAndRepeatsThemWithOtherPlayers) {
  // Three beats make six eighths a bar, and 3 + 1 + 2 fills the first. Its rest isn't stored as a
  // note, but moves Bb5 to eighth 4. Bars 3 and 4 repeat 1 and 2 with the horn alone, so 4 bars of
  // 3 beats at 60 a minute last 12 seconds.
  const Tune tune = Tune::Parse(
      "# A comment\nspeed: 60\nbeats: 3\nplayers: flute, harp in quarters\n"
      "G: G5 3 - 1 Bb5 2\nD7/F#:\n\nplayers: horn off the beat\nbars: 1-2");
  ASSERT_EQ(tune.bars.size(), 4u);
  ASSERT_EQ(tune.bars[2].notes.size(), 2u);
  EXPECT_EQ(tune.bars[2].notes[1].key, 82);
  EXPECT_EQ(tune.bars[2].notes[1].start, 4);
  EXPECT_EQ(tune.bars[1].chord.bass, 6);
  EXPECT_TRUE(tune.bars[1].chord.Has(KeyOf("C3"))) << "the seventh";
  EXPECT_FALSE(tune.bars[1].chord.Has(KeyOf("G3")));
  EXPECT_EQ(tune.bars[3].players.size(), 1u);
  EXPECT_DOUBLE_EQ(tune.Arrange().seconds, 12);
}

TEST(TuneTest, SaysWhatIsWrongAndWhere) {
  for (const auto& [text, complaint] :
       {std::pair{"speed: quick", "line 1: 'quick' is no number from 30 to 240"},
        {"\nG: G5 3", "line 2: the notes of this bar last 3 eighths, not 8"},
        {"G: G5 9", "line 1: '9' is no number from 1 to 8"},
        {"G: H5 8", "line 1: 'H5' is no note"},
        {"G: G 8", "line 1: 'G' is no note"},
        {"G: G5", "line 1: '' is no number from 1 to 8"},
        {"Gx: G5 8", "line 1: 'Gx' is no chord"},
        {"G/: G5 7", "line 1: the notes of this bar last 7 eighths, not 8"},
        {"G/D/E: G5 8", "line 1: 'G/D/E' is no chord"},
        {"tempo: 80", "line 1: 'tempo' is no chord"},
        {"players: flute, kazoo", "line 1: 'kazoo' is no player"},
        {"players: flute in chorus", "line 1: 'flute in chorus' is no player"},
        {"G:\nbars: 1-2", "line 2: '2' is no number from 1 to 1"},
        {"# nothing", "there is no bar in it"}}) {
    try {
      Tune::Parse(text);
      ADD_FAILURE() << "nobody minds " << text;
    } catch (const std::runtime_error& wrong) {
      // The string_view makes this compare text; two plain char pointers would be compared by
      // address.
      EXPECT_EQ(std::string_view(wrong.what()), complaint);
    }
  }
}

// What a musician would say of a piece that returns all day.
TEST(TuneTest, EachPieceIsWellMade) {
  const std::map<std::string, Tune> tunes = AllTunes();
  EXPECT_EQ(tunes.size(), 5u);
  for (const auto& [file, tune] : tunes) {
    std::map<int, int> often;
    int notes = 0, most = 0, same = 0, last = 0;
    for (size_t bar = 0; bar < tune.bars.size(); ++bar) {
      for (const Tune::TuneNote& note : tune.bars[bar].notes) {
        const int middle = tune.beats == 4 ? 4 : 0;
        // In four beats a note that sounds across eighth 4 is strong too: start 3 with length 2
        // is, start 2 with length 2 isn't. With other beats `middle` is 0, which leaves just the
        // note at the start.
        const bool isStrong = note.start == 0 || (note.start <= middle && note.start + note.length > middle);
        EXPECT_TRUE(!isStrong || tune.bars[bar].chord.Has(note.key))
            << file << ", bar " << bar + 1 << ": the note at eighth " << note.start << " isn't in its chord";
        most = std::max(most, ++often[note.key]);
        same += note.key == last;
        last = note.key;
        ++notes;
      }
    }
    // The limits are whole numbers, rounded down: of 45 notes the commonest may come 12 times, as
    // 45 * 3 / 10 is 13.
    EXPECT_LT(most, notes * 3 / 10) << file << " has one note too often";
    EXPECT_LT(same, notes / 8) << file << " stands still";
    EXPECT_GE(often.rbegin()->first - often.begin()->first, 12) << file << " has no range";

    const Score score = tune.Arrange();
    EXPECT_GT(score.seconds, 105) << file << " is back too soon";
    const Loudness loudness = MeasureLoudness(Render(score));
    EXPECT_NEAR(loudness.whole, -22, 0.5f) << file;
    EXPECT_GT(loudness.range, 4) << file << " doesn't breathe";
  }
}

}  // namespace
}  // namespace engine
