#include "engine/platform/Device.h"

#include <epoxy/gl.h>
#include <unistd.h>

#include <ctime>
#include <thread>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"

namespace engine {

Device Device::ThisOne() {
  Device device;
  if (Run::Get<Window>().IsOpen())
    device.graphicsVendor = reinterpret_cast<const char*>(glGetString(GL_VENDOR));
  device.processors = static_cast<int>(std::thread::hardware_concurrency());
  device.megabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * (sysconf(_SC_PAGESIZE) / 1024));
  return device;
}

double Device::SecondsAsleep() {
  const auto read = [](clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
  };
  return read(CLOCK_BOOTTIME) - read(CLOCK_MONOTONIC);
}

}  // namespace engine
