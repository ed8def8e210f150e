/*
 * Takes log lines from any thread and hands them on. WriteLog gives a line to the run's LogStream,
 * or prints it when there is none. Under the mutex, Write stores the line in the innermost capture
 * or else prints it to the file, the terminal or both; then, on the main thread only, it tells the
 * listeners. Listeners and captures register themselves when made and leave when destroyed.
 */
#include "engine/core/Log.h"

#include <cstdio>

#include "engine/core/LogStream.h"
#include "engine/core/Run.h"

namespace engine {

namespace {

void Print(const LogLine& line, std::FILE* to = stderr) {
  static constexpr std::string_view kNames[] = {"", "warning: ", "error: ", "exception: "};
  // One write a line, so that lines of several threads don't mix.
  std::string text = line.level == LogLevel::Info
                         ? fmt::format("{}\n", line.text)
                         : fmt::format("{}{} ({})\n", kNames[int(line.level)], line.text, line.where);
  std::fwrite(text.data(), 1, text.size(), to);
  std::fflush(to);
}

}  // namespace

void WriteLog(LogLevel level, std::string text, const char* file, int line) {
  std::string_view name = file;
  // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name stays.
  name.remove_prefix(name.rfind('/') + 1);
  LogLine entry{level, std::move(text), fmt::format("{}:{}", name, line)};
  if (LogStream* stream = Run::Find<LogStream>())
    stream->Write(entry);
  else
    Print(entry);
}

void LogStream::Write(const LogLine& line) {
  const bool isMain = std::this_thread::get_id() == main_;
  if (isMain && mayWrite && !mayWrite()) return;
  {
    std::lock_guard lock(mutex);
    if (capture) {
      capture->lines_.push_back(line);
    } else {
      if (file_) Print(line, file_.get());
      if (!file_ || line.level >= LogLevel::Error) Print(line);
    }
  }
  // The mutex is free again by now, so a handler may log. Its lines are written too but end here,
  // which prevents endless recursion.
  if (telling_ || !isMain) return;
  telling_ = true;
  // Goes by index and asks for the size each time, because a handler may add listeners and so move
  // the vector. Removed ones only become null until the loop is over, so nobody is skipped.
  for (size_t i = 0; i < listeners_.size(); ++i)
    if (listeners_[i]) listeners_[i]->handler_(line);
  std::erase(listeners_, nullptr);
  telling_ = false;
}

bool LogStream::UseFile(const std::string& path) {
  std::rename(path.c_str(), (path + ".old").c_str());
  std::FILE* file = std::fopen(path.c_str(), "we");
  // The old file is closed under the lock, when no thread can be printing to it.
  std::lock_guard lock(mutex);
  if (file) file_.reset(file);
  return file;
}

void LogStream::Remove(LogListener* listener) {
  if (telling_)
    std::replace(listeners_.begin(), listeners_.end(), listener, static_cast<LogListener*>(nullptr));
  else
    std::erase(listeners_, listener);
}

LogListener::LogListener(std::function<void(const LogLine&)> handler) : handler_(std::move(handler)) {
  Run::Get<LogStream>().Add(this);
}

LogListener::~LogListener() { Run::Get<LogStream>().Remove(this); }

// Captures nest, so they must end in the reverse order of their making.
LogCapture::LogCapture() {
  LogStream& stream = Run::Get<LogStream>();
  std::lock_guard lock(stream.mutex);
  outer_ = std::exchange(stream.capture, this);
}

LogCapture::~LogCapture() {
  LogStream& stream = Run::Get<LogStream>();
  std::lock_guard lock(stream.mutex);
  stream.capture = outer_;
}

std::vector<LogLine> LogCapture::Lines() const {
  std::lock_guard lock(Run::Get<LogStream>().mutex);
  return lines_;
}

int LogCapture::Count(LogLevel level) const {
  std::vector<LogLine> lines = Lines();
  return int(
      std::count_if(lines.begin(), lines.end(), [&](const LogLine& line) { return line.level == level; }));
}

bool LogCapture::Has(std::string_view part) const {
  std::vector<LogLine> lines = Lines();
  return std::any_of(lines.begin(), lines.end(),
                     [&](const LogLine& line) { return line.text.find(part) != std::string::npos; });
}

}  // namespace engine
