// The screen over animal tiles: level and stars on the left, the props on the right, and what the first
// levels explain.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/minigames/tilematch/shell/BattleController.h"
#include "game/shell/PerSignIn.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game::AnimalMatch {

class MatchPropButton : public View {
 public:
  Part<Button> button;
  Part<Text> num;
  FIELDS(button, num)
};

// Whoever tries that level again has heard what it teaches.
struct TaughtLevel : PerSignIn {
  int level = 0;
};

class MainDialog : public Dialogs::Dialog {
 public:
  Part<Text> levelNum, starNumText;
  Part<Object> hardMark;
  Part<Button> homeBtn;
  Part<Button> againBtn;  // there once a star is missed, which can still be caught by beginning anew
  Part<Image> moveStar;
  Part<Object> starIcon;  // beside the count
  Part<Group> infoProps, bottomProps;
  Part<MatchPropButton> hourGlassProp, balloonProp, loudSpeakerProp, roboticArmProp;
  // What a level explains. With goOn it is only read.
  Part<Object> mask;
  Part<Text> tipText;
  Part<Object> goOn;
  Part<Image> fingerTips;
  // While the arm is held out.
  Part<Object> armPanel;
  Part<Button> roboticArmToolUseBtn;
  FIELDS(levelNum, starNumText, hardMark, homeBtn, againBtn, moveStar, starIcon, infoProps, bottomProps,
         hourGlassProp, balloonProp, loudSpeakerProp, roboticArmProp, mask, tipText, goOn, fingerTips,
         armPanel, roboticArmToolUseBtn)

  bool IsModal() const override { return false; }
  // The back key.
  void Dismiss() override { OpenPause(); }
  void Show() override;
  // The level has the prop, the player has some, and it is of use now.
  bool IsAtHand(Prop prop) const;

 private:
  BattleController& Battle() const;
  MatchPropButton& ButtonOf(Prop prop) const;
  void OpenPause();
  void OnEventUI(const EventForUI& event);
  void SlideIn(Group& bar, float from);
  void RefreshPropsNum();
  void OnClickProp(Prop prop);
  void FlyStar(Vec3 from);
  void ShowStars();

  // --- Lessons ---
  void BaseLevelCallMask();
  bool IsTaught() const;
  void OnTap(int taps);
  void ShowMissedStar();
  void DisplayMask(const OpenMainDialogMaskInfo& info);
  void OnClickCloseMask();
  void CheckShowProps();
  void PointAtOnlyOne();  // if only one can go
  void PointAtAnimal(int holder);
  void PointAt(Vec2 windowPoint);
  void CloseMask();  // however the words go, whoever waited for them may go, too

  int level_ = 0, starNum_ = 0;
  bool isRowFull_ = false;
};

}  // namespace game::AnimalMatch
