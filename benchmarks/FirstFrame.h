// The shortest run that there is: a program of its own, started by the benchmark that measures it.
#pragma once
#include <string_view>

// The program's argument for this run.
constexpr std::string_view kFirstFrame = "--first-frame";

// Plays one frame without drawing, and prints how many megabytes that took.
int PlayFirstFrame();
