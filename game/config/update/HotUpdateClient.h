// Brings the art up to date while the game starts.
#pragma once
#include <cstdint>
#include <functional>

#include "game/protocol/GameFwd.h"

namespace game {

// Pending
class HotUpdateClient {
 public:
  void DealWithHotUpdate(const ws::GameConfig& config, std::function<void()> finish,
                         std::function<void(int64_t current, int64_t all, int64_t speed)> update) {
    finish();
  }
};

}  // namespace game
