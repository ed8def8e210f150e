// Makes meshes on another thread before they are drawn, so that no picture waits for them.
#pragma once
#include <future>
#include <stop_token>

namespace engine {

class InstanceDrawer;

class MeshMaker {
 public:
  ~MeshMaker();
  // False while some of what was gathered has never been drawn so finely: those are made first.
  bool HasAll(const InstanceDrawer& gathered);
  bool IsBusy() const;

 private:
  std::stop_source ends_;
  std::future<void> making_;
};

}  // namespace engine
