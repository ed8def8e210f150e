// The counters of the screen. What the player gains flies to them, and their number follows when it lands:
// until the last icon is in, a bar shows what has landed; then a number that it keeps, if any; else the
// count.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/core/Holds.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/ui/ResourceBarKind.h"
#include "game/ui/general/Sparkles.h"

namespace game {

class ResourceBarBase : public View {
 public:
  Part<Animator> endTag;  // what the icons fly to; it moves when they land
  Part<Image> icon;
  Part<Text> number;
  Part<Sparkles> effect;
  FIELDS(endTag, icon, number, effect)

  // Makes it the screen's bar of that kind, unless there is one. Ends with the bar.
  void SetKind(ResourceBarKind kind);
  const ResourceBarKind& Kind() const { return kind_; }

  // What the controller tells it: an icon sets off or lands.
  virtual void PlayResourceBarStartAnim();
  virtual void PlayResourceBarEndAnim();
  // It shows the count before a gain while that is on its way, and rolls to the new one when it has arrived.
  void Await(int from);
  void PlayDigitalScrollAnim(int from, int to);
  // Icons are in the air, or the number still rolls.
  bool IsBusy() const { return flying_ > 0 || roll_.Running(); }
  // Shows the count, once nothing flies to the bar any more and nobody keeps its number.
  void CatchUp();
  // What has flown to it is gone, and won't land.
  virtual void EndFlights();
  // While this is held the bar keeps its number: a gain is about to set off. The count has `leftOut` of it.
  Hold Keep(int leftOut = 0);
  // The count without that gain. But no gain lowers a number that the player has seen.
  int Without(int gain) const { return std::max(Count() - gain, std::min(seen_, Count())); }

  void OnDestroy() override;

 protected:
  // The bar has its kind now.
  virtual void Begin() {}
  virtual void SetDigitalDataShow(int value) {}
  // Nothing flies to it, or is about to: it may follow the count.
  bool IsFree() const { return !IsBusy() && !kept_; }
  int Count() const;

  int flying_ = 0;  // icons in the air
  int seen_ = 0;    // the last number that was there to be read

 private:
  // What it shows once all has landed.
  int Due() const { return kept_ && keptAt_ ? *keptAt_ : Count(); }

  ResourceBarKind kind_;
  Tween roll_;
  Holds kept_;
  std::optional<int> keptAt_;  // the number meanwhile, until the gain has set off
};

// Follows the player's counts whenever nothing flies to it.
class ResourceBarNumber : public ResourceBarBase {
 public:
  // What the player spends is gone at once, not only when the server has answered.
  void Update() override;
  // Money takes no taps until a second after the last icon has landed.
  void PlayResourceBarStartAnim() override;
  void PlayResourceBarEndAnim() override;
  void EndFlights() override;

 protected:
  void Begin() override;
  void SetDigitalDataShow(int value) override;

 private:
  void SetAnswers(bool on);

  int shown_ = 0;
  double since_ = 0;
};

// The level with its experience.
class ResourceBarProgress final : public ResourceBarNumber {
 public:
  Part<Slider> slider;
  FIELDS_OF(ResourceBarNumber, slider)

 protected:
  void SetDigitalDataShow(int value) override;

 private:
  int level_ = 0;  // that is shown
  Tween rise_;
};

// Out of sight until something flies to it.
class ResourceBarSidebar final : public ResourceBarBase {
 public:
  Part<Slider> slider;
  FIELDS_OF(ResourceBarBase, slider)

  void PlayResourceBarStartAnim() override;
  void PlayResourceBarEndAnim() override;
  void EndFlights() override;

 protected:
  void Begin() override;
  void SetDigitalDataShow(int value) override;

 private:
  void HideSoon();
  void ShowFill(int value, int capacity);

  bool isShown_ = false;
};

// On a page with rewards. It shows no number.
class ResourceBarPage final : public ResourceBarBase {
 public:
  void PlayResourceBarEndAnim() override;
};

// Anything that icons may be sent to, by PlayMagicResourceAnim. It shows no number.
class ResourceBarMagic final : public ResourceBarBase {};

}  // namespace game
