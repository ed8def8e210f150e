/*
 * Turns named events into log lines and timers, so that a sender needs only an event's name and
 * its values. Each handler is a kept scene object, found or made on demand, and it registers its
 * listeners only when its Init method is called.
 */
#include "game/minigames/merge/framework/LogRelays.h"

#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Task.h"
#include "engine/scene/World.h"
#include "game/minigames/merge/framework/Timer.h"

namespace game {
namespace {

template <class T>
T& InstanceOf() {
  // Looked up by type first, so that a handler already in the world is used again.
  World& world = Run::Get<World>();
  if (T* known = world.FindByType<T>()) return *known;
  Object* object = Object::Create(TypeName<T>());
  world.Keep(*object);
  return *object->Add<T>();
}

// In the next frame, when no timer is being counted.
Task<> RegisterTimer(float seconds, std::function<void()> onComplete, std::stop_token stop) {
  co_await NextFrame(stop);
  Timer::WaitTime(seconds, std::move(onComplete));
}

}  // namespace

VantorLogHandler& VantorLogHandler::Instance() { return InstanceOf<VantorLogHandler>(); }

void VantorLogHandler::InitModule() {
  RegisterEvent<std::string>(EventNameType::EVT_DEBUG_LOG, [](std::string line) { LogInfo("{}", line); });
  RegisterEvent<std::string>(EventNameType::EVT_DEBUG_LOGWARNING,
                             [](std::string line) { LogWarning("{}", line); });
  RegisterEvent<std::string>(EventNameType::EVT_DEBUG_LOGERROR,
                             [](std::string line) { LogError("{}", line); });
}

MushRoomVantorLogHandler& MushRoomVantorLogHandler::Instance() {
  return InstanceOf<MushRoomVantorLogHandler>();
}

void MushRoomVantorLogHandler::InitData() {
  RegisterEvent<float, std::function<void()>>(EventNameType::EVT_REGISTER_TIMER,
                                              [this](float seconds, std::function<void()> onComplete) {
                                                // Life() ties only the wait for the next frame to
                                                // this handler. Once begun, the timer belongs to
                                                // TimerManager and runs on without it.
                                                Forget(RegisterTimer(seconds, std::move(onComplete), Life()));
                                              });
}

}  // namespace game
