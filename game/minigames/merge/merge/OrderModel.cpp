#include "game/minigames/merge/merge/OrderModel.h"

#include "game/minigames/merge/merge/MainGameController.h"

namespace game {

OrderModel::OrderModel(int orderId) : id(orderId) {
  const OrderConf& conf = Run::Get<ConfDataManager>().GetOrder(orderId);
  for (size_t i = 0; i < conf.chessId.size() && i < conf.chessNum.size(); ++i)
    items.push_back({MergeRules().GetWish(conf.chessId[i]), conf.chessNum[i]});
  int score = CalOrderScoreReward();
  for (size_t i = 0; i < conf.reward.size() && i < conf.rewardNum.size(); ++i) {
    if (conf.reward[i] == kScore)
      score += conf.rewardNum[i];
    else if (conf.rewardNum[i] != 0)
      rewards.push_back({conf.reward[i], conf.rewardNum[i]});
  }
  rewards.push_back({kScore, score});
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
