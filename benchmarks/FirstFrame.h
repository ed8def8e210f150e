// The engine's shortest run, one frame: a benchmark starts it as a program of its own, to measure it.
#pragma once
#include <string_view>

// The program's argument for this run.
constexpr std::string_view kFirstFrame = "--first-frame";

// Plays one frame without drawing, and prints how many megabytes that took.
int PlayFirstFrame();
