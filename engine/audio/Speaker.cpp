/*
 * Finds sounds by path and plays them through a mixing desk, which either SDL's audio device or a
 * recording empties. Find loads each path once and keeps the result: samples decoded from a file,
 * or a composed score that another thread renders. Play tries Start at once; while the samples
 * aren't ready, the source stays in the Speaker's waiting list and Update tries again. Open or
 * Record has to come before the first Find, since a made-up sound loaded while nothing is heard is
 * kept without samples.
 */
#include "engine/audio/Speaker.h"

#include <SDL_mixer.h>

#include <chrono>
#include <filesystem>
#include <stdexcept>

#include "engine/audio/Composer.h"
#include "engine/core/AssetPatches.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Sdl.h"

namespace engine {
namespace {

struct MixerLibrary : SharedLibrary {
  MixerLibrary() : SharedLibrary("libSDL2_mixer-2.0.so.0") {}
  IMPORT(Mix_CloseAudio)
  IMPORT(Mix_FreeChunk)
  IMPORT(Mix_HookMusic)
  IMPORT(Mix_LoadWAV)
  IMPORT(Mix_OpenAudioDevice)
};

const MixerLibrary& Mixer() { return Loaded<MixerLibrary>(); }

// Linux's sound system, under SDL. Its headers aren't needed for anything else.
struct AlsaLibrary : SharedLibrary {
  using Listener = void (*)(const char* file, int line, const char* function, int error, const char* format,
                            ...);
  AlsaLibrary() : SharedLibrary("libasound.so.2") {}
  int (*snd_lib_error_set_handler)(Listener) =
      reinterpret_cast<int (*)(Listener)>(Find("snd_lib_error_set_handler"));
};

void SayNothing(const char*, int, const char*, int, const char*, ...) {}

// Without a sound card it would fill the terminal. What matters of it comes back as SDL's error.
void QuietenAlsa() {
  try {
    Loaded<AlsaLibrary>().snd_lib_error_set_handler(SayNothing);
  } catch (const std::runtime_error&) {
    // Sound comes another way here.
  }
}

// The device wants more.
void Fetch(void* desk, uint8_t* stream, int bytes) {
  // SDL counts bytes, the desk single 16-bit values: 4096 bytes are 2048 values, or 1024 for each
  // ear. SDL calls this on its audio thread.
  static_cast<MixingDesk*>(desk)->Mix({reinterpret_cast<int16_t*>(stream), size_t(bytes) / sizeof(int16_t)});
}

std::shared_ptr<const Samples> MakeUp(const Score& score) {
  return std::make_shared<const Samples>(Render(score));
}

}  // namespace

Speaker::Speaker() = default;

Speaker::~Speaker() {
  if (!device_) return;
  // Unhooked first, so that Fetch isn't called again with a desk that is about to go.
  Mixer().Mix_HookMusic(nullptr, nullptr);
  Mixer().Mix_CloseAudio();
  Sdl().SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Speaker::Open() {
  // While recording, IsHeard is already true, so the hook isn't set and Update alone empties the
  // desk.
  if (IsHeard() || !OpenDevice()) return;
  Mixer().Mix_HookMusic(&Fetch, &desk_);
}

void Speaker::Record(const std::string& wavFile) {
  record_.emplace(wavFile);
  // SDL reads sound files only when it has a device. Nobody listens to this one.
  Sdl().SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
  // It may fail: record_ alone makes IsHeard true, and then every sound is made up instead of read
  // from its file.
  OpenDevice();
}

bool Speaker::OpenDevice() {
  QuietenAlsa();
  if (Sdl().SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
  // The 0 before the end allows no other format, so SDL converts for the card, and Fetch and Load
  // can count on 16-bit stereo at kSampleRate.
  if (Mixer().Mix_OpenAudioDevice(kSampleRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0) return device_ = true;
  LogInfo("no sound: {}", Sdl().SDL_GetError());
  Sdl().SDL_QuitSubSystem(SDL_INIT_AUDIO);
  return false;
}

const Sound* Speaker::Find(std::string_view path) {
  if (path.empty()) return nullptr;
  auto known = sounds_.find(path);
  // A map's entries stay where they are when others join, so sources can keep the pointer.
  if (known == sounds_.end()) known = sounds_.emplace(path, Load(std::string(path))).first;
  return &known->second;
}

Sound Speaker::Load(const std::string& path) const {
  const std::string name = std::filesystem::path(path).stem().string();
  const std::string* patch = Run::Get<AssetPatches>().Find(path);
  const auto file =
      patch ? std::filesystem::path(*patch) : std::filesystem::path(Files::Project("assets")) / path;
  // With an error code, a file that can't be looked up counts as missing instead of throwing.
  if (std::error_code none; device_ && std::filesystem::is_regular_file(file, none)) {
    // Whatever its format, it becomes the device's own.
    const std::unique_ptr<Mix_Chunk, decltype(Mixer().Mix_FreeChunk)> chunk{Mixer().Mix_LoadWAV(file.c_str()),
                                                                            Mixer().Mix_FreeChunk};
    if (chunk) {
      const auto* from = reinterpret_cast<const int16_t*>(chunk->abuf);
      std::promise<std::shared_ptr<const Samples>> samples;
      // Copied, because the chunk is freed at the end of this block. The promise is kept at once,
      // which gives files the same kind of future as made-up sounds.
      samples.set_value(std::make_shared<const Samples>(from, from + chunk->alen / sizeof(int16_t)));
      // Four bytes make one moment of both channels: 176400 bytes last one second.
      return {name, name, double(chunk->alen) / 4 / kSampleRate, samples.get_future().share()};
    }
    LogError("broken sound {}: {}", path, Sdl().SDL_GetError());
  }
  const auto [kind, score] = Compose(name);
  Sound sound{name, std::string(kind), score.seconds, {}};
  if (IsHeard()) sound.samples = std::async(std::launch::async, MakeUp, score).share();
  return sound;
}

void Speaker::Update() {
  std::erase_if(waiting_, [](AudioSource* source) { return source->Start(); });
  if (!record_) return;
  // The fraction of a sample is carried over, or the file would fall behind the game: 705.6 gives
  // 705 now and leaves 0.6 for the next frame.
  unrecorded_ += double(Run::Get<Clock>().UnscaledFrameTime()) * kSampleRate;
  Samples frames(2 * size_t(unrecorded_));
  unrecorded_ -= double(frames.size() / 2);
  desk_.Mix(frames);
  record_->Write(frames);
}

AudioSource::~AudioSource() {
  if (Run::Find<Speaker>()) Stop();
}

void AudioSource::Play(const Sound& sound, const Playback& how) {
  Speaker& speaker = Run::Get<Speaker>();
  // Else a source that plays anew while it waits would be in the list twice.
  std::erase(speaker.waiting_, this);
  sound_ = &sound;
  how_ = how;
  // Time runs from here even if the samples come later or never, so IsPlaying answers alike on a
  // machine without sound.
  began_ = Run::Get<Clock>().RealTime();
  if (!Start()) speaker.waiting_.push_back(this);
}

bool AudioSource::Start() {
  using namespace std::chrono_literals;
  Speaker& speaker = Run::Get<Speaker>();
  // Nothing will ever come, so there is nothing to wait for.
  if (!sound_->samples.valid()) return true;
  // A recording has all the time that it needs.
  if (!speaker.record_ && sound_->samples.wait_for(0s) != std::future_status::ready) return false;
  // The old voice fades only now that the new samples are there. In a recording, get() below waits
  // for them.
  speaker.desk_.Stop(voice_, fadeSeconds_);
  voice_ = speaker.desk_.Play(sound_->samples.get(), how_);
  return true;
}

void AudioSource::Stop() {
  Speaker& speaker = Run::Get<Speaker>();
  std::erase(speaker.waiting_, this);
  speaker.desk_.Stop(voice_, fadeSeconds_);
  voice_ = 0;
  sound_ = nullptr;
}

void AudioSource::SetVolume(float volume) {
  // Kept as well, so that a sound that still waits starts with this volume.
  how_.volume = volume;
  Run::Get<Speaker>().desk_.SetVolume(voice_, volume);
}

double AudioSource::Seconds() const { return Run::Get<Clock>().RealTime() - began_; }

bool AudioSource::IsPlaying() const {
  // A higher pitch is over sooner: 3 seconds at pitch 2 last 1.5.
  return sound_ && (how_.loops || Seconds() < sound_->seconds / double(how_.pitch));
}

}  // namespace engine
