// A label over a building with its name and, while it is being built, the time that is left. The building's
// state follows that countdown.
#pragma once
#include "engine/ui/Slider.h"
#include "engine/ui/View.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class Selectable;

class BuildInfoShow : public View {
 public:
  // It goes with the building.
  static BuildInfoShow* Create(Selectable& building);

  Part<Text> objectName;
  Part<CountdownText> timeText;
  Part<Slider> slider;
  FIELDS(objectName, timeText, slider)

  void SetShowStr(Phrase name);
  // `finishTime`: in Unix seconds, after `seconds` in all.
  void SetCountdown(int seconds, Phrase name, int64_t finishTime);
  void FnishShowStr();
  // A countdown is running.
  bool BuildingState() const { return allTime_ > 0; }

  void Update() override;

 private:
  Ref<Selectable> building_;
  int allTime_ = 0;
  int64_t finishTime_ = 0;
};

}  // namespace game
