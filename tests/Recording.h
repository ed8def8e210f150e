// What a game or a test has played, from the file that Speaker::Record wrote.
#pragma once
#include <gtest/gtest.h>

#include <cstring>
#include <fstream>
#include <iterator>
#include <string>

#include "engine/audio/Score.h"

inline engine::Samples ReadRecording(const std::string& wavFile) {
  constexpr size_t kHead = 44;
  std::ifstream in(wavFile, std::ios::binary);
  const std::string bytes((std::istreambuf_iterator<char>(in)), {});
  if (bytes.size() < kHead || !bytes.starts_with("RIFF")) {
    ADD_FAILURE() << wavFile << " is no recording";
    return {};
  }
  uint32_t length = 0;  // the sound's length, as the file's head tells it
  std::memcpy(&length, bytes.data() + kHead - 4, 4);
  EXPECT_EQ(length, bytes.size() - kHead);
  engine::Samples samples(length / 2);
  std::memcpy(samples.data(), bytes.data() + kHead, length);
  return samples;
}
