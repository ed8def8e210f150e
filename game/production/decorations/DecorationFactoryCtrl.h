// A stand in a scene that shows the model of one building at a time.
#pragma once
#include "engine/core/Log.h"
#include "game/art/ModelView.h"
#include "game/player/catalogue/ItemArt.h"

namespace game {

class DecorationFactoryCtrl : public Component {
 public:
  void ShowBuild(int unitId) {
    const bool exists = ItemArt::IsExistPrefab(unitId);
    if (!exists) LogError("error on Instantiate unitID:{}", unitId);
    object->GetOrAdd<ModelView>()->Show(exists ? ItemArt::GetPathByUnitId(unitId) : "");
  }
};

}  // namespace game
