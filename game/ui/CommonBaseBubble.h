// A small panel beside something on the screen that explains it. It goes when the player touches anything
// else.
//
//   if (auto* bubble = CommonBaseBubble::CreateBubble<CommonItemBubble>(*icon->object))
//   bubble->SetBubbleData(kWheat);
#pragma once
#include "engine/core/Run.h"
#include "engine/core/Signal.h"
#include "engine/ui/View.h"
#include "engine/ui/ViewBuilder.h"

namespace game {

class CommonBaseBubble : public View {
 public:
  enum class Side { Up, Down, Left, Right };

  // On that side of the target, pushed inside the screen. Ends with the target.
  template <class T>
  static T* CreateBubble(Object& target, Side side = Side::Up) {
    T* bubble = Run::Get<Views>().Open<T>(Parent());
    if (bubble) bubble->Show(target, side);
    return bubble;
  }

  void Update() override;

 private:
  static Object* Parent();
  void Show(Object& target, Side side);
  void CloseOutside(Vec2 touch);

  Ref<Object> target_;
  Subscriptions subscriptions_;
};

}  // namespace game
