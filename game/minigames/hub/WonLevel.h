// What the window of a won level shows, in each small game that has levels: the animals cheer while its star
// flies to where it counts and fills the way to the next chest.
#pragma once
#include <functional>
#include <map>

#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/rules/GameModuleId.h"
#include "game/shell/PerSignIn.h"
#include "game/ui/general/Celebration.h"

namespace game {

// Stars of won levels that are yet to fly into the bar of their game's lobby.
struct FreshStars : PerSignIn {
  std::map<GameModuleId, int> won;
};

class WonLevel : public View {
 public:
  Part<StateRoot> look;  // of the chest: Closed, Ready
  Part<PrizeRays> rays;
  Part<Object> star;
  Part<Object> starPlace;  // beside its number
  Part<Image> animals, chestImage;
  Part<Text> starNumText;
  Part<Slider> chestBar;
  Part<Button> chestButton;  // while it is ready
  FIELDS(look, rays, star, starPlace, animals, chestImage, starNumText, chestBar, chestButton)

  // `most`: as many stars could be won. `models`: of those who cheer. `fresh`: so many count, as the player
  // had the others before.
  void Show(GameModuleId game, int stars, int most, const std::vector<std::string>& models, int fresh);
  // Those that are reached, as the player taps one, goes on or comes home: never under a finger that is about
  // to. What comes `then` waits until their prizes are taken.
  static void OpenChests(GameModuleId game, std::function<void()> then);

 private:
  void ShowChest(GameModuleId game, int won);
};

}  // namespace game
