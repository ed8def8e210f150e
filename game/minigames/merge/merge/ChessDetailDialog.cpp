/*
 * Shows a piece with its whole family, and below that either the pieces it comes from or the
 * products it makes with their chances. All of it is worked out from the configuration tables and
 * the piece id in the dialog's context. A tap on a related piece changes that id and fills the
 * same dialog again. A small bubble with name, text and icon is filled separately.
 */
#include "game/minigames/merge/merge/ChessDetailDialog.h"

#include <map>
#include <numeric>
#include <set>

#include "engine/core/Lookup.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/merge/merge/MergeBoardView.h"

namespace game {

VIEW(DetailItem, View)
VIEW(DetailFromItem, View)
VIEW(ChessDetailDialog, UI::Dialog)
VIEW(NewChessUnlockDialog, View)

namespace {

const ConfDataManager& Tables() { return Run::Get<ConfDataManager>(); }

// A sorted copy. SourcesOf relies on the order, as it keeps the first piece that it meets of each
// family.
std::vector<ChessConf> ById() {
  std::vector<ChessConf> pieces = Tables().Pieces();
  std::ranges::sort(pieces, {}, &ChessConf::id);
  return pieces;
}

// In percent, by product.
std::map<int, int> ChancesOf(const ChessConf& producer) {
  // Whole percents, rounded down: three weights of 1 give 33 each, so the sum may stay below 100.
  // If all weights are 0, the divisor of 1 gives chances of 0.
  const int all = std::accumulate(producer.productWeight.begin(), producer.productWeight.end(), 0);
  std::map<int, int> chances;
  for (size_t i = 0; i < producer.productId.size() && i < producer.productWeight.size(); ++i)
    chances[producer.productId[i]] = producer.productWeight[i] * 100 / std::max(1, all);
  return chances;
}

}  // namespace

void DetailItem::Init(int chessId, int level, bool isSelected) {
  const bool isKnown = MergeRules().CheckHasCollect(chessId) || MergeRules().CheckIsOrderNeed(chessId);
  img_icon->object->SetActive(isKnown);
  img_icon->sprite = ChessView::GetChessIconByChessId(chessId);
  unknown->object->SetActive(!isKnown);
  itemState->SetCurrentState(isSelected ? "Select" : "Normal");
  txt_index->Set(std::to_string(level));
}

// Compares families, not single pieces: whatever makes any level of the piece's family is a source
// of it.
std::vector<int> ChessDetailDialog::SourcesOf(int chessId) {
  const int family = Tables().GetChess(chessId).chessType;
  std::set<int> families;
  std::vector<int> listed;
  for (const ChessConf& piece : ById()) {
    const bool makesIt = std::ranges::any_of(piece.productId, [&](int id) {
      const ChessConf* product = Tables().FindChess(id);
      return product && product->chessType == family;
    });
    // makesIt is asked first, so that a member which makes nothing fitting doesn't use up its
    // family's place.
    if (makesIt && families.insert(piece.chessType).second) listed.push_back(piece.id);
  }
  return listed;
}

void ChessDetailDialog::ShowStart() {
  const int shown = dialogContext.chessId;
  const ChessConf& conf = Tables().GetChess(shown);
  txt_titile->Set(LanguageHelper::Text(conf.chessTypeName));

  std::vector<ChessConf> family = Tables().Pieces();
  std::erase_if(family, [&](const ChessConf& piece) { return piece.chessType != conf.chessType; });
  std::ranges::sort(family, {}, &ChessConf::chessLevel);
  items->columns = std::min(5, int(family.size()));
  items.Show(family, [shown](DetailItem& item, const ChessConf& piece) {
    item.Init(piece.id, piece.chessLevel, piece.id == shown);
  });

  const bool isPlain = conf.produceType == ProduceType::None;
  // The next level exactly. The highest level finds none, then stays empty, and the products show
  // a single chance instead of two.
  const auto better = std::ranges::find(family, conf.chessLevel + 1, &ChessConf::chessLevel);
  std::map<int, int> now = ChancesOf(conf), then;
  if (better != family.end()) then = ChancesOf(*better);
  std::vector<int> related;
  if (isPlain) related = SourcesOf(shown);
  if (conf.produceType == ProduceType::Cycle) {
    // Products that only the next level makes are listed with 0 for now. If this level makes A at
    // 100 and the next A at 80 and B at 20, the texts are "100% > 80%" and "0% > 20%".
    for (const auto& [id, chance] : then) now.try_emplace(id, 0);
    for (const auto& [id, chance] : now) related.push_back(id);
  }
  txt_from->object->SetActive(conf.produceType != ProduceType::Once);
  txt_from->Set(LanguageHelper::Text(isPlain        ? "merge_resource"
                                     : then.empty() ? "merge_produce"
                                                    : "merge_produce_better"));
  txtSource->object->SetActive(isPlain && related.empty());
  txtSource->Set(LanguageHelper::Text("merge_order"));
  // An empty list still gets one column.
  fromItems->columns = std::max(1, int(related.size()));
  fromItems.Show(related, [=, this](DetailFromItem& item, int id) {
    item.img_icon->sprite = ChessView::GetChessIconByChessId(id);
    item.txt_chance->object->SetActive(!isPlain);
    item.txt_chance->Set(then.empty() ? fmt::format("{}%", ValueOr(now, id))
                                      : fmt::format("{}% > {}%", ValueOr(now, id), ValueOr(then, id)));
    // Keeps a copy of the id, since the tap comes after this call and its lists have ended.
    item.button->onClick.Set([this, id] {
      dialogContext.chessId = id;
      ShowStart();
    });
  });
}

void NewChessUnlockDialog::SetBubbleData(int chessId) {
  const ChessConf& conf = Tables().GetChess(chessId);
  txt_itemName->Set(LanguageHelper::Text(conf.chessName));
  txt_itemDesc->Set(LanguageHelper::Text(conf.desc));
  img_icon->sprite = ChessView::GetChessIconByChessId(chessId);
}

}  // namespace game
