// What a tween consists of. Only Tween.h and the tween engine need it.
#pragma once
#include <concepts>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/animation/Ease.h"
#include "engine/core/Math.h"
#include "engine/core/TaskSource.h"
#include "engine/scene/Entity.h"

namespace engine {

struct TweenOptions {
  Ease ease = Ease::OutQuad;  // of single movements: chains and groups have none
  float delay = 0;            // seconds before it begins
  int loops = 1;              // or Tween::kForever
  bool alternate = false;     // every second loop runs backwards
  bool unscaled = false;      // goes on while the game's time stands still or runs slower
  std::function<void()> onComplete;
  std::function<float(float)> curve;  // instead of an ease
};

// One tween. It lies still in memory while it runs.
struct TweenState {
  // Brings what the owner has to the point t of the way; reads where it starts from when it has not begun.
  using Apply = void (*)(TweenState& state, Entity* owner, float t);

  // What few tweens have.
  struct Extras {
    std::function<void()> onComplete;
    std::function<float(float)> curve;
    std::function<void(float)> step;
    std::function<Vec3(float)> swing;
    std::vector<TweenState> parts;
    double position = 0;  // of the parts
    std::unique_ptr<TaskSource<>> ended;
  };
  Extras& More() {
    if (!extras) extras = std::make_unique<Extras>();
    return *extras;
  }

  double Length() const { return delay + seconds * loops; }

  Ref<Entity> owner;
  Apply apply = nullptr;
  Vec4 from{0}, to{0};
  double start = 0;  // in the time that it follows; of a part: in the whole
  double seconds = 0, delay = 0;
  int loops = 1;
  int loop = 0;  // the one that is going on
  uint32_t generation = 0;
  Ease ease = Ease::Linear;
  bool bound = false;  // ends with its owner
  bool alternate = false, unscaled = false;
  bool begun = false, done = false, killed = false;
  std::unique_ptr<Extras> extras;
};

namespace tween {

// --- Values in four floats ---
template <class T>
Vec4 Pack(const T& value) {
  static_assert(sizeof(T) <= sizeof(Vec4) && std::is_trivially_copyable_v<T>);
  Vec4 packed(0);
  std::memcpy(&packed, &value, sizeof(T));
  return packed;
}
template <class T>
T Unpack(const Vec4& packed) {
  T value;
  std::memcpy(static_cast<void*>(&value), &packed, sizeof(T));
  return value;
}

// Exactly `to` at the end.
template <class T>
T Mix(const T& from, const T& to, float t) {
  if (t == 1) return to;
  if constexpr (std::same_as<T, Quat>)
    return glm::slerp(from, to, t);
  else if constexpr (std::same_as<T, Color>)
    return Lerp(from, to, t);
  else if constexpr (std::integral<T>)
    return static_cast<T>(std::llround(double(from) + (double(to) - double(from)) * t));
  else
    return static_cast<T>(from + (to - from) * t);
}

// --- Members as template arguments ---
template <class M>
struct Member;
template <class Class, class T>
struct Member<T Class::*> {
  using Owner = Class;
  using Value = T;
};
template <class Class, class T>
struct Member<T (Class::*)() const> {
  using Owner = Class;
  using Value = std::remove_cvref_t<T>;
};
template <auto member>
using OwnerOf = typename Member<decltype(member)>::Owner;
template <auto member>
using ValueOf = typename Member<decltype(member)>::Value;

template <auto field>
struct Field {
  using Owner = OwnerOf<field>;
  using Value = ValueOf<field>;
  static Value Get(const Owner& owner) { return owner.*field; }
  static void Set(Owner& owner, const Value& value) { owner.*field = value; }
};
template <auto get, auto set>
struct Property {
  using Owner = OwnerOf<get>;
  using Value = ValueOf<get>;
  static Value Get(const Owner& owner) { return (owner.*get)(); }
  static void Set(Owner& owner, const Value& value) { (owner.*set)(value); }
};

// Moves a property from where it stands to state.to.
template <class Property>
void Approach(TweenState& state, Entity* entity, float t) {
  auto& owner = static_cast<typename Property::Owner&>(*entity);
  using Value = typename Property::Value;
  if (!state.begun) state.from = Pack<Value>(Property::Get(owner));
  Property::Set(owner, Mix(Unpack<Value>(state.from), Unpack<Value>(state.to), t));
}

}  // namespace tween
}  // namespace engine
