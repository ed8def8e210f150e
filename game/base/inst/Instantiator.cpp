/*
 * Hands out objects by address, from InstPool if one waits there, else as a copy of a pattern that
 * the pipeline loads. Requests wait in queue_ for their turn; Process, run once a frame by
 * DriveEachFrame, releases them in order within peakLoad_ or the time slice. Recycle sends objects
 * back to the pool.
 */
#include "game/base/inst/Instantiator.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace game {

namespace {

constexpr Vec3 kOutOfSight(9999);

void Place(Object& object, const Vec3& position, const Quat& rotation) {
  object.SetPosition(position);
  object.SetRotation(rotation);
}

}  // namespace

Instantiator::Instantiator(int peakLoad, std::unique_ptr<LoadPipeline> pipeline)
    : peakLoad_(peakLoad), pipeline_(std::move(pipeline)) {
  Forget(DriveEachFrame(life_.Token()));
}

Task<> Instantiator::DriveEachFrame(std::stop_token stop) {
  for (;;) {
    co_await NextFrame(stop);
    Process();
  }
}

// Coroutines that have waited for their turn run on in here, up to their next wait.
void Instantiator::Process() {
  sliceStart_ = Run::Get<Clock>().Watch();
  const bool timeSliced = peakLoad_ == kTimeSliced;
  for (int started = 0; !queue_.empty(); ++started) {
    // In a time slice the first request starts regardless, so that a tiny slice can't stall the
    // queue. With a peakLoad_ of 3, five waiting requests take two frames.
    if (timeSliced ? started && SliceIsOver(loadingMaxUpdateTimeSlice) : started >= peakLoad_) break;
    // Taken out before it resolves, as the code that runs on may add to the queue or clear it
    // through Close.
    TaskSource<> turn = std::move(queue_.front());
    queue_.pop_front();
    turn.SetResult();
  }
}

bool Instantiator::SliceIsOver(float slice) const {
  return slice > 0 && Run::Get<Clock>().Watch() - sliceStart_ >= slice;
}

Task<Object*> Instantiator::Instantiate(std::string address, Vec3 position, Quat rotation,
                                        Ref<Object> parent) {
  if (address.empty()) co_return nullptr;
  const std::stop_token stop = requests_.Token();
  // Remembered now, since the reference turns null if the parent is destroyed during a wait; a new
  // copy is then not made at all.
  const bool hasParent = parent.Get();
  // A copy, so that switching FixedStep off during the first wait doesn't cause a second one.
  const bool waitsFirst = FixedStep;
  if (waitsFirst) co_await queue_.emplace_back().Get(stop);
  if (Object* reused = Run::Get<InstPool>().Get(address)) {
    reused->SetParent(parent);
    Place(*reused, position, rotation);
    reused->SetActive(true);
    const Ref<Object> object = reused;
    if (SliceIsOver(popMaxUpdateTimeSlice)) co_await NextFrame(stop);
    co_return object.Get();
  }
  if (!waitsFirst) co_await queue_.emplace_back().Get(stop);
  Object* pattern = co_await pipeline_->LoadAsset(address, stop);
  if (!pattern || (hasParent && !parent)) co_return nullptr;
  Object* object = Object::Instantiate(*pattern, parent);
  // Recycle files the object under this name, so a renamed one would go to another address.
  object->name = address;
  Place(*object, position, rotation);
  onAssetLoaded.Raise(address, object);
  co_return object;
}

Task<std::vector<Object*>> Instantiator::Instantiate(std::vector<std::string> addresses) {
  std::vector<Task<Object*>> objects;
  for (const std::string& address : addresses) objects.push_back(Instantiate(address));
  return WhenAll(std::move(objects));
}

Task<bool> Instantiator::Preload(std::vector<std::string> addresses, std::stop_token stop) {
  std::vector<Task<Object*>> loads;
  // These loads bypass queue_, so peakLoad_ doesn't hold them back.
  for (const std::string& address : addresses) loads.push_back(pipeline_->LoadAsset(address, stop));
  const std::vector<Object*> patterns = co_await WhenAll(std::move(loads));
  co_return std::ranges::find(patterns, nullptr) == patterns.end();
}

void Instantiator::Recycle(Object& object) {
  if (object.Gone()) return;
  if (auto* instantiated = object.Get<IInstantiated>()) instantiated->Recycle();
  Run::Get<InstPool>().Put(object, object.name);
  object.SetPosition(kOutOfSight);
  object.SetActive(false);
}

void Instantiator::Close() {
  queue_.clear();
  // Stops the requests alone: DriveEachFrame hangs on life_.
  requests_.Stop();
}

}  // namespace game
