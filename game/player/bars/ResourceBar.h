// The counters of the screen. What the player gains flies to them. A number falls with the count, but rises
// only when an icon lands: what a window or a game is about to hand over may have been counted before. Other
// gains the server counts only after they have landed. So no number rises beyond what the player has and is
// yet to get, and it falls only when something is spent, or was refused. Gains without icons are counted once
// the player is at home and at nothing else. A price that the server gives back returns at once.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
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
  // A gain that the server has yet to count. Icons will bring it.
  void Expect(int gain);
  // An icon is on its way. A bar that was out of sight begins without `gains`, which are all that fly there.
  void Await(int gains);
  // Leaves out `gains` that are about to fly there, and shows all else that the player has.
  void ShowWithout(int gains);
  // It has arrived, and the number rolls on.
  void Land(int gain);
  // Icons are in the air.
  bool IsAwaiting() const { return flying_ > 0; }
  // That, or the number still rolls.
  virtual bool IsBusy() const { return flying_ > 0 || rollLeft_ > 0; }
  // Shows the count at once.
  void Settle();
  // What has flown to it is gone, and won't land.
  virtual void EndFlights();

  void Update() override;
  void OnDestroy() override;

 protected:
  // The bar has its kind now.
  virtual void Begin() {}
  virtual void SetDigitalDataShow(int value) {}

  int flying_ = 0;  // icons in the air
  int count_ = 0;   // the player's, when it was last looked at
  int due_ = 0;     // gains that it lacks

 private:
  void Recount();
  void Show(float value);
  void Roll(float seconds);

  ResourceBarKind kind_;
  int number_ = 0;       // with all that has landed
  float shown_ = 0;      // on the way there
  float rollLeft_ = 0;   // seconds until it is there
  double lastGain_ = 0;  // or when somebody had one to hand over
};

// Always in sight.
class ResourceBarNumber : public ResourceBarBase {
 public:
  // Money takes no taps until a second after the last icon has landed.
  void PlayResourceBarStartAnim() override;
  void PlayResourceBarEndAnim() override;
  void EndFlights() override;

 protected:
  void Begin() override;
  void SetDigitalDataShow(int value) override;

 private:
  void SetAnswers(bool on);
};

// The level with its experience. The bar fills up, and the star shines, before the next level begins. It
// stays full until the player has been told of that.
class ResourceBarProgress final : public ResourceBarNumber {
 public:
  Part<Slider> slider;
  FIELDS_OF(ResourceBarNumber, slider)

  // Or it still fills for a level that the player has reached.
  bool IsBusy() const override;
  // It will be full once the server has counted what the player has just earned.
  bool IsAboutToFill() const;
  // It has been seen full, if the player has reached a level.
  bool HasShone() const;
  void Update() override;

 protected:
  void Begin() override;
  void SetDigitalDataShow(int exp) override;

 private:
  int level_ = 0, exp_ = 0;  // that are shown
  float shines_ = 0;         // seconds for which the bar has been full
};

// Out of sight until something flies to it.
class ResourceBarSidebar final : public ResourceBarBase {
 public:
  Part<StateRoot> look;  // Number, Fill: of a store, with its capacity
  Part<Slider> slider;
  FIELDS_OF(ResourceBarBase, look, slider)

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
