#include "game/minigames/tilematch/board/MatchGlade.h"

#include "engine/core/Run.h"
#include "engine/stage/Stage.h"
#include "game/art/land/HomeLand.h"
#include "game/minigames/tilematch/board/AnimalModelView.h"
#include "game/minigames/tilematch/board/BoardViewController.h"

namespace game::AnimalMatch {

namespace {

constexpr float kMiddle = BoardViewController::kMiddle, kFront = 51.5f, kHalfWidth = 13.5f;
constexpr Rect kLand{kMiddle - 70, 20, 140, 120};

}  // namespace

void MatchGlade::Plant(int level, float backEdge) {
  dice_.seed(unsigned(level) + 3);
  PaintGround(backEdge);
  if (woods_) woods_->DestroyNow();
  woods_ = Object::Create("Woods", object);

  const auto between = [this](float low, float high) {
    return low + (high - low) * float(dice_() % 1000) / 1000;
  };
  constexpr std::string_view large[] = {"tree", "birch", "tree", "blossom_tree", "pine"},
                             small[] = {"flowers",       "bush",  "pink_flowers", "grass",
                                        "lilac_flowers", "grass", "flower_bush",  "rock",
                                        "flowers",       "grass", "pebbles"};
  // From the worn ground outwards: what is low comes first, and hides nobody.
  for (float z = kFront - 3; z < backEdge + 16; z += 2.7f)
    for (const float side : {-1.f, 1.f}) {
      for (const float out : {1.6f, 4.6f, 7.6f})
        if (dice_() % 3)
          PlantOne(small[dice_() % std::size(small)],
                   {kMiddle + side * (kHalfWidth + out + between(-1, 1)), z + between(-1, 1)},
                   between(1.5f, 2));
      for (const float out : {11.f, 16.f, 21.f, 26.f, 31.f})
        if (dice_() % 2)
          PlantOne(large[dice_() % std::size(large)],
                   {kMiddle + side * (kHalfWidth + out + between(-1.5f, 1.5f)), z}, between(1.5f, 2));
    }
  for (float x = -kHalfWidth; x < kHalfWidth; x += 3)
    PlantOne(small[dice_() % std::size(small)], {kMiddle + x + between(-1, 1), backEdge + between(3, 6)},
             between(1.5f, 2));
}

void MatchGlade::PaintGround(float backEdge) {
  if (!ground_) {
    ground_ = MakeGround(kLand);
    ground_->layers = 1u << object->layer;
    ground_->Paint(Terrain::Land,
                   Terrain::Box({kLand.x - 40, kLand.y - 40, kLand.width + 80, kLand.height + 80}, 1));
    Run::Get<Stage>().world.terrain = ground_;
  }
  ground_->Clear(Terrain::Path, kLand);
  ground_->Paint(Terrain::Path,
                 Terrain::Box({kMiddle - kHalfWidth, kFront, 2 * kHalfWidth, backEdge + 1 - kFront}, 5));
}

void MatchGlade::PlantOne(std::string_view model, Vec2 place, float size) {
  constexpr Rect kRowMayGrow{kMiddle, 50, 21, 9};
  if (kRowMayGrow.Contains(place)) return;
  Object* plant = AddShape(model, woods_);
  plant->SetLocalPosition({place.x, 0, place.y});
  plant->SetLocalRotation(FromEuler({0, float(dice_() % 360), 0}));
  plant->SetLocalScale(size);
}

void MatchGlade::OnDestroy() {
  // The island may be back already, with its own.
  Stage* stage = Run::Find<Stage>();
  if (stage && ground_ && stage->world.terrain == ground_) stage->world.terrain = nullptr;
}

}  // namespace game::AnimalMatch
