#include "game/ui/widgets/Typewriter.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Utf8.h"

namespace game {
namespace {

// Past the next character. A tag is none: half of one would be shown as it stands.
void NextLetter(std::string_view text, size_t& at) {
  while (at < text.size() && text[at] == '<' && !text.substr(at + 1).starts_with(Phrase::kNoTag)) {
    const size_t close = text.find_first_of("<>", at + 1);
    if (close == text.npos || text[close] == '<') break;
    at = close + 1;
  }
  if (at < text.size()) NextCharacter(text, at);
}

}  // namespace

Task<> AIDetectiveUtil::TaskShowSliceDesLabel(Ref<Text> desLabel, std::stop_token stop, Phrase label,
                                              int intervalTime, std::function<void()> action) {
  const std::string whole = label.Str();
  const Clock& clock = Run::Get<Clock>();
  double due = clock.Time();  // a slow frame shows several characters at once
  try {
    for (size_t shown = 0; shown < whole.size();) {
      NextLetter(whole, shown);
      due += intervalTime / 1000.0;
      if (due < clock.Time() && shown < whole.size()) continue;
      // In the end it is the phrase itself, which follows the language.
      desLabel->Set(shown < whole.size() ? Phrase::Markup(whole.substr(0, shown)) : label);
      co_await Delay(std::max(due - clock.Time(), 0.0), stop);
      if (!desLabel) co_return;
    }
  } catch (const Cancelled&) {
    LogInfo("---任务被取消");
    co_return;
  }
  if (action) action();
  LogInfo("---任务完成");
}

}  // namespace game
