/*
 * Turns the time of a clip into values on objects. Play picks a clip, binds its curves to joints
 * and shows its beginning at once; Update then calls Step each frame, which shows the values,
 * tells the calls that are due and reports the end, in this order. Listeners may play another clip
 * in the midst of any of these, so each step compares plays_ with the number it began with and
 * stops when it differs. Joints without a curve stay until they are back at rest.
 */
#include "engine/animation/Animator.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/ui/View.h"

namespace engine {

WIDGET(Animator)

void Animator::Use(std::shared_ptr<const ClipSet> set) {
  // It also empties playing_, so that OnEnable starts the first clip of the new set.
  Play("");  // lets go of the old set's curves
  set_ = std::move(set);
  if (ActiveAndEnabled()) OnEnable();
}

const ClipSet* Animator::Set() {
  if (!set_ && !clips.empty()) set_ = Run::Get<ClipSets>().Get(clips);
  return set_.get();
}

const Clip* Animator::Find(std::string_view clip) {
  const ClipSet* set = Set();
  return set ? set->Find(clip) : nullptr;
}

float Animator::Seconds(std::string_view clip) {
  const Clip* found = Find(clip);
  return found ? found->seconds : 0;
}

void Animator::OnEnable() {
  const ClipSet* set = Set();
  if (!set || set->clips.empty()) return;
  const std::string& first = set->clips.front().name;
  // A first clip begins anew here; any other clip goes on where it was.
  if (playing_.empty() || playing_ == first) Play(first);
}

void Animator::Play(std::string_view clip, PlayOptions options) {
  clip_ = Find(clip);
  playing_ = clip;
  ++plays_;
  // From 0.5 in a clip of 2 seconds starts at 1: calls before that are skipped, one at exactly 1
  // is still told.
  time_ = options.from * Length();
  calls_ = 0;
  while (clip_ && calls_ < clip_->calls.size() && clip_->calls[calls_].time < time_) ++calls_;
  fade_ = options.fade;
  faded_ = 0;
  onEnd_ = std::move(options.onEnd);
  FollowCurves();
  // Shows the first values without waiting for a frame. A clip without length, or one that isn't
  // there, calls onEnd from here, before Play returns.
  Step(0);
}

void Animator::FollowCurves() {
  // All joints are let go first; those that no curve takes up again move back to their rest.
  for (const auto& joint : joints_) joint->Follow(nullptr);
  if (!clip_) return;
  for (const Clip::Curve& curve : clip_->curves) {
    auto joint = std::find_if(joints_.begin(), joints_.end(), [&](const auto& j) { return j->Moves(curve); });
    if (joint == joints_.end()) {
      std::shared_ptr<Joint> found = Joint::Find(*object, curve);
      if (!found) {
        LogWarning("the clip '{}' finds no {} of '{}' below '{}'", clip_->name, curve.value, curve.object,
                   object->name);
        continue;
      }
      joint = joints_.insert(joints_.end(), std::move(found));
    }
    (*joint)->Follow(&curve);
  }
}

void Animator::Update() {
  if (playing_.empty()) OnEnable();  // its clips may have been named since
  if (still_) return;
  const uint32_t play = plays_;
  Step(Run::Get<Clock>().FrameTime());
  // A loop with a next clip gives way after its first round.
  if (play == plays_ && clip_ && !clip_->next.empty() && time_ >= Length()) Play(clip_->next);
}

void Animator::Step(float seconds) {
  const uint32_t play = plays_;
  time_ += seconds * speed;
  if (!Loops()) time_ = std::min<double>(time_, Length());
  // The fade runs in plain seconds, whatever the speed.
  faded_ += seconds;
  Show();
  TellCalls();
  const bool through = time_ >= Length();
  // Emptied before the call, since the callback may play a clip that brings its own onEnd.
  if (through && onEnd_ && play == plays_) std::exchange(onEnd_, nullptr)();
  if (play != plays_) return;
  // A fade may outlast its clip: 0.5 seconds of fade on a clip of 0.2 go on until 0.5.
  still_ = through && !Loops() && faded_ >= fade_ && (!clip_ || clip_->next.empty());
}

void Animator::Show() {
  const float share = faded_ < fade_ ? faded_ / fade_ : 1;
  const float time = Loops() ? static_cast<float>(std::fmod(time_, Length())) : static_cast<float>(time_);
  const uint32_t play = plays_;
  for (size_t i = 0; i < joints_.size(); ++i) {
    // A copy, because a listener that plays another clip can have this joint erased from the list
    // while it still works.
    const std::shared_ptr<Joint> joint = joints_[i];
    joint->Show(time, share);
    if (play != plays_) return;  // a listener has played another clip
  }
  if (share == 1) std::erase_if(joints_, [](const auto& joint) { return joint->Rests(); });
}

void Animator::TellCalls() {
  const uint32_t play = plays_;
  const size_t count = clip_ ? clip_->calls.size() : 0;
  while (play == plays_ && count > 0 && (Loops() || calls_ < count)) {
    const Clip::Call& call = clip_->calls[calls_ % count];
    // calls_ counts on through the rounds: with one call at 0.3 in a loop of 2 seconds, the second
    // is due at 1 * 2 + 0.3 = 2.3. A long frame tells all that it has passed.
    if (double(calls_ / count) * Length() + call.time > time_) return;
    // Before the listeners, as a Play among them sets the count anew.
    ++calls_;
    onCall.Raise(call.name);
  }
}

float Animator::Progress() const { return Length() > 0 ? static_cast<float>(time_ / Length()) : 1; }

Task<> Animator::End(std::stop_token stop) {
  const Ref<Animator> self = this;
  const auto hasEnded = [self, play = plays_] {
    // A loop counts as ended after its first round.
    return !self || self->plays_ != play || self->Progress() >= 1 || !self->ActiveAndEnabled();
  };
  if (hasEnded()) co_return;
  co_await WaitUntil(hasEnded, stop);
  if (!self) throw Cancelled();
}

void Animator::SetTrigger(std::string_view name) {
  const ClipSet* set = Set();
  if (!set) return;
  for (const Clip& clip : set->clips) {
    if (clip.on == name) return Play(clip.name);
  }
}

void Animator::SetBool(std::string_view name, bool value) {
  if (GetBool(name) == value) return;
  // Stored first, so that whoever hears of the new clip reads the new value. Switches and numbers
  // share this map.
  values_[std::string(name)] = value;
  SetTrigger(value ? std::string(name) : "!" + std::string(name));
}

void Animator::SetInt(std::string_view name, int value) {
  if (GetInt(name) == value) return;
  values_[std::string(name)] = value;
  SetTrigger(fmt::format("{}:{}", name, value));
}

int Animator::GetInt(std::string_view name) const { return ValueOr(values_, name); }

}  // namespace engine
