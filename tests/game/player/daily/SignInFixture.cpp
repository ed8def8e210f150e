// Today's reward is taken: no calendar lies over the island.
#include "server/Calendar.h"
#include "server/Realm.h"
#include "server/features/DailySign.h"
#include "tests/FeatureFixture.h"

namespace {

// The calendar stays taken for good, since tests let days pass.
const FeatureFixture kSignIn({.settle = [](server::Player& player) {
  player.Edit<server::SignInCalendar>() = {.taken = 1, .lastTaken = server::Now() + 10'000 * server::kDay};
}});

}  // namespace
