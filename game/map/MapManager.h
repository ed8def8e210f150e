// Leads to the grid over the map of the scene that is shown.
#pragma once
#include "game/map/edit/MapGridEditCtrl.h"
#include "game/shell/BaseModule.h"

namespace game {

class MapManager : public BaseModule {
 public:
  static constexpr bool kRenewed = false;  // the grid stays in the scene

  MapManager() : BaseModule(ModuleType::Farm) {}

  // Made when it is first needed, with the scene's other objects.
  MapGridEditCtrl& Grid() {
    if (!grid_) grid_ = Object::Create("MapGrid")->Add<MapGridEditCtrl>();
    return *grid_;
  }

 private:
  Ref<MapGridEditCtrl> grid_;
};

}  // namespace game
