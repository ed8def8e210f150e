// Keeps a second process from what this one works on. It holds until its end, or that of the process,
// however that comes.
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

  // False when somebody else has it.
  bool IsHeld() const { return isHeld_; }

 private:
  int file_ = -1;
  bool isHeld_ = false;
};

}  // namespace engine
