// Makes meshes on other threads before they are drawn, so that no picture waits for them.
#pragma once
#include <future>
#include <stop_token>
#include <vector>

#include "engine/render/MeshData.h"

namespace engine {

class MeshMaker {
 public:
  ~MeshMaker();
  // True when none is left to make. Else it begins with them, unless it is busy.
  bool HasAll(std::vector<std::shared_future<MeshData>> unmade);
  bool IsBusy() const;

 private:
  std::stop_source ends_;
  std::vector<std::future<void>> making_;
};

}  // namespace engine
