// Sound on its way into a file that any player opens.
#pragma once
#include <fstream>
#include <span>
#include <string>

namespace engine {

class WavFile {
 public:
  // Throws a std::runtime_error when the file can't be written.
  explicit WavFile(const std::string& path);
  ~WavFile();

  // Left and right in turn, kSampleRate times a second.
  void Write(std::span<const int16_t> samples);

 private:
  void WriteHead();

  std::ofstream file_;
  uint32_t bytes_ = 0;
};

}  // namespace engine
