// A test that crashes tells where: the functions that were running, with their lines.
#pragma once
#include <string>

// For tests that try many things in turn: what is being tried at this moment. A crash prints it.
inline std::string triedLast;
