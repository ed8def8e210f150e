// The stash beside the island while it is rearranged: a tab for each kind of building, and what there is of
// that kind. Buildings are dragged out of it and into it.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/config/records/ConfigEnums.h"
#include "game/ui/reddot/RedPointUI.h"
#include "game/ui/widgets/TakenFromList.h"

namespace game {

class BuildTypeItem : public View {
 public:
  Part<Toggle> tab;
  Part<Image> typeIcon;
  Part<RedPointUI> redPointUI;
  FIELDS(tab, typeIcon, redPointUI)
};

// All copies of one building.
class BuildItem : public TakenFromList, public PressTarget {
 public:
  Part<Image> icon;
  Part<Text> count;
  FIELDS(icon, count)

  void InitData(int buildId, int num);

  void OnPointerClick(const PointerEvent& event) override;

 private:
  void Take(const PointerEvent& event) override;

  int buildId_ = 0;
};

class TmpBuildStashPanel : public View {
 public:
  static Phrase NameOf(BuildingType type);

  std::array<Part<BuildTypeItem>, 6> buildType;  // as BatchEdit lists them
  Part<Text> typeName, nothing;
  List<BuildItem> buildList;
  Part<Button> storeAll;
  Part<Image> buildIcon;  // goes with the finger
  FIELDS(buildType, typeName, nothing, buildList, storeAll, buildIcon)

  // On the first kind of which there is something.
  void ShowStart();
  // Opens the tab of that kind.
  void RefBuildDataByType(BuildingType type);
  BuildingType CurBuildingType() const { return curBuildingType_; }
  // The finger carries a building of that sort, which goes onto the island when the finger leaves the panel.
  // 0: it carries nothing.
  void SetBuildInfo(int buildId);

  void Awake() override;
  void Update() override;

 private:
  void RefBuildTypeData();  // shows the stash as it is now: the tabs' counts and the open tab
  void RefBuildData();      // only the buildings of the open tab

  BuildingType curBuildingType_ = BuildingType::Garnish;
  int carried_ = 0;
};

}  // namespace game
