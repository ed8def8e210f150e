/*
 * Builds a small scene apart from the rest, with its own camera whose view goes into a picture of
 * the result window. Show sets up camera, ground and animals, and PlayShowAni lets one after the
 * other pop up and then jump, or hang its head, without end. The scene isn't a child of the
 * picture, so Update watches the picture and removes the scene when it is gone or inactive.
 */
#include "game/minigames/tilematch/board/ResultAnimals.h"

#include "engine/animation/Tween.h"
#include "engine/stage/Camera.h"
#include "engine/stage/SceneImage.h"
#include "engine/ui/Image.h"
#include "game/art/ModelView.h"
#include "game/minigames/tilematch/board/AnimalModelView.h"

namespace game::AnimalMatch {

namespace {

constexpr int kLayer = 10;
constexpr Vec3 kBeyondTheSea(300, 0, 300);  // where no other camera looks

// And shakes it slowly, one side after the other.
void HangHead(Object* animal, float side) {
  constexpr float kBow = -22, kShake = 14;
  // The first turn goes from the middle to one side. Only then can the endless one swing evenly
  // between both.
  Tween::Rotate(animal, FromEuler({kBow, side * kShake, 0}), 0.6f,
                {.ease = Ease::OutSine, .onComplete = [animal = Ref<Object>(animal), side] {
                   if (animal)
                     Tween::Rotate(animal, FromEuler({kBow, -side * kShake, 0}), 1.1f,
                                   {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
                 }});
}

}  // namespace

float ResultAnimals::Show(Image& picture, bool isVictory, const std::vector<std::string>& models) {
  Object* scene = Object::Create("ResultAnimals");
  scene->layer = kLayer;
  scene->SetLocalPosition(kBeyondTheSea);
  scene->Add<ResultAnimals>()->owner = picture.object;

  // As for a photograph: those behind stand on a step, and look through the gaps.
  constexpr float kApart = 1.35f;
  const int count = int(models.size()), rows = count > kRow ? 2 : 1;
  // Neighbours in the list stand in different rows, so half the distance still leaves 1.35 between
  // two in the same row.
  const float apart = kApart / float(rows), width = apart * float(count);
  const Vec3 step(0, 0.5f, 1.1f);

  Object* eye = Object::Create("Camera", scene);
  // The camera draws back only when the animals are wider than one full row; up to two full rows
  // it stays 10 away.
  const float away = 10 * std::max(1.f, width / (kApart * kRow));
  // 0.25 is about the slope of 14 degrees, so the middle of the view stays near a height of 0.7
  // over the front row, however far away the camera is.
  eye->SetLocalPosition({0, 0.7f + 0.25f * away, -away});
  eye->SetLocalRotation(FromEuler({14, 0, 0}));  // one sees the ground that they stand on
  auto* camera = eye->Add<Camera>();
  camera->SetEnabled(false);
  camera->fieldOfView = 20;
  camera->farthest = 1.8f * away;  // shadows are the finer, the less there may be to see
  camera->layers = 1u << kLayer;
  camera->background = Color{0, 0, 0, 0};
  camera->light = LightOfAnimals();
  picture.object->GetOrAdd<SceneImage>()->camera = camera;

  for (int row = 0; row < rows; ++row) {
    Object* ground = AddShape("turntable", scene, {.castsShadow = false});
    ground->SetLocalPosition(Vec3(0, -0.15f, 0.15f) + step * float(row));
    ground->SetLocalScale({0.68f * width, 0.75f, 1.6f});
  }

  float seconds = 0;
  for (int i = 0; i < count; ++i) {
    Object* place = Object::Create("Place", scene);
    // Centred round 0: five in one row begin at -2.7. Every other column stands 0.3 further back.
    place->SetLocalPosition(Vec3((float(i) - float(count - 1) / 2) * apart, 0, i / rows % 2 ? 0.3f : 0.f) +
                            step * float(i % rows));
    Object* animal = ModelView::Make(models[size_t(i)], place);
    const Vec3 size = animal->Get<ModelView>()->Size().max;
    // Brings the animals to a height of 1.15. One lower than 0.5 counts as 0.5, which limits how
    // much it is enlarged: a height of 0.2 becomes 0.46.
    place->SetLocalScale(1.15f / std::max(size.y, 0.5f));
    // Turned inside its place, because HangHead sets the rotation of the place and would undo a
    // turn made there.
    animal->SetLocalRotation(FromEuler({0, 180, 0}));
    seconds = PlayShowAni(place, i, isVictory);
  }
  // When the last animal begins to pop up, not when it is done: 0.8 for five, and 0 for none.
  return seconds;
}

float ResultAnimals::PlayShowAni(Object* animal, int index, bool isVictory) {
  constexpr float kOpens = 0.4f;  // the window
  const float size = animal->LocalScale().x, wait = kOpens + float(index) * 0.1f;
  const Vec3 place = animal->LocalPosition();
  Tween::Chain(
      animal,
      {Tween::Pause(wait), Tween::Scale(animal, size * 1.25f, 0.033f), Tween::Scale(animal, size, 0.166f),
       Tween::Scale(animal, size * 1.15f, 0.166f), Tween::Scale(animal, size, 0.166f)},
      {.onComplete = [animal = Ref<Object>(animal), place, isVictory, index] {
        // The scene may have been removed while the animal was still waiting.
        if (!animal) return;
        if (isVictory)
          Tween::Jump(animal, place, 0.45f, 1, 0.55f + 0.05f * float(index % 3), {.loops = Tween::kForever});
        else
          HangHead(animal, index % 2 ? 1.f : -1.f);
      }});
  return wait;
}

void ResultAnimals::Update() {
  if (!owner || !owner->Active()) object->Destroy();
}

}  // namespace game::AnimalMatch
