// The base of the small signs that float over things of the home island: their state, the time they take,
// what can be collected. BubbleModule makes them.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/View.h"

namespace game {

// Bubbles of a later layer lie over those of an earlier one.
enum class BubbleLayer { Usual, Collect, Finish, Guide, Count };

class BubblePrefabBase : public View {
 public:
  // What it floats over. Null once that is gone, and then the bubble goes too.
  Object* Target() const { return target_; }

  // Before Start. `kind` is its name in the statistics.
  void Attach(Object& target, std::string_view kind);
  void LateUpdate() override;

  // Where it lies among the others.
  static constexpr BubbleLayer kLayer = BubbleLayer::Usual;

 protected:
  void Close();

  // It is pushed inside the screen at its edges.
  bool stayOnScreen = false;
  // It goes when the player touches anything else.
  bool closeOnClickOutside = false;
  // A touch has begun: on the bubble or its target, or elsewhere.
  virtual void OnClickTarget(bool onIt) {}

  // The button does what a tap on the target does.
  void OpenClickObjectClick(Button& button);
  void OnClickBubbleFirebaseEvent() const;

 private:
  void Place();
  void SortByPosition();
  bool IsTouched() const;

  Ref<Object> target_;
  std::string_view kind_;
};

}  // namespace game
