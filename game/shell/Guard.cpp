/*
 * Turns the exception in flight into one line for the log, such as "std::runtime_error: no file".
 * It rethrows, so it may be called only inside a catch block.
 */
#include "game/shell/Guard.h"

#include <cxxabi.h>

#include "engine/core/Task.h"

namespace game {

std::string CurrentFailure() {
  std::string what;
  try {
    throw;
  } catch (const Cancelled&) {
    return "";
  } catch (const std::exception& error) {
    what = error.what();
  } catch (...) {
    what = "no text";
  }
  // The caller's handler still holds the exception, so its type is known here. The demangled name
  // comes from malloc, hence free.
  const std::unique_ptr<char, void (*)(void*)> type(
      abi::__cxa_demangle(abi::__cxa_current_exception_type()->name(), nullptr, nullptr, nullptr), free);
  return fmt::format("{}: {}", type ? type.get() : "unknown", what);
}

}  // namespace game
