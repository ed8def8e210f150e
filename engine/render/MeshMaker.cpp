#include "engine/render/MeshMaker.h"

namespace engine {

MeshMaker::~MeshMaker() { ends_.request_stop(); }

bool MeshMaker::IsBusy() const {
  return making_.valid() && making_.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

bool MeshMaker::HasAll(std::vector<std::shared_future<MeshData>> unmade) {
  if (IsBusy()) return false;
  if (unmade.empty()) return true;
  making_ = std::async(std::launch::async, [unmade = std::move(unmade), ends = ends_.get_token()]() mutable {
    // Lets go of each, or its data would stay after the card has it.
    for (auto& one : unmade)
      if (!ends.stop_requested()) std::exchange(one, {}).wait();
  });
  return false;
}

}  // namespace engine
