/*
 * Walks through a fixed list of steps, driven by the deeds that the controller reports. A deed
 * that fits the current step closes it, and the next step that can be done on the board as it is
 * now gets shown. Deeds therefore have to be reported after the board and the first order are up
 * to date.
 */
#include "game/minigames/merge/merge/GuideManager.h"

#include "engine/core/EventBus.h"
#include "game/minigames/merge/merge/MainGameController.h"
#include "game/minigames/merge/merge/MergeValues.h"

namespace game {
namespace {

// The first board is made for these cells.
constexpr GuideModel kSteps[] = {{MergeGuideType::Tip, "merge_guide_1", {4, 3}, {4, 4}},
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
  // Noted at the start and not at the end, so a tutorial that was broken off doesn't begin again.
  rules.Model().isPassGuide = true;
  rules.Hub().SendIsPassGuide(true);
  Go(0);
  Publish(PlayGuideEvent{});
}

// Another deed than the one asked for moves things on only if it made the current step impossible.
// A tip can always be done, so nothing but a Tip ends it.
void GuideManager::OnDeed(MergeGuideType deed, ChessPos met) {
  if (!IsInGuide() || (deed != current_.guideType && IsThere())) return;
  Publish(CloseGuideEvent{});
  do {
    if (step_ + 1 == int(std::size(kSteps))) return End();
    Go(step_ + 1);
    // The pieces may have met elsewhere than planned, so the next move starts where the merged one
    // really lies.
    if (deed == MergeGuideType::MoveChess && current_.guideType == deed) current_.pos1 = met;
  } while (!IsThere());
  Publish(PlayGuideEvent{});
}

bool GuideManager::IsThere() const {
  auto& rules = Run::Get<MainGameController>();
  ChessModel* piece = rules.Model().PieceAt(current_.pos1);
  switch (current_.guideType) {
    case MergeGuideType::ClickChess:
      return piece && piece->CheckIsCanProduce() && rules.HasEmptySite();
    case MergeGuideType::MoveChess:
      // Without the tip, as this only asks and the player has tried nothing.
      return rules.CheckCanMerge(current_.pos1, current_.pos2, false);
    case MergeGuideType::ClaimOrder:
      return rules.CheckCanClaim(rules.Model().orderModel);
    case MergeGuideType::ClickBox:
      return rules.HasGift() && rules.HasEmptySite();
    default:
      return true;
  }
}

void GuideManager::Go(int step) {
  step_ = step;
  current_ = IsInGuide() ? kSteps[step] : GuideModel{};
}

}  // namespace game
