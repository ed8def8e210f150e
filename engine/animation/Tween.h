// Movements that run by themselves, from where a value stands to where it shall be.
//
//   Tween::Scale(icon, 1.2f, 0.3f, {.ease = Ease::OutBack});
//   Tween::To<&Group::alpha>(group, 0, 0.5f, {.onComplete = [this] { Close(); }});
//   Tween pulse = Tween::Chain(icon, {Tween::Scale(icon, 1.1f, 0.5f), Tween::Scale(icon, 1, 0.5f)},
//                              {.loops = Tween::kForever});
//   pulse.Kill();
//   co_await Tween::Move(npc, home, 2).End(stop);
//
// Each has an owner, mostly what it moves, and stops with it. Main thread only.
#pragma once
#include "engine/animation/Path.h"
#include "engine/animation/TweenState.h"
#include "engine/core/Task.h"
#include "engine/scene/Object.h"

namespace engine {

// What a tween belongs to; null for one that nothing but Kill() ends before its time.
struct TweenOwner {
  TweenOwner(std::nullptr_t) : bound(false) {}
  TweenOwner(Entity* entity) : entity(entity) {}
  template <class T>
  TweenOwner(const Ref<T>& ref) : entity(ref.Get()) {}
  Entity* entity = nullptr;
  bool bound = true;
};

// Refers to a running tween, which goes on without it. An empty one, or one whose tween has ended, is fine to
// use.
class Tween {
 public:
  static constexpr int kForever = -1;

  // --- Objects. Places and sizes are relative to the parent ---
  static Tween Move(Object* object, Vec3 to, float seconds, TweenOptions options = {});
  static Tween MoveInWorld(Object* object, Vec3 to, float seconds, TweenOptions options = {});
  static Tween Scale(Object* object, Vec3 to, float seconds, TweenOptions options = {});
  static Tween Scale(Object* object, float to, float seconds, TweenOptions options = {});
  // The short way round.
  static Tween Rotate(Object* object, Quat to, float seconds, TweenOptions options = {});
  // By so many degrees about an axis, from how it stands now; more than 360 are more than one turn.
  static Tween Turn(Object* object, float degrees, Vec3 axis, float seconds, TweenOptions options = {});
  // To a place in `jumps` arcs of that height.
  static Tween Jump(Object* object, Vec3 to, float height, int jumps, float seconds,
                    TweenOptions options = {});
  // From the path's first point to its last. Takes path.Length() / speed seconds at a given speed.
  static Tween Follow(Object* object, Path path, float seconds, TweenOptions options = {});
  // Swings so far to both sides, less each time, and ends as it began. One that begins during another takes
  // its place, and ends as that began.
  static Tween PunchPosition(Object* object, Vec3 by, float seconds, int swings = 5,
                             TweenOptions options = {});
  static Tween PunchScale(Object* object, Vec3 by, float seconds, int swings = 5, TweenOptions options = {});
  // The same with random swings of up to that strength.
  static Tween ShakePosition(Object* object, Vec3 strength, float seconds, int swings = 10,
                             TweenOptions options = {});
  static Tween ShakeScale(Object* object, Vec3 strength, float seconds, int swings = 10,
                          TweenOptions options = {});

  // --- Any value: a number, vector, colour or rotation ---
  // A field, as &Group::alpha, or a pair of functions, as &Box::Position and &Box::SetPosition.
  template <auto field>
  static Tween To(tween::OwnerOf<field>* owner, tween::ValueOf<field> to, float seconds,
                  TweenOptions options = {}) {
    return Approach<tween::Field<field>>(owner, to, seconds, options);
  }
  template <auto get, auto set>
  static Tween To(tween::OwnerOf<get>* owner, tween::ValueOf<get> to, float seconds,
                  TweenOptions options = {}) {
    return Approach<tween::Property<get, set>>(owner, to, seconds, options);
  }
  // Gives every step's value to the function.
  template <class T>
  static Tween Value(TweenOwner owner, T from, std::type_identity_t<T> to, float seconds,
                     std::type_identity_t<std::function<void(const T&)>> step, TweenOptions options = {}) {
    return Steps(
        owner, seconds, [from, to, step = std::move(step)](float t) { step(tween::Mix<T>(from, to, t)); },
        options);
  }

  // --- Several. The parts stop running by themselves, and none may loop for ever ---
  // One after the other. A part whose own owner is gone is left out.
  static Tween Chain(TweenOwner owner, std::vector<Tween> parts, TweenOptions options = {});
  // All at once. To begin one later, give it a delay.
  static Tween Together(TweenOwner owner, std::vector<Tween> parts, TweenOptions options = {});
  // Parts that move nothing.
  static Tween Pause(float seconds);
  static Tween Call(std::function<void()> function);

  // --- A running tween ---
  Tween() = default;
  bool Running() const;
  // Leaves everything as it stands; onComplete is not called.
  void Kill();
  // Kills those that have exactly this owner.
  static void KillAll(const Entity* owner);
  // Waits until it has ended or was killed. Cancelled when its owner is destroyed; a stopped wait kills it.
  Task<> End(std::stop_token stop) const;

 private:
  explicit Tween(TweenState* state) : state_(state), generation_(state->generation) {}

  static TweenState& Start(TweenOwner owner, double seconds, TweenOptions& options);
  template <class Property>
  static Tween Approach(typename Property::Owner* owner, const typename Property::Value& to, float seconds,
                        TweenOptions& options) {
    TweenState& state = Start(owner, seconds, options);
    state.apply = &tween::Approach<Property>;
    state.to = tween::Pack(to);
    return Tween(&state);
  }
  static Tween Steps(TweenOwner owner, float seconds, std::function<void(float)> step, TweenOptions& options);
  template <class Property>
  static void SwingAboutRest(TweenState& state, Entity* entity, float t);
  template <class Property>
  static Tween Swing(Object* object, float seconds, std::function<Vec3(float)> swing, TweenOptions& options);
  static Tween Join(TweenOwner owner, std::vector<Tween>& parts, bool chained, TweenOptions& options);

  TweenState* state_ = nullptr;
  uint32_t generation_ = 0;
};

}  // namespace engine
