// What production calls the workshops of the expedition's islands. The one at some place has another id on
// each island.
#pragma once
#include <cstdint>

namespace game {

constexpr int64_t WorkshopId(int island, int place) { return island + int64_t{place} * 100; }
constexpr int64_t PlaceOfWorkshop(int64_t id) { return id / 100; }

}  // namespace game
