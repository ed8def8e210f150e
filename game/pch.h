// Precompiled for every game file: the engine's core.
#pragma once
#include "engine/pch.h"

// What all messages are built on.
#include <google/protobuf/generated_message_reflection.h>
#include <google/protobuf/map_field_inl.h>
#include <google/protobuf/message.h>

namespace game {
using namespace engine;
}
