// What each bar of the screen counts: an item, all items of a type, or what a warehouse holds. By that gains
// find their bar, and a bar finds its number and its picture.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/rules/StashType.h"
#include "game/ui/ResourceBarKind.h"

namespace game {

struct BarContents {
  // Where gains of that item fly. Over a window money has bars at the side, as the usual ones may be hidden.
  static ResourceBarKind KindFor(int itemId, bool isCovered = false);
  // What the player has of it; 0 for a bar that counts nothing.
  static int CountOf(const ResourceBarKind& kind);
  static std::string PictureOf(const ResourceBarKind& kind);
  // The warehouse whose fill it shows, or none.
  static std::optional<StashType> StashOf(const ResourceBarKind& kind);
  // Those that stand at the side, in that order.
  static std::vector<ResourceBarKind> Sidebars();
};

}  // namespace game
