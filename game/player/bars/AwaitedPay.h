// On a thing that pays once something has reached it: gains from there are counted at once, but seen only
// then.
//
//   card.Add<AwaitedPay>();                                  // the goods set off
//   player.AddPlayerResources({.itemList = pay, .startObject = &card});
//   card.Get<AwaitedPay>()->Arrive();                        // they are aboard
#pragma once
#include "engine/core/Holds.h"
#include "game/player/ResourcesAddEvent.h"

namespace game {

class AwaitedPay : public engine::Component {
 public:
  void Keep(ResourcesAddEvent gain);
  // Removes itself, too.
  void Arrive();

 private:
  std::vector<ResourcesAddEvent> gains_;
  engine::Hold yetToFly_;
};

}  // namespace game
