/*
 * Builds sounds as lists of notes. Compose looks a clip's name up in two tables: kPieces leads to
 * a tune file that is parsed and arranged, kRecipes to a function that fills a Score with notes.
 * Render, in Score.cpp, turns such a score into samples; here only ListSounds calls it, to set
 * each listed clip's measured loudness beside the wanted one.
 */
#include "engine/audio/Composer.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>
#include <stdexcept>

#include "engine/audio/Loudness.h"
#include "engine/audio/Tune.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {
namespace {

using enum Instrument;

// Every tone is a D, E, G, A or B: these fit all the music, whatever it plays at the moment.
float Pitch(std::string_view note) { return PitchOf(KeyOf(note)); }

// Notes one after the other, each for so long.
void Sequence(Score& score, Instrument instrument, std::initializer_list<std::string_view> notes, float each,
              float gain = 1, float start = 0) {
  // Each note lasts as long as the step to the next, so a sequence ends at its number of notes
  // times `each`: in Claimed, three notes of 0.09 s lead up to the bell at 0.27 s.
  for (const std::string_view note : notes) {
    score.Add({instrument, start, each, Pitch(note), gain});
    start += each;
  }
}

// The mix is only this long: unless the score loops, Render cuts off what rings beyond it and
// fades the last 0.03 s. So leave room after the last note for its ringing.
void Begin(Score& score, float seconds, float echo = 0) {
  score.seconds = seconds;
  score.echo = echo;
}

// --- The interface ---

void Tap(Score& s) {
  // Gains only weigh the notes of one score against each other: Render scales their sum to the
  // recipe's loudness.
  Begin(s, 0.2f);
  s.Add({Knock, 0, 0.05f, 640, 1, 0.8f});
  s.Add({Marimba, 0, 0.03f, Pitch("B5"), 0.4f});
}
// Something is put down softly. Played again and again, this is somebody's steps.
void Pat(Score& s) {
  Begin(s, 0.36f);
  s.Add({Knock, 0, 0.05f, 520, 1, 0.8f});
  s.Add({Rustle, 0, 0.06f, 1700, 0.35f, 0.7f});
}
void Pop(Score& s) {
  Begin(s, 0.3f, 0.1f);
  s.Add({Flute, 0, 0.09f, 420, 1, 2.1f});
  s.Add({Rustle, 0, 0.12f, 3200, 0.3f});
}

// --- What is won ---

void Goods(Score& s) {
  Begin(s, 0.7f, 0.15f);
  s.Add({Marimba, 0, 0.1f, Pitch("G5")});
  s.Add({Marimba, 0.03f, 0.1f, Pitch("G6"), 0.35f});
}
void Made(Score& s) {
  Begin(s, 0.7f, 0.15f);
  Sequence(s, Marimba, {"D5", "G5"}, 0.08f);
  s.Add({Bell, 0.16f, 0.1f, Pitch("B5"), 0.4f});
}
void Claimed(Score& s) {
  Begin(s, 1.1f, 0.2f);
  Sequence(s, Marimba, {"D5", "G5", "B5"}, 0.09f);
  s.Add({Bell, 0.27f, 0.2f, Pitch("D6"), 0.7f});
}
void Coins(Score& s) {
  Begin(s, 0.9f, 0.2f);
  Sequence(s, Bell, {"E6", "G6", "B6", "E7"}, 0.06f, 0.8f);
  s.Add({Rustle, 0, 0.2f, 7000, 0.2f});
}
void CoinLands(Score& s) {
  Begin(s, 0.8f, 0.2f);
  s.Add({Bell, 0, 0.05f, Pitch("B5")});
  s.Add({Bell, 0.07f, 0.2f, Pitch("E6")});
}
void Gems(Score& s) {
  Begin(s, 1.4f, 0.6f);
  Sequence(s, Bell, {"D6", "G6", "A6", "B6", "D7"}, 0.07f, 0.7f);
}
void Fanfare(Score& s) {
  Begin(s, 1.9f, 0.4f);
  Sequence(s, Horn, {"G4", "B4", "D5"}, 0.13f, 0.8f);
  for (const char* note : {"G4", "B4", "D5", "G5"}) s.Add({Horn, 0.39f, 0.7f, Pitch(note), 0.6f});
  Sequence(s, Bell, {"G6", "B6", "D7", "G7"}, 0.09f, 0.35f, 0.45f);
}
void Victory(Score& s) {
  Begin(s, 3, 0.4f);
  // The chord below starts at 0.75 s, which is five notes of 0.15 s: change both together.
  Sequence(s, Horn, {"D5", "D5", "D5", "G5", "B5"}, 0.15f, 0.8f);
  for (const char* note : {"G3", "D5", "G5", "B5", "D6"}) s.Add({Horn, 0.75f, 1.1f, Pitch(note), 0.6f});
  Sequence(s, Bell, {"G6", "B6", "D7", "G7", "D7", "G7"}, 0.12f, 0.3f, 0.8f);
}
// Many hands, that begin together and tire one after the other.
void Applause(Score& s) {
  Begin(s, 2.8f, 0.3f);
  // The fixed seed gives the same applause each time. One more roll anywhere changes all that come
  // after it.
  std::minstd_rand dice(7);
  const auto roll = [&dice](float from, float to) {
    return from + float(dice() % 1000) / 1000 * (to - from);
  };
  // Each pair of hands has its own beat, tone and place, and every gap varies by up to 8 percent,
  // so they drift apart. All claps start before 2.6 s, where 1 - at / 3 is still about 0.13: no
  // gain turns negative.
  for (int hands = 0; hands < 14; ++hands) {
    const float apart = roll(0.15f, 0.24f), pitch = roll(900, 2100), pan = roll(-0.8f, 0.8f);
    for (float at = roll(0, 0.3f), end = roll(1.5f, 2.6f); at < end; at += apart * roll(0.92f, 1.08f))
      s.Add({Rustle, at, 0.05f, pitch, 1 - at / 3, 0.7f, pan});
  }
}
void Lost(Score& s) {
  Begin(s, 1.9f, 0.4f);
  Sequence(s, Marimba, {"D5", "B4", "G4"}, 0.24f);
  s.Add({Flute, 0.72f, 0.7f, Pitch("E4"), 0.7f, 0.94f});
}

// --- Earth, water and wood ---

void Dig(Score& s) {
  Begin(s, 0.4f);
  s.Add({Rustle, 0, 0.2f, 1500, 1, 0.6f});
  s.Add({Knock, 0.04f, 0.06f, 330, 0.8f, 0.7f});
}
void Splash(Score& s) {
  Begin(s, 0.8f, 0.1f);
  s.Add({Knock, 0, 0.12f, 260, 0.5f, 0.5f});
  s.Add({Rustle, 0.02f, 0.6f, 1500, 0.8f, 0.5f});
}
void Drop(Score& s) {
  Begin(s, 0.5f, 0.3f);
  s.Add({Flute, 0, 0.06f, 620, 1, 2});
  s.Add({Flute, 0.13f, 0.05f, 880, 0.4f, 1.8f});
}
// A rod cuts the air, and the line runs out after it.
void Swish(Score& s) {
  Begin(s, 0.9f, 0.1f);
  s.Add({Surf, 0, 0.4f, 800, 1, 3});
  for (int tick = 0; tick < 9; ++tick) s.Add({Knock, 0.3f + 0.05f * float(tick), 0.02f, 1500, 0.1f, 0.9f});
}
// Somebody large runs into something.
void Bump(Score& s) {
  Begin(s, 0.5f, 0.1f);
  s.Add({Knock, 0, 0.14f, 190, 1, 0.6f});
  s.Add({Knock, 0.02f, 0.1f, 520, 0.8f, 0.7f});
  s.Add({Rustle, 0, 0.12f, 1100, 0.7f, 0.5f});
}
// Four hooves, again and again.
void Gallop(Score& s) {
  Begin(s, 0.8f);
  s.loops = true;
  // Two groups of three beats, the first of each the strongest. From 0.6 s to the loop's end is as
  // long as from 0.2 s to 0.4 s, so the rhythm runs on evenly across the seam.
  for (const float start : {0.f, 0.1f, 0.2f, 0.4f, 0.5f, 0.6f}) {
    s.Add({Knock, start, 0.06f, 430, start == 0 || start == 0.4f ? 1.f : 0.7f, 0.7f});
    s.Add({Rustle, start, 0.05f, 1300, 0.4f, 0.6f});
  }
}

// --- Animals ---

void Cry(Score& s, std::initializer_list<float> starts, const Note& call) {
  // The call's own start is overwritten in each copy. Begin runs every time, so the last start
  // decides the length and the starts have to ascend: Pig's second call gives 0.26 + 0.18 + 0.15 =
  // 0.59 s.
  for (const float start : starts) {
    s.Add(call);
    s.notes.back().start = start;
    Begin(s, start + call.length + 0.15f, 0.1f);
  }
}
void Cow(Score& s) { Cry(s, {0}, {Animal, 0, 1.3f, 112, 1, 0.84f, 0, {{240, 480, 300}, {800, 1050, 750}}}); }
void Sheep(Score& s) {
  Cry(s, {0}, {Animal, 0, 0.8f, 235, 1, 0.92f, 0, {{550, 720, 650}, {1500, 1450, 1300}, 8, 0.2f}});
}
void Pig(Score& s) {
  Cry(s, {0, 0.26f}, {Animal, 0, 0.18f, 96, 1, 0.8f, 0, {{380, 520, 400}, {1200, 1500, 1000}, 26, 1}});
}
void Dog(Score& s) {
  Cry(s, {0, 0.3f}, {Animal, 0, 0.15f, 230, 1, 0.55f, 0, {{450, 750, 400}, {1100, 1300, 900}, 0, 0.6f}});
}

// --- Weather ---

// A murmur, and the drops that fall nearby.
void Rain(Score& s) {
  Begin(s, 6);
  s.loops = true;
  // With 3 s each and one every 0.75 s, four overlap at any moment. Those that begin after 3 s run
  // past the end, and Render lays the rest at the beginning, so the murmur has no gap there.
  for (int i = 0; i < 8; ++i) s.Add({Surf, float(i) * 0.75f, 3, 900, 1, 1, i % 2 ? 0.4f : -0.4f});
  std::minstd_rand dice(3);
  // About 40 drops a second. Values in braces are worked out from left to right, so the dice are
  // thrown in a fixed order and the seed gives the same rain each time.
  for (int drop = 0; drop < 240; ++drop) {
    const float at = float(dice() % 6000) / 1000, pitch = 700 + float(dice() % 1800);
    s.Add({Knock, at, 0.02f, pitch, 0.1f + float(dice() % 100) / 600, 1.3f, float(dice() % 200) / 100 - 1});
  }
}
void Thunder(Score& s) {
  Begin(s, 3.2f, 0.5f);
  s.Add({Rustle, 0, 0.35f, 1500, 1, 0.3f});
  s.Add({Rustle, 0.12f, 0.8f, 700, 1, 0.4f});
  s.Add({Surf, 0, 2.6f, 160, 1.2f, 0.6f});
  s.Add({Rustle, 0.05f, 2.8f, 320, 1.4f, 0.5f});
}

struct Recipe {
  std::string_view kind;
  float loudness;  // see Score
  void (*compose)(Score&);
  std::string_view clips;  // that sound like this
};
// Compose relies on a row of the kind "goods" for clips that aren't listed, so that one has to
// stay. Where two rows name the same clip, the later one wins.
constexpr Recipe kRecipes[] = {
    {"tap", -25, Tap, "Button_Click|Tab_Click"},
    {"pat", -26, Pat, "wheel_choose"},
    {"pop", -23, Pop, "Touch_pop|Prop_collect|SFX_Pop_Designed_Collect_1"},
    {"goods", -23, Goods, "wheel_select"},
    {"made", -22, Made, "UpGradeArrive"},
    {"claimed", -20, Claimed, "countdown"},
    {"coins", -21, Coins, "coinAppear|coins"},
    {"coin lands", -23, CoinLands, "coinCollectEnd|Triple_coinEnd"},
    {"gems", -19, Gems, "gemAppear|Star_gem|Star_gems"},
    {"fanfare", -16, Fanfare, "festival_progReached|Key_unlock"},
    {"victory", -16, Victory, "Game_success"},
    {"applause", -22, Applause, "winCheer"},
    {"lost", -19, Lost, "Game_over|Match_lost|fish_lost"},
    {"dig", -24, Dig, "mushroom"},
    {"splash", -22, Splash, "fishing_splash|fish_bite_splash|fish_splash"},
    {"drop", -24, Drop, "water_drop"},
    {"swish", -25, Swish, "rod_swing"},
    {"bump", -22, Bump, "ImpactSound|DM_CGS"},
    {"hooves", -27, Gallop, "run_sound"},
    {"cow", -20, Cow, "cow_sound"},
    {"sheep", -21, Sheep, "sheep_sound"},
    {"pig", -25, Pig, "pig_sound"},
    {"dog", -23, Dog, "dog"},
    {"rain", -33, Rain, "rain"},
    {"thunder", -20, Thunder, "ray"},
};

struct Piece {
  std::string_view file, clip;
};
constexpr Piece kPieces[] = {{"island", "HallOfHonor_Music"},
                             {"parking", "NormalGameBGM"},
                             {"mushrooms", "05 The fairy forest.wav"},
                             {"tiles", "Match_music"},
                             {"victory", "Match_victory_music"}};

// Calls it with each name in the list.
template <class Function>
void ForEach(std::string_view names, Function function) {
  // Without a '|', find gives npos, and the size takes its place. For "coinAppear|coins", `end` is
  // 10 and 11 characters go; then it is 5, and just 5 go, since a prefix mustn't be longer than
  // the text.
  while (!names.empty()) {
    const size_t end = std::min(names.find('|'), names.size());
    function(names.substr(0, end));
    names.remove_prefix(std::min(end + 1, names.size()));
  }
}

// Silence when there is something wrong with the file.
Score ComposeMusic(std::string_view name) {
  const std::string file = fmt::format("music/{}.tune", name);
  try {
    return Tune::Parse(Files::BuiltIn(file).value_or("")).Arrange();
  } catch (const std::runtime_error& wrong) {
    // The caller still gets a score, of one second and without notes. Exceptions of other types
    // than runtime_error pass through.
    LogError("{}: {}", file, wrong.what());
    return {.seconds = 1};
  }
}

}  // namespace

// Music comes first: a clip named in both tables would be a piece. The kind returned points to
// constant text, so it stays valid.
ComposedSound Compose(std::string_view clip) {
  for (const Piece& piece : kPieces)
    if (piece.clip == clip) return {piece.file, ComposeMusic(piece.file)};
  const Recipe* recipe = std::ranges::find(kRecipes, "goods", &Recipe::kind);
  for (const Recipe& other : kRecipes)
    ForEach(other.clips, [&](std::string_view name) {
      if (name == clip) recipe = &other;
    });
  // The loudness is set before the notes are there. It lasts because the recipes only add notes
  // and set the length, the echo and whether it loops.
  ComposedSound made{recipe->kind, {.loudness = recipe->loudness}};
  recipe->compose(made.score);
  return made;
}

std::vector<std::string_view> ComposedClips() {
  std::vector<std::string_view> clips;
  for (const Recipe& recipe : kRecipes)
    ForEach(recipe.clips, [&](std::string_view name) { clips.push_back(name); });
  for (const Piece& piece : kPieces) clips.push_back(piece.clip);
  return clips;
}

std::string ListSounds() {
  std::string list =
      "Loudness in LUFS: of a sound's loudest 0.4 s, of a piece of music as a whole. Peaks in dB.\n\n"
      "clip                         sounds like  seconds   peak   loud  wanted  range\n";
  for (const std::string_view clip : ComposedClips()) {
    const auto [kind, score] = Compose(clip);
    // Measured after Render has set the gain. A sound may stay below the wanted loudness, as
    // Render lets no peak rise above -2 dB.
    const Loudness is = MeasureLoudness(Render(score));
    list += fmt::format("{:28} {:11} {:8.1f} {:6.1f} {:6.1f} {:7.1f} {:6.1f}\n", clip, kind, score.seconds,
                        is.peak, score.isMusic ? is.whole : is.loudest, score.loudness,
                        score.isMusic ? is.range : 0);
  }
  return list;
}

}  // namespace engine
