// Small parts for the windows of animal tiles.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game::AnimalMatch {

// One of several of which one is chosen.
class ToggleItem : public View {
 public:
  int index = 0;  // of the item that a tap on this one chooses
  Color selectedColor, normalColor{0.5f, 0.5f, 0.5f, 1};
  Part<Image> itemImage;
  Part<Button> button;
  FIELDS(index, selectedColor, normalColor, itemImage, button)

  void SetIsOnValue(bool on);
  bool IsOn() const { return isOn_; }

 private:
  bool isOn_ = false;
};
class ToggleItemGroup : public View {
 public:
  std::vector<Ref<ToggleItem>> allToggleItem;  // those below it, in their order
  void Awake() override;
  void SetIsOnValue(int item);
};

// A handle that slides to the other side.
class SwitchToggle : public View {
 public:
  std::string backgroundSkin, backgroundActiveSkin;
  Part<Object> handle;
  FIELDS(backgroundSkin, backgroundActiveSkin, handle)

  void Awake() override;
  void OnSwitch(bool on, bool animated);

 private:
  Vec2 handlePosition_{0};  // when it is off
};

// Shows one object exactly while another one is hidden. Hang it on something that stays.
class GameobjectActiveTool : public View {
 public:
  Ref<Object> self, another;
  void Start() override { self->SetActive(false); }
  void Update() override { self->SetActive(!another || !another->Active()); }
};

// Swings back and forth for ever, to draw the eye: sideways on the first level, else up and down.
class TipLevitate : public View {
 public:
  float moveDistance = 60, moveDuration = 0.45f;
  FIELDS(moveDistance, moveDuration)
  void OnEnable() override;
  void OnDisable() override;

 private:
  Tween swing_;
  Vec3 place_{0};
};

// Unfolds from its middle when it appears.
class ConclusionController : public View {
 public:
  float time = 0.4f;
  FIELDS(time)
  void Start() override;
};

// A drag moves the box. Less than a few pixels is no drag.
class DragMove : public View, public DragTarget {
 public:
  static constexpr float kDragMinDistance = 10;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent&) override { isDrag_ = false; }
  bool IsDrag() const { return isDrag_; }

 private:
  Vec2 mousePosBeginDrag_{0};
  Vec3 rectPosBeginDrag_{0};
  bool isDrag_ = false;
};

}  // namespace game::AnimalMatch
