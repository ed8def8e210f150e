// The list of the live events, and what leads to it from the home screen.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/core/Phrase.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/ActivityModule.h"
#include "game/ui/Dialog.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/reddot/RedPointUI.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

// An event's picture: a little scene of three things, in colours of its own.
class ActivityPlacard : public View {
 public:
  Part<StateRoot> look;  // by the events' titles and the leagues' names; the first for any other
  FIELDS(look)

  void SetTitle(std::string_view title) { look->SetCurrentState(std::max(look->IndexOf(title), 0)); }
};

class ActivityItem : public View {
 public:
  Part<StateRoot> look;  // Scored, League, Plain, Soon
  Part<ActivityPlacard> placard;
  Part<Text> activityTitle, leagueScoreText;
  Part<Image> leagueScoreImage;
  Part<CountdownText> timeText;
  Part<Slider> progress;
  Part<Button> goButton;
  Part<RedPointUI> redPoint;
  FIELDS(look, placard, activityTitle, leagueScoreText, leagueScoreImage, timeText, progress, goButton,
         redPoint)

  void Awake() override;
  // Without such an event it promises more.
  void InitData(int activityId);

 private:
  void ShowEvent(const ActivityConf& event);
  void ShowLeague(const ActivityConf& event);
  // Calls the player to an event that they haven't looked at yet.
  void SetFlash(bool isUnread);

  int activityId_ = 0;
  Tween flash_;
};

class ActivityDialog : public UI::Dialog {
 public:
  List<ActivityItem> rows;
  Part<Object> emptyObject;
  FIELDS(rows, emptyObject)

  bool IsFullScreen() const override { return true; }
  // Also pays what was left in events that have ended.
  void ShowStart() override;

 private:
  void InitActivityList();
};

// Tells of an event for a few seconds, beside the button that leads to it; or what a button is for.
class ActivityBubble : public CommonBaseBubble {
 public:
  static ActivityBubble* CreateBubble(Object& button, const Phrase& words, Side side);

  Part<Text> descText;
  FIELDS(descText)
};

}  // namespace game
