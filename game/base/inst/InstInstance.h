// The run's instantiator.
#pragma once
#include "engine/core/Run.h"
#include "game/base/inst/Instantiator.h"

namespace game {

class InstInstance {
 public:
  // Ends the instantiator before it, and cancels what was asked of that one.
  static void Init(int peakLoad, std::unique_ptr<LoadPipeline> lp) {
    engine::Run::Get<InstInstance>().instance_ = std::make_unique<Instantiator>(peakLoad, std::move(lp));
  }
  // Only after Init.
  static Instantiator& Instance() { return *engine::Run::Get<InstInstance>().instance_; }
  static void Close() {
    if (const auto& instance = engine::Run::Get<InstInstance>().instance_) instance->Close();
  }

 private:
  std::unique_ptr<Instantiator> instance_;
};

}  // namespace game
