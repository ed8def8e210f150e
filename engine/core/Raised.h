// A flag that is up for as long as a scope lasts, however that is left.
//
//   const Raised busy(isBusy_);
#pragma once

namespace engine {

class Raised {
 public:
  explicit Raised(bool& flag) : flag_(flag) { flag_ = true; }
  ~Raised() { flag_ = false; }
  Raised(const Raised&) = delete;
  Raised& operator=(const Raised&) = delete;

 private:
  bool& flag_;
};

}  // namespace engine
