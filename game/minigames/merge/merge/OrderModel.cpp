/*
 * Turns an order's number into what is wanted and what is paid. The constructor splits the number
 * into a table row and a digit of rise for each wish, fills items first, and then works out the
 * points from them. IdOf builds such numbers, and row 0 is kept for great wishes.
 */
#include "game/minigames/merge/merge/OrderModel.h"

#include "engine/core/Run.h"
#include "game/minigames/merge/merge/ChessModel.h"

namespace game {

OrderModel::OrderModel(int orderId) : id(orderId) {
  const auto& tables = Run::Get<ConfDataManager>();
  if (IsGreatWish(orderId)) {
    constexpr int kThanks = 60;  // worth saving for: several small orders pay less
    // 45000 has row 0, so it asks for one piece of thing 45.
    items.push_back({orderId / kRows, 1});
    rewards = {{tables.GetSourceOf(tables.GetChess(orderId / kRows)).id, 1},
               {kScore, 2 * CalOrderScoreReward() + kThanks}};
    return;
  }
  const OrderConf& conf = tables.GetOrder(RowOf(orderId));
  // The lowest digit belongs to the first wish. For 21005 the row is 5 and risen is 21: the first
  // wish rises one level, the second two. Where the tables have no such level, the wish stays as
  // written.
  int risen = orderId / kRows;
  for (size_t i = 0; i < conf.chessId.size() && i < conf.chessNum.size(); ++i, risen /= 10) {
    const ChessConf& wish = tables.GetChess(conf.chessId[i]);
    const ChessConf* now = tables.FindLevel(wish.chessType, wish.chessLevel + risen % 10);
    items.push_back({now ? now->id : wish.id, conf.chessNum[i]});
  }
  int score = CalOrderScoreReward();
  for (size_t i = 0; i < conf.reward.size() && i < conf.rewardNum.size(); ++i) {
    // Points from the table are added to the order's own worth, so that they make a single reward,
    // the last.
    if (conf.reward[i] == kScore)
      score += conf.rewardNum[i];
    else if (conf.rewardNum[i] != 0)
      rewards.push_back({conf.reward[i], conf.rewardNum[i]});
  }
  rewards.push_back({kScore, score});
}

bool OrderModel::IsKnown(int orderId) {
  const auto& tables = Run::Get<ConfDataManager>();
  return IsGreatWish(orderId) ? tables.FindChess(orderId / kRows) != nullptr
                              : tables.FindOrder(RowOf(orderId)) != nullptr;
}

int OrderModel::IdOf(int row, const std::vector<int>& risen) {
  int digits = 0;
  // Runs backwards so that the first wish ends up lowest: row 5 with {1, 2} gives 21005. Each rise
  // must be a single digit.
  for (size_t i = risen.size(); i-- > 0;) digits = digits * 10 + risen[i];
  return digits * kRows + row;
}

int OrderModel::CalOrderScoreReward() const {
  int score = 0;
  for (const OrderItemModel& item : items)
    if (const ChessConf* piece = Run::Get<ConfDataManager>().FindChess(item.chessId))
      score += ChessModel::GetProductValue(piece->chessLevel) * item.need;
  return score;
}

std::string OrderModel::GetOrderContent() const {
  std::string text;
  for (const OrderItemModel& item : items) text += fmt::format("{},{}#", item.chessId, item.need);
  return text;
}

}  // namespace game
