// The badge that says that something new waits: a dot, or how many.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

class RedPointUI : public View {
 public:
  Part<Text> redCount;  // with the badge behind it
  FIELDS(redCount)

  // A count of 0 shows the bare dot, one below 0 nothing. `news`: how many things are there that the player
  // only has to know. None: the badge is about what they can collect, and stays until they have.
  void SetRedPointVisible(bool visible, int count = 0, int news = 0);
  void ResetRedPointState() { SetRedPointVisible(false); }
  // The player looks at it now, so it is no news any more: the badge is back once there is more.
  void Know();

 private:
  int news_ = 0, known_ = 0;
};

// The base of badges that follow the data of their feature.
class RedPointRefreshBase : public View {
 public:
  Part<RedPointUI> redPointUI;
  FIELDS(redPointUI)

  void RefreshRedPoint(int count) { redPointUI->SetRedPointVisible(count > 0, count); }
  void RefreshRedPoint() { redPointUI->SetRedPointVisible(true); }
  // Subscribe there to what changes the count; the subscriptions end with the badge.
  virtual void AddListener() {}

  void Start() override { AddListener(); }
};

}  // namespace game
