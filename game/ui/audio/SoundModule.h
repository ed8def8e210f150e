// Music and sounds, with the player's switches for them.
#pragma once
#include <array>
#include <optional>
#include <string_view>

#include "engine/audio/Speaker.h"
#include "game/shell/BaseModule.h"
#include "game/ui/ResourceBarKind.h"

namespace game {

enum class MergeAudioType { Select = 1, Produce, OrderFinish, OrderClaim };

class SoundModule : public BaseModule {
 public:
  static constexpr bool kRenewed = false;  // buttons sound before anybody has signed in

  static constexpr std::string_view BgPath = "Assets/halcyraartresource/Sound/HallOfHonor_Music.ogg";

  SoundModule();

  // The home island's music, as far as the stored switches allow it.
  void InitMusic();

  bool CanPlaySound() const { return canPlaySound_; }
  bool CanPlayMusic() const { return canPlayMusic_; }
  bool CanPlayLoopSound() const { return canPlayLoopSound_; }
  void SetCanPlaySound(bool on);
  // On: the home island's music begins anew, whatever played before.
  void SetCanPlayMusic(bool on);
  void SetCanPlayLoopSound(bool on);

  // Sounds that end by themselves. With ten of them going on, one makes room for the next. What sounds the
  // same and begins at the same moment is played once.
  void PlaySound(std::string_view path, float volume = 1, float pitch = 1);
  // The pitch of the n-th of a scale that fits the music, from 0.
  static float PitchOf(int step);
  void StopSound();

  void PlayMusic(std::string_view path);
  void StopMusic() { music_.Stop(); }
  // Until the next piece.
  void SetBgMusicVolume(float volume) { music_.SetVolume(volume); }

  // One at a time, until it is stopped by the name of its clip.
  void PlayLoopSound(std::string_view path);
  void StopLoopSound(std::string_view clipName);
  void StopLoopSound() { loop_.Stop(); }
  void StopAll();

  // The name of the piece that plays, or nothing.
  std::string_view Music() const;
  // Since its beginning.
  double MusicSeconds() const { return music_.Seconds(); }
  int SoundsPlaying() const;
  bool IsLoopPlaying() const { return loop_.IsPlaying(); }

  void PlayClick();
  void PlayClickBuildSound();
  void PlayBubbleSound();
  // A reward sets off to its bar, and arrives there.
  void PlayResourceAppearSound(const ResourceBarKind& bar);
  void PlayResourceAnimEndSound(const ResourceBarKind& bar);
  void PlayMergeSound(MergeAudioType type);

  void Init() override;
  void Destroy() override;

 private:
  bool HasJustBegun(const Sound& clip) const;
  void Play(const Sound& clip, const Playback& how);
  float NextOfStroke();

  bool canPlaySound_ = true, canPlayMusic_ = true, canPlayLoopSound_ = true;
  AudioSource music_{0.6f}, loop_{0.2f};
  std::array<AudioSource, 10> sounds_;
  // The goods of one stroke over the fields ring one after the other, each at its own pitch.
  size_t stroke_ = 0;  // the latest one's place in the scale
  double lastOfStroke_ = -1;
  Subscription restarts_;
  Subscription clicks_;  // heard before anybody has signed in, too
};

}  // namespace game
