// Objects that were handed back, by address, until they are wanted again.
#pragma once
#include <deque>
#include <string>
#include <unordered_map>

#include "engine/scene/Object.h"
#include "game/base/inst/LruCache.h"

namespace game {

class InstPool {
 public:
  InstPool();
  InstPool(const InstPool&) = delete;

  // The one that was put there first, which then belongs to the caller. Null when there is none.
  engine::Object* Get(const std::string& address);
  // Does nothing when the object is in the pool already.
  void Put(engine::Object& object, const std::string& address);

  // With more objects than that, each Put destroys those that have been here longest.
  void SetLruCapacity(int lruCapacity) { lruCache_.SetMaxSize(lruCapacity); }
  void Clear() { lruCache_.EvictAll(); }
  // Destroys that many, the oldest first. True once the pool is empty.
  bool ClearByStep(int stepSize);

 private:
  struct Pooled {
    engine::Ref<engine::Object> object;
    std::string address;
  };
  LruCache<int, Pooled> lruCache_{1000};  // by instance id
  // The ids of each address, the oldest first.
  std::unordered_map<std::string, std::deque<int>> addressIdDict_;
};

}  // namespace game
