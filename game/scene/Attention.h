// Whether the player may be interrupted now. This alone decides it, for all that comes without having been
// asked for:
//
//   co_await WaitUntil([] { return Run::Get<Attention>().IsFreeFor(Interruption::Detour); }, stop);
#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace game {

// Each takes more attention than the one before, and waits for all that the others wait for.
enum class Interruption {
  Notice,  // is read beside whatever the player does: banners
  Help,    // may be about the work in their hands: lessons, rain
  Remark,  // is for who looks round: small talk
  Detour,  // leads elsewhere: hints beside buttons, windows that open by themselves
  News,    // has never been there before: a button that a level brings, the first snow. One thing at a time
};

class Attention {
 public:
  // It may begin now. Notices don't wait until all is calm.
  bool IsFreeFor(Interruption what) const;
  // It may go on.
  bool Admits(Interruption what) const;
  // Nothing moves that would hide words, or lead the eye away from them: no finger, window, cloud, view or
  // gain. The buttons are back, and no new level is about to be told. What a lesson itself explains or points
  // at begins then.
  bool IsCalm() const;
  // Signs over things may come up. While a finger is at work they would mislead it, and in a view that flies
  // they would only flash up. Where the player moves the island, its signs come along.
  bool AdmitsSigns() const;
  // Something on the island springs up: for so long nobody begins. Who speaks already goes on.
  void AwaitChange(double seconds) { changesUntil_ = Now() + seconds; }
  // Something on the island is to be looked at: for so long nobody speaks or points.
  void Hush(double seconds) { hushedUntil_ = Now() + seconds; }
  bool IsHushed() const { return Now() < hushedUntil_; }
  // The player has met something new. The next such thing waits a minute, as the first levels bring one or
  // two every few minutes.
  void HaveMetNews() { nextNews_ = Now() + 60; }

 private:
  static double Now() { return Run::Get<Clock>().Time(); }

  double hushedUntil_ = -1e9, changesUntil_ = -1e9, nextNews_ = -1e9;
};

}  // namespace game
