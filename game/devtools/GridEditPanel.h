// The buttons of MapGridEditor. No player meets them: `./play --grid-editor` brings them.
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

  // From now on it is there whenever the island is.
  static GridEditPanel* Offer();
  MapGridEditor& Editor() const { return *editor_; }

  void Update() override;

 private:
  void Connect();
  void Save() const;

  Ref<MapGridEditor> editor_;
  Subscriptions cameraHold_;
  WeatherButtonToggle weather_;
};

}  // namespace game
