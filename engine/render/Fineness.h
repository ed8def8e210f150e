// Finds by trying how fine a picture a machine can draw in time.
#pragma once

namespace engine {

class Fineness {
 public:
  // After each frame: `load` is the part of a frame's time that its work took. Returns the scale of the next
  // picture, from `least` to 1.
  float Next(double load, float least);

 private:
  static constexpr int kFrames = 30;  // that are judged together
  static constexpr int kPatience = 10;

  float scale_ = 0;
  double sum_ = 0;
  int frames_ = 0;
  int wait_ = 0;              // so many judgements, before it tries a finer picture again,
  int patience_ = kPatience;  // and so many after the next failure
};

}  // namespace engine
