// Makes things on other threads before anybody needs them, so that no picture waits for them:
//
//   std::shared_future<Barn> barn = std::async(std::launch::deferred, Build).share();
//   ahead.HasAll({barn});
//   barn.get();  // waits if another thread has begun with it, and builds it here if none has
#pragma once
#include <algorithm>
#include <atomic>
#include <future>
#include <memory>
#include <stop_token>
#include <vector>

namespace engine {

template <class Thing>
class Ahead {
 public:
  ~Ahead() { ends_.request_stop(); }

  // True when none is left to make. Else it begins with them, unless it is busy.
  bool HasAll(std::vector<std::shared_future<Thing>> unmade) {
    if (IsBusy()) return false;
    if (unmade.empty()) return true;
    making_.clear();
    const auto left = std::make_shared<Left>(std::move(unmade));
    for (int i = 0; i < kThreads; ++i)
      making_.push_back(std::async(std::launch::async, [left, ends = ends_.get_token()] {
        for (size_t next; (next = left->next++) < left->unmade.size() && !ends.stop_requested();)
          // Lets go of each, or its data would stay after the card has it.
          std::exchange(left->unmade[next], {}).wait();
      }));
    return false;
  }
  bool IsBusy() const {
    return std::ranges::any_of(making_, [](const std::future<void>& one) {
      return one.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    });
  }

 private:
  static constexpr int kThreads = 4;
  // Each thread takes the next one.
  struct Left {
    explicit Left(std::vector<std::shared_future<Thing>> all) : unmade(std::move(all)) {}
    std::vector<std::shared_future<Thing>> unmade;
    std::atomic<size_t> next = 0;
  };

  std::stop_source ends_;
  std::vector<std::future<void>> making_;
};

}  // namespace engine
