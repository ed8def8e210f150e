// A small panel beside something on the screen that explains it. It goes when the player touches anything
// else.
//
//   CommonBaseBubble::Open<CommonItemBubble>(*icon->object, kWheat);
//
// A kind of bubble only fills itself, by its SetBubbleData. Its template may fit it to what it says: it is
// placed anew in every frame, and the tail of its background points at the target.
#pragma once
#include "engine/core/Run.h"
#include "engine/core/Task.h"
#include "engine/ui/View.h"
#include "engine/ui/ViewBuilder.h"

namespace game {

// What a bubble's SetBubbleData takes.
template <class Bubble, class Data>
Data DataOf(void (Bubble::*setBubbleData)(Data));

class CommonBaseBubble : public View {
 public:
  enum class Side { Up, Down, Left, Right };
  static constexpr Side kUsualSide = Side::Up;  // a kind may have its own

  // On that side of the target, or on the opposite one where only that has room; always inside the screen,
  // and below the counters, where banners slide in. It lies above all dialogs and ends with the target.
  template <class T>
  static void Open(Object& target, decltype(DataOf(&T::SetBubbleData)) data, Side side = T::kUsualSide) {
    CreateBubble<T>(target, side)->SetBubbleData(std::forward<decltype(data)>(data));
  }
  // For whoever has more to do with it.
  template <class T>
  static T* CreateBubble(Object& target, Side side = T::kUsualSide) {
    return CreateBubble(TypeName<T>(), target, side)->template Get<T>();
  }
  static Object* CreateBubble(std::string_view view, Object& target, Side side);

  bool clickMode = true;    // a touch on the bubble itself closes it too, but for one on its buttons
  bool sliderMode = false;  // it stays only until the finger lifts

  virtual void CloseBubble() { Leave(); }

  void Update() override;
  void LateUpdate() override;

 private:
  void Show(Object& target, Side side);
  // Once the target's window stands: until then what it explains is elsewhere, or isn't seen at all.
  Task<> PopUp(std::stop_token stop);
  void Leave();
  void OnPress(Vec2 windowPoint);

  Ref<Object> target_;
  Side side_ = Side::Up;
};

}  // namespace game
