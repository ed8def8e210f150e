// Where the player picks what to build: one kind of buildings at a time, the most interesting in view.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/config/ConfigEnums.h"
#include "game/ui/Dialog.h"

namespace game {

class BuildStoreDialog;

// A building with its price, or why it can't be had yet.
class BuildStoreRow : public View {
 public:
  Part<Button> back;
  Part<Image> icon, peopleIcon, costIcon, otherIcon;
  Part<Text> name, number, people, unlock, cost, otherCost;
  Part<Object> badge, npcRestrict;
  FIELDS(back, icon, peopleIcon, costIcon, otherIcon, name, number, people, unlock, cost, otherCost, badge,
         npcRestrict)

  void Awake() override;
  void UpdateView(int unitId, BuildStoreDialog& store);

 private:
  void ShowCosts(int number);
  void ShowPeople(int number);
  void Build() const;

  int unitId_ = 0;
};

class BuildStoreDialog : public UI::Dialog {
 public:
  static void ShowDialog();
  static void ShowDialog(BuildingType type);

  Part<Text> title;
  Part<Button> closeBtn;
  // In the order of kTabs.
  std::array<Part<Toggle>, 6> tab;
  std::array<Part<Object>, 6> tabBadge;
  // Of decorations, in the order of GarnishType.
  Part<Object> garnishTypes;
  std::array<Part<Toggle>, 6> garnishType;
  std::array<Part<Image>, 6> garnishIcon;
  List<BuildStoreRow> rows;
  Part<Text> nothing;  // in a category without anything
  FIELDS(title, closeBtn, tab, tabBadge, garnishTypes, garnishType, garnishIcon, rows, nothing)

  void Awake() override;
  void ShowStart() override;
  void CloseStart() override;

  // The units of a category, in their order there.
  static std::vector<int> Units(BuildingType type, GarnishType garnishType);
  // What the player can build another one of, if anything.
  static BuildingType DefaultCategory();
  // The player has been shown that the building is new.
  void AddReadRedData(int unitId);

  static constexpr BuildingType kTabs[] = {BuildingType::Till,     BuildingType::Factory,
                                           BuildingType::Special,  BuildingType::Community,
                                           BuildingType::Tenement, BuildingType::Garnish};

 private:
  void InitStoreSubData(BuildingType type, GarnishType garnishType);
  void ShowBadges();

  std::vector<int> seen_;
  bool isFilling_ = false;
  Subscriptions subscriptions_;
};

}  // namespace game
