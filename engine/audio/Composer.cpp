#include "engine/audio/Composer.h"

#include <cmath>
#include <random>
#include <string>

namespace engine {
namespace {

using enum Instrument;

// Keys one after the other, each for so long.
void Sequence(Score& score, Instrument instrument, std::initializer_list<int> keys, float each,
              float gain = 1, float start = 0) {
  for (int key : keys) {
    score.Add({instrument, start, each, PitchOf(key), gain});
    start += each;
  }
}

// --- The interface ---

void Click(Score& s) {
  s = {{}, 0.16f, 0, 0.45f};
  s.Add({Knock, 0, 0.05f, 640, 1, 0.8f});
  s.Add({Marimba, 0, 0.03f, PitchOf(83), 0.4f});
}
void Tick(Score& s) {
  s = {{}, 0.2f, 0, 0.4f};
  s.Add({Marimba, 0, 0.04f, PitchOf(81)});
}
void Pop(Score& s) {
  s = {{}, 0.3f, 0.1f, 0.55f};
  s.Add({Flute, 0, 0.09f, 420, 1, 2.1f});
  s.Add({Rustle, 0, 0.12f, 3200, 0.5f});
}
void Countdown(Score& s) {
  s = {{}, 1.3f, 0.1f, 0.5f};
  Sequence(s, Marimba, {76, 76, 76}, 0.3f);
  s.Add({Bell, 0.9f, 0.2f, PitchOf(83)});
}

// --- What is won ---

void Coins(Score& s) {
  s = {{}, 0.9f, 0.2f, 0.5f};
  Sequence(s, Bell, {88, 92, 95, 100}, 0.06f, 0.8f);
  s.Add({Rustle, 0, 0.2f, 7000, 0.25f});
}
void CoinLands(Score& s) {
  s = {{}, 0.8f, 0.2f, 0.5f};
  s.Add({Bell, 0, 0.05f, PitchOf(83)});
  s.Add({Bell, 0.07f, 0.2f, PitchOf(88)});
}
void Gems(Score& s) {
  s = {{}, 1.4f, 0.6f, 0.5f};
  Sequence(s, Bell, {84, 88, 91, 95, 98}, 0.07f, 0.7f);
}
void Fanfare(Score& s) {
  s = {{}, 1.9f, 0.4f, 0.65f};
  Sequence(s, Horn, {67, 72, 76}, 0.13f, 0.8f);
  for (int key : {67, 72, 76, 79}) s.Add({Horn, 0.39f, 0.7f, PitchOf(key), 0.6f});
  Sequence(s, Bell, {91, 96, 100, 103}, 0.09f, 0.35f, 0.45f);
}
void Cheer(Score& s) {
  s = {{}, 3, 0.4f, 0.7f};
  Sequence(s, Horn, {72, 72, 72, 76, 79}, 0.15f, 0.8f);
  for (int key : {60, 72, 76, 79, 84}) s.Add({Horn, 0.75f, 1.1f, PitchOf(key), 0.6f});
  Sequence(s, Bell, {96, 100, 103, 108, 103, 108}, 0.12f, 0.3f, 0.8f);
  s.Add({Surf, 0.5f, 2.2f, 2100, 0.5f});
}
void Lost(Score& s) {
  s = {{}, 1.9f, 0.4f, 0.55f};
  Sequence(s, Marimba, {67, 64, 60}, 0.24f);
  s.Add({Flute, 0.72f, 0.7f, PitchOf(57), 0.7f, 0.94f});
}

// --- The farm ---

void Harvest(Score& s) {
  s = {{}, 0.5f, 0.1f, 0.55f};
  s.Add({Rustle, 0, 0.16f, 2600, 1, 1.6f});
  s.Add({Rustle, 0.09f, 0.2f, 3900, 0.7f, 0.7f});
  s.Add({Marimba, 0.12f, 0.08f, PitchOf(79), 0.7f});
}
void Plant(Score& s) {
  s = {{}, 0.4f, 0, 0.5f};
  s.Add({Rustle, 0, 0.2f, 900, 1, 0.6f});
  s.Add({Knock, 0.04f, 0.06f, 150, 0.8f, 0.7f});
}
void Hammer(Score& s) {
  s = {{}, 0.9f, 0.15f, 0.6f};
  for (float start : {0.f, 0.22f, 0.44f}) {
    s.Add({Knock, start, 0.08f, 310, 1, 0.85f});
    s.Add({Rustle, start, 0.05f, 2400, 0.4f});
  }
}
void Splash(Score& s) {
  s = {{}, 0.8f, 0.1f, 0.6f};
  s.Add({Knock, 0, 0.12f, 130, 1, 0.5f});
  s.Add({Rustle, 0.02f, 0.6f, 1500, 0.8f, 0.5f});
}

// Somebody large runs into something.
void Bump(Score& s) {
  s = {{}, 0.5f, 0.1f, 0.65f};
  s.Add({Knock, 0, 0.14f, 92, 1, 0.6f});
  s.Add({Knock, 0.03f, 0.08f, 240, 0.5f, 0.7f});
  s.Add({Rustle, 0, 0.12f, 900, 0.5f, 0.5f});
}
// Four hooves, again and again.
void Gallop(Score& s) {
  s = {{}, 0.8f, 0, 0.4f, true};
  for (float start : {0.f, 0.1f, 0.2f, 0.4f, 0.5f, 0.6f}) {
    s.Add({Knock, start, 0.06f, 170, start == 0 || start == 0.4f ? 1.f : 0.7f, 0.7f});
    s.Add({Rustle, start, 0.05f, 1300, 0.3f, 0.6f});
  }
}

// --- Animals ---

void Cry(Score& s, float pitch, float seconds, float bend, const Throat& throat) {
  s = {{}, seconds + 0.1f, 0.1f, 0.6f};
  s.Add({Animal, 0, seconds, pitch, 1, bend, 0, throat});
}
void Cow(Score& s) { Cry(s, 112, 1.3f, 0.84f, {{240, 480, 300}, {800, 1050, 750}}); }
void Sheep(Score& s) { Cry(s, 235, 0.8f, 0.92f, {{550, 720, 650}, {1500, 1450, 1300}, 8, 0.2f}); }
void Cat(Score& s) { Cry(s, 480, 0.7f, 0.78f, {{420, 900, 480}, {2300, 1500, 1100}}); }
void Horse(Score& s) { Cry(s, 760, 1.1f, 0.5f, {{800, 950, 600}, {1900, 1700, 1200}, 13, 0.3f}); }
void Calls(Score& s, std::initializer_list<float> starts, const Note& call) {
  s = {{}, 0, 0.1f, 0.6f};
  for (float start : starts) {
    s.Add(call);
    s.notes.back().start = start;
    s.seconds = start + call.length + 0.15f;
  }
}
void Pig(Score& s) {
  Calls(s, {0, 0.26f}, {Animal, 0, 0.18f, 96, 1, 0.8f, 0, {{380, 520, 400}, {1200, 1500, 1000}, 26, 1}});
}
void Hen(Score& s) {
  Calls(s, {0, 0.19f, 0.38f}, {Animal, 0, 0.09f, 390, 1, 0.75f, 0, {{700, 900, 650}, {1700, 1900, 1500}}});
  s.Add({Animal, 0.6f, 0.3f, 430, 1, 1.5f, 0, {{750, 1000, 900}, {1800, 2200, 2000}, 0, 0.2f}});
  s.seconds = 1;
}
void Duck(Score& s) {
  Calls(s, {0, 0.27f}, {Animal, 0, 0.2f, 270, 1, 0.85f, 0, {{900, 1150, 900}, {2300, 2500, 2200}, 0, 0.5f}});
}
void Dog(Score& s) {
  Calls(s, {0, 0.3f}, {Animal, 0, 0.15f, 230, 1, 0.55f, 0, {{450, 750, 400}, {1100, 1300, 900}, 0, 0.6f}});
}

// --- Weather and sea ---

void Waves(Score& s) {
  s = {{}, 14, 0, 0.35f, true};
  for (int i = 0; i < 4; ++i) {
    const float pan = i % 2 ? 0.5f : -0.5f;
    s.Add({Surf, float(i) * 3.5f, 5.5f, 620, 1, 0.8f, pan});
    s.Add({Surf, float(i) * 3.5f + 1.3f, 4.5f, 2600, 0.35f, 0.6f, -pan});
  }
}
void Rain(Score& s) {
  s = {{}, 6, 0, 0.3f, true};
  for (int i = 0; i < 8; ++i) s.Add({Surf, float(i) * 0.75f, 3, 3800, 1, 1, i % 2 ? 0.4f : -0.4f});
}
void Thunder(Score& s) {
  s = {{}, 3.2f, 0.5f, 0.7f};
  s.Add({Rustle, 0, 0.25f, 1800, 0.8f, 0.2f});
  s.Add({Surf, 0, 2.6f, 110, 1.6f, 0.6f});
  s.Add({Rustle, 0.05f, 2.8f, 160, 1.4f, 0.5f});
}

// Something short and friendly, another one for each name.
void Chime(Score& s, std::string_view name) {
  constexpr int kKeys[] = {72, 74, 76, 79, 81, 84};
  std::minstd_rand dice(static_cast<unsigned>(std::hash<std::string_view>()(name)));
  s = {{}, 0.7f, 0.15f, 0.45f};
  s.Add({Marimba, 0, 0.08f, PitchOf(kKeys[dice() % 6])});
  s.Add({Marimba, 0.09f, 0.1f, PitchOf(kKeys[dice() % 6])});
}

// The first line with a word that the name holds counts.
struct Recipe {
  std::string_view words;
  void (*compose)(Score&);
};
constexpr Recipe kRecipes[] = {
    {"coincollect|coinend", CoinLands},
    {"coin|money|sell", Coins},
    {"gem|diamond|crystal", Gems},
    {"upgrade|level|reach|finish|festival|unlock", Fanfare},
    {"cheer|win|success|victory", Cheer},
    {"over|fail|lose|lost", Lost},
    {"countdown", Countdown},
    {"run_sound", Gallop},
    {"impactsound|dm_cgs", Bump},
    {"cow", Cow},
    {"sheep|goat", Sheep},
    {"pig", Pig},
    {"hen|chick|cluck", Hen},
    {"duck|goose", Duck},
    {"dog", Dog},
    {"cat", Cat},
    {"horse|donkey", Horse},
    {"wave|sea|ocean|beach", Waves},
    {"rain", Rain},
    {"thunder|ray|lightning", Thunder},
    {"harvest", Harvest},
    {"plant|seed|mushroom", Plant},
    {"build|hammer|construct|repair", Hammer},
    {"splash|water|impact|fish", Splash},
    {"pop|collect", Pop},
    {"choose|tick", Tick},
    {"click|tab|button|tap", Click},
};

bool Holds(std::string_view name, std::string_view words) {
  while (!words.empty()) {
    const size_t end = words.find('|');
    if (name.find(words.substr(0, end)) != name.npos) return true;
    if (end == words.npos) break;
    words.remove_prefix(end + 1);
  }
  return false;
}

}  // namespace

float PitchOf(int key) { return 440 * std::exp2(float(key - 69) / 12); }

Score Compose(std::string_view name) {
  std::string small(name);
  for (char& sign : small) sign = sign >= 'A' && sign <= 'Z' ? char(sign | 32) : sign;
  if (Holds(small, "music|bgm|theme|forest|song")) return ComposeMusic(small);
  Score score;
  for (const Recipe& recipe : kRecipes) {
    if (!Holds(small, recipe.words)) continue;
    recipe.compose(score);
    return score;
  }
  Chime(score, small);
  return score;
}

}  // namespace engine
