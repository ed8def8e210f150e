/*
 * Keeps three things round the mushroom house, sprouts, a harvest and sparks, and shows those that
 * fit the bed. Start builds them once; from then on InitState switches them on and off by asking
 * GameLogicController anew, at the start and after each event that it listens to. No state is kept
 * here, so a missed event is made good by the next one.
 */
#include "game/minigames/merge/mushroom/MushroomController.h"

#include "engine/render/Palette.h"
#include "engine/stage/Particles.h"
#include "game/art/ModelView.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"

namespace game {
namespace {

Object* MakeGarden(std::string_view model, Object* house) {
  Object* garden = ModelView::Make(model, house);
  garden->SetLocalPosition(Vec3(0));
  garden->SetLocalRotation(Quat(1, 0, 0, 0));
  return garden;
}

Object* MakeSparks(Object* house) {
  Object* sparks = Object::Create("Sparks", house);
  sparks->SetLocalPosition({0, 1, 0});
  sparks->Add<Particles>(Spray{.shape = Dot::Shape::Star,
                               .young = palette::Grain,
                               .old = palette::White.WithAlpha(0),
                               .rate = 6,
                               .life = {0.8f, 1.6f},
                               .size = {0.6f, 1.1f},
                               .area = {4, 1, 4},
                               .velocity = {0, 0.7f, 0},
                               .scatter = {0.2f, 0.2f, 0.2f},
                               .spin = 0.3f,
                               .glow = 1});
  return sparks;
}

}  // namespace

void MushroomController::Start() {
  // Built before anything else, since InitState uses all three without a test.
  producing_ = MakeGarden("mushroom_sprouts", object);
  complete_ = MakeGarden("mushroom_harvest", object);
  effect_ = MakeSparks(object);
  Listen<MushroomBorn>([this] { InitState(); });
  Listen<MushroomGrowth>([this] { InitState(); });
  Listen<MushroomHarvested>([this] { InitState(); });
  Listen<MushroomsLoaded>([this] { InitState(); });
  // Events that came before this view was there are lost to it, so the present state is read once
  // by hand.
  InitState();
}

void MushroomController::InitState() {
  const auto& rules = Run::Get<GameLogicController>();
  producing_->SetActive(rules.HasBed() && rules.IsGrowing());
  complete_->SetActive(rules.HasBed() && !rules.IsGrowing());
  effect_->SetActive(rules.IsHaveMaturity());
}

}  // namespace game
