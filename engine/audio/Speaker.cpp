#include "engine/audio/Speaker.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <filesystem>
#include <limits>
#include <stdexcept>

#include "engine/audio/Composer.h"
#include "engine/core/AssetPatches.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Sdl.h"

namespace engine {
namespace {

struct MixerLibrary : SharedLibrary {
  MixerLibrary() : SharedLibrary("libSDL2_mixer-2.0.so.0") {}
  IMPORT(Mix_AllocateChannels)
  IMPORT(Mix_CloseAudio)
  IMPORT(Mix_FreeChunk)
  IMPORT(Mix_HaltChannel)
  IMPORT(Mix_LoadWAV)
  IMPORT(Mix_OpenAudioDevice)
  IMPORT(Mix_Pause)
  IMPORT(Mix_PlayChannel)
  IMPORT(Mix_Resume)
  IMPORT(Mix_Volume)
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

std::shared_ptr<Mix_Chunk> MadeUp(const Score& score) {
  struct Samples {
    std::vector<int16_t> samples;
    Mix_Chunk chunk;
  };
  auto sound = std::make_shared<Samples>();
  sound->samples = Render(score);
  sound->chunk = {0, reinterpret_cast<uint8_t*>(sound->samples.data()),
                  static_cast<uint32_t>(sound->samples.size() * 2), MIX_MAX_VOLUME};
  return {sound, &sound->chunk};
}

}  // namespace

Speaker::Speaker() = default;

Speaker::~Speaker() {
  if (!open_) return;
  Mixer().Mix_HaltChannel(-1);
  sounds_.clear();
  Mixer().Mix_CloseAudio();
  Sdl().SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Speaker::Open() {
  if (open_) return;
  QuietenAlsa();
  if (Sdl().SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
  if (Mixer().Mix_OpenAudioDevice(kSampleRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) != 0) {
    LogInfo("no sound: {}", Sdl().SDL_GetError());
    return Sdl().SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  open_ = true;
  Mixer().Mix_AllocateChannels(static_cast<int>(std::max<size_t>(channels_.size(), 16)));
}

void Speaker::Pause(bool paused) {
  if (open_) paused ? Mixer().Mix_Pause(-1) : Mixer().Mix_Resume(-1);
}

const Sound* Speaker::Find(std::string_view path) {
  if (path.empty()) return nullptr;
  auto known = sounds_.find(path);
  if (known == sounds_.end()) known = sounds_.emplace(path, Load(std::string(path))).first;
  return &known->second;
}

Sound Speaker::Load(const std::string& path) const {
  const std::string name = std::filesystem::path(path).stem().string();
  const std::string* patch = Run::Get<AssetPatches>().Find(path);
  const auto file = patch ? std::filesystem::path(*patch) : std::filesystem::path(BUILTIN_ASSETS) / path;
  if (std::error_code none; open_ && std::filesystem::is_regular_file(file, none)) {
    // Whatever its format, it becomes the device's own.
    if (std::shared_ptr<Mix_Chunk> sound{Mixer().Mix_LoadWAV(file.c_str()), Mixer().Mix_FreeChunk})
      return {name, double(sound->alen) / 4 / kSampleRate, sound};
    LogError("broken sound {}: {}", path, Sdl().SDL_GetError());
  }
  const Score score = Compose(name);
  if (!open_) return {name, score.seconds};
  if (score.seconds < 5) return {name, score.seconds, MadeUp(score)};
  return {name, score.seconds, nullptr, std::async(std::launch::async, MadeUp, score).share()};
}

void Speaker::Update() {
  for (AudioSource* source : channels_) {
    if (source && source->waits_) source->Start();
  }
}

int Speaker::TakeChannel(AudioSource& source) {
  auto free = std::find(channels_.begin(), channels_.end(), nullptr);
  if (free == channels_.end()) free = channels_.insert(free, nullptr);
  *free = &source;
  const auto channel = static_cast<int>(free - channels_.begin());
  if (open_ && Mixer().Mix_AllocateChannels(-1) <= channel) Mixer().Mix_AllocateChannels(channel + 1);
  return channel;
}

AudioSource::AudioSource() : channel_(Run::Get<Speaker>().TakeChannel(*this)) {}

AudioSource::~AudioSource() {
  Speaker* speaker = Run::Find<Speaker>();
  if (!speaker) return;
  Stop();
  speaker->channels_[static_cast<size_t>(channel_)] = nullptr;
}

void AudioSource::Play(const Sound& sound, float volume, bool loop) {
  Stop();
  sound_ = &sound;
  SetVolume(volume);
  ends_ = loop ? std::numeric_limits<double>::infinity() : Run::Get<Clock>().RealTime() + sound.seconds;
  loop_ = loop;
  Start();
}

void AudioSource::Start() {
  using namespace std::chrono_literals;
  waits_ = sound_->coming.valid() && sound_->coming.wait_for(0s) != std::future_status::ready;
  if (waits_ || !Run::Get<Speaker>().IsOpen()) return;
  const auto& sound = sound_->coming.valid() ? sound_->coming.get() : sound_->sound;
  if (sound) Mixer().Mix_PlayChannel(channel_, sound.get(), loop_ ? -1 : 0);
}

void AudioSource::Stop() {
  if (sound_ && Run::Get<Speaker>().IsOpen()) Mixer().Mix_HaltChannel(channel_);
  sound_ = nullptr;
  waits_ = false;
  ends_ = 0;
}

void AudioSource::SetVolume(float volume) {
  volume_ = std::clamp(volume, 0.f, 1.f);
  if (Run::Get<Speaker>().IsOpen()) Mixer().Mix_Volume(channel_, static_cast<int>(volume_ * MIX_MAX_VOLUME));
}

bool AudioSource::IsPlaying() const { return sound_ && Run::Get<Clock>().RealTime() < ends_; }

}  // namespace engine
