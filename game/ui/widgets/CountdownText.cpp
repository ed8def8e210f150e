/*
 * Counts down to a deadline, writing the text only when the number of seconds changes. Until
 * writes at once, and Update goes on until 0, then drops the deadline and calls onEnd.
 */
#include "game/ui/widgets/CountdownText.h"

#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/time/DateUtil.h"

namespace game {

WIDGET(CountdownText)

void CountdownText::Until(int64_t deadline, std::function<void()> onEnd) {
  deadline_ = deadline;
  onEnd_ = std::move(onEnd);
  shown_ = -1;
  Show();
}

void CountdownText::UntilMidnight() {
  Until(DateUtil::GetDateTime(DateUtil::StartTimeOfDay(DateUtil::Tomorrow())), [this] { UntilMidnight(); });
}

void CountdownText::Stop() {
  deadline_.reset();
  onEnd_ = nullptr;
}

void CountdownText::Show() {
  const auto left = int(std::clamp<int64_t>(*deadline_ - DateUtil::NewDate(), 0, INT32_MAX));
  if (std::exchange(shown_, left) == left) return;
  const Phrase time = format ? format(left) : DateUtil::Duration(left);
  Set(key.empty() ? time : LanguageHelper::Format(key, time));
}

void CountdownText::Update() {
  if (!deadline_) return;
  Show();
  if (shown_ > 0) return;
  // Deadline and callback are cleared before the call, because onEnd may call Until again, as
  // UntilMidnight does. Clearing afterwards would wipe out the new countdown.
  deadline_.reset();
  if (const auto onEnd = std::exchange(onEnd_, nullptr)) onEnd();
}

}  // namespace game
