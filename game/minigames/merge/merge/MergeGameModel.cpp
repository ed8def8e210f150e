/*
 * Sizes the board from its configuration, which holds the columns first and then the rows; it
 * starts with no pieces and no covers.
 */
#include "game/minigames/merge/merge/MergeGameModel.h"

namespace game {

MergeGameModel::MergeGameModel(const ChessBoardConf& conf)
    : conf(&conf), rowNum(conf.chessBoardSize.at(1)), colNum(conf.chessBoardSize.at(0)) {
  pieces_.resize(size_t(rowNum * colNum));
  covers_.resize(pieces_.size());
}

}  // namespace game
