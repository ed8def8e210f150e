// The bars at the top of the screen: level, population and money, and between them the others while they are
// needed.
#pragma once
#include "engine/core/Holds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"
#include "engine/ui/state/StateRoot.h"
#include "game/player/bars/ResourceBar.h"

namespace game {

class ResourceBars : public View {
 public:
  Part<ResourceBarProgress> level;
  Part<ResourceBarNumber> people, coin, diamond, crystal;
  Part<Button> levelButton;  // the whole bar of the level
  Part<Object> counters;     // those that are always there
  Part<Layout> sidebars;     // those that come when they are needed
  FIELDS(level, levelButton, people, coin, diamond, crystal, counters, sidebars)

  // Crystals are counted only while somebody holds this, and while some are on their way.
  Hold ShowCrystal() { return crystalShown_.Take(); }

  void Awake() override;
  void Update() override;

 private:
  void PlaceSidebars();
  void ChooseEnd();
  void BringLevelBack();

  Holds crystalShown_;
  Vec2 column_{0};                              // where the sidebars begin on the island
  bool hasSidebars_ = false, areLeft_ = false;  // in their row over a window
  bool isRefused_ = false;                      // or the line was lost: what the server says now is no reward
  double crystalLeaves_ = 0;
  bool isLevelBack_ = false;  // over a window that hides it
  bool showsCrystal_ = false;
};

}  // namespace game
