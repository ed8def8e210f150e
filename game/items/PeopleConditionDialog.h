// Too few people live on the island for what the player wants to build: leads to more homes.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ConfigEnums.h"
#include "game/ui/Dialog.h"

namespace game {

// A kind of buildings that brings people.
class PeopleSourceItem : public View {
 public:
  Part<Image> sourceImage;
  Part<Text> sourceDescText;
  Part<Button> jumpButton;
  FIELDS(sourceImage, sourceDescText, jumpButton)

  void SetData(BuildingType type);
  void Awake() override;

 private:
  BuildingType type_ = BuildingType::Tenement;
};

class PeopleConditionDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<PeopleConditionDialog>(); }
  // To a building of that kind that waits for the player, or to the build store.
  static void JumpStore(BuildingType type);

  Part<StateRoot> look;  // Ways, and None while no more may be built
  Part<Text> title, description;
  List<PeopleSourceItem> sources;
  Part<Button> go;
  FIELDS(look, title, description, sources, go)

  void Awake() override;
  void ShowStart() override;
};

}  // namespace game
