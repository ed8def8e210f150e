/*
 * Shows the goals of the merge garden as a row of progress items, and words what is missing for
 * each. Refresh() fetches the goals from the rules and hands them to the items, which remember
 * what they last showed in order to notice growth. Taps and the static helpers word their text
 * through the same Explain(), so that bubbles and the farewell question say the same.
 */
#include "game/minigames/merge/merge/MergeGoalView.h"

#include "engine/animation/Tween.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/merge/merge/MergeBoardView.h"
#include "game/ui/bubbles/CommonInfoBubble.h"

namespace game {

VIEW(MergeGoalItem, View)
VIEW(MergeGoalView, View)

namespace {

// Its name, and what to do for it.
CommonInfoBubbleData Explain(const MergeGoal& goal) {
  // A source of 0 marks the goal of the boxes, which has no piece to look up in the tables.
  if (goal.source == 0)
    return {LanguageHelper::Text("merge_goal_boxes"),
            LanguageHelper::Format("merge_goal_boxes_info", MergeGoalView::NextPlot())};
  const auto& tables = Run::Get<ConfDataManager>();
  const ChessConf &source = tables.GetChess(goal.source),
                  &first = tables.GetChess(tables.GetFirstOf(source.chessType));
  // The player is told how many are missing in terms of the family's first piece: with a need of 8
  // and 5 held, the text asks for 3 more.
  const int missing = goal.need - goal.have;
  return {LanguageHelper::Text(source.chessName),
          missing == 0
              ? LanguageHelper::Text("merge_goal_ready")
              : LanguageHelper::Format("merge_goal_info", missing, LanguageHelper::Text(first.chessName))};
}

}  // namespace

void MergeGoalItem::Init(const MergeGoal& goal) {
  img_icon->sprite = goal.source ? ChessView::GetChessIconByChessId(goal.source) : "closed_crate";
  progress->skin = goal.Share() == 1 ? "progress/gold" : "progress/green";
  progress->max = float(goal.need);
  progress->value = float(goal.have);
  // Set, not Add: Init() runs again with each refresh, and handlers would pile up. The goal is
  // captured by value, as the list it came from is gone by the time of a tap.
  btn_info->onClick.Set(
      [this, goal] { CommonBaseBubble::Open<CommonInfoBubble>(*btn_info->object, Explain(goal)); });
  // A new source counts as growth, since it means the former goal was left behind. An item that
  // had shown nothing in hand gets no pulse, which keeps the first filling quiet.
  const bool hasGrown = shown_.source != goal.source || shown_.have < goal.have;
  if (shown_.have > 0 && hasGrown) Tween::PunchScale(img_icon->object, Vec3(0.25f, 0.25f, 0), 0.6f, 3);
  shown_ = goal;
}

void MergeGoalView::Awake() {
  btn_goal->onClick.Add([this] {
    // The goal is asked for at the tap, not when the handler is set, so the answer fits the
    // present board.
    CommonBaseBubble::Open<CommonInfoBubble>(*btn_goal->object, Explain(MergeRules().GetNextGoal()));
  });
}

Phrase MergeGoalView::NameOf(const ChessBoardConf& plot) {
  return LanguageHelper::Text(fmt::format("merge_plot_{}", plot.id));
}

Phrase MergeGoalView::NextPlot() {
  return NameOf(Run::Get<ConfDataManager>().GetNext(*MergeRules().Model().conf));
}

Phrase MergeGoalView::Next() {
  const CommonInfoBubbleData goal = Explain(MergeRules().GetNextGoal());
  return LanguageHelper::Format("merge_goal_next", goal.Title, goal.Des);
}

void MergeGoalView::Refresh() {
  const std::vector<MergeGoal> now = MergeRules().GetGoals();
  // The rules must put the boxes last in the list; both the text here and the numbers in it rest
  // on that order.
  const MergeGoal& boxes = now.back();
  txt_next->Set(boxes.isReached
                    ? LanguageHelper::Format("merge_plot_tomorrow", NextPlot())
                    : LanguageHelper::Format("merge_garden_next", NextPlot()) + "\n" +
                          LanguageHelper::Format("merge_plot_boxes", boxes.need - boxes.have, boxes.need));
  // As many columns as goals, which keeps them in one row.
  goals->columns = int(now.size());
  // Items are matched by source, so an item can compare a goal with its own earlier state.
  goals.Show(now, &MergeGoal::source, [](MergeGoalItem& item, const MergeGoal& goal) { item.Init(goal); });
}

}  // namespace game
