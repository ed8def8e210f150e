// What a benchmark measures beside its time.
#pragma once
#include <unistd.h>

#include <ctime>
#include <fstream>

// Processor time of this thread, so that other programs on the machine don't count.
inline double WorkMilliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// What this program holds in memory.
inline double Megabytes() {
  long all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  return double(resident) * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
}
