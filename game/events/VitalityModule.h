// The life tree: the history of its vitality, and what its stages do for the crops. Its views are in
// vitality/.
#pragma once
#include "engine/core/Phrase.h"
#include "game/config/records/LifeSystemConfig.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

class VitalityModule : public BaseModule {
 public:
  VitalityModule() : BaseModule(ModuleType::Farm) {}

  void EventPushLifeInfo(const ws::LifeInfo& message);
  ws::LifeInfo lifeInfo;  // its last record is the present
  Signal<> RefreshLifeInfo;

  static const LifeSystemConfig& Config();
  // Percent.
  static int GetCropSpeedUpBuff(const LifeStageItem& stage);
  // The crops that any stage's blessing reaches, and their names; none stands for all.
  static std::vector<int> GetTargetIds();
  static Phrase GetTargetString();
  // The picture of the tree, which is also its model.
  static std::string TreeOf(const LifeStageItem& stage);
};

}  // namespace game
