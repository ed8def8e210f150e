#include "game/minigames/merge/merge/OrderModel.h"

#include "engine/core/Run.h"
#include "game/minigames/merge/merge/ChessModel.h"

namespace game {

OrderModel::OrderModel(int orderId) : id(orderId) {
  const auto& tables = Run::Get<ConfDataManager>();
  const OrderConf& conf = tables.GetOrder(RowOf(orderId));
  int risen = orderId / kRows;
  for (size_t i = 0; i < conf.chessId.size() && i < conf.chessNum.size(); ++i, risen /= 10) {
    int wish = conf.chessId[i];
    for (int level = 0; level < risen % 10; ++level) wish = tables.GetNext(tables.GetChess(wish)).id;
    items.push_back({wish, conf.chessNum[i]});
  }
  int score = CalOrderScoreReward();
  for (size_t i = 0; i < conf.reward.size() && i < conf.rewardNum.size(); ++i) {
    if (conf.reward[i] == kScore)
      score += conf.rewardNum[i];
    else if (conf.rewardNum[i] != 0)
      rewards.push_back({conf.reward[i], conf.rewardNum[i]});
  }
  rewards.push_back({kScore, score});
}

int OrderModel::IdOf(int row, const std::vector<int>& risen) {
  int digits = 0;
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
