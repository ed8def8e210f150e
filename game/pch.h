// Precompiled for every file of the client.
#pragma once
#include "game/rules/pch.h"

#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
