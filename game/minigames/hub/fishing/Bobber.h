// The fishing place on the beach: its angler, the float, and the course of a cast. GoFishPanel has the
// button.
#pragma once
#include "engine/core/StopScope.h"
#include "game/minigames/hub/fishing/FishShadow.h"
#include "game/shell/PerSignIn.h"

namespace engine {
class Particles;
}

namespace game {

class GoFishPanel;
class Tension;

enum class FishState {
  Ready,
  Waiting,  // the float lies in the water; holding the button reels it in
  Bite,
  Fight,
  Landing = 5,
  Casting,
  Over = 9
};

class Bobber : public PerSignIn {
 public:
  // Puts up the place, where there is none, and calls the player to it.
  void CreatBubble();
  // The sign over the angler calls the player, unless they are there or have no bait.
  void CallPlayer();

  // --- The view ---
  void ShowBobber();
  void CloseBobber();
  bool IsShown() const { return isShow_; }

  // --- What the button does ---
  // A click casts, or takes back what still flies.
  void BtnFunction();
  void OpenMoveBobber();
  void StopMoveBobber();
  void SetIsDown(bool isDown) { isDown_ = isDown; }
  // A press while the fish bites begins the fight.
  void ShowTension();
  // The fish that bites, or has and is about to again, swims off, and the next one comes, unless that one
  // would find the last piece of bait.
  bool CanLetPass() const;
  void LetPass();
  // The nearer the float is at the bite, the shorter the fight. There is room for that, and time to let go.
  bool CanComeNearer() const;
  bool IsReeling() const { return reeling_.Running(); }
  Tension* GetTension() const;
  float Strain() const;  // of the line: it breaks at 1

  // --- What the fish does ---
  void Dip();         // it touches the float
  void Mesichthys();  // it eats of the bait: for a moment it can be hooked, unless that was the last piece
  void Splash(Vec3 place, int drops);

  // The last cast has just ended, and the next one can't begin yet: the press in which a fight ends, and one
  // that comes too late for it, cast no line.
  bool IsResting() const;
  // For a moment, or until the next cast: the text on why the line broke, or nothing.
  std::string_view Mistake() const;
  FishState GetFishState() const { return fishState_; }
  void SetFishState(FishState state) { fishState_ = state; }
  // Where the float has come down.
  Vec3 LandingPoint() const { return landingPoint_; }
  Object* Float() const { return float_; }
  // Where the fight counts it; see FishShadow::Shown.
  Object* Fish() const { return fishShadow_ ? fishShadow_->object : nullptr; }
  // A fish that has bitten takes the float along.
  Object* LineEnd() const { return float_->ActiveSelf() ? float_.Get() : fishShadow_->Shown(); }
  // It bites, or fights.
  bool IsHooked() const { return fishState_ == FishState::Bite || fishState_ == FishState::Fight; }

  // The fight is won: the fish of that model leaps to the angler, who holds it up until its card takes it.
  void LandFish(std::string_view fish);
  // Out of his arms. Returns where it was on the screen, if he held one.
  std::optional<Vec2> TakeFish();
  // The fight is lost: the line breaks, and once both ends have fallen a word says so.
  void LoseFish();
  // The fish has eaten the last of the bait.
  void LoseBait();
  // Ends the cast, and is in that state after so many seconds.
  void BobberReset(FishState endState, float seconds);
  // Over the angler.
  void ShowHideFishNpcTips(std::string_view key);

 private:
  void Build();
  void MakeAngler(Object& place);
  void PutAwayFloat();
  void Pulse(bool on);
  Task<> MoveIn(std::stop_token stop);
  Task<> Cast(std::stop_token stop);
  // Who waits for more than the one at the float sees for whom.
  void ShowNext();
  // Whoever hesitates for some seconds loses nothing: the fish makes a turn, and bites again.
  Task<> AwaitPlayer(std::stop_token stop);
  void EndBite();

  Ref<Object> angler_, float_, line_, splash_;
  Ref<FishShadow> fishShadow_, nextShadow_;  // at the float, and who waits behind it
  Ref<Tension> tension_;
  FishState fishState_ = FishState::Ready;
  Vec3 landingPoint_{0};
  bool isShow_ = false, isDown_ = false;
  double restUntil_ = 0, readUntil_ = 0;
  std::string_view mistake_;

  Vec2 cameraDistances_{0}, cameraDirection_{0};
  Tween reeling_, pulse_;
  StopScope view_, cast_;
};

}  // namespace game
