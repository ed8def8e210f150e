// A unit in the build store: its price, how long it takes and what it brings, or why it can't be had. A tap
// begins to place it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/state/StateRoot.h"
#include "game/map/store/BuildCosts.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct BuildOffer;

class BuildStoreRow : public View {
 public:
  Part<StateRoot> look, condition;
  Part<AnimatedButton> back;
  Part<Button> infoButton;
  Part<Image> icon;
  Part<Text> name, number, description, unlock, nextLevel, time, score, gain;
  Part<Text> forOrders;                       // whether what it makes would fill them
  Part<Text> way;                             // to the fairy's next gift: the store fills it
  Part<BuildCosts> costContent, finishCosts;  // at once, and when its time is over
  Part<Object> finishContent, facts, timeContent, peopleContent, scoreContent, redPoint, npcRestrict;
  FIELDS(look, condition, back, infoButton, icon, name, number, description, unlock, nextLevel, time, score,
         gain, costContent, finishCosts, finishContent, facts, timeContent, peopleContent, scoreContent,
         redPoint, npcRestrict, forOrders, way)

  void Awake() override;
  void UpdateView(int unitId);
  int Unit() const { return unitId_; }  // 0 before the first

 private:
  void ShowCondition(const BuildOffer& offer);
  void ShowGain(const BuildOffer& offer);
  void OnClickButton() const;
  void OnClickInfoButton() const;

  int unitId_ = 0;
};

}  // namespace game
