#include "game/minigames/merge/merge/MergeGoalView.h"

#include "engine/animation/Tween.h"
#include "game/base/kits/StringKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/merge/merge/MergeBoardView.h"
#include "game/ui/bubbles/CommonInfoBubble.h"

namespace game {

VIEW(MergeGoalItem, View)
VIEW(MergeGoalView, View)

namespace {

// Its name, and what to do for it.
CommonInfoBubbleData Explain(const MergeGoal& goal) {
  if (goal.source == 0)
    return {LanguageHelper::Text("merge_goal_boxes"), LanguageHelper::Text("merge_goal_boxes_info")};
  const ChessConf& source = Run::Get<ConfDataManager>().GetChess(goal.source);
  return {LanguageHelper::Text(source.chessName), LanguageHelper::Text("merge_goal_info")};
}

}  // namespace

void MergeGoalItem::Init(const MergeGoal& goal) {
  img_icon->sprite = goal.source ? ChessView::GetChessIconByChessId(goal.source) : "closed_crate";
  progress->skin = goal.Share() == 1 ? "progress/gold" : "progress/green";
  progress->max = float(goal.need);
  progress->value = float(goal.have);
  progress->text = StringKit::OutOf(goal.have, goal.need);
  btn_info->onClick.Set(
      [this, goal] { CommonBaseBubble::Open<CommonInfoBubble>(*btn_info->object, Explain(goal)); });
  const bool hasGrown = shown_.source != goal.source || shown_.have < goal.have;
  if (shown_.have > 0 && hasGrown) Tween::PunchScale(img_icon->object, Vec3(0.25f, 0.25f, 0), 0.6f, 3);
  shown_ = goal;
}

Phrase MergeGoalView::Next() {
  const MergeGoal goal = MergeRules().GetNextGoal();
  return LanguageHelper::Format("merge_goal_next", Explain(goal).Title,
                                StringKit::OutOf(goal.have, goal.need));
}

void MergeGoalView::Refresh() {
  const std::vector<MergeGoal> now = MergeRules().GetGoals();
  goals->columns = int(now.size());
  goals.Show(now, &MergeGoal::source, [](MergeGoalItem& item, const MergeGoal& goal) { item.Init(goal); });
}

}  // namespace game
