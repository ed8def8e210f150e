/*
 * Turns the exception that ended a task into one log entry at the coroutine's place; a
 * cancellation is a normal end and logs nothing.
 */
#include "engine/core/Task.h"

#include "engine/core/Log.h"

namespace engine {

void LogFailure(std::exception_ptr error, std::source_location from) {
  std::string what;
  try {
    std::rethrow_exception(error);
  } catch (const Cancelled&) {
    return;
  } catch (const std::exception& e) {
    what = e.what();
  } catch (...) {
    what = "unknown exception";
  }
  WriteLog(LogLevel::Exception, "a task failed: " + what, from.file_name(), int(from.line()));
}

}  // namespace engine
