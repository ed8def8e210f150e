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

struct LifeStageItem;

// One record of the history, in the colour of its stage.
class BarChartItem : public View {
 public:
  Part<StateRoot> look;  // None, Stage1, Stage2, …
  Part<Image> bar;
  Part<Text> recordText, timeText;
  Part<Object> arrow;  // points at the present
  FIELDS(look, bar, recordText, timeText, arrow)

  void SetData(const ws::LifeRecord& record, bool isLast, float barHigh);
};

// On the scale beside the bars: a stage, as high up as its vitality reaches.
class StageInfoItem : public View {
 public:
  Part<Image> icon;
  Part<Text> valueText;
  FIELDS(icon, valueText)

  void SetData(const LifeStageItem& stage, float barHigh);
};

// A stretch of the line over the bars.
class SpriteLine : public View {
 public:
  float lineWidth = 8;
  FIELDS(lineWidth)

  // Both from the lower left corner of its parent.
  void UpdatePositionAndRotation(Vec2 start, Vec2 end);
};

// A stage: the vitality that it lies above, and what it does for the crops.
class ActBuffItem : public View {
 public:
  Part<StateRoot> look;  // Other, Chosen
  Part<Image> icon;
  Part<Text> vitalityText, bonusText;
  Part<Button> button;
  FIELDS(look, icon, vitalityText, bonusText, button)

  // All stages but the first, which does nothing. `onTap` is told the one that was tapped.
  static void ShowStages(const List<ActBuffItem>& list, int chosen, std::function<void(int stage)> onTap);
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
  Part<Text> vitalityText, earnedText, bonusText;
  List<BarChartItem> bars;       // from the second record on
  Part<Object> lineChartParent;  // a line through all of them
  Part<Object> stageInfoParent;  // their scale
  float barHigh = 250;           // from the least vitality to the most
  int lineChartCount = 10;       // records that fill its width
  List<ActBuffItem> stages;
  List<LineChartBuffItem> crops;
  Part<Button> infoButton;
  FIELDS(look, icon, vitalityText, earnedText, bonusText, bars, lineChartParent, stageInfoParent, barHigh,
         lineChartCount, stages, crops, infoButton)

  void ShowStart() override;

 private:
  void RefreshUi();
  void RefreshLineChart();
  void ToggleBuffStage(int stage);

  int currentStage_ = 0;
  std::vector<Ref<SpriteLine>> lines_;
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
