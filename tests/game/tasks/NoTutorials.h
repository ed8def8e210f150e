// For tests in which somebody signs up by themselves, but needs no lessons. All others have players who know
// the game already: see GuideFixture.cpp.
#pragma once
#include "engine/core/Run.h"
#include "server/content/Content.h"

// Before the sign-up.
inline void LeaveOutTutorials() { engine::Run::Get<server::Content>().levels.guideList.clear(); }
