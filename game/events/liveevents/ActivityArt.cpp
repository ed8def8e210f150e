/*
 * Finds an event's colours and icon in two small constant tables, one searched by title and the
 * other by activity type. An unknown title or type still gets an answer, so callers needn't check
 * for a miss.
 */
#include "game/events/liveevents/ActivityArt.h"

#include "game/events/ActivityModule.h"

namespace game {
namespace {

constexpr ActivityArt kUsual{"", Color::Hex(0xEFE0C0), "star"};
constexpr ActivityArt kOwn[] = {
    {"event_harvest", Color::Hex(0xFFE39B), "wheat_Icon"},
    {"event_planes", Color::Hex(0xC4E6F7), "plane_Icon"},
    {"event_coins", Color::Hex(0xFFD9AE), "coin_Icon"},
    {"event_ships", Color::Hex(0xB5E4EA), "closed_crate_Icon"},
    {"event_spending", Color::Hex(0xE3D3F8), "hammer_Icon"},
    {"event_workshops", Color::Hex(0xFFD3C6), "bread_Icon"},
};

// byKind is indexed by ActivityFontColorType, so its columns keep that order: Progress is 1, which
// for Consume is 0xECBFFF. A new kind needs a new column in every row.
struct FontColors {
  ActivityType type;
  uint32_t byKind[5];
};
constexpr FontColors kColors[] = {
    {ActivityType::Trading, {0x203D66, 0xBFE2FF, 0xFFFFFF, 0x213C62, 0x9E5727}},
    {ActivityType::Consume, {0x662581, 0xECBFFF, 0xFFFFFF, 0x4C1C6E, 0x41508A}},
    {ActivityType::TradingPost, {0xCE511C, 0xFEDBB3, 0xFFFFFF, 0x883B1D, 0xAB4A1F}},
};

}  // namespace

const ActivityArt& ActivityArt::Of(std::string_view title) {
  const auto own = std::ranges::find(kOwn, title, &ActivityArt::title);
  return own == std::end(kOwn) ? kUsual : *own;
}

Color ActivityArt::GetFontColor(ActivityType type, ActivityFontColorType kind) {
  const auto own = std::ranges::find(kColors, type, &FontColors::type);
  // The first row serves types that have none, so Trading must stay at the top of kColors.
  return Color::Hex((own == std::end(kColors) ? kColors[0] : *own).byKind[int(kind)]);
}

}  // namespace game
