// The log. Any thread may write to it, also while no run exists:
//   LogError("no item {}", id);
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include <fmt/format.h>

namespace engine {

enum class LogLevel { Info, Warning, Error, Exception };

struct LogLine {
  LogLevel level;
  std::string text;
  std::string where;  // "Json.cpp:41", the place that wrote the line
};

// A format text that remembers where it stands.
template <class... Args>
struct LogFormat {
  template <class Text>
  consteval LogFormat(const Text& text, const char* file = __builtin_FILE(), int line = __builtin_LINE())
      : text(text), file(file), line(line) {}
  fmt::format_string<Args...> text;
  const char* file;
  int line;
};

// Writes the text as it stands: for texts that are not a literal.
void WriteLog(LogLevel level, std::string text, const char* file = __builtin_FILE(),
              int line = __builtin_LINE());

// Texts in the format of the fmt library, checked when they are compiled.
template <class... Args>
void LogInfo(LogFormat<std::type_identity_t<Args>...> format, Args&&... args) {
  WriteLog(LogLevel::Info, fmt::vformat(format.text, fmt::make_format_args(args...)), format.file,
           format.line);
}
template <class... Args>
void LogWarning(LogFormat<std::type_identity_t<Args>...> format, Args&&... args) {
  WriteLog(LogLevel::Warning, fmt::vformat(format.text, fmt::make_format_args(args...)), format.file,
           format.line);
}
template <class... Args>
void LogError(LogFormat<std::type_identity_t<Args>...> format, Args&&... args) {
  WriteLog(LogLevel::Error, fmt::vformat(format.text, fmt::make_format_args(args...)), format.file,
           format.line);
}

// Hears every line that the main thread writes, for as long as it lives. Needs a run. What the handler
// itself logs reaches no listener.
class LogListener {
 public:
  explicit LogListener(std::function<void(const LogLine&)> handler);
  ~LogListener();
  LogListener(const LogListener&) = delete;
  LogListener& operator=(const LogListener&) = delete;

 private:
  friend class LogStream;
  std::function<void(const LogLine&)> handler_;
};

// Keeps the lines of all threads, instead of printing them, for as long as it lives. Needs a run.
//   LogCapture log;  ...  EXPECT_TRUE(log.Has("no item 7"));
class LogCapture {
 public:
  LogCapture();
  ~LogCapture();
  LogCapture(const LogCapture&) = delete;
  LogCapture& operator=(const LogCapture&) = delete;

  std::vector<LogLine> Lines() const;
  int Count(LogLevel level) const;
  bool Has(std::string_view part) const;

 private:
  friend class LogStream;
  std::vector<LogLine> lines_;
  LogCapture* outer_;
};

}  // namespace engine
