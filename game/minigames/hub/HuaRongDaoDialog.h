// The lobby of animal tiles and animal parking: the level to play, and the season's chests.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/state/StateRoot.h"
#include "game/minigames/hub/PlayValues.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

struct HuaRongDaoDialogContext {
  GameModuleId game = GameModuleId::Match;
};

// One of the three, with its part of the bar.
class GamePlayChest : public View {
 public:
  Part<StateRoot> look;  // Closed, Ready, Claimed
  Part<Button> button;
  Part<Image> chestImage;
  Part<Slider> slider;
  Part<Text> pointsText;
  FIELDS(look, button, chestImage, slider, pointsText)
};

class HuaRongDaoDialog : public UI::DialogWith<HuaRongDaoDialogContext> {
 public:
  // Only while the season is open; else the player is told.
  static void ShowDialog(GameModuleId game) { UI::Show<HuaRongDaoDialog>({game}); }
  bool IsLobby() const override { return true; }

  Part<StateRoot> look;  // Match, HuaRongDao
  Part<Text> titleText, gamePlayPointsText, txt_level;
  Part<Text> news;  // what the next levels bring
  Part<CountdownText> gamePlayRefreshText;
  std::array<Part<GamePlayChest>, 3> chests;
  Part<Button> btn_level, btn_star, leagueBtn;
  Part<Object> wonStar;
  FIELDS(look, titleText, gamePlayPointsText, txt_level, news, gamePlayRefreshText, chests, btn_level,
         btn_star, leagueBtn, wonStar)

  void ShowStart() override;

 private:
  void RefreshUI();
  void LandStar();
  void ClickChest(size_t number);
  void OnBtnLevelClick();
  void OnClickLeagueBtn();

  std::vector<ChestInfo> chestList_;
  int freshStars_ = 0;  // that haven't landed yet
  double cloudsPart_ = 0;
};

}  // namespace game
