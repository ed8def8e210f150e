// What a run's log consists of: its listeners and captures. Everybody else uses Log.h.
#pragma once
#include <cstdio>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/Log.h"

namespace engine {

// Made by the run itself, so that it is the oldest instance and other threads always find it.
class LogStream {
 public:
  void Write(const LogLine& line);
  // From now on all lines go there, and the terminal shows errors only. What the file held is kept as ".old".
  // False, with nothing changed, when it can't be written.
  bool UseFile(const std::string& path);
  void Add(LogListener* listener) { listeners_.push_back(listener); }
  void Remove(LogListener* listener);

  // Where it is set, the main thread asks it before each line.
  std::function<bool()> mayWrite;
  std::mutex mutex;               // guards capture and its lines
  LogCapture* capture = nullptr;  // the innermost

 private:
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> file_{nullptr, std::fclose};
  const std::thread::id main_ = std::this_thread::get_id();
  std::vector<LogListener*> listeners_;  // main thread only; a null was removed while lines were handed out
  bool telling_ = false;
};

}  // namespace engine
