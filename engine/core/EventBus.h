// Events that anybody may publish and anybody may hear, by their type. Main thread only.
//
//   struct LevelUp { int level; };
//   Publish(LevelUp{5});
//   subscriptions_ += Subscribe<LevelUp>([this](const LevelUp& event) { … });
#pragma once
#include "engine/core/Run.h"
#include "engine/core/Signal.h"

namespace engine {

namespace detail {
template <class Event>
struct Channel {
  Signal<const Event&> signal;
};
struct PublishDepth {
  int value = 0;
};
// Says so in the log.
void DropNestedEvent();
}  // namespace detail

// Calls every subscriber of exactly this type before it returns, in the order of subscription. The failure of
// one is logged. An event published inside another's handler, and so on more than four levels deep, is
// dropped.
template <class Event>
void Publish(const Event& event) {
  int& depth = Run::Get<detail::PublishDepth>().value;
  if (depth > 4) return detail::DropNestedEvent();
  ++depth;
  Run::Get<detail::Channel<Event>>().signal.Raise(event);
  --depth;
}

template <class Event>
Subscription Subscribe(typename Signal<const Event&>::Function function,
                       std::source_location from = std::source_location::current()) {
  return Run::Get<detail::Channel<Event>>().signal.Subscribe(std::move(function), from);
}

}  // namespace engine
