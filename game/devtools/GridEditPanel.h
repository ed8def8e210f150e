// The buttons of MapGridEditor, whenever the island is there. No player meets them.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "game/devtools/MapGridEditor.h"
#include "game/scene/weather/WeatherButtonToggle.h"

namespace game {

class GridEditPanel : public View {
 public:
  Part<Object> editParent;
  Part<Toggle> editing, removing, rectangles, cameraStays, constructions;
  Part<Button> loadBtn, unDoBtn, saveBtn, reloadBtn, dayBtn, rainBtn;
  Part<Text> unitText;     // what was touched last
  Part<Text> gridPosText;  // the cell that was touched last, and how many are marked
  FIELDS(editParent, editing, removing, rectangles, cameraStays, constructions, loadBtn, unDoBtn, saveBtn,
         reloadBtn, dayBtn, rainBtn, unitText, gridPosText)

  MapGridEditor& Editor() const { return *editor_; }

  void Awake() override;
  void Update() override;

 private:
  void Save() const;

  Ref<MapGridEditor> editor_;
  Subscriptions cameraHold_;
  WeatherButtonToggle weather_;
};

}  // namespace game
