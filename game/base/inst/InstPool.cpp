#include "game/base/inst/InstPool.h"

#include "engine/core/Log.h"

namespace game {

InstPool::InstPool() {
  lruCache_.entryEvicted = [this](int, Pooled& pooled) {
    addressIdDict_[pooled.address].pop_front();  // the oldest of all is the oldest of its address
    if (pooled.object) pooled.object->Destroy();
  };
}

Object* InstPool::Get(const std::string& address) {
  std::deque<int>& ids = addressIdDict_[address];
  while (!ids.empty()) {
    const auto pooled = lruCache_.Remove(ids.front());
    ids.pop_front();
    if (pooled->object) return pooled->object;  // else it was destroyed elsewhere, as with its parent
  }
  return nullptr;
}

void InstPool::Put(Object& object, const std::string& address) {
  if (object.Gone() || lruCache_.ContainsKey(object.InstanceId())) return;
  addressIdDict_[address].push_back(object.InstanceId());
  lruCache_.Put(object.InstanceId(), {&object, address});
}

bool InstPool::ClearByStep(int stepSize) {
  const bool empty = lruCache_.EvictAllByStep(stepSize);
  LogInfo("ClearByStep remains:{}", lruCache_.Size());
  return empty;
}

}  // namespace game
