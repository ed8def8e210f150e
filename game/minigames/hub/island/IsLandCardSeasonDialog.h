// The albums of the expedition's cards: a season with its albums, and each album with its cards.
#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "game/minigames/hub/island/IslandCardBadges.h"
#include "game/minigames/hub/island/IslandChestItem.h"
#include "game/tasks/SeasonItem.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

struct CardConfig;

// An album in the season's list.
class IsLandSubTheme : public View {
 public:
  Part<Button> button;
  Part<Image> icon;
  Part<Text> nameText;
  Part<Slider> slider;
  Part<IslandChestItem> chestItem;
  Part<RedPointUI> newCards;
  FIELDS(button, icon, nameText, slider, chestItem, newCards)

  void InitIsLandSubTheme(const ThemeInfo& album);
};

class IsLandCardSeasonDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<IsLandCardSeasonDialog>(); }

  Part<Text> seasonTitle;
  Part<CountdownText> countdownTimer;
  Part<Slider> slider;
  Part<IslandChestItem> chestItem;
  Part<Button> seasonBut;
  List<IsLandSubTheme> albums;
  FIELDS(seasonTitle, countdownTimer, slider, chestItem, seasonBut, albums)

  void ShowStart() override;
  void Update() override;

 private:
  void LoadThemes();
  void ShowSeasonBubble();
};

// All seasons, and how far the player has come in each.
class IsLandCardSeasonBubble : public CommonBaseBubble {
 public:
  static constexpr Side kUsualSide = Side::Down;

  Part<Object> itemParent;
  FIELDS(itemParent)

  void SetBubbleData();
};

class IsLandSubCard : public View {
 public:
  Part<StateRoot> look;  // Locked, Unlocked
  Part<Image> icon;
  Part<Text> nameText, countText;
  Part<Object> starsParent;
  Part<IsLandSubCardRedBut> isLandSubCardRedBut;
  FIELDS(look, icon, nameText, countText, starsParent, isLandSubCardRedBut)

  void SetCardConfig(const CardConfig& card, int count);
};

struct IsLandSubDialogContext {
  int themeId = 0;
};

class IsLandSubDialog : public UI::DialogWith<IsLandSubDialogContext> {
 public:
  static void ShowDialog(int album) { UI::Show<IsLandSubDialog>({album}); }

  Part<Text> seasonTitle;
  Part<CountdownText> countdownTimer;
  Part<IslandChestItem> chestItem;
  List<IsLandSubCard> cards;
  Part<Button> leftArrow, rightArrow, getCardsButton;
  FIELDS(seasonTitle, countdownTimer, chestItem, cards, leftArrow, rightArrow, getCardsButton)

  // The cards count as seen once they are shown.
  void ShowStart() override;

 private:
  void LoadSubTheme();
  void Turn(const ThemeInfo& album);
};

}  // namespace game
