/*
 * Plays the music, one looping sound and many short ones, each kind with its own switch. The
 * helpers for clicks, currencies and merging choose a path; PlaySound finds its clip through the
 * Speaker, and Play gives it to one of `sounds_`. Music and loop have a single source each, so a
 * new clip replaces the old one. InitMusic reads the switches from the settings and runs at every
 * restart of the modules between Init and Destroy.
 */
#include "game/ui/audio/SoundModule.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

// Literals side by side are joined by the compiler, so each path is one constant.
#define SOUND "Assets/halcyraartresource/Sound/"
constexpr std::string_view kClick = SOUND "Button_Click.mp3", kCoin = SOUND "coinCollectEnd.mp3",
                           kCoinAppear = SOUND "coinAppear.mp3", kGemAppear = SOUND "gemAppear.mp3",
                           kExp = SOUND "wheel_select.mp3", kOtherIcon = SOUND "wheel_choose.mp3",
                           kBuildClick = SOUND "Tab_Click.mp3", kProduce = SOUND "UpGradeArrive.mp3",
                           kOrderFinish = SOUND "festival_progReached.mp3",
                           kOrderClaim = SOUND "countdown.mp3";
#undef SOUND

// 0 for coins, 1 for diamonds, 2 for crystals, else more.
int CurrencyOf(const ResourceBarKind& bar) {
  if (const auto* number = std::get_if<ResourceNumberBarType>(&bar)) return static_cast<int>(*number);
  if (const auto* side = std::get_if<ResourceSidebarType>(&bar)) return static_cast<int>(*side);
  return INT32_MAX;
}

}  // namespace

SoundModule::SoundModule() : BaseModule(ModuleType::Common) {
  clicks_ = Run::Get<ButtonPresses>().onUp.Subscribe([this](Button& button) {
    if (button.clickSound) PlayClick();
  });
  // No subscription is kept for this one, so it asks GameManager for the module instead of holding
  // on to `this`.
  Run::Get<ToggleTaps>().onTap.Add([](Toggle&) { GameManager::SoundModule().PlayClick(); });
}

// Back from a mini-game, its music gives way to the island's.
void SoundModule::Init() {
  restarts_ = Run::Get<GameManager>().onRestartModule.Subscribe([this] { InitMusic(); });
}

void SoundModule::Destroy() {
  // Ended before StopAll, so that no restart can begin the music again afterwards.
  restarts_.End();
  StopAll();
}

void SoundModule::InitMusic() {
  const auto& settings = Run::Get<SettingsStore>();
  // A setting that was never stored counts as on. For the music, on also means that it starts.
  SetCanPlayMusic(settings.GetInt("MusicOn", 1) == 1);
  SetCanPlaySound(settings.GetInt("SoundOn", 1) == 1);
  SetCanPlayLoopSound(settings.GetInt("LoopSoundOn", 1) == 1);
}

void SoundModule::SetCanPlaySound(bool on) {
  canPlaySound_ = on;
  if (!on) StopSound();
}

void SoundModule::SetCanPlayMusic(bool on) {
  canPlayMusic_ = on;
  // Unlike the other two switches, this one plays something when it is turned on.
  on ? PlayMusic(BgPath) : StopMusic();
}

void SoundModule::SetCanPlayLoopSound(bool on) {
  canPlayLoopSound_ = on;
  if (!on) StopLoopSound();
}

void SoundModule::PlaySound(std::string_view path, float volume, float pitch) {
  if (!canPlaySound_) return;
  if (const Sound* clip = Run::Get<Speaker>().Find(path))
    Play(*clip, {.volume = volume, .pitch = pitch});
  else
    LogError("PlaySound clip is null");
}

// Climbs a scale of five notes to the octave and returns the factor for the speed of playback.
// Step 0 gives 1, step 3 is 7 semitones up and gives about 1.5, step 5 is a full octave and gives
// 2, and step 6 is 14 semitones. The step must not be negative, or the index would be, too.
float SoundModule::PitchOf(int step) {
  constexpr int kSteps[] = {0, 2, 4, 7, 9}, kOctave = 12;  // in semitones
  constexpr auto kNotes = int(std::size(kSteps));
  return std::exp2(float(step / kNotes * kOctave + kSteps[step % kNotes]) / kOctave);
}

// Two that begin together and sound the same would be one that is too loud.
bool SoundModule::HasJustBegun(const Sound& clip) const {
  constexpr double kTogether = 0.06;
  return std::ranges::any_of(sounds_, [&](const AudioSource& source) {
    // Compares the kind and not the clip, so two different clips of one kind also count as the
    // same.
    return source.IsPlaying() && source.Seconds() < kTogether && source.Current()->kind == clip.kind;
  });
}

void SoundModule::Play(const Sound& clip, const Playback& how) {
  if (HasJustBegun(clip)) return;
  auto source = std::ranges::find_if_not(sounds_, &AudioSource::IsPlaying);
  // When all sources are busy, a random one is cut off for the new sound.
  if (source == sounds_.end()) source = sounds_.begin() + Run::Get<Random>().Range(0, int(sounds_.size()));
  source->Play(clip, how);
}

void SoundModule::StopSound() {
  for (AudioSource& sound : sounds_) sound.Stop();
}

std::string_view SoundModule::Music() const {
  if (!music_.Current()) return "";
  return music_.Current()->name;
}

int SoundModule::SoundsPlaying() const {
  return static_cast<int>(
      std::count_if(sounds_.begin(), sounds_.end(), [](const auto& sound) { return sound.IsPlaying(); }));
}

void SoundModule::PlayMusic(std::string_view path) {
  if (!canPlayMusic_) return;
  const Sound* clip = Run::Get<Speaker>().Find(path);
  if (!clip) return LogError("PlaySound clip is null");
  // On the way back to the island several ask for its music, which would stumble over its first notes.
  constexpr double kFirstNotes = 10;
  // Asked for again after 4 seconds, the same music plays on at full volume; after 40 it starts
  // from the beginning.
  if (music_.Current() == clip && music_.Seconds() < kFirstNotes) return music_.SetVolume(1);
  music_.Play(*clip, {.loops = true});
}

void SoundModule::PlayLoopSound(std::string_view path) {
  if (!canPlayLoopSound_) return;
  if (const Sound* clip = Run::Get<Speaker>().Find(path))
    loop_.Play(*clip, {.loops = true});
  else
    LogError("PlayLoopSound clip is null");
}

void SoundModule::StopLoopSound(std::string_view clipName) {
  // Stops the loop only if it is still the named one, so a late call doesn't end another that has
  // replaced it.
  if (loop_.Current() && loop_.Current()->name == clipName) loop_.Stop();
}

void SoundModule::StopAll() {
  StopSound();
  StopMusic();
  StopLoopSound();
}

void SoundModule::PlayClick() { PlaySound(kClick); }
void SoundModule::PlayClickBuildSound() { PlaySound(kBuildClick); }
void SoundModule::PlayBubbleSound() { PlaySound(kOtherIcon); }

void SoundModule::PlayResourceAppearSound(const ResourceBarKind& bar) {
  const int currency = CurrencyOf(bar);
  if (currency <= 2) return PlaySound(currency == 0 ? kCoinAppear : kGemAppear);
  // This way goes past PlaySound, so it has to look at the switch itself.
  if (!canPlaySound_) return;
  const Sound& clip = *Run::Get<Speaker>().Find(kExp);
  // Play would drop the sound as well, but NextOfStroke moves on with each call: asked first, a
  // dropped sound uses up no note of the scale.
  if (!HasJustBegun(clip)) Play(clip, {.pitch = NextOfStroke()});
}

// The goods of one stroke over the fields ring up a scale that fits the music, and down again.
float SoundModule::NextOfStroke() {
  constexpr int kUp = 5;
  constexpr double kPause = 0.7;
  const double now = Run::Get<Clock>().RealTime();
  // Counts from 0 to 9 and round again while the sounds follow within 0.7 seconds; after a longer
  // pause it starts at 0.
  stroke_ = now - lastOfStroke_ < kPause ? (stroke_ + 1) % (2 * kUp) : 0;
  lastOfStroke_ = now;
  // Folds the count into a way up and down: 0, 1, 2, 3, 4, 5, 4, 3, 2, 1. The top, step 5, is one
  // octave above the start.
  return PitchOf(kUp - std::abs(kUp - int(stroke_)));
}

void SoundModule::PlayResourceAnimEndSound(const ResourceBarKind& bar) {
  // All three currencies end with the same sound, though coins have their own when they appear.
  PlaySound(CurrencyOf(bar) <= 2 ? kCoin : kOtherIcon);
}

void SoundModule::PlayMergeSound(MergeAudioType type) {
  switch (type) {
    case MergeAudioType::Select:
      return PlaySound(kClick);
    case MergeAudioType::Produce:
      return PlaySound(kProduce);
    case MergeAudioType::OrderFinish:
      return PlaySound(kOrderFinish);
    case MergeAudioType::OrderClaim:
      return PlaySound(kOrderClaim);
  }
}

}  // namespace game
