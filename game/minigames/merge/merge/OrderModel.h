// An order of the merge garden.
#pragma once
#include <algorithm>
#include <string>
#include <vector>

namespace game {

struct OrderItemModel {
  int chessId, need;
};
// What a customer wants, and gives for it.
struct OrderModel {
  // What an order may give besides pieces.
  static constexpr int kEnergy = 201, kScore = 801;
  static constexpr int kRows = 1000;  // fewer
  struct Reward {
    int id, num;
  };

  // The order's row, and before it a digit for each wish: the levels by which it has risen when it was
  // spoken. So it stays what it is, whatever the player has by now. A great wish has no row, and names its
  // thing there.
  int id = 0;
  std::vector<OrderItemModel> items;
  std::vector<Reward> rewards;  // the last is points: its own worth, and what the customer adds

  OrderModel() = default;
  // Throws std::runtime_error for an order that isn't known.
  explicit OrderModel(int orderId);
  static bool IsKnown(int orderId);
  static int RowOf(int orderId) { return orderId % kRows; }
  static int IdOf(int row, const std::vector<int>& risen);
  static int GreatWish(int chessId) { return chessId * kRows; }
  static bool IsGreatWish(int orderId) { return RowOf(orderId) == 0; }
  int CalOrderScoreReward() const;
  bool Wants(int chessId) const { return std::ranges::count(items, chessId, &OrderItemModel::chessId) > 0; }
  // For the analytics: "5,2#9,1#".
  std::string GetOrderContent() const;
};

}  // namespace game
