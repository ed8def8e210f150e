// Plays clips on an object and on those below it, one at a time.
//
//   animator->Play("Open");
//   animator->Play("Open", {.onEnd = [this] { ShowCoins(); }});
//   co_await animator->End(stop);
//   animator->SetTrigger("Claimed");   // the clip that says on=Claimed
//
// A clip that isn't there moves nothing and ends at once. Values that only the last clip moved go back to
// where they stood before it.
#pragma once
#include "engine/animation/Joint.h"
#include "engine/core/Signal.h"
#include "engine/core/Task.h"

namespace engine {

struct PlayOptions {
  float from = 0;               // how much of the clip is over when it begins, 0 to 1
  float fade = 0;               // seconds in which it takes over from the last one
  std::function<void()> onEnd;  // when it has been through once; not when another one takes its place
};

class Animator : public Component {
 public:
  std::string clips;  // the name of the set: "Chest" is assets/clips/Chest.clips
  float speed = 1;
  FIELDS(clips, speed)

  Animator() = default;
  Animator(const Animator& other)
      : Component(other), clips(other.clips), speed(other.speed), set_(other.set_) {}
  // Plays from a set made by code, its first clip at once.
  void Use(std::shared_ptr<const ClipSet> set);

  // The first clip of the set plays by itself whenever the object becomes active, until another one has been
  // played.
  void Play(std::string_view clip, PlayOptions options = {});
  // Waits until what plays now has been through once or can't go on. Cancelled when the animator is
  // destroyed.
  Task<> End(std::stop_token stop);

  // Plays the clip with on=NAME; a clip without "on" has its own name there.
  void SetTrigger(std::string_view name);
  // The same when the value changes: on=NAME for true, on=!NAME for false, on=NAME:3 for a number.
  void SetBool(std::string_view name, bool value);
  void SetInt(std::string_view name, int value);
  bool GetBool(std::string_view name) const { return GetInt(name) != 0; }
  int GetInt(std::string_view name) const;

  // What plays, or was played last.
  const std::string& Playing() const { return playing_; }
  // How much of it is over; 1 from its end on. A loop goes on to 2 and further.
  float Progress() const;
  // How long a clip lasts; 0 when there is none of that name.
  float Seconds(std::string_view clip);

  // The calls that stand in the clips, by name.
  Signal<const std::string&> onCall;

  void OnEnable() override;
  void Update() override;

 private:
  const ClipSet* Set();
  const Clip* Find(std::string_view clip);
  void FollowCurves();
  void Step(float seconds);
  void Show();
  void TellCalls();
  float Length() const { return clip_ ? clip_->seconds : 0; }
  bool Loops() const { return clip_ && clip_->loop && clip_->seconds > 0; }

  std::shared_ptr<const ClipSet> set_;
  std::map<std::string, int, std::less<>> values_;
  std::vector<std::shared_ptr<Joint>> joints_;

  std::string playing_;
  const Clip* clip_ = nullptr;  // null when it isn't there
  uint32_t plays_ = 0;          // so far, to notice when a listener plays something else
  double time_ = 0;             // since it began, through all rounds of a loop
  size_t calls_ = 0;            // that were told, in all rounds
  float fade_ = 0, faded_ = 0;
  bool still_ = true;  // nothing moves any more
  std::function<void()> onEnd_;
};

}  // namespace engine
