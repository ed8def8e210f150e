// Components that show in the log when their object is enabled or tapped.
#pragma once
#include "engine/core/Log.h"
#include "engine/ui/Button.h"

namespace game {

inline bool CheckIsShowStashPanel(int unitId) {
  LogInfo("CheckIsShowStashPanel");
  return unitId == 10701;
}

class TestConf : public Component {
 public:
  void OnEnable() override { CheckIsShowStashPanel(1); }
};

class TestAbc : public Button {
 protected:
  void Click() override { CheckIsShowStashPanel(10701); }
};

}  // namespace game
