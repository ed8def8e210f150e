// What is thrown ends at the boundaries that call game code: it is logged, and the loop goes on.
//
//   Guard([&] { module->Init(); }, [](const Failure& failure) { LogError("no module: {}", failure); });
#pragma once
#include <exception>
#include <source_location>
#include <string>

#include <fmt/format.h>

namespace engine {

// Thrown by a stopped wait. No std::exception, so that handlers of errors let it pass.
struct Cancelled {};

// What was thrown. As a text it is "std::runtime_error: no purse".
struct Failure {
  explicit Failure(std::exception_ptr thrown);
  std::string type;
  std::string message;
};

// False when the call threw. A cancellation ends here as well, but is no failure and not told.
template <class Call, class OnFailure>
bool Guard(const Call& call, const OnFailure& onFailure) {
  try {
    call();
    return true;
  } catch (const Cancelled&) {
  } catch (...) {
    onFailure(Failure(std::current_exception()));
  }
  return false;
}

// Logs "<who> failed: <failure>" as coming from that place; nothing for a cancellation.
void LogFailure(std::string_view who, std::exception_ptr thrown, std::source_location from);

}  // namespace engine

template <>
struct fmt::formatter<engine::Failure> {
  constexpr auto parse(fmt::format_parse_context& context) { return context.begin(); }
  fmt::appender format(const engine::Failure& failure, fmt::format_context& context) const;
};
