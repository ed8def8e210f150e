/*
 * Holds an exclusive flock on an open file for as long as the object lives; closing the file gives
 * the lock up.
 */
#include "engine/core/FileLock.h"

#include <filesystem>
#include <system_error>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace engine {

FileLock::FileLock(const std::string& path, double patience) {
  std::error_code ignored;  // open() tells
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
  file_ = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (file_ < 0) throw std::system_error(errno, std::generic_category(), path);
  // Tries at least once, even with no patience, then again after waits of 10 ms: a patience of 1
  // allows about a hundred.
  while (!(isHeld_ = flock(file_, LOCK_EX | LOCK_NB) == 0) && patience > 0) {
    usleep(10'000);
    patience -= 0.01;
  }
}

FileLock::~FileLock() { close(file_); }

}  // namespace engine
