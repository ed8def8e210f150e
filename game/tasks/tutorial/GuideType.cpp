/*
 * Turns an enumerator's name into its id by trying the numbers in turn.
 */
#include "game/tasks/tutorial/GuideType.h"

#include "engine/core/EnumNames.h"

namespace game {

std::optional<GuideType> FindGuideType(std::string_view name) {
  // An enumerator added after GuideTypeActiveTrading isn't found until this bound moves.
  for (int type = GuideTypeForHarvest; type <= GuideTypeActiveTrading; ++type)
    if (engine::EnumName(GuideType(type)) == name) return GuideType(type);
  return std::nullopt;
}

}  // namespace game
