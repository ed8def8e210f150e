// The list of the mini-games, which opens from the game room, for players the puzzle room. It also leads to
// those that are played elsewhere on the island. Whoever leaves a game that they entered here is here again.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/rules/GameModuleId.h"
#include "game/ui/Dialog.h"
#include "game/ui/reddot/RedPointUI.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class GameListItem : public View {
 public:
  Part<StateRoot> look;  // Levels, Endless, Outside, Coming
  Part<Button> button;
  Part<Image> bgImage, chestImage;
  Part<Text> titleText, levelText, starCountText, chestNews;
  Part<CountdownText> countDownText;
  Part<RedPointUI> redPoint;  // a chest waits in the game
  FIELDS(look, button, bgImage, chestImage, titleText, levelText, starCountText, chestNews, countDownText,
         redPoint)

  void RefreshData(GameModuleId game);
};

class GameplayMainDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<GameplayMainDialog>(); }
  bool IsLobby() const override { return true; }

  List<GameListItem> games;
  FIELDS(games)

  // Those that are ready in any of the games.
  static Waiting Chests();
  bool IsFullScreen() const override { return true; }
  void ShowStart() override;
};

}  // namespace game
