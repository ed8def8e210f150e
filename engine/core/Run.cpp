#include "engine/core/Run.h"

#include <cassert>

namespace engine {

Run* Run::current = nullptr;

Run::Run() {
  assert(!current && "a run is still going");
  current = this;
}

Run::~Run() {
  while (!instances_.empty()) {
    Instance last = instances_.back();
    instances_.pop_back();
    last.destroy(last.object);
    slots_[last.index] = nullptr;
  }
  current = nullptr;
}

size_t Run::NextIndex() {
  static size_t next = 0;
  return next++;
}

void Run::Keep(Instance instance) {
  if (instance.index >= slots_.size()) slots_.resize(instance.index + 1);
  slots_[instance.index] = instance.object;
  instances_.push_back(instance);
}

}  // namespace engine
