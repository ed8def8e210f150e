#include "engine/platform/Device.h"

#include <epoxy/gl.h>
#include <unistd.h>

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

}  // namespace engine
