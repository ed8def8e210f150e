// Precompiled for every game file: the engine's core.
#pragma once
#include "engine/pch.h"

namespace game {
using namespace engine;
}
