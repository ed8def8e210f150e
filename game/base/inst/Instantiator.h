// Makes objects from patterns, spread over frames so that no frame waits for all of them:
//   Object* tree = co_await InstInstance::Instance().Instantiate("Map/Tree", position, rotation, island,
//   stop);
#pragma once
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/core/TaskSource.h"
#include "game/base/inst/InstPool.h"
#include "game/base/inst/LoadPipeline.h"

namespace game {

// Asked by an object that is handed back: one of its components derives from it.
class IInstantiated {
 public:
  virtual void Recycle() = 0;
};

class Instantiator {
 public:
  // Starts as many requests each frame as fit into its time slice, instead of a number.
  static constexpr int kTimeSliced = -1;

  // Starts up to peakLoad requests each frame.
  Instantiator(int peakLoad, std::unique_ptr<LoadPipeline> pipeline);

  // The object that was handed back to that address longest ago, else a new copy of the pattern there, which
  // bears the address as its name. Position and rotation are the world's. Null when there is no pattern.
  engine::Task<engine::Object*> Instantiate(std::string address, engine::Vec3 position = {0, 0, 0},
                                            engine::Quat rotation = {1, 0, 0, 0},
                                            engine::Ref<engine::Object> parent = {});
  // One at each address, in their order.
  engine::Task<std::vector<engine::Object*>> Instantiate(std::vector<std::string> addresses);
  // Has the patterns at hand before they are needed. False when one is missing.
  engine::Task<bool> Preload(std::vector<std::string> addresses, std::stop_token stop);
  // Takes an object back, out of sight, for the next who asks for its name.
  void Recycle(engine::Object& object);
  void Recycle(const std::vector<engine::Object*>& objects) {
    for (engine::Object* object : objects) Recycle(*object);
  }
  // Cancels all that was asked for and isn't there yet.
  void Close();

  // Raised for each new copy.
  engine::Signal<const std::string&, engine::Object*> onAssetLoaded;

  // Objects from the pool wait their turn, too.
  bool FixedStep = false;
  // Seconds that starting requests may take in a frame; 0 takes no heed of time.
  float loadingMaxUpdateTimeSlice = 0.5f;
  // Who is given an object from the pool that long after a frame's requests began runs on in the next frame.
  float popMaxUpdateTimeSlice = 0.0625f;

 private:
  engine::Task<> DriveEachFrame(std::stop_token stop);
  void Process();
  bool SliceIsOver(float slice) const;

  int peakLoad_;
  std::unique_ptr<LoadPipeline> pipeline_;
  std::deque<engine::TaskSource<>> queue_;  // those who wait for their turn
  double sliceStart_ = 0;
  engine::StopScope requests_;
  engine::StopScope life_;
};

}  // namespace game
