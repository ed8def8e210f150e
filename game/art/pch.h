// Precompiled for the art, which needs no messages.
#pragma once
#include "engine/pch.h"

namespace engine {}
namespace game {
using namespace engine;
}
