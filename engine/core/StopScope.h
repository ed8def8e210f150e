// Ends an object's tasks with the object: make it the last member, and give its token to the tasks.
#pragma once
#include <stop_token>
#include <utility>

namespace engine {

class StopScope {
 public:
  StopScope() = default;
  ~StopScope() { Stop(); }
  StopScope(const StopScope&) {}  // a copied object has no tasks yet
  StopScope& operator=(const StopScope&) = delete;

  std::stop_token Token() {
    if (!source_.stop_possible()) source_ = std::stop_source();
    return source_.get_token();
  }
  // Stops everything that holds a token given out so far. Tokens given out later are fresh.
  void Stop() { std::exchange(source_, std::stop_source(std::nostopstate)).request_stop(); }

 private:
  std::stop_source source_{std::nostopstate};
};

}  // namespace engine
