// Begins or ends a lesson of NewGuideModule with a part of a view: when the part appears, or when it goes. In
// a template:
//   nameText GuideTrigger guideType=GuideTypeForUpdateNameNew triggerType=End
#pragma once
#include <string>

#include "engine/core/Fields.h"
#include "engine/scene/Object.h"

namespace game {

enum class TriggerType { Trigger, TriggerUi, TriggerNextUi, Interrupt, End };

class GuideTrigger : public Component {
 public:
  std::string guideType, triggerType = "Trigger";  // the names of enumerators
  bool isShowTrigger = true;                       // else when it goes
  FIELDS(guideType, triggerType, isShowTrigger)

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Fire() const;
};

}  // namespace game
