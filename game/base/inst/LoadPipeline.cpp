/*
 * Loads patterns by address within a time limit and remembers the results, so that a known address
 * is answered at once.
 */
#include "game/base/inst/LoadPipeline.h"

#include "engine/core/Lookup.h"
#include "engine/core/TaskSource.h"

namespace game {

Task<Object*> LoadPipeline::LoadAsset(std::string address, std::stop_token stop) {
  if (stop.stop_requested()) throw Cancelled();
  if (const auto* known = FindValue(cacheDict_, address)) co_return known->Get();
  const std::optional<Object*> loaded =
      co_await WhenAny(InternalLoadAsset(address, stop), Delay(timeout, stop));
  if (!loaded) co_return nullptr;
  // Even a null from InternalLoadAsset is kept and not asked for again.
  cacheDict_[address] = *loaded;
  co_return *loaded;
}

}  // namespace game
