// The run's time, in seconds. It is handed in: the program's main steps it with the time that really passed,
// a test with whatever it likes. Nothing else reads the system's clock.
#pragma once
#include <cstdint>

namespace engine {

class Clock {
 public:
  // Begins the next frame, `seconds` after the last one.
  void Step(double seconds) {
    ++frame_;
    frameTime_ = seconds * timeScale_;
    unscaledFrameTime_ = seconds;
    time_ += frameTime_;
    unscaledTime_ += seconds;
    Sleep(seconds);
  }
  // Time that passes with no frame, as while the program is in the background: only the real time and the
  // device's clock go on.
  void Sleep(double seconds) {
    realTime_ += seconds;
    utc_ += seconds;
  }

  // The number of the frame that is going on; 0 before the first.
  uint64_t Frame() const { return frame_; }
  // How long the last frame took: what a movement is multiplied with.
  float FrameTime() const { return static_cast<float>(frameTime_); }
  float UnscaledFrameTime() const { return static_cast<float>(unscaledFrameTime_); }

  // Sums since the start: of the scaled frame times, of the unscaled ones, and of all the time that passed.
  double Time() const { return time_; }
  double UnscaledTime() const { return unscaledTime_; }
  double RealTime() const { return realTime_; }

  // Seconds on a watch that also runs within a frame, for work that must end before it holds the frame up.
  // Only differences mean something. Without a watch, as in tests, it is the real time.
  double Watch() const { return watch_ ? watch_() : realTime_; }
  void SetWatch(double (*watch)()) { watch_ = watch; }

  // How fast scaled time runs, from the next frame on; 0 stops it.
  double TimeScale() const { return timeScale_; }
  void SetTimeScale(double scale) { timeScale_ = scale; }

  // The device's clock: seconds since 1970-01-01 00:00:00 UTC, with their fraction.
  double Utc() const { return utc_; }
  void SetUtc(double seconds) { utc_ = seconds; }

 private:
  uint64_t frame_ = 0;
  double frameTime_ = 0, unscaledFrameTime_ = 0;
  double time_ = 0, unscaledTime_ = 0, realTime_ = 0;
  double timeScale_ = 1;
  double utc_ = 0;
  double (*watch_)() = nullptr;
};

}  // namespace engine
