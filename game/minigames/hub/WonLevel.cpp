#include "game/minigames/hub/WonLevel.h"

#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/board/ResultAnimals.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(WonLevel, View)

void WonLevel::Show(GameModuleId game, int stars, const std::vector<std::string>& models) {
  using AnimalMatch::ResultAnimals;
  Run::Get<FreshStars>().won[game] += stars;
  starNumText->Set(fmt::format("x{}", stars));
  chestNews->Set(GameManager::CollectModule().ChestNews(game));
  ResultAnimals::Show(*animals, true, models);
  Box::Of(star.Get())->SetPosition(Vec2(0));  // since the last win it lies beside its number
  star->SetLocalScale(1);
  rays->Begin(*prize, Celebration::Size::Large);
  const auto join = [this] {
    constexpr float kSeconds = 0.45f;
    Tween::MoveInWorld(star, starPlace->Position(), kSeconds, {.ease = Ease::InOutSine});
    Tween::Scale(star, Box::Of(starPlace)->Size().x / Box::Of(star)->Size().x, kSeconds);
  };
  constexpr float kOpen = 0.3f;  // by then the window stands still, and the star has yet to land
  Tween::Chain(star, {Tween::Pause(kOpen), Tween::Call(join)});
}

}  // namespace game
