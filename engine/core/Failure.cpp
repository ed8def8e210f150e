/*
 * Turns a caught exception into a type name and a text, and logs it. The constructor throws the
 * pointer again to learn both inside a handler; LogFailure goes through Guard, so a cancellation
 * ends there untold.
 */
#include "engine/core/Failure.h"

#include <cxxabi.h>

#include "engine/core/Log.h"

namespace engine {

Failure::Failure(std::exception_ptr thrown) {
  const char* name = "";
  try {
    std::rethrow_exception(thrown);
  } catch (const std::exception& error) {
    name = typeid(error).name();
    message = error.what();
  } catch (...) {
    name = abi::__cxa_current_exception_type()->name();
    message = "no text";
  }
  // The demangled name comes from malloc, hence the free below. It is null when demangling fails,
  // and then the raw name serves.
  char* readable = abi::__cxa_demangle(name, nullptr, nullptr, nullptr);
  type = readable ? readable : name;
  std::free(readable);
}

void LogFailure(std::string_view who, std::exception_ptr thrown, std::source_location from) {
  Guard([&] { std::rethrow_exception(thrown); },
        [&](const Failure& failure) {
          WriteLog(LogLevel::Exception, fmt::format("{} failed: {}", who, failure), from.file_name(),
                   int(from.line()));
        });
}

}  // namespace engine

fmt::appender fmt::formatter<engine::Failure>::format(const engine::Failure& failure,
                                                      fmt::format_context& context) const {
  return fmt::format_to(context.out(), "{}: {}", failure.type, failure.message);
}
