// A lock that keeps a second process away from the files that this one works on. The lock lasts until it is
// destroyed or the process ends, even by a crash.
#pragma once
#include <string>

namespace engine {

class FileLock {
 public:
  // Makes the file and its folder, and waits up to so many real seconds for another holder to end. Throws
  // std::system_error when there can't be such a file.
  explicit FileLock(const std::string& path, double patience = 0);
  ~FileLock();
  FileLock(const FileLock&) = delete;

  // False when another process has the lock.
  bool IsHeld() const { return isHeld_; }

 private:
  int file_ = -1;
  bool isHeld_ = false;
};

}  // namespace engine
