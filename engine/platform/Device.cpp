/*
 * Gathers facts about the machine from the graphics driver, the standard library and the system.
 * Detect asks the driver only while a window is open, because glGetString needs a current OpenGL
 * context.
 */
#include "engine/platform/Device.h"

#include <epoxy/gl.h>
#include <unistd.h>

#include <ctime>
#include <thread>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"

namespace engine {

namespace {

int GraphicsMegabytes() {
  // Software renderers report the machine's memory as the card's.
  const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  for (const std::string_view software : {"llvmpipe", "softpipe", "SwiftShader"})
    if (renderer.find(software) != renderer.npos) return 0;
  // Both extensions count in kilobytes. The second one writes four numbers, hence the array; with
  // neither, the zeros stay.
  GLint kilobytes[4] = {};
  if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info"))
    glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, kilobytes);
  else if (epoxy_has_gl_extension("GL_ATI_meminfo"))
    glGetIntegerv(GL_TEXTURE_FREE_MEMORY_ATI, kilobytes);
  return kilobytes[0] / 1024;
}

}  // namespace

Device Device::Detect() {
  Device device;
  if (Run::Get<Window>().IsOpen()) {
    device.graphicsVendor = reinterpret_cast<const char*>(glGetString(GL_VENDOR));
    device.graphicsMegabytes = GraphicsMegabytes();
  }
  device.processors = static_cast<int>(std::thread::hardware_concurrency());
  // Both factors are divided first, so the product is in megabytes at once: 4194304 pages of 4096
  // bytes give 4096 * 4 = 16384.
  device.megabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * (sysconf(_SC_PAGESIZE) / 1024));
  return device;
}

double Device::SecondsAsleep() {
  const auto read = [](clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
  };
  // Only the first clock runs on while the system is suspended, so the difference is the sleep.
  return read(CLOCK_BOOTTIME) - read(CLOCK_MONOTONIC);
}

}  // namespace engine
