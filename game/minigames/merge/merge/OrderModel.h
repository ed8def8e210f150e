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
  struct Reward {
    int id, num;
  };

  int id = 0;
  std::vector<OrderItemModel> items;
  std::vector<Reward> rewards;  // the last is points: its own worth, and what the customer adds

  OrderModel() = default;
  // Throws std::runtime_error for an order without a row.
  explicit OrderModel(int orderId);
  int CalOrderScoreReward() const;
  bool Wants(int chessId) const { return std::ranges::count(items, chessId, &OrderItemModel::chessId) > 0; }
  // For the analytics: "5,2#9,1#".
  std::string GetOrderContent() const;
};

}  // namespace game
