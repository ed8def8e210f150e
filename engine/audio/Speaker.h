// Plays sounds: files of the assets, and those that the game makes up for a name without a file.
//
//   AudioSource music;
//   if (const Sound* sound = Run::Get<Speaker>().Find("Sound/Farm_Music.ogg"))
//     music.Play(*sound, {.loops = true});
#pragma once
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/MixingDesk.h"
#include "engine/audio/WavFile.h"

namespace engine {

class AudioSource;

struct Sound {
  std::string name;  // the asset's, without folder and ending
  std::string kind;  // sounds of one kind can't be told apart
  double seconds = 0;
  // Making up a piece of music takes a second, and whoever plays the piece starts then. Not valid when nobody
  // could hear the sound.
  std::shared_future<std::shared_ptr<const Samples>> samples;
};

class Speaker {
 public:
  Speaker();
  ~Speaker();

  // Machines without a sound device are normal: then nothing is heard and all else goes on as it would.
  void Open();
  // Plays into a file instead, in the game's own time. Throws a std::runtime_error when it can't be written.
  void Record(const std::string& wavFile);

  // Starts what has had to wait. Once a frame.
  void Update();
  // While the game is in the background.
  void Pause(bool paused) { desk_.Pause(paused); }

  // Null for an empty path. A broken file is logged by name, and a made-up sound takes its place.
  const Sound* Find(std::string_view path);

 private:
  friend class AudioSource;
  bool OpenDevice();
  bool IsHeard() const { return device_ || record_; }
  Sound Load(const std::string& path) const;

  MixingDesk desk_;
  bool device_ = false;
  std::optional<WavFile> record_;
  double unrecorded_ = 0;  // samples of the time that has passed
  std::vector<AudioSource*> waiting_;
  std::map<std::string, Sound, std::less<>> sounds_;
};

// One sound at a time.
class AudioSource {
 public:
  // A sound that is stopped takes that long to fall silent. Without any time one would hear a click.
  explicit AudioSource(float fadeSeconds = 0.015f) : fadeSeconds_(fadeSeconds) {}
  ~AudioSource();
  AudioSource(const AudioSource&) = delete;
  AudioSource& operator=(const AudioSource&) = delete;

  // Plays the sound from its beginning. Another sound that plays now goes on until the new one has been made
  // up.
  void Play(const Sound& sound, const Playback& how = {});
  void Stop();
  void SetVolume(float volume);

  bool IsPlaying() const;
  // Since the sound began.
  double Seconds() const;
  // What it plays or played last; null after Stop.
  const Sound* Current() const { return sound_; }

 private:
  friend class Speaker;
  // False while the sound is still being made up.
  bool Start();

  const float fadeSeconds_;
  const Sound* sound_ = nullptr;
  Playback how_;
  MixingDesk::Voice voice_ = 0;
  double began_ = 0;  // by the run's real time
};

}  // namespace engine
