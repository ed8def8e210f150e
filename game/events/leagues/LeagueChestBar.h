// How far it is to the next chest of the player's clan, or else to that of the orders' league: where players
// deliver, and where they meet their clan. A tap leads to the league.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/View.h"

namespace game {

enum class ProgKey;

class LeagueChestBar : public View {
 public:
  Part<Button> button;
  Part<Image> chest;
  Part<Slider> slider;
  bool isOfClan = false;  // and of nothing else
  FIELDS(button, chest, slider, isOfClan)

  void Awake() override;
  // Points count once they have landed.
  void Update() override;

 private:
  void Refresh();
  // Nothing while no league counts what is delivered here.
  std::optional<ProgKey> Track() const;

  bool isOutdated_ = false;
};

}  // namespace game
