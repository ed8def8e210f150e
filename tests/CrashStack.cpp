#include "tests/CrashStack.h"

#if !__has_feature(address_sanitizer)  // that sanitizer prints the stack itself

#include <execinfo.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>

#include <fmt/format.h>

extern const char __executable_start;  // defined by the linker

namespace {

constexpr int kCrashes[] = {SIGSEGV, SIGABRT, SIGBUS, SIGFPE, SIGILL};

// Printing the stack allocates memory, on which a crashed program may hang: the alarm ends it then.
void PrintStack(int signal) {
  std::signal(signal, SIG_DFL);
  alarm(20);
  if (!triedLast.empty()) fmt::print(stderr, "It was at {}\n", triedLast);
  void* calls[64];
  const int count = backtrace(calls, std::size(calls));
  std::string command = fmt::format("llvm-symbolizer-16 --pretty-print --relativenames --obj=/proc/{}/exe", getpid());
  for (int i = 2; i < count; ++i)  // after this function and the system's
    command += fmt::format(" {:#x}", static_cast<const char*>(calls[i]) - &__executable_start - 1);
  if (std::system((command + " | grep ' at [^?]' >&2").c_str()) != 0) backtrace_symbols_fd(calls, count, 2);
  std::raise(signal);
}

const bool isListening = [] {
  for (const int signal : kCrashes) std::signal(signal, PrintStack);
  return true;
}();

}  // namespace

#endif
