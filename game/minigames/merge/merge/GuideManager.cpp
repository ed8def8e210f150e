#include "game/minigames/merge/merge/GuideManager.h"

#include "engine/core/EventBus.h"
#include "game/minigames/merge/merge/MainGameController.h"
#include "game/minigames/merge/merge/MergeValues.h"

namespace game {
namespace {

// The first board is made for these cells.
constexpr GuideModel kSteps[] = {{MergeGuideType::Tip, "merge_guide_1"},
                                 {MergeGuideType::ClickChess, "merge_guide_2", {5, 3}},
                                 {MergeGuideType::MoveChess, "merge_guide_3", {5, 2}, {4, 1}},
                                 {MergeGuideType::MoveChess, "merge_guide_4", {4, 1}, {3, 2}},
                                 {MergeGuideType::ClaimOrder, "merge_guide_5"},
                                 {MergeGuideType::ClickBox, "merge_guide_6"},
                                 {MergeGuideType::Tip, "merge_guide_7"}};

}  // namespace

void GuideManager::Init() {
  auto& rules = Run::Get<MainGameController>();
  if (rules.Model().isPassGuide) return;
  rules.Model().isPassGuide = true;
  rules.Hub().SendIsPassGuide(true);
  Go(0);
  Publish(PlayGuideEvent{});
}

void GuideManager::PlayNextGuide(ChessPos met) {
  if (!IsInGuide()) return;
  Publish(CloseGuideEvent{});
  if (step_ + 1 == int(std::size(kSteps))) return End();
  Go(step_ + 1);
  if (met != ChessPos{}) current_.pos1 = met;
  Publish(PlayGuideEvent{});
}

void GuideManager::Go(int step) {
  step_ = step;
  current_ = IsInGuide() ? kSteps[step] : GuideModel{};
}

}  // namespace game
