#include "game/minigames/tilematch/board/MatchGlade.h"

#include "game/minigames/hub/GladePlants.h"
#include "game/minigames/tilematch/board/AnimalModelView.h"
#include "game/minigames/tilematch/board/BoardViewController.h"

namespace game::AnimalMatch {

namespace {

constexpr float kMiddle = BoardViewController::kMiddle, kFront = 51.5f, kHalfWidth = 13.5f;
constexpr float kHouse = 1.1f, kHouseDepth = 2.9f * kHouse;
constexpr Rect kLand{kMiddle - 70, 20, 140, 120};

}  // namespace

void MatchGlade::Plant(int level, float backEdge) {
  dice_ = Dice(fmt::format("glade {}", level));
  PaintGround(backEdge);
  Forget(PlantWoods(backEdge, Life()));
}

// The board and the ground were enough for one frame.
Task<> MatchGlade::PlantWoods(float backEdge, std::stop_token stop) {
  co_await NextFrame(stop);
  if (woods_) woods_->DestroyNow();
  woods_ = Object::Create("Woods", object);

  // Whoever is taken runs home. The house leans back into the ground, or its roof would hide the door.
  const Quat back = FromEuler({32, 0, 0});
  Object* house = AddShape("open_barn", woods_);
  house->SetLocalPosition(AnimalModelView::kDoor + Vec3(0, 0, 0.6f) + back * Vec3(0, 0, kHouseDepth / 2));
  house->SetLocalRotation(back);
  house->SetLocalScale(kHouse);

  // From the worn ground outwards: what is low comes first, and hides nobody.
  for (float z = kFront - 3; z < backEdge + 16; z += 2.7f)
    for (const float side : {-1.f, 1.f}) {
      for (const float out : {1.6f, 4.6f, 7.6f})
        if (dice_.Chance(2 / 3.f))
          PlantOne(dice_.Pick(GladePlants::kLow),
                   {kMiddle + side * (kHalfWidth + out + dice_.Around(1)), z + dice_.Around(1)});
      for (const float out : {11.f, 16.f, 21.f, 26.f, 31.f})
        if (dice_.Chance(0.5f))
          PlantOne(dice_.Pick(GladePlants::kTall),
                   {kMiddle + side * (kHalfWidth + out + dice_.Around(1.5f)), z});
    }
  for (float x = -kHalfWidth; x < kHalfWidth; x += 2.4f)
    for (const float z : {kFront - dice_.Between(2, 2.8f), backEdge + dice_.Between(3, 6)})
      PlantOne(dice_.Pick(GladePlants::kLow), {kMiddle + x + dice_.Around(1), z});
}

void MatchGlade::PaintGround(float backEdge) {
  if (!ground_) {
    GameGround& ground = ground_.emplace(kLand);
    ground->layers = 1u << object->layer;
    // The sun stands so high here that grass as light as at home would glare.
    constexpr Color kCalm{0.86f, 0.84f, 0.88f};
    ground->SetGrass(palette::Grass * kCalm, palette::SunnyGrass * kCalm);
    ground.Show();
  }
  GameGround& ground = *ground_;
  ground->Clear(Terrain::Path, kLand);
  ground->Paint(Terrain::Path,
                Terrain::Box({kMiddle - kHalfWidth, kFront, 2 * kHalfWidth, backEdge + 1 - kFront}, 5));
  // An eighth place, which can be bought, the way home, and all that the house stands on: it hides the
  // corner.
  constexpr Vec3 kDoor = AnimalModelView::kDoor;
  ground->Paint(Terrain::Path,
                Terrain::Box({kMiddle, kFront, kDoor.x + 3.2f - kMiddle, kDoor.z + kHouseDepth - kFront}, 4));
}

void MatchGlade::PlantOne(std::string_view model, Vec2 place) {
  constexpr float kRoom = 1.8f;  // of the widest
  if ((*ground_)->Depth(Terrain::Path, place) > -kRoom) return;
  Object* plant = AddShape(model, woods_);
  plant->SetLocalPosition({place.x, 0, place.y});
  plant->SetLocalRotation(FromEuler({0, dice_.Between(0, 360), 0}));
  plant->SetLocalScale(dice_.Between(1.5f, 2));
}

}  // namespace game::AnimalMatch
