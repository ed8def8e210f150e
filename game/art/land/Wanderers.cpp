/*
 * Leads small groups of animals round an area on closed ways. Awake makes as many as the kind asks
 * for, and Update then works out each place from the clock alone, so no way is stored and nothing
 * adds up from frame to frame. Gulls and fish differ just in the data of their kind.
 */
#include "game/art/land/Wanderers.h"

#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Terrain.h"
#include "engine/stage/Drawable.h"
#include "game/art/ModelLibrary.h"
#include "game/art/ModelView.h"

namespace game {

const Wanderers::Kind Wanderers::kGulls{
    .make = [](Object* parent, int number) { return ModelView::Make("gull", parent, number); },
    .count = 6,
    .roundTrip = 90,
    .circle = 6,
    .height = 7,
    .climb = 1.5f};

const Wanderers::Kind Wanderers::kFish{.make =
                                           [](Object* parent, int number) {
                                             Object* fish = MakeFishShadow(parent, 0.3f);
                                             fish->SetLocalScale(0.45f + 0.05f * float(number));
                                             return fish;
                                           },
                                       .count = 4,
                                       .roundTrip = 150,
                                       .circle = 0.7f,
                                       .height = Terrain::kSeaLevel,
                                       .climb = 0};

Object* Wanderers::MakeFishShadow(Object* parent, float darkness) {
  Object* fish = Object::Create("FishShadow", parent);
  Object::Create("Body", fish)
      ->Add<Drawable>(Run::Get<ModelLibrary>().Get("fish_shape").parts[0].mesh,
                      Look{.tint = {1, 1, 1, darkness}, .castsShadow = false});
  fish->Add<Animator>()->clips = "Swimmer";
  return fish;
}

void Wanderers::Awake() {
  for (int i = 0; i < kind_.count; i++) animals_.emplace_back(kind_.make(object, i));
}

void Wanderers::Update() {
  const double time = Run::Get<Clock>().Time();
  // Gull 0 takes 90 seconds for a round and gull 5 takes 126, each starting 0.37 of a round after
  // the one before. The small circles come to 7, 8 or 9 a round, whole numbers, so the way closes
  // without a jump.
  for (int i = 0; i < kind_.count; i++) {
    // Each has its own way and pace, and small circles in the large one.
    const float way = float(std::fmod(time / (kind_.roundTrip * (1 + i * 0.08)) + i * 0.37, 1)) * 6.2832f,
                small = way * (7 + float(i % 3));
    const Vec2 out = area_.Size() / 2.f;
    const Vec3 place(area_.Center().x + std::cos(way) * out.x + std::cos(small) * kind_.circle,
                     kind_.height + kind_.climb * (float(i) * 0.4f + std::sin(small * 0.5f)),
                     area_.Center().y + std::sin(way) * out.y + std::sin(small) * kind_.circle);
    Object& animal = *animals_[size_t(i)];
    // Has to be read before the new place is set, as the step between the two gives the heading.
    // When the clock stands still there is no step, and the animal keeps the heading it had.
    const Vec3 on = place - animal.Position();
    animal.SetPosition(place);
    if (glm::length(on) > 0.001f) animal.SetRotation(glm::angleAxis(std::atan2(on.x, on.z), Vec3(0, 1, 0)));
  }
}

}  // namespace game
