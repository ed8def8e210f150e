// How far the player is in one season of the expedition's cards.
#pragma once
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/config/records/ThemeCardConfig.h"

namespace game {

class SeasonItem : public View {
 public:
  Part<StateRoot> look;  // Open, TimeUp
  Part<Text> seasonNameText;
  Part<Slider> slider;
  FIELDS(look, seasonNameText, slider)

  void SetData(const ThemeInfo& season);
};

}  // namespace game
