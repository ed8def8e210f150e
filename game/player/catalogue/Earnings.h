// What work brings by the hour, so that players can compare whom to hire: in coins of the warehouse, with all
// that goes into it paid.
#pragma once

namespace game {

struct Earnings {
  static int OfProduct(int itemId);  // made in one place without a break
  // By the known product that pays best. All animals of a pen work at once, a workshop makes one thing after
  // the other.
  static int OfBuilding(int unitId);
  // That faster work there adds with all that the player has built: at a crop, or in all buildings of a kind.
  // 0 for what earns nothing by itself, such as building sites.
  static int OfHelp(int targetId, int percent);
};

}  // namespace game
