// A round button of the home screen, with the signs by which its feature calls for the player.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/scene/hud/HomeEntry.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

class HomeButton : public View {
 public:
  Part<Button> button;
  Part<RedPointUI> redPoint;  // something is new
  Part<Object> marking;       // something can be sent off
  Part<Object> flash;
  Part<Text> label, gain;
  Part<Image> gainIcon, newsIcon;
  Part<Object> gainPill, newsOf;  // of a button that is folded behind this one
  FIELDS(button, redPoint, marking, flash, label, gain, gainIcon, newsIcon, gainPill, newsOf)

  void Awake() override;
  // The badge tells what waits there, once the player knows what the button is for.
  void Follow(const HomeEntry& entry, std::function<Waiting()> waiting);
  // Beats so often, and then rests.
  void SetFlash(bool on, int beats = Tween::kForever);
  // "Harvest festival +5" for a moment, beside a picture. It comes once all other gains are counted, and more
  // of it is added.
  void ShowGain(const Phrase& what, int points, const std::string& icon);

 private:
  using Gain = std::pair<Phrase, int>;  // what for, and how many points

  Task<> TellGain(std::stop_token stop);

  Tween pulse_;
  std::vector<Gain> gains_;  // one deed may count for several events
  StopScope telling_;
};

}  // namespace game
