// The bars around the home screen: level, population and money at the top, all others at the right edge when
// they are needed.
#pragma once
#include "game/player/ResourceBar.h"

namespace game {

class ResourceBars : public View {
 public:
  Part<ResourceBarProgress> level;
  Part<ResourceBarNumber> people, coin, diamond, crystal;
  Part<Object> sidebars;
  FIELDS(level, people, coin, diamond, crystal, sidebars)

  void Awake() override;
};

}  // namespace game
