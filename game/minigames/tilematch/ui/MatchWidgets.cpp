/*
 * Gives small window parts their behaviour: choosing one of a group, sliding a switch, swinging,
 * unfolding and dragging. The parts are independent of each other except for the toggle group,
 * which drives its items. Several remember a starting place and work out later positions from it,
 * so that place must be right when it is read.
 */
#include "game/minigames/tilematch/ui/MatchWidgets.h"

#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/minigames/tilematch/config/UserData.h"

namespace game::AnimalMatch {

WIDGET(ToggleItem)
WIDGET(ToggleItemGroup)
WIDGET(SwitchToggle)
WIDGET(TipLevitate)
WIDGET(ConclusionController)
WIDGET(DragMove)

void ToggleItem::SetIsOnValue(bool on) {
  isOn_ = on;
  itemImage->color = on ? selectedColor : normalColor;
}

void ToggleItemGroup::Awake() {
  for (ToggleItem* item : object->GetAllInChildren<ToggleItem>(true)) {
    allToggleItem.emplace_back(item);
    item->button->onClick.Add([this, item] { SetIsOnValue(item->index); });
  }
  // Counting starts at 0, so the second item is chosen at first.
  SetIsOnValue(1);
}

void ToggleItemGroup::SetIsOnValue(int item) {
  // Compares positions in the list, so an item's index must name a position in it. A number
  // outside the list switches all of them off.
  for (int i = 0; i < int(allToggleItem.size()); ++i) allToggleItem[i]->SetIsOnValue(i == item);
}

// Whatever place the layout gives the handle is taken as off; on is its mirror image, so x = -30
// becomes 30.
void SwitchToggle::Awake() { handlePosition_ = Box::Of(handle)->Position(); }

void SwitchToggle::OnSwitch(bool on, bool animated) {
  if (auto* background = object->Get<Image>()) background->skin = on ? backgroundActiveSkin : backgroundSkin;
  Box* box = Box::Of(handle);
  const Vec2 place{on ? -handlePosition_.x : handlePosition_.x, handlePosition_.y};
  Tween::KillAll(box);
  if (!animated) return box->SetPosition(place);
  auto* button = object->Get<Button>();
  // Locked for the half second of the slide. The callback holds a Ref and tests it, as the button
  // may be gone by then.
  if (button) button->interactable = false;
  Tween::To<&Box::Position, &Box::SetPosition>(
      box, place, 0.5f, {.ease = Ease::InOutBack, .onComplete = [button = Ref<Button>(button)] {
                           if (button) button->interactable = true;
                         }});
}

void TipLevitate::OnEnable() {
  const bool isFirstLevel = Run::Get<SaveSystem>().Instance().currentlevel == 1;
  const Vec3 way = isFirstLevel ? Vec3(moveDistance, 0, 0) : Vec3(0, moveDistance, 0);
  place_ = object->LocalPosition();
  swing_ = Tween::Move(object, place_ + way, moveDuration,
                       {.ease = Ease::Linear, .loops = Tween::kForever, .alternate = true});
}
void TipLevitate::OnDisable() {
  swing_.Kill();
  // Back to the start, or each new OnEnable would take a point in mid-swing as its place and the
  // object would drift.
  object->SetLocalPosition(place_);
}

void ConclusionController::Start() {
  object->SetLocalScale(Vec3(1, 0, 1));
  Tween::Scale(object, 1, time, {.ease = Ease::Linear});
}

void DragMove::OnBeginDrag(const PointerEvent& event) {
  mousePosBeginDrag_ = event.position;
  rectPosBeginDrag_ = object->Position();
}
void DragMove::OnDrag(const PointerEvent& event) {
  const Vec2 offset = event.position - mousePosBeginDrag_;
  // Once reached, it stays set until the drag ends, even if the pointer comes back. An offset of
  // (6, 8) has length 10 and just counts.
  isDrag_ |= glm::length(offset) >= kDragMinDistance;
  // Reckoned from where the drag began, not from the last event, so no error adds up.
  object->SetPosition(rectPosBeginDrag_ + Vec3(offset, 0));
}

}  // namespace game::AnimalMatch
