// Plays sounds: files of the assets, and those that the game makes up for a name without a file.
//
//   AudioSource music;
//   if (const Sound* sound = Run::Get<Speaker>().Find("Sound/Farm_Music.ogg")) music.Play(*sound, 1, true);
#pragma once
#include <future>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct Mix_Chunk;

namespace engine {

class AudioSource;

struct Sound {
  std::string name;  // the asset's, without folder and ending
  double seconds = 0;
  std::shared_ptr<Mix_Chunk> sound;  // null where nobody could hear it
  // A whole piece of music takes a while to make up: whoever plays it starts when it is there.
  std::shared_future<std::shared_ptr<Mix_Chunk>> coming;
};

class Speaker {
 public:
  Speaker();
  ~Speaker();

  // Machines without a sound device are normal: then nothing is heard and all else goes on as it would.
  void Open();
  bool IsOpen() const { return open_; }
  // Starts what has had to wait. Once a frame.
  void Update();
  // While the game is in the background.
  void Pause(bool paused);

  // Null for an empty path. A broken file is logged by name, and a made-up sound takes its place.
  const Sound* Find(std::string_view path);

 private:
  friend class AudioSource;
  Sound Load(const std::string& path) const;
  int TakeChannel(AudioSource& source);

  bool open_ = false;
  std::vector<AudioSource*> channels_;  // who has them
  std::map<std::string, Sound, std::less<>> sounds_;
};

// One sound at a time.
class AudioSource {
 public:
  AudioSource();
  ~AudioSource();
  AudioSource(const AudioSource&) = delete;
  AudioSource& operator=(const AudioSource&) = delete;

  // From its beginning, in place of what it plays now. Volumes go from 0 to 1.
  void Play(const Sound& sound, float volume = 1, bool loop = false);
  void Stop();
  void SetVolume(float volume);

  bool IsPlaying() const;
  // What it plays or played last; null after Stop.
  const Sound* Current() const { return sound_; }
  float Volume() const { return volume_; }

 private:
  friend class Speaker;
  void Start();

  int channel_;
  const Sound* sound_ = nullptr;
  float volume_ = 1;
  bool loop_ = false, waits_ = false;
  double ends_ = 0;  // by the run's real time
};

}  // namespace engine
