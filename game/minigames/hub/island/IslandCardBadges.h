// What tells the player that they have won cards that they haven't looked at yet.
#pragma once
#include "engine/ui/Button.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

// On the expedition's panel: the way to the albums.
class IslandCardBtn : public View {
 public:
  Part<Button> button;
  Part<RedPointUI> redPointUI;
  FIELDS(button, redPointUI)

  void Awake() override;
};

// On a card. The first copy says "new".
class IsLandSubCardRedBut : public View {
 public:
  Part<RedPointUI> redPointUI;
  Part<Object> newLabel;
  FIELDS(redPointUI, newLabel)

  void SetCard(int cardId);
};

}  // namespace game
