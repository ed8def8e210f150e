#include "game/player/daily/SignInDialog.h"

#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/daily/SignInModule.h"
#include "game/rules/DailySign.h"
#include "game/shell/GameManager.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "game/ui/general/UGMAnimUtil.h"

namespace game {

VIEW(RewardSlot, View)
VIEW(TreasureOpen, View)
VIEW(SignInDialog, UI::Dialog)

namespace {

// Seconds of the chest, of what was in it, and of a new tick.
constexpr float kShakes = 1, kShown = 1.4f, kTicked = 1.2f;

std::string ChestOf(int day) { return day == kDaysOfSignPage ? "golden_chest" : "chest"; }

Phrase Describe(const std::vector<ItemConf>& rewards) {
  Phrase lines;
  for (const auto [id, count] : rewards) {
    if (!lines.empty()) lines += "\n";
    lines += LanguageHelper::Text(ItemInfo::GetItemNameById(id)) + fmt::format(" x{}", count);
  }
  return lines;
}

}  // namespace

void RewardSlot::RefreshData(const SignInConfigData& day, std::function<void()> claim) {
  const SignInModule& calendar = GameManager::SignInModule();
  const std::vector<ItemConf> rewards = calendar.RewardsOfDay(day.dayIndex);
  const bool isOpen = calendar.GetNeedSign(day.dayIndex), isSingle = rewards.size() == 1;
  object->name = fmt::format("day{}", day.dayIndex);
  look->SetCurrentState(isOpen ? "Today" : day.dayIndex > calendar.GetDayCount() ? "Future" : "Taken");
  dateText->Set(LanguageHelper::Format("db_days", day.dayIndex));
  rewardIcon->sprite = isSingle ? ItemArt::GetItemSprite(rewards[0].id) : ChestOf(day.dayIndex);
  amountText->object->SetActive(isSingle && day.dayIndex == calendar.GetDayCount());
  if (isSingle) amountText->Set(fmt::format("x{}", rewards[0].num));
  if (isOpen) return rewardButton->onClick.Set(std::move(claim));
  rewardButton->onClick.Set([this, rewards] {
    CommonBaseBubble::Open<CommonInfoBubble>(*rewardIcon->object, {.Des = Describe(rewards)},
                                             CommonBaseBubble::Side::Up);
  });
}

void RewardSlot::Tick() {
  look->SetCurrentState("Taken");
  UGMAnimUtil::PopIn(*tick->object, 0);
}

void TreasureOpen::Shake(std::string sprite) {
  chest->sprite = std::move(sprite);
  object->SetActive(true);
  UGMAnimUtil::PlayBoxShakeAnim(shake_, *chest->object);
}

void TreasureOpen::Burst(const std::vector<ItemConf>& rewards) {
  UGMAnimUtil::SwingLid(*chest);
  sparkles->Burst();
  content.Show(rewards, &CommonRewardItem::SetRewardItemInfo);
  content->object->SetLocalScale(0.2f);
  Tween::Scale(content->object, 1.2f, 0.3f, {.ease = Ease::OutBack});
}

bool SignInDialog::ShowDialog() { return UI::Show<SignInDialog>(); }

void SignInDialog::ShowStart() {
  const SignInModule& calendar = GameManager::SignInModule();
  const auto claim = [this] { Claim(); };
  claimButton->onClick.Add(claim);
  ShowCount();
  source_ = object;
  const std::span<const SignInConfigData> days = calendar.GetSignInConfigData();
  for (const SignInConfigData& day : days) {
    RewardSlot* slot =
        &day == &days.back() ? lastSlot.Get() : Run::Get<Views>().Open<RewardSlot>(slots->object);
    slot->RefreshData(day, claim);
    if (!calendar.GetNeedSign(day.dayIndex)) continue;
    source_ = slot->object;
    today_ = slot;
  }
}

void SignInDialog::ShowCount() {
  daysText->Set(LanguageHelper::Format("db_description", GameManager::SignInModule().GetDayCountAll()));
}

void SignInDialog::Dismiss() { GameManager::SignInModule().OpenRewards().size() < 2 ? Close() : Claim(); }

void SignInDialog::Claim() {
  SignInModule& calendar = GameManager::SignInModule();
  const std::vector<ItemConf> rewards = calendar.OpenRewards();
  RewardSlot* today = std::exchange(today_, nullptr).Get();
  if (!today || rewards.empty()) return Close();
  if (rewards.size() == 1) {
    today->Tick();
    calendar.TakeReward(Box::Of(today->rewardIcon->object)->OnScreen().Center());
    ShowCount();
    UGMAnimUtil::PopIn(*daysText->object, 0);
    claimButton->object->SetActive(false);
    return Reveal(kTicked, [this] { Close(); });
  }
  signPanel->SetActive(false);
  source_ = treasure->content->object;
  treasure->Shake(ChestOf(calendar.GetDayCount()));
  Reveal(kShakes, [this, rewards] {
    treasure->Burst(rewards);
    Invoke(kShown, [this] { Close(); });
  });
}

void SignInDialog::CloseStart() {
  GameManager::SignInModule().TakeReward(Box::Of(source_)->OnScreen().Center());
}

}  // namespace game
