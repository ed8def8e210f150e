// Players of tests know the game: nobody takes them by the hand. A player on a new device gets the tutorials.
#include "server/features/Guides.h"
#include "tests/FeatureFixture.h"

namespace {

const FeatureFixture kGuides({.settle = [](server::Player& player) { server::FinishGuides(player, 1000); }});

}  // namespace
