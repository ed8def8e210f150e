/*
 * Turns a beauty score into phrases for the player: the rules supply the grade, the next threshold
 * and the gift, and a threshold of 0 selects the wording for when nothing is left to reach.
 */
#include "game/map/BeautyTexts.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/ItemCells.h"
#include "game/npc/NpcModule.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/Beauty.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

Phrase NameOfGrade(int grade) { return NpcModule::GetDecorationGradeText(std::to_string(grade)); }

}  // namespace

Phrase BeautyTexts::About(int beauty) {
  const int grade = BeautyGrade(beauty), next = NextBeauty(beauty);
  return next ? LanguageHelper::Format("profile_tip_decorScore", NameOfGrade(grade), next,
                                       NameOfGrade(grade + 1))
              : LanguageHelper::Format("profile_tip_decorBest", NameOfGrade(grade));
}

Phrase BeautyTexts::Goal(int beauty) {
  const int next = NextGiftAt(beauty, GameManager::PlayerData().Level());
  return next ? LanguageHelper::Format("building_beauty_goal", next) : Phrase();
}

Phrase BeautyTexts::NextGift(int beauty) {
  const int level = GameManager::PlayerData().Level(), next = NextGiftAt(beauty, level);
  // Names the shortfall, not the threshold: with 120 beauty and the next gift at 150 the phrase
  // gets 30, where Goal would get 150.
  return next ? LanguageHelper::Format("building_beauty_gift", next - beauty,
                                       ListOf(WorthAt(level, BeautyGift(next))))
              : Phrase();
}

}  // namespace game
