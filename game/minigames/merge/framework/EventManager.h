// Events by name, for senders and listeners that share no type. Main thread only. Where they do share one,
// see engine/core/EventBus.h.
#pragma once
#include <algorithm>
#include <any>
#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

namespace game {

class EventManager {
 public:
  using Id = int;

  // The first listener decides which values a name comes with, until everything is removed. All others that
  // name other values throw std::logic_error, and change nothing.
  template <class... Values>
  Id AddEventListener(const std::string& name,
                      std::type_identity_t<std::function<void(Values...)>> listener) {
    Event& event = events_[name];
    if (!event.type) event.type = &typeid(void(Values...));
    Check<Values...>(event, name);
    event.listeners.emplace_back(++lastId_, std::function<void(Values...)>(std::move(listener)));
    return lastId_;
  }
  // Nothing happens for one that isn't there. The name keeps its values.
  void RemoveEventListener(const std::string& name, Id id) {
    if (const auto event = events_.find(name); event != events_.end())
      std::erase_if(event->second.listeners, [id](const auto& listener) { return listener.first == id; });
  }
  bool HasEventListener(const std::string& name, Id id) const {
    const auto event = events_.find(name);
    return event != events_.end() && std::ranges::any_of(event->second.listeners, [id](const auto& listener) {
             return listener.first == id;
           });
  }
  // In the order in which they came. Who comes or goes meanwhile does so for the next time; the failure of
  // one ends it.
  template <class... Values>
  void EventTrigger(const std::string& name, Values... values) {
    const auto event = events_.find(name);
    if (event == events_.end()) return;
    Check<Values...>(event->second, name);
    for (const auto& [id, listener] : std::vector(event->second.listeners))
      std::any_cast<const std::function<void(Values...)>&>(listener)(values...);
  }
  void RemoveAllEventListener() { events_.clear(); }

 private:
  struct Event {
    const std::type_info* type = nullptr;
    std::vector<std::pair<Id, std::any>> listeners;
  };
  template <class... Values>
  static void Check(const Event& event, const std::string& name) {
    if (*event.type != typeid(void(Values...))) throw std::logic_error(name + " comes with other values");
  }

  std::map<std::string, Event> events_;
  Id lastId_ = 0;
};

}  // namespace game
