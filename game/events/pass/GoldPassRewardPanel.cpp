/*
 * Shows the levels of the pass in a scrolling row, runs up newly gained ones and claims rewards.
 * Opening chooses between a jump that was asked for, a run through the gained levels, and the
 * first level with something waiting. The run moves litLevel_, and the cells compare themselves
 * with it, so a reward looks claimable once the run has reached it. Changes in the module go
 * through ShowLevels, which also updates the find box and the arrows. Closing stops both tweens.
 */
#include "game/events/pass/GoldPassRewardPanel.h"

#include "engine/core/Phrase.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ConfigEnums.h"
#include "game/events/GoldenPassModule.h"
#include "game/items/CommonItemBubble.h"
#include "game/net/Underway.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

VIEW(PassRewardItem, View)
VIEW(PassRewardItemParent, View)
VIEW(FindBoxReward, View)
VIEW(GoldPassRewardPanel, View)

namespace {

// Longer gains are cut at the front: from level 3 to 30 the run starts at 18.
constexpr int kAnimLevelMax = 12;
// Four levels take 2.2 seconds; twelve would take 6.6 and are held to 6.
constexpr float kBeforeRun = 0.5f, kSecondsPerLevel = 0.55f, kLongestRun = 6;

std::string Amount(ItemConf reward) {
  return TypeOfItem(reward.id) == ItemType::Buff ? GoldenPassModule::BuffAmount(reward.id, reward.num)
                                                 : std::to_string(reward.num);
}

// An arrow that appears unfolds.
void ShowArrow(Object& arrow, bool isShown) {
  // This is called on each scroll, so without the early return a visible arrow would start
  // unfolding again and again.
  if (arrow.ActiveSelf() == isShown) return;
  arrow.SetActive(isShown);
  Tween::KillAll(&arrow);
  arrow.SetLocalScale({isShown ? 0 : 1, 1, 1});
  if (isShown) Tween::Scale(&arrow, 1, 0.2f);
}

}  // namespace

void PassRewardItem::Awake() {
  button->onClick.Add([this] { OnClick(); });
}

void PassRewardItem::SetItemStateIndex(PassTrack track, const GoldenPassRewardLevel& level, bool isLit) {
  track_ = track;
  index_ = level.index;
  if (level.Rewards(track).empty()) {
    look->SetCurrentState("Empty");
    return;
  }
  // The last reward stands for the level, in the picture as well as in the bubble.
  shownReward_ = level.Rewards(track).back();
  icon->sprite = ItemArt::GetItemSprite(shownReward_.id);
  number->Set(Amount(shownReward_));
  // The order decides: a claimed reward stays Claimed, and a premium one without the pass is
  // Locked before it can be Claimable. A reward that could be claimed but isn't lit yet shows as
  // Ahead until the run gets there.
  look->SetCurrentState(GoldenPass().IsClaimed(track, index_)            ? "Claimed"
                        : track == PassTrack::Pay && !GoldenPass().isBuy ? "Locked"
                        : isLit && GoldenPass().CanClaim(track, level)   ? "Claimable"
                                                                         : "Ahead");
}

void PassRewardItem::Claim() const { GoldenPass().Claim(track_, index_, object); }

void PassRewardItem::OnClick() {
  // Acts on the state that is shown. Claimable claims for the whole panel, Ahead explains the
  // reward, and Locked, Claimed and Empty do nothing.
  const std::string_view state = look->CurrentStateName();
  if (state == "Claimable") return object->GetInParent<GoldPassRewardPanel>()->ClaimAll(*this);
  if (state != "Ahead") return;
  CommonBaseBubble::Open<PassRewardBubble>(*object, shownReward_);
}

void PassRewardItemParent::SetItem(const GoldenPassRewardLevel& level, int litLevel) {
  look->SetCurrentState(level.index < litLevel ? "Passed" : level.index == litLevel ? "Current" : "Ahead");
  passLevelText->Set(std::to_string(level.index));
  goldItem->SetItemStateIndex(PassTrack::Pay, level, level.index <= litLevel);
  commonItem->SetItemStateIndex(PassTrack::Free, level, level.index <= litLevel);
}

void FindBoxReward::Awake() {
  button->onClick.Add([] { GoldenPass().GetBpChestOpen(); });
  button->busyWhile = [] { return Underway::Has("bp.chest.open"); };
}

void FindBoxReward::RefreshUi() {
  const int score = GoldenPass().GetBpFindBoxScore();
  object->SetActive(score > 0);
  // Leaves before the remainder and the division below, which need a score above 0.
  if (score <= 0) return;
  // Points beyond the last level also count for a player who gets the golden season pass later.
  const bool isLast = GoldenPass().GetCurLevel() >= GoldenPass().GetCurPassMaxLevel();
  // With 50 points a box and 120 points in the level score, the bar shows 20/50. Before the last
  // level it stays at 0.
  const int within = isLast ? GoldenPass().GetCruLevelScore() % score : 0;
  look->SetCurrentState(!isLast || !GoldenPass().isBuy    ? "Locked"
                        : GoldenPass().FindBoxCount() > 0 ? "Ready"
                                                          : "Filling");
  rewardCountText->Set(std::to_string(GoldenPass().FindBoxCount()));
  boxDescText->Set(LanguageHelper::Format("Keep_completing_tasks", score));
  progress->value = float(within) / float(score);
  progress->text = fmt::format("{}/{}", within, score);
}

void GoldPassRewardPanel::Awake() {
  for (Button* arrow : {rewardTipBubbleLeft.Get(), rewardTipBubbleRight.Get()})
    arrow->onClick.Add([this] { GlideToWaitingLevel(); });
}

void GoldPassRewardPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  subscriptions_ += GoldenPass().onChanged.Subscribe([this] { ShowLevels(); });
  subscriptions_ += levels->onScrolled.Subscribe([this] { CheckRewardDrawBubbleShow(); });
  // Starts from the level last seen, but no more than kAnimLevelMax below the current one.
  const int end = GoldenPass().GetCurLevel(),
            start = std::max(GoldenPass().GetGoldPassOldLevel(), end - kAnimLevelMax);
  GoldenPass().SetRewardViewDic();
  // Taken and cleared in one step, so a jump holds for one opening. It also goes before the run.
  const int jump = std::exchange(jump_, 0);
  if (jump == 0 && start < end) {
    // Scrolling to one level less keeps the lit level in the second cell. At 7.4 the row stands at
    // 6.4 and level 7 is lit.
    const auto step = [this](float level) {
      ScrollToLevel(level - 1);
      Light(int(level));
    };
    // Asks for the level again, as points may have come in during the run and `end` is the level
    // at opening.
    const auto stop = [this] {
      Light(GoldenPass().GetCurLevel());
      taskMask->SetActive(false);
    };
    run_ = Tween::Value<float>(this, float(start), float(end),
                               std::min(kLongestRun, kSecondsPerLevel * float(end - start)), step,
                               {.delay = kBeforeRun, .onComplete = stop});
  }
  taskMask->SetActive(run_.Running());
  // ShowLevels keeps this value just while run_ is running and otherwise replaces it with the
  // current level, so the run has to be created before these lines.
  litLevel_ = start;
  ShowLevels();
  // A jump to level 8 puts 7 in the first cell, so that 8 has its neighbour before it. Without
  // jump or run, the waiting level itself comes first.
  ScrollToLevel(float(jump != 0 ? jump - 1 : start < end ? start - 1 : FirstWaitingLevel()));
}

void GoldPassRewardPanel::ClosePanel() {
  // Otherwise the tweens would go on scrolling and lighting a closed panel.
  run_.Kill();
  glide_.Kill();
  TabPanelBase::ClosePanel();
}

void GoldPassRewardPanel::ShowLevels() {
  if (!run_.Running()) litLevel_ = GoldenPass().GetCurLevel();
  levels.Show(GoldenPass().GetConfigDataList(), &GoldenPassRewardLevel::index,
              [this](PassRewardItemParent& cell, const GoldenPassRewardLevel& level) {
                cell.SetItem(level, litLevel_);
              });
  findBoxReward->RefreshUi();
  CheckRewardDrawBubbleShow();
}

void GoldPassRewardPanel::ClaimAll(const PassRewardItem& pressed) {
  // Claimed apart from the loop, which skips rewards with a choice: a pressed one of that kind
  // must still be claimed.
  pressed.Claim();
  for (const GoldenPassRewardLevel& level : GoldenPass().GetConfigDataList()) {
    // Null if the level has no cell at the moment; the pressed item then serves as the place its
    // reward comes from.
    const PassRewardItemParent* cell = levels[levels->Find(level.index)];
    for (const auto& [track, item] : {std::pair(PassTrack::Free, &PassRewardItemParent::commonItem),
                                      std::pair(PassTrack::Pay, &PassRewardItemParent::goldItem)})
      if (!GoldenPassModule::IsChoice(track, level))
        GoldenPass().Claim(track, level.index, cell ? (cell->*item)->object : pressed.object);
  }
}

void GoldPassRewardPanel::Light(int level) {
  // The run calls this with the same whole level many times; only a change redraws the row and
  // sets off the burst.
  if (std::exchange(litLevel_, level) == level) return;
  levels->Refresh();
  if (PassRewardItemParent* cell = levels[level - 1]) cell->knotEffect->Burst();
}

void GoldPassRewardPanel::ScrollToLevel(float level) {
  // A glide still running would pull the row away from the new offset.
  glide_.Kill();
  levels->SetOffset({(level - 1) * levels->cell.x, 0});
}

void GoldPassRewardPanel::GlideToWaitingLevel() {
  constexpr float kSeconds = 0.5f;
  // Levels count from 1 and places from 0. The target is held to the scroll range below, as a
  // level near the end can't reach the first cell.
  const float place = float(FirstWaitingLevel() - 1) * levels->cell.x;
  glide_.Kill();
  glide_ = Tween::To<&ScrollView::Offset, &ScrollView::SetOffset>(
      levels.Get(), {std::min(place, levels->Range().x), 0}, kSeconds);
}

int GoldPassRewardPanel::FirstWaitingLevel() const {
  // 0 means that nothing waits, and the current level is used instead.
  const int waiting = GoldenPass().GetDrawNewReward();
  return waiting != 0 ? waiting : GoldenPass().GetCurLevel();
}

void GoldPassRewardPanel::CheckRewardDrawBubbleShow() {
  bool isLeft = false, isRight = false, isInView = false;
  for (const GoldenPassRewardLevel& level : GoldenPass().GetConfigDataList()) {
    if (!GoldenPass().CanClaim(PassTrack::Free, level) && !GoldenPass().CanClaim(PassTrack::Pay, level))
      continue;
    // The middle of the level, measured from the left edge of the view. With cells 200 wide and an
    // offset of 300, level 3 lies at 500 - 300 = 200.
    const float middle = (float(level.index) - 0.5f) * levels->cell.x - levels->Offset().x;
    (middle < 0 ? isLeft : middle > levels->GetBox().Size().x ? isRight : isInView) = true;
  }
  ShowArrow(*rewardTipBubbleLeft->object, isLeft && !isInView);
  // One arrow at most: a waiting reward in view hides both, and the left goes before the right.
  ShowArrow(*rewardTipBubbleRight->object, isRight && !isLeft && !isInView);
}

}  // namespace game
