#include "engine/render/MeshMaker.h"

#include <algorithm>
#include <atomic>
#include <memory>

namespace engine {
namespace {

constexpr int kThreads = 4;

// Each thread takes the next one.
struct Left {
  explicit Left(std::vector<std::shared_future<MeshData>> all) : unmade(std::move(all)) {}
  std::vector<std::shared_future<MeshData>> unmade;
  std::atomic<size_t> next = 0;
};

}  // namespace

MeshMaker::~MeshMaker() { ends_.request_stop(); }

bool MeshMaker::IsBusy() const {
  return std::ranges::any_of(making_, [](const std::future<void>& one) {
    return one.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
  });
}

bool MeshMaker::HasAll(std::vector<std::shared_future<MeshData>> unmade) {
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

}  // namespace engine
