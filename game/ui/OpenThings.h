// Whatever is open lies on one stack: windows, frames, panels, bubbles, lessons, and places that the player
// has gone to. Whoever opens something tells there how the back key closes it:
//
//   Run::Get<OpenThings>().Add(*object, {.onBack = [this] { Close(); }});
//
// The newest lies on top, unless a later layer of UILayerConst.h lies over it; and a part lies over its
// window. The back key is for the top alone. What is hidden or gone doesn't count, and comes back where it
// was.
//
// Windows take all touches: each lies at least in the layer of the one before it, and right under the top one
// lies the mask, dark or clear. One window is seen at a time: a dark mask hides those below it, but for
// places that fill the screen. Only higher layers stay within reach. A tap on the mask, beside the window,
// does what the back key does, if the window lets it.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/Canvas.h"

namespace game {

class UIMask;

class OpenThings {
 public:
  struct Manner {
    std::function<void()> onBack = {};  // none: the back key does nothing, as the player has to answer
    // Told where a press has come down, once the player has seen the thing. A bubble goes by one beside it,
    // which does there what it always does.
    std::function<void(Vec2 windowPoint)> onPress = {};
    // The player is there, such as on another island, and everything else opens over it. The key doesn't lead
    // away right after something has closed: one press too many was meant for that.
    bool isPlace = false;

    // --- Of windows ---
    // It has opened by itself: a finger may be on its way to what lies there. That stays as it is, and in
    // reach, until the player can have read the window.
    bool isUnasked = false;
    std::optional<int> layer = {};
    bool darkens = true;
    std::function<bool()> closesBeside = {};  // whether a tap beside it counts; none: always
  };
  // It lies on top from now on, also if it was open before.
  void Add(Object& thing, Manner manner);
  // Words that are only read: the next touch ends them and does what it always does. So does the back key.
  void AddWords(Object& words, std::function<void()> end);
  // With its parts: for what is about to close, or stays in sight.
  void Remove(const Object& thing);
  // Ends a bubble or another small thing.
  void Dismiss(Object& thing);
  // The player is at home, and at nothing else.
  bool IsEmpty() const;
  // They are at such a place, and look at it: at most a bubble is open there.
  bool IsPlaceInFront() const;
  // The back key. When nothing is open, it asks whether to leave.
  void GoBack(const std::function<void()>& askToLeave);

  // Null without any.
  Object* Top() const;
  // What belongs to that, or to the island if it is null, lies right over it. Whatever window comes to the
  // front next hides it, be it new or back.
  static void LayOver(const Object* thing, engine::Canvas& canvas);
  // The name of what lay on top as a finger last came down. Bubbles close at that, and the tap is done.
  const std::string& TopAtPress() const { return topAtPress_; }
  // Those of that class, the oldest first. Whoever closes one may take others with it.
  template <class T>
  std::vector<Ref<T>> All() const {
    std::vector<Ref<T>> all;
    for (const Entry& entry : open_)
      if (T* one = entry.object ? entry.object->Get<T>() : nullptr) all.emplace_back(one);
    return all;
  }

  // The mask calls these in every frame. The second places it, and follows what was hidden, shown again or
  // destroyed.
  void HearPresses();
  void Update();

 private:
  struct Entry {
    Ref<Object> object;
    Manner manner;
    bool hidesOthers = false;
    bool IsWindow() const { return manner.layer.has_value(); }
    bool IsBubble() const { return bool(manner.onPress); }
  };
  const Entry* TopEntry(bool isBesideBubbles = false) const;
  Entry* TopWindowEntry();
  void TapBeside();
  void HideCovered();
  void PlaceMask();
  void MakeMask();

  std::vector<Entry> open_;  // oldest first
  int lastRank_ = 0;
  double busyAt_ = -100;  // when something was last open over the place where the player is
  Ref<UIMask> mask_;
  std::string topAtPress_;
};

}  // namespace game
