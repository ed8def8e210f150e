// The one rule for what is modal. Dialogs of both kinds lie in the order of their opening, each in its own
// layer or in that of the dialog before it, whichever is higher. Right under the top one lies the mask, dark
// or clear, and takes every touch that the dialog leaves: only higher layers of UILayerConst.h stay within
// reach. A tap on the mask is for the dialog, except where the dialog was opened from, in its first second:
// whoever taps a button twice still means the button, which the mask covers by then. While a bubble explains
// something in the dialog, a tap on the mask closes the bubble alone.
#pragma once
#include <functional>
#include <vector>

#include "engine/ui/Canvas.h"
#include "game/ui/BaseUI.h"

namespace game {

class UIMask;

class Modality {
 public:
  struct Manner {
    int layer;
    bool darkens;
    std::function<void()> onTapBeside;
  };
  // It lies on top from now on.
  void Add(BaseUI& window, Manner manner);
  // After the last one the mask fades, or goes at once.
  void Remove(const BaseUI& window, bool atOnce);
  // Of those that are in sight; null without any.
  BaseUI* Top() const;
  // Whether the top one has just been opened by a tap on the place, or right beside it, where that button of
  // its own lies now.
  bool HasOpenedUnder(const Object& button) const;

  // While one is shown, and no window lies over it, the back key is for it alone.
  void AddBubble(Object& bubble);
  bool HasBubble() const;
  // Whether the back key has been pressed in this frame and is meant for that part of the screen: no window
  // lies over it, nor has one just gone, which the key may have closed.
  bool HasBackKeyFor(const Object& part) const;

  // Follows windows that were hidden, shown again or destroyed. The mask calls it in every frame.
  void Update() { PlaceMask(!isFading_); }
  // The same, and cuts short the fading of a mask that isn't needed.
  void Settle() { PlaceMask(true); }

 private:
  struct Entry {
    Ref<BaseUI> window;
    Manner manner;
    double openedAt;
    Vec2 openedFrom;  // in the window
  };
  static bool IsMeantForOpener(const Entry& top);
  const Entry* TopEntry() const;
  void PlaceMask(bool atOnce);
  void MakeMask();

  std::vector<Entry> open_;  // oldest first
  std::vector<Ref<Object>> bubbles_;
  int lastRank_ = 0;
  uint64_t closedIn_ = 0;  // the frame in which the last window went
  Ref<Canvas> canvas_;     // of the mask
  Ref<UIMask> mask_;
  bool isFading_ = false;
  bool closesBubble_ = false;  // the last press on the mask
};

}  // namespace game
