/*
 * Makes tweens as states in the shared Tweens engine, which moves them on from frame to frame.
 * Start takes a state and fills in the options; the makers may then add an apply function, a step
 * function or parts. A start value that belongs to an object is read at the first step, so a
 * delayed or chained tween begins from where the object stands by then. The Tween handed back owns
 * nothing.
 */
#include "engine/animation/Tween.h"

#include <numbers>

#include "engine/animation/Tweens.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"

namespace engine {
namespace {

using Place = tween::Property<&Object::LocalPosition, &Object::SetLocalPosition>;
struct Size {
  using Owner = Object;
  using Value = Vec3;
  static const Vec3& Get(const Object& object) { return object.LocalScale(); }
  static void Set(Object& object, const Vec3& scale) { object.SetLocalScale(scale); }
};

// A movement whose course depends on where it starts: gives the property course(start, t).
template <class Property, class Course>
std::function<void(float)> From(Object* object, Course course) {
  using Value = typename Property::Value;
  // The start is read at the first call and kept for later loops. The engine ends a tween whose
  // object is gone before calling this, so `object` needs no test.
  return [object = Ref<Object>(object), course, start = std::optional<Value>()](float t) mutable {
    if (!start) start = Property::Get(*object);
    Property::Set(*object, course(*start, t));
  };
}

// How far from its rest something is that swings, less each time.
auto Punch(Vec3 by, int swings) {
  return [by, swings](float t) {
    // The sine makes `swings` half waves, and 1 - t brings them to 0. With 5 swings, t = 0.1 gives
    // 0.9 of `by` and t = 0.3 gives -0.7.
    return by * ((1 - t) * std::sin(t * float(swings) * std::numbers::pi_v<float>));
  };
}

auto Shake(Vec3 strength, int swings) {
  Random& random = Run::Get<Random>();
  std::uniform_real_distribution<float> any(-1, 1);
  std::vector<Vec3> offsets(std::max(1, swings) + 1);
  // The first and last offsets stay 0, so a shake begins and ends at rest. With 10 swings there
  // are 11, and number 5 has at most half the strength.
  for (size_t i = 1; i + 1 < offsets.size(); ++i)
    offsets[i] = strength * Vec3(any(random), any(random), any(random)) * (1 - float(i) / float(swings));
  return [offsets = std::move(offsets)](float t) {
    // An ease may lead t outside 0 to 1. At t = 1 with 11 offsets, `at` is 10 and i is held at 9,
    // so i + 1 exists.
    const float at = std::clamp(t, 0.f, 1.f) * float(offsets.size() - 1);
    const size_t i = std::min(static_cast<size_t>(at), offsets.size() - 2);
    return glm::mix(offsets[i], offsets[i + 1], at - float(i));
  };
}

}  // namespace

Tween Tween::Move(Object* object, Vec3 to, float seconds, TweenOptions options) {
  return Approach<Place>(object, to, seconds, options);
}
Tween Tween::MoveInWorld(Object* object, Vec3 to, float seconds, TweenOptions options) {
  return To<&Object::Position, &Object::SetPosition>(object, to, seconds, std::move(options));
}
Tween Tween::Scale(Object* object, Vec3 to, float seconds, TweenOptions options) {
  return Approach<Size>(object, to, seconds, options);
}
Tween Tween::Scale(Object* object, float to, float seconds, TweenOptions options) {
  return Approach<Size>(object, Vec3(to), seconds, options);
}
Tween Tween::Rotate(Object* object, Quat to, float seconds, TweenOptions options) {
  return To<&Object::LocalRotation, &Object::SetLocalRotation>(object, to, seconds, std::move(options));
}

Tween Tween::Turn(Object* object, float degrees, Vec3 axis, float seconds, TweenOptions options) {
  using Rotation = tween::Property<&Object::LocalRotation, &Object::SetLocalRotation>;
  const auto course = [angle = glm::radians(degrees), axis](const Quat& start, float t) {
    // Scaling the angle keeps full turns, which mixing two rotations would lose: 720 degrees stand
    // at 360 when t is 0.5. The axis is the object's own and must have length 1.
    return start * glm::angleAxis(angle * t, axis);
  };
  return Steps(object, seconds, From<Rotation>(object, course), options);
}

Tween Tween::Jump(Object* object, Vec3 to, float height, int jumps, float seconds, TweenOptions options) {
  const auto course = [to, height, jumps](const Vec3& start, float t) {
    // The share of the current jump. The parabola below peaks at 0.5: with 2 jumps, at t = 0.25
    // and 0.75. From t = 1 on, an overshooting ease begins no further jump.
    const float arc = t < 1 ? t * float(jumps) - std::floor(t * float(jumps)) : 0;
    return tween::Mix(start, to, t) + Vec3(0, 4 * height * arc * (1 - arc), 0);
  };
  return Steps(object, seconds, From<Place>(object, course), options);
}

Tween Tween::Follow(Object* object, Path path, float seconds, TweenOptions options) {
  const auto course = [path = std::move(path)](const Vec3&, float t) { return path.At(t); };
  return Steps(object, seconds, From<Place>(object, course), options);
}

// The object may be swinging already: then it rests where that swing began, not where it is now.
template <class Property>
void Tween::SwingAboutRest(TweenState& state, Entity* entity, float t) {
  auto& object = static_cast<Object&>(*entity);
  if (!state.begun) {
    const auto& running = Run::Get<Tweens>().running_;
    // `apply` differs by property, so a punch and a shake of the place replace each other, while a
    // swing of the size goes on. This tween has not begun and can't find itself.
    const auto before = std::ranges::find_if(running, [&](const TweenState* other) {
      return other->apply == state.apply && other->owner.Get() == entity && other->begun && !other->killed;
    });
    state.from = before != running.end() ? (*before)->from : tween::Pack<Vec3>(Property::Get(object));
    if (before != running.end()) Tweens::Kill(**before);  // whoever waits for its end may begin others
  }
  Property::Set(object, tween::Unpack<Vec3>(state.from) + state.extras->swing(t));
}

template <class Property>
Tween Tween::Swing(Object* object, float seconds, std::function<Vec3(float)> swing, TweenOptions& options) {
  TweenState& state = Start(object, seconds, options);
  state.apply = &SwingAboutRest<Property>;
  state.More().swing = std::move(swing);
  return Tween(&state);
}

Tween Tween::PunchPosition(Object* object, Vec3 by, float seconds, int swings, TweenOptions options) {
  return Swing<Place>(object, seconds, Punch(by, swings), options);
}
Tween Tween::PunchScale(Object* object, Vec3 by, float seconds, int swings, TweenOptions options) {
  return Swing<Size>(object, seconds, Punch(by, swings), options);
}
Tween Tween::ShakePosition(Object* object, Vec3 strength, float seconds, int swings, TweenOptions options) {
  return Swing<Place>(object, seconds, Shake(strength, swings), options);
}
Tween Tween::ShakeScale(Object* object, Vec3 strength, float seconds, int swings, TweenOptions options) {
  return Swing<Size>(object, seconds, Shake(strength, swings), options);
}

Tween Tween::Chain(TweenOwner owner, std::vector<Tween> parts, TweenOptions options) {
  return Join(owner, parts, true, options);
}
Tween Tween::Together(TweenOwner owner, std::vector<Tween> parts, TweenOptions options) {
  return Join(owner, parts, false, options);
}
Tween Tween::Pause(float seconds) {
  TweenOptions options;
  return Tween(&Start(nullptr, seconds, options));
}
Tween Tween::Call(std::function<void()> function) {
  TweenOptions options{.onComplete = std::move(function)};
  return Tween(&Start(nullptr, 0, options));
}

bool Tween::Running() const {
  // States are reused with a higher generation, so an old Tween doesn't match the next one in its
  // place. The engine is looked for first because the state's memory goes with it.
  return state_ && Run::Find<Tweens>() && state_->generation == generation_ && !state_->killed;
}

void Tween::Kill() {
  if (Running()) Tweens::Kill(*state_);
}

void Tween::KillAll(const Entity* owner) {
  const auto& running = Run::Get<Tweens>().running_;
  // A null owner kills nothing, though ownerless tweens would match it. The size is read afresh
  // because a Kill may lead to new tweens in the list.
  for (size_t i = 0; owner && i < running.size(); ++i)
    if (running[i]->owner.Get() == owner) Tweens::Kill(*running[i]);
}

Task<> Tween::End(std::stop_token stop) const {
  Tween tween = *this;
  if (!tween.Running()) co_return;
  auto& ended = tween.state_->More().ended;
  if (!ended) ended = std::make_unique<TaskSource<>>();
  try {
    co_await ended->Get(stop);
  } catch (const Cancelled&) {
    // If the owner was destroyed, the state is already recycled and this does nothing; after a
    // stopped wait it ends the tween.
    tween.Kill();
    throw;
  }
}

TweenState& Tween::Start(TweenOwner owner, double seconds, TweenOptions& options) {
  Tweens& tweens = Run::Get<Tweens>();
  TweenState& state = tweens.Add();
  state.owner = owner.entity;
  state.bound = owner.bound;
  state.unscaled = options.unscaled;
  // `unscaled` must be set by now, as it chooses the clock.
  state.start = tweens.Now(state);
  state.seconds = seconds;
  state.delay = options.delay;
  state.loops = options.loops;
  state.alternate = options.alternate;
  state.ease = options.ease;
  if (options.onComplete) state.More().onComplete = std::move(options.onComplete);
  if (options.curve) state.More().curve = std::move(options.curve);
  return state;
}

Tween Tween::Steps(TweenOwner owner, float seconds, std::function<void(float)> step, TweenOptions& options) {
  TweenState& state = Start(owner, seconds, options);
  state.More().step = std::move(step);
  return Tween(&state);
}

Tween Tween::Join(TweenOwner owner, std::vector<Tween>& parts, bool chained, TweenOptions& options) {
  TweenState& whole = Start(owner, 0, options);
  auto& states = whole.More().parts;
  states.reserve(parts.size());
  for (const Tween& tween : parts) {
    if (!tween.Running()) continue;
    // The whole takes over the part's state. The husk is marked killed, so the engine frees it
    // without running it.
    TweenState& part = states.emplace_back(std::move(*tween.state_));
    tween.state_->killed = true;
    if (part.loops < 0) {
      LogError("a part of other tweens can't loop for ever");
      part.loops = 1;
    }
    // A pause of 1 s and a move of 2 s with a delay of 0.5 s, chained, start at 0 and 1 and make
    // 3.5 s. Together, both start at 0 and make 2.5 s.
    part.start = chained ? whole.seconds : 0;
    whole.seconds = std::max(whole.seconds, part.start + part.Length());
  }
  return Tween(&whole);
}

}  // namespace engine
