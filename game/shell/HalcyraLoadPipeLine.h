// Gives the instantiator the patterns of the game's assets.
#pragma once
#include "game/base/inst/LoadPipeline.h"
#include "game/shell/ResourceModule.h"

namespace game {

class HalcyraLoadPipeLine : public LoadPipeline {
 protected:
  // What follows an "@" only tells copies apart.
  Task<Object*> InternalLoadAsset(std::string address, std::stop_token) override {
    co_return ResourceModule::LoadNewAsset(address.substr(0, address.find('@')));
  }
};

}  // namespace game
