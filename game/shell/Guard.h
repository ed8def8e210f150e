// The boundary between the shell and the features: what a feature throws ends here.
//   Guard([&] { module->Init(); }, [](auto& failure) { LogError("no module: {}", failure); });
#pragma once
#include <string>

namespace game {

// What is thrown right now, with its type. Empty for a cancellation, which is no failure.
std::string CurrentFailure();

// False when the call threw.
template <class Call, class OnFailure>
bool Guard(const Call& call, const OnFailure& onFailure) {
  try {
    call();
    return true;
  } catch (...) {
    if (const std::string failure = CurrentFailure(); !failure.empty()) onFailure(failure);
    return false;
  }
}

}  // namespace game
