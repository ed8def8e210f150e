// A test that crashes tells where: the functions that were running, with their lines.
#pragma once
#include <string>

// What a test is trying at this moment, for those that try much in turn. It is told with the crash.
inline std::string triedLast;
