// The panel for roads, where the player picks what to pave the island with, and confirms what was drawn.
// RoadEditor has the finger.
#pragma once
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "game/rules/BuildRules.h"
#include "game/rules/Tile.h"
#include "game/ui/CloseButton.h"
#include "game/ui/UIFrame.h"

namespace game {

class SlotRoadClick : public View {
 public:
  Part<Button> button;
  Part<Image> icon;
  Part<Text> label;
  FIELDS(button, icon, label)

  void Awake() override;
  int type = 0;
};

struct RoadEditContext {
  int unitId = 0;
};

class RoadEdit : public UIFrameWith<RoadEditContext> {
 public:
  static constexpr int kRoad = BuildRules::kRoad, kFloor = BuildRules::kFloor,
                       kTerrain = BuildRules::kTerrain;
  // Opens the page of roads, floors or terrain, by the unit that stands for it in the store. Null while
  // another frame needs the screen.
  static RoadEdit* ShowFrame(int unitId);
  // The same for a player who has just chosen that unit in the store: they draw with its favourite at once,
  // and come back to the island. Where a lesson begins, they pick what to draw with as the lesson says.
  static void StartDrawing(int unitId);
  // What can be laid there, the favourite first.
  static std::vector<int> Kinds(int unitId);

  Part<Object> RoadUI, BuildUI, DestoryUI;  // the panels to pick, to draw and to destroy roads
  Part<Text> editTitleText, buildTitleText, destroyText;
  List<SlotRoadClick> slots;
  Part<Image> buildIcon;
  Part<CloseButton> closeButton;
  Part<Button> destroyButton, buildYes, buildNo, destroyYes, destroyNo;
  FIELDS(RoadUI, BuildUI, DestoryUI, editTitleText, buildTitleText, destroyText, slots, buildIcon,
         closeButton, destroyButton, buildYes, buildNo, destroyYes, destroyNo)

  void Awake() override;
  void ShowStart() override;
  void CloseStart() override;
  // From drawing or removing to the choice, and from there to where the player came from.
  void Dismiss() override { RoadUI->ActiveSelf() ? Leave() : Finish(false); }
  // Selects what to pave with: the player draws with it from now on.
  void SerRoadSelectInfo(int type);

 private:
  MapType Kind() const { return dialogContext.unitId == kTerrain ? MapType::Terrain : MapType::Floor; }
  void ShowPanel(const Object* panel);
  void Finish(bool confirm);
  void Leave();

  bool isReturnEdit_ = true;  // the player came from the edit mode
};

}  // namespace game
