/*
 * Writes samples behind a WAV head that needs their length: the constructor writes it with none,
 * Write counts the bytes, and the destructor goes back to write it again with the count.
 */
#include "engine/audio/WavFile.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/audio/Score.h"

namespace engine {

WavFile::WavFile(const std::string& path) : file_(path, std::ios::binary) {
  WriteHead();
  if (!file_) throw std::runtime_error(fmt::format("Can't write to {}", path));
}

// Only now is it known how long the sound is.
WavFile::~WavFile() {
  file_.seekp(0);
  WriteHead();
}

void WavFile::WriteHead() {
  const auto number = [this](uint32_t value, int bytes) {
    // Lowest byte first, as the format wants: 44100 becomes 68, 172, 0, 0.
    for (; bytes > 0; --bytes, value >>= 8) file_.put(char(value));
  };
  constexpr int kChannels = 2, kBytes = 2;
  file_ << "RIFF";
  // The head's 44 bytes without the 8 that end with this number.
  number(bytes_ + 36, 4);
  file_ << "WAVEfmt ";
  number(16, 4);  // bytes that tell of the format
  number(1, 2);   // plain samples
  number(kChannels, 2);
  number(kSampleRate, 4);
  number(kSampleRate * kChannels * kBytes, 4);
  number(kChannels * kBytes, 2);
  number(kBytes * 8, 2);
  file_ << "data";
  number(bytes_, 4);
}

void WavFile::Write(std::span<const int16_t> samples) {
  file_.write(reinterpret_cast<const char*>(samples.data()), std::streamsize(samples.size_bytes()));
  bytes_ += uint32_t(samples.size_bytes());
}

}  // namespace engine
