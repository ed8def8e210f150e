/*
 * Fills one season's row with its name, whether it still runs, and its progress as a bar and as
 * numbers.
 */
#include "game/tasks/SeasonItem.h"

#include "game/config/language/LanguageHelper.h"
#include "game/events/ProgDataModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

VIEW(SeasonItem, View)

void SeasonItem::SetData(const ThemeInfo& season) {
  seasonNameText->Set(LanguageHelper::Text(season.IconPath()));
  // The second of `endTime` itself already counts as over.
  look->SetCurrentState(DateUtil::NewDate() < season.endTime ? "Open" : "TimeUp");
  const ProgDataModule& tracks = GameManager::ProgDataModule();
  const int reached = tracks.GetIslandCardSeasonSlider(season.themeId);
  const int goal = tracks.GetIslandCardSeasonMaxSlider(season.themeId);
  // A goal of 0 would divide by zero, so the bar stays empty. It is capped at full while the text
  // isn't: 7 of 5 gives 1 and "7/5".
  slider->value = goal > 0 ? std::min(1.f, float(reached) / float(goal)) : 0;
  slider->text = fmt::format("{}/{}", reached, goal);
}

}  // namespace game
