// The base of everything that gives an object behaviour.
#pragma once
#include <functional>
#include <stop_token>
#include <type_traits>

#include "engine/scene/Entity.h"

namespace engine {

class Object;
class Visual;  // what canvases paint, engine/ui/Visual.h
class Button;
struct ComponentType;

// Derive, override the callbacks you need (publicly), and add it with object->Add<Mine>().
// Component is the first base; interfaces follow it. Constructors have no side effects: a component may be
// made just to be read. Copying a component copies its values, never its place in a tree.
class Component : public Entity {
 public:
  Component() = default;
  Component(const Component& other) : enabled_(other.enabled_) {}
  Component& operator=(const Component&) = delete;

  // Once, when its object is first active.
  virtual void Awake() {}
  // Each time it and its object become active; not active any more.
  virtual void OnEnable() {}
  virtual void OnDisable() {}
  // Once, before its first Update, in the frame after it was enabled.
  virtual void Start() {}
  // Each frame while active; LateUpdate after every Update of the frame.
  virtual void Update() {}
  virtual void LateUpdate() {}
  // Once before drawing, in a frame in which the object's place in the world changed.
  virtual void OnMoved() {}
  // Its object was given another parent, also while it is inactive.
  virtual void OnParentChanged() {}
  // The program went to the background (true) or came back.
  virtual void OnPause(bool paused) {}
  // It is a copy, made together with those in `copies`. References to what was copied point to the originals
  // still: change them here with copies.Of.
  virtual void OnCopied(const Copies& copies) {}
  // At the end, when Awake has run.
  virtual void OnDestroy() {}

  // The object it belongs to: set before Awake, as long-lived as the component.
  Object* object = nullptr;

  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  // Enabled, on an object that is active together with all its parents.
  bool ActiveAndEnabled() const { return running_; }

  // Stops when the component is destroyed: hand it to waits and tweens that work on it.
  std::stop_token Life();
  // Runs `call` after so many seconds of scaled time, and then every `interval` seconds when that is above 0.
  // Ends with the component.
  void Invoke(float seconds, std::function<void()> call, float interval = 0);
  void CancelInvokes();

  const ComponentType& Type() const { return *type_; }
  // The next component of the same object.
  Component* Next() const { return next_; }

 private:
  friend class Object;
  friend class World;

  const ComponentType* type_ = nullptr;
  Component* next_ = nullptr;  // on the same object
  std::stop_source life_{std::nostopstate};
  int32_t updateSlot_ = -1, lateSlot_ = -1;
  bool enabled_ = true;
  bool awake_ = false, started_ = false, running_ = false;
};

// What the engine knows of a component class. One constant for each class, made by the compiler.
struct ComponentType {
  enum Hook : uint8_t {
    kStart = 1,
    kUpdate = 2,
    kLateUpdate = 4,
    kMoved = 8,
    kPause = 16,
    kParent = 32,
    kVisual = 64,
    kButton = 128
  };

  std::string_view name;
  // The callbacks that it overrides (the others are never called), and whether it is a Visual or a Button.
  uint8_t hooks;
  Component* (*copy)(const Component&);  // null for a class that can't be copied
};

template <class T>
inline constexpr ComponentType kComponentType = [] {
  ComponentType type{TypeName<T>(), 0, nullptr};
  // A pointer to an inherited function has the base's type.
  if (!std::is_same_v<decltype(&T::Start), void (Component::*)()>) type.hooks |= ComponentType::kStart;
  if (!std::is_same_v<decltype(&T::Update), void (Component::*)()>) type.hooks |= ComponentType::kUpdate;
  if (!std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>)
    type.hooks |= ComponentType::kLateUpdate;
  if (!std::is_same_v<decltype(&T::OnMoved), void (Component::*)()>) type.hooks |= ComponentType::kMoved;
  if (!std::is_same_v<decltype(&T::OnPause), void (Component::*)(bool)>) type.hooks |= ComponentType::kPause;
  if (!std::is_same_v<decltype(&T::OnParentChanged), void (Component::*)()>)
    type.hooks |= ComponentType::kParent;
  if (std::is_base_of_v<Visual, T>) type.hooks |= ComponentType::kVisual;
  if (std::is_base_of_v<Button, T>) type.hooks |= ComponentType::kButton;
  if constexpr (std::is_copy_constructible_v<T>) {
    type.copy = [](const Component& from) -> Component* { return new T(static_cast<const T&>(from)); };
  }
  return type;
}();

}  // namespace engine
