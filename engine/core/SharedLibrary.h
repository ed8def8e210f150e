// A library that is loaded when it is first needed instead of at the start. For those that bring dozens of
// others along: each costs start time and memory, also in a run that has no window, sound or network.
//
//   struct Zlib : SharedLibrary {
//     Zlib() : SharedLibrary("libz.so.1") {}
//     IMPORT(crc32)
//   };
//   Loaded<Zlib>().crc32(0, bytes, size);
#pragma once

namespace engine {

class SharedLibrary {
 protected:
  // Both throw std::runtime_error with the loader's words.
  explicit SharedLibrary(const char* file);
  void* Find(const char* function) const;

 private:
  void* handle_;  // never closed: such libraries leave threads and exit handlers behind
};

// From any thread. Throws when the library or one of its functions is missing.
template <class Library>
const Library& Loaded() {
  static const Library library;
  return library;
}

}  // namespace engine

// A member with the name and the type that the library's own header gives that function.
#define IMPORT(function) \
  decltype(&::function) function = reinterpret_cast<decltype(&::function)>(Find(#function));
