/*
 * Hands out secure random numbers from the back of a store of 256, which one request refills when
 * it is empty.
 */
#include "engine/core/Random.h"

#include <openssl/rand.h>

#include <stdexcept>

namespace engine {

Random::result_type Random::FromSystem() {
  constexpr size_t kAtOnce = 256;
  if (ahead_.empty()) {
    ahead_.resize(kAtOnce);
    if (RAND_bytes(reinterpret_cast<unsigned char*>(ahead_.data()), kAtOnce * sizeof(result_type)) != 1)
      throw std::runtime_error("no random numbers");
  }
  const result_type next = ahead_.back();
  ahead_.pop_back();
  return next;
}

}  // namespace engine
