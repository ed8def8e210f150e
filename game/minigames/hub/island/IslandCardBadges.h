// What tells the player that they have won cards that they haven't looked at yet.
#pragma once
#include "engine/ui/Button.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

struct ThemeInfo;

// On the expedition's panel: the way to the albums.
class IslandCardBtn : public RedPointRefreshBase {
 public:
  Part<Button> button;
  FIELDS_OF(RedPointRefreshBase, button)

  void AddListener() override;

 private:
  void RefreshBtn();
};

// On an album.
class IsLandSubRedBut : public RedPointRefreshBase {
 public:
  FIELDS_OF(RedPointRefreshBase)
  void SetAlbum(const ThemeInfo& album);
};

// On a card. The first copy says "new".
class IsLandSubCardRedBut : public RedPointRefreshBase {
 public:
  Part<Object> newLabel;
  FIELDS_OF(RedPointRefreshBase, newLabel)
  void SetCard(int cardId);
};

}  // namespace game
