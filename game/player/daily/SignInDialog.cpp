/*
 * Shows a page of the calendar as one slot per day and hands over today's reward. ShowStart fills
 * the slots and remembers the open one. A tap on that slot or on the claim button runs Claim,
 * which ticks it, takes a single reward and closes after a moment. CloseStart asks for the reward
 * as well, which does nothing if Claim has already taken it, because SignInModule then lists no
 * open rewards.
 */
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
VIEW(SignInDialog, UI::Dialog)

namespace {

constexpr float kTicked = 1.2f;  // seconds of a new tick

Phrase Describe(const std::vector<ItemConf>& rewards) {
  Phrase lines;
  for (const auto [id, count] : rewards) {
    // The break goes before every line but the first, so the text doesn't end in an empty line.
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
  // If the day count is 4 and its reward is open, day 3 is Taken, day 4 is Today and day 5 is
  // Future. Once day 4 is claimed it falls through to Taken as well.
  look->SetCurrentState(isOpen ? "Today" : day.dayIndex > calendar.GetDayCount() ? "Future" : "Taken");
  dateText->Set(LanguageHelper::Format("db_days", day.dayIndex));
  rewardIcon->sprite = isSingle ? ItemArt::GetItemSprite(rewards[0].id) : SignInModule::ChestOf(day.dayIndex);
  // A chest has no single number to show, and the other days tell their amounts in the bubble.
  amountText->object->SetActive(isSingle && day.dayIndex == calendar.GetDayCount());
  if (isSingle) amountText->Set(fmt::format("x{}", rewards[0].num));
  if (isOpen) return rewardButton->onClick.Set(std::move(claim));
  // The rewards are captured by value, since the local list is gone by the time of the tap.
  rewardButton->onClick.Set([this, rewards] {
    CommonBaseBubble::Open<CommonInfoBubble>(*rewardIcon->object, {.Des = Describe(rewards)},
                                             CommonBaseBubble::Side::Up);
  });
}

void RewardSlot::Tick() {
  // The state is set by hand because Claim calls this before the module counts the reward as
  // taken.
  look->SetCurrentState("Taken");
  UGMAnimUtil::PopIn(*tick->object, 0);
}

bool SignInDialog::ShowDialog() { return UI::Show<SignInDialog>(); }

void SignInDialog::ShowStart() {
  const SignInModule& calendar = GameManager::SignInModule();
  const auto claim = [this] { Claim(); };
  claimButton->onClick.Add(claim);
  ShowCount();
  // If no day is open, the dialog itself remains the source, so CloseStart still has an object to
  // measure.
  source_ = object;
  const std::span<const SignInConfigData> days = calendar.GetSignInConfigData();
  for (const SignInConfigData& day : days) {
    // The page's last day uses the fixed lastSlot, and the others are created under slots. The
    // test compares addresses, so day must stay a reference into the span.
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

void SignInDialog::Claim() {
  SignInModule& calendar = GameManager::SignInModule();
  // Emptying today_ first means that a second tap during the tick finds null and closes at once.
  RewardSlot* today = std::exchange(today_, nullptr).Get();
  // Several rewards aren't ticked here: the dialog closes, and TakeReward in CloseStart opens the
  // chest for them.
  if (!today || calendar.OpenRewards().size() != 1) return Close();
  today->Tick();
  calendar.TakeReward(Box::Of(today->rewardIcon->object)->OnScreen().Center());
  // This must follow TakeReward, because the count includes today only once it is taken.
  ShowCount();
  UGMAnimUtil::PopIn(*daysText->object, 0);
  claimButton->object->SetActive(false);
  Reveal(kTicked, [this] { Close(); });
}

void SignInDialog::CloseStart() {
  GameManager::SignInModule().TakeReward(Box::Of(source_)->OnScreen().Center());
}

}  // namespace game
