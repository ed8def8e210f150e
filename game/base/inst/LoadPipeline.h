// Where the patterns that objects are copied from come from. Each is loaded once.
#pragma once
#include <string>
#include <unordered_map>

#include "engine/core/Task.h"
#include "engine/scene/Object.h"

namespace game {

class LoadPipeline {
 public:
  virtual ~LoadPipeline() = default;

  // Null when there is none at that address, and also after 10 seconds of game time; then the next call tries
  // again.
  engine::Task<engine::Object*> LoadAsset(std::string address, std::stop_token stop);

 protected:
  // The pattern at that address, or null. It stays the pipeline's own.
  virtual engine::Task<engine::Object*> InternalLoadAsset(std::string address, std::stop_token stop) = 0;

 private:
  static constexpr double timeout = 10;
  std::unordered_map<std::string, engine::Ref<engine::Object>> cacheDict_;
};

}  // namespace game
