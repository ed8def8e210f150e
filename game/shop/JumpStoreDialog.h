// Leads a player who lacks a currency to the shop.
#pragma once

namespace game {

enum class ShopItemType { Gem = 1, Gold, Crystal, NpcDevelop, IslandPower };

// Pending: an offer for what is short.
struct OfferTipDialog {
  static void ShowDialog(ShopItemType type, int missing, bool fromMiniGame) {}
};

// Pending: only says what is short.
class JumpStoreDialog {
 public:
  static void ShowDialog(ShopItemType type, int missing, bool fromMiniGame = false, bool fromShop = false);
};

}  // namespace game
