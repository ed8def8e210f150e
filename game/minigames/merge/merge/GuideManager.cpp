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
constexpr GuideModel kNone;

}  // namespace

void GuideManager::Init() {
  if (Run::Get<MainGameController>().Model().isPassGuide) return;
  step_ = StepOfBoard();
  Publish(PlayGuideEvent{});
}

// Only what the steps ask for has changed the board so far.
int GuideManager::StepOfBoard() {
  enum { kBegin, kMergeProduct = 2, kMergeTwins, kHandIn, kOpenBox, kFarewell };
  auto& rules = Run::Get<MainGameController>();
  const auto fits = [&](int step) {
    const auto& [type, text, from, to] = kSteps[step];
    return rules.Model().PieceAt(from) && rules.Model().PieceAt(to) && rules.CheckCanMerge(from, to, false);
  };
  if (rules.Model().orderIndex > 0) return rules.HasGift() ? kOpenBox : kFarewell;
  if (rules.CheckCanClaim(rules.Model().orderModel)) return kHandIn;
  return fits(kMergeTwins) ? kMergeTwins : fits(kMergeProduct) ? kMergeProduct : kBegin;
}

void GuideManager::PlayNextGuide() {
  if (!IsInGuide()) return;
  Publish(CloseGuideEvent{});
  if (++step_ < int(std::size(kSteps))) return Publish(PlayGuideEvent{});
  auto& rules = Run::Get<MainGameController>();
  rules.Model().isPassGuide = true;
  rules.Hub().SendIsPassGuide(true);
  End();
}

const GuideModel& GuideManager::Current() const { return IsInGuide() ? kSteps[step_] : kNone; }

}  // namespace game
