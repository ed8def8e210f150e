/*
 * Opens a library and looks up its functions by name, turning a failure of either into an
 * exception instead of a null pointer.
 */
#include "engine/core/SharedLibrary.h"

#include <dlfcn.h>

#include <stdexcept>

namespace engine {

SharedLibrary::SharedLibrary(const char* file) : handle_(dlopen(file, RTLD_LAZY)) {
  if (!handle_) throw std::runtime_error(dlerror());
}

void* SharedLibrary::Find(const char* function) const {
  void* found = dlsym(handle_, function);
  if (!found) throw std::runtime_error(fmt::format("a library lacks {}", function));
  return found;
}

}  // namespace engine
