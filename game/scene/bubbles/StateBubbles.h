// Bubbles that answer the player: what a building is, where to look.
#pragma once
#include <functional>

#include "engine/core/Task.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/scene/bubbles/Bubble.h"

namespace game {

// What a building is called and, of a house or a community building, the people that it brings.
class BubbleNameplate : public View {
 public:
  Part<Text> NameAuto, PeopleAuto;
  Part<Object> people;
  FIELDS(NameAuto, PeopleAuto, people)

  void Show(int unitId);
};

// Over a building that the player has tapped, which is outlined meanwhile.
class BubbleBuildShowPerfab : public BubblePrefabBase {
 public:
  Part<BubbleNameplate> nameplate;
  Part<Text> useText;  // a tap on it does nothing else
  FIELDS_OF(BubblePrefabBase, nameplate, useText)
  BubbleBuildShowPerfab() : BubblePrefabBase({.kind = "BuildInfoShow", .layer = BubbleLayer::Opened}) {}

  // Without the name there is only the outline, for a building that has another bubble to speak for it.
  void SetData(bool showName) { object->SetActive(showName); }

 protected:
  void Begin() override;
  void End() override;
};

// A hand that bounces at what the player looks for, beside the signs that hang there.
class BubbleArrow : public BubblePrefabBase {
 public:
  Part<Object> anim;
  FIELDS_OF(BubblePrefabBase, anim)
  BubbleArrow()
      : BubblePrefabBase({
            .kind = "Common",
            .layer = BubbleLayer::Pointer,
            .spot = BubbleSpot::Foot,
            .isOfLesson = true,
        }) {}

  void Update() override;

 protected:
  explicit BubbleArrow(BubbleManner manner) : BubblePrefabBase(manner) {}
  void OnClickTarget(bool) override;
  std::vector<Rect> Spared() const override;

 private:
  float timeToPlay_ = 0;
};

// The tutorial's: it stays until that is done with it.
class NewGuideBubbleArrow : public BubbleArrow {
 public:
  NewGuideBubbleArrow()
      : BubbleArrow(
            BubbleManner{.kind = "NewGuideBubbleArrow", .layer = BubbleLayer::Pointer, .isOfLesson = true}) {}

 protected:
  void OnClickTarget(bool) override {}  // its tutorial takes it away
};

}  // namespace game
