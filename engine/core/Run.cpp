/*
 * Tracks the current run's instances twice: slots_ finds one by its type's number, and instances_
 * holds them in the order they were finished, so the end can go backwards through it.
 */
#include "engine/core/Run.h"

#include <cassert>

#include "engine/core/LogStream.h"

namespace engine {

Run* Run::current = nullptr;

namespace {
size_t indexCount = 0;  // complete before main starts
}

Run::Run() : slots_(indexCount) {
  assert(!current && "a run is still going");
  current = this;
  // Needs `current`, and comes first so that the log outlives whatever is made after it.
  Get<LogStream>();
}

Run::~Run() {
  while (!endings_.empty()) {
    auto function = endings_.back();
    // Taken off before the call, so the function may add further endings.
    endings_.pop_back();
    function();
  }
  while (!instances_.empty()) {
    Instance last = instances_.back();
    instances_.pop_back();
    last.destroy(last.object);
    slots_[last.index] = nullptr;
  }
  current = nullptr;
}

void Run::Renew() {
  // By number, since a constructor may add instances. Those are new already.
  for (size_t i = 0, count = current->instances_.size(); i < count; ++i) {
    if (const Instance instance = current->instances_[i]; instance.renew) instance.renew(instance.object);
  }
}

size_t Run::NextIndex() { return indexCount++; }

void Run::Keep(Instance instance) {
  slots_[instance.index] = instance.object;
  instances_.push_back(instance);
}

}  // namespace engine
