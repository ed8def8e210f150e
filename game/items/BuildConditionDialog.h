// Tells the player what is still missing for a building or a worker, and leads there.
#pragma once
#include <functional>
#include <optional>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/config/records/BuildingConfig.h"
#include "game/ui/Dialog.h"

namespace game {

enum class OperationType { PopulationNumber, PopulationCeiling, NpcCondition, BuildCondition };

struct BuildConditionDialogContext {
  OperationType type = OperationType::PopulationNumber;
  int need = 0;                  // people; for BuildCondition the building
  std::function<void()> onSure;  // goes where it can be had, and closes what is open
  std::optional<NpcBuildingCondition> npcs = {};
};

class BuildConditionDialog : public UI::DialogWith<BuildConditionDialogContext> {
 public:
  static void ShowDialog(BuildConditionDialogContext context);

  Part<Text> title, description;
  Part<Image> icon;
  Part<Text> population;
  Part<Button> confirm;
  FIELDS(title, description, icon, population, confirm)

  void Awake() override;
  void ShowStart() override;
};

}  // namespace game
