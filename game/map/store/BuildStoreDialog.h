// The build store behind the hammer, where the player picks what to build: one kind of buildings at a time,
// the most interesting in view. The kinds come in three groups; decorations are one kind, and have a choice
// of their own.
#pragma once
#include <array>
#include <optional>

#include "engine/ui/ListView.h"
#include "engine/ui/Toggle.h"
#include "game/config/records/ConfigEnums.h"
#include "game/map/store/BeautyWays.h"
#include "game/map/store/BuildStoreRow.h"
#include "game/ui/Dialog.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

class BuildStoreDialog : public UI::DialogWith<std::optional<BuildingType>> {
 public:
  // Without a kind, on the one that is of most use.
  static void ShowDialog(std::optional<BuildingType> type = {}) { UI::Show<BuildStoreDialog>(type); }
  // For who comes to spend money: on the first kind of which something can be had.
  static void ShowWhatIsOpen();

  // On what was won or put away, and waits to be placed.
  static void ShowOwnDecorations();

  Part<Button> returnBtn, handBookUI;
  Part<RedPointUI> handBookRedPointUI;
  // Production, people and decoration.
  std::array<Part<Toggle>, 3> group;
  std::array<Part<Object>, 3> groupBadge;
  // The kinds of the first two, one after the other.
  std::array<Part<Toggle>, 5> tab;
  std::array<Part<Object>, 5> tabBadge;
  // Of decorations, in the order of GarnishType.
  Part<Object> garnishTypes;
  std::array<Part<Toggle>, 6> garnishType;
  std::array<Part<Image>, 6> garnishIcon;
  Part<Object> ownedBadge;  // a decoration was won, and waits to be placed
  Part<Text> garnishName;
  List<BuildStoreRow> rows;
  Part<Text> nothing;  // in a category without anything
  FIELDS(returnBtn, handBookUI, handBookRedPointUI, group, groupBadge, tab, tabBadge, garnishTypes,
         garnishType, garnishIcon, ownedBadge, garnishName, rows, nothing)

  void Awake() override;
  void ShowStart() override;
  void Refresh() override;
  void CloseStart() override;

 private:
  // Back to the kind that is of most use.
  void OnClickReturnBtn();
  void ClearReadRedData();
  // The counters of money are seen above the store, and lead from it to more of that.
  void BindCounters();
  // A tap on the toggle shows that category.
  void LeadTo(Toggle& toggle, BuildingType type, GarnishType shown = GarnishType::All);
  void InitStoreSubData(BuildingType type, GarnishType shown);
  void ShowTabs(BuildingType type, GarnishType shown);
  void ShowRow(BuildStoreRow& row, int unitId);
  // What the player can do for the fairy's next gift leads the decorations.
  void LeadWithBeauty(std::vector<int>& units);
  // Where there is something new. A badge goes when the player turns to its kind.
  void ShowBadges();

  std::vector<BeautyWay> ways_;
  std::vector<int> seen_;  // the player was shown that they are new
  std::vector<Ref<Object>> overCounters_;
  bool isFilling_ = false;
};

}  // namespace game
