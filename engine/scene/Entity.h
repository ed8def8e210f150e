// What objects and components have in common: memory that outlives them for a while, so that a Ref can tell
// that what it points to is gone.
#pragma once
#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Names.h"

namespace engine {

class Entity {
 public:
  virtual ~Entity() = default;

  // Unique in a run; a new entity never gets the number of an old one.
  int32_t InstanceId() const { return Head()->id; }
  // True from the moment of its destruction, though the memory is still there until the frame ends.
  bool Gone() const { return Head()->gone; }

  static void* operator new(size_t size);
  static void operator delete(void* block);

 protected:
  // Every Ref to it reads null from here on.
  void MarkGone();

 private:
  template <class T>
  friend class Ref;
  friend class EntityMemory;
  friend class Copies;

  // Stands before each entity and stays when the entity's memory is used again.
  struct alignas(16) Header {
    uint32_t generation;
    int32_t id;
    uint32_t copy;  // while a tree is copied: its number among the copies
    uint16_t sizeClass;
    bool gone;
  };
  Header* Head() const { return reinterpret_cast<Header*>(const_cast<Entity*>(this)) - 1; }
};

// Refers to an object or component without owning it, and reads as null once that is destroyed.
// As small and as fast as a pointer: the address and the generation share 64 bits.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (const Entity* entity = target; entity && !entity->Gone()) {
      bits_ = reinterpret_cast<uint64_t>(entity) >> 4 << kGenerationBits | entity->Head()->generation;
    }
  }

  T* Get() const {
    auto* entity = reinterpret_cast<Entity*>(bits_ >> kGenerationBits << 4);
    return entity && entity->Head()->generation == (bits_ & kGenerationMask) ? static_cast<T*>(entity)
                                                                             : nullptr;
  }
  explicit operator bool() const { return Get() != nullptr; }
  operator T*() const { return Get(); }
  // Throws when the target is absent; the boundaries that call game code log it and go on.
  T* operator->() const {
    if (T* target = Get()) [[likely]]
      return target;
    throw std::runtime_error("the " + std::string(TypeName<T>()) + " is absent or destroyed");
  }
  T& operator*() const { return *operator->(); }

 private:
  friend class EntityMemory;
  static constexpr int kGenerationBits = 21;
  static constexpr uint64_t kGenerationMask = (1 << kGenerationBits) - 1;
  uint64_t bits_ = 0;
};

// Which entity became which, while a tree of objects is copied.
class Copies {
 public:
  Copies() = default;
  ~Copies() {
    for (const auto& [source, copy] : pairs_) source->Head()->copy = 0;
  }
  Copies(const Copies&) = delete;

  void Add(const Entity* source, Entity* copy) {
    pairs_.emplace_back(source, copy);
    source->Head()->copy = static_cast<uint32_t>(pairs_.size());
  }
  // The copy of what was copied; anything else stands for itself.
  template <class T>
  T* Of(T* source) const {
    const uint32_t number = source ? source->Head()->copy : 0;
    return number ? static_cast<T*>(pairs_[number - 1].second) : source;
  }

 private:
  std::vector<std::pair<const Entity*, Entity*>> pairs_;
};

}  // namespace engine
