// Callbacks to any number of listeners, each for as long as its Subscription lives. Main thread only.
//
//   Signal<int> onLevel;                                                // in the class that tells
//   subscriptions_ += player.onLevel.Subscribe([this](int level) { … });  // in the one that listens
#pragma once
#include <functional>
#include <memory>
#include <source_location>
#include <utility>
#include <vector>

#include "engine/core/Failure.h"

namespace engine {

// Keeps a listener subscribed until it goes or End() is called. The signal may go first.
class [[nodiscard]] Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::shared_ptr<bool> active) : active_(std::move(active)) {}
  Subscription(Subscription&&) = default;
  Subscription& operator=(Subscription&& other) noexcept {
    std::swap(active_, other.active_);
    return *this;
  }
  ~Subscription() { End(); }

  void End() {
    if (active_) *std::exchange(active_, nullptr) = false;
  }
  // Lets the listener stay when this goes.
  void Keep() { active_ = nullptr; }
  explicit operator bool() const { return active_ != nullptr; }

 private:
  std::shared_ptr<bool> active_;
};

// Subscriptions that end together, as with their owner. A copy of the owner begins with none.
class Subscriptions {
 public:
  Subscriptions() = default;
  Subscriptions(const Subscriptions&) {}
  Subscriptions& operator=(const Subscriptions&) { return *this; }

  void operator+=(Subscription subscription) { all_.push_back(std::move(subscription)); }
  void End() { all_.clear(); }

 private:
  std::vector<Subscription> all_;
};

// Listeners may subscribe, unsubscribe and destroy anything while they are called, the signal included: who
// is new is called from the next time on, who has left is not called any more.
template <class... Args>
class Signal {
 public:
  using Function = std::function<void(Args...)>;

  Signal() = default;
  Signal(const Signal&) {}  // a copied object has no listeners yet
  Signal& operator=(const Signal&) { return *this; }
  ~Signal() {
    if (list_ && list_->raising)
      list_->orphaned = true;
    else
      delete list_;
  }

  Subscription Subscribe(Function function, std::source_location from = std::source_location::current()) {
    if (!list_) list_ = new List;
    if (!list_->raising && list_->all.size() == list_->all.capacity()) list_->Sweep();
    auto listener = std::make_shared<Listener>(std::move(function), from);
    list_->all.push_back(listener);
    return Subscription(std::shared_ptr<bool>(listener, &listener->active));
  }

  // Listens for as long as the signal lives. For a listener that owns the signal, as a view owns its button.
  void Add(Function function, std::source_location from = std::source_location::current()) {
    Subscribe(std::move(function), from).Keep();
  }
  // The same, in place of all who listened before: for list cells, which are filled again and again.
  void Set(Function function, std::source_location from = std::source_location::current()) {
    if (list_) {
      for (const auto& listener : list_->all) listener->active = false;
    }
    Add(std::move(function), from);
  }

  // Calls the listeners in the order of their subscription. The failure of one is logged, and the others
  // still hear it.
  void Raise(Args... args) {
    List* list = list_;
    if (!list) return;
    ++list->raising;
    bool left = false;
    for (size_t i = 0, count = list->all.size(); i < count; ++i) {
      Listener& listener = *list->all[i];
      if (!listener.active) {
        left = true;
        continue;
      }
      try {
        listener.function(args...);
      } catch (...) {
        LogFailure("a listener", std::current_exception(), listener.from);
      }
    }
    if (--list->raising) return;
    if (list->orphaned)
      delete list;
    else if (left)
      list->Sweep();
  }

  bool HasListeners() const {
    if (list_)
      for (const auto& listener : list_->all)
        if (listener->active) return true;
    return false;
  }

 private:
  struct Listener {
    Listener(Function function, std::source_location from) : function(std::move(function)), from(from) {}
    Function function;
    std::source_location from;
    bool active = true;
  };
  struct List {
    std::vector<std::shared_ptr<Listener>> all;
    int raising = 0;
    bool orphaned = false;

    void Sweep() {
      std::erase_if(all, [](const auto& listener) { return !listener->active; });
    }
  };
  List* list_ = nullptr;
};

}  // namespace engine
