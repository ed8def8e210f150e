// The windows of the life tree: the chart of its vitality, and the page of its live event.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/Dialog.h"

namespace game {

// One record of the history.
class BarChartItem : public View {
 public:
  Part<StateRoot> look;  // Past, Now
  Part<Image> bar;
  Part<Text> recordText, timeText;
  float barHigh = 250;  // by so much the bar grows from the least vitality to the most
  FIELDS(look, bar, recordText, timeText, barHigh)

  void SetData(const ws::LifeRecord& record, bool isLast);
};

// A stage: the vitality that it lies above, and what it does for the crops.
class ActBuffItem : public View {
 public:
  Part<StateRoot> look;  // Other, Current
  Part<Image> icon;
  Part<Text> vitalityText, bonusText;
  FIELDS(look, icon, vitalityText, bonusText)

  // All stages but the first, which does nothing.
  static void ShowStages(const List<ActBuffItem>& list);
};

class LineChartBuffItem : public View {
 public:
  Part<Image> icon;
  FIELDS(icon)
};

class LineChartDialog : public UI::Dialog {
 public:
  Part<StateRoot> look;  // Blessed, Resting
  Part<Image> icon;
  Part<Text> vitalityText, bonusText;
  List<BarChartItem> bars;
  List<ActBuffItem> stages;
  List<LineChartBuffItem> crops;
  Part<Button> infoButton;
  FIELDS(look, icon, vitalityText, bonusText, bars, stages, crops, infoButton)

  void ShowStart() override;

 private:
  void RefreshUi();
};

struct LifeTreeActivityContext {
  ws::ActivityListConfigConfData event;
};

class LifeTreeActivityInfoDialog : public UI::DialogWith<LifeTreeActivityContext> {
 public:
  List<ActBuffItem> stages;
  Part<Text> blessingText, goldenCropsText;
  Part<Button> goButton;
  FIELDS(stages, blessingText, goldenCropsText, goButton)

  void ShowStart() override;
};

}  // namespace game
