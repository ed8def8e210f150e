/*
 * Makes the particle effects of people and machines from a few shared recipes. Stars and Drops
 * return settings that the public methods adjust, and Add puts them on a new child object without
 * starting them. Bursts go through Once, which plays and later destroys them; lasting effects are
 * returned to the caller, who turns them on and off with Switch. Heart alone is a model moved by
 * tweens.
 */
#include "game/npc/fsm/NpcEffects.h"

#include "engine/animation/Tween.h"
#include "engine/render/Palette.h"
#include "game/art/ModelView.h"
#include "game/scene/InitGameModule.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

using enum Dot::Shape;

Particles* Add(std::string_view name, Object* parent, Vec3 place, const Spray& spray) {
  Object* object = Object::Create(name, parent);
  object->SetLocalPosition(place);
  return object->Add<Particles>(spray, false);
}

void Once(Particles* particles) {
  particles->Play();
  // Waits for the longest life and half a second more, so no particle is cut off. Stars live for
  // up to 1 second, so their object goes after 1.5.
  particles->Invoke(particles->spray.life.y + 0.5f, [particles] { particles->object->Destroy(); });
}

// With a rate of 0 they come in a single burst of the given number; Trail turns this round.
Spray Stars(int burst, Vec3 area) {
  return {.shape = Star,
          .young = palette::Chosen,
          .old = palette::White.WithAlpha(0),
          .rate = 0,
          .burst = burst,
          .life = {0.6f, 1},
          .size = {0.18f, 0.36f},
          .area = area,
          .velocity = {0, 2.4f, 0},
          .scatter = {1, 0.8f, 1},
          .pull = {0, -2.5f, 0},
          .spin = 0.6f,
          .glow = 0.6f};
}

// Lives vary between 90 and 100 percent of the given seconds: 0.42 for watering gives 0.378 to
// 0.42.
Spray Drops(float rate, float seconds, Vec3 area, Vec3 velocity) {
  return {.shape = Drop,
          .young = palette::Glass,
          .old = palette::Water,
          .rate = rate,
          .life = {seconds * 0.9f, seconds},
          .size = {0.1f, 0.16f},
          .area = area,
          .velocity = velocity,
          .scatter = {0.25f, 0.15f, 0.25f},
          .pull = {0, -7, 0},
          .glow = 0.3f};
}

}  // namespace

void NpcEffects::LevelUp(Object& figure) {
  Once(Add("LevelUp", &figure, {0, 0.6f, 0}, Stars(36, {1, 1, 1})));
}

// Hangs on the common parent and not on a figure, so it doesn't move or vanish with anybody. The
// place is taken as local to that parent.
void NpcEffects::Flash(Vec3 ground) {
  Once(Add("Flash", GameManager::InitGameModule().npcParent, ground, Stars(22, {6, 0.2f, 6})));
}

// Growing, resting and shrinking take 0.4 + 1.3 + 0.3 = 2 seconds, the same as the rise, so the
// heart is gone just as it reaches the top. Change one time and the other has to follow.
void NpcEffects::Heart(Vec3 place) {
  Object* heart = ModelView::Make("heart", GameManager::InitGameModule().npcParent);
  heart->SetPosition(place);
  heart->SetLocalScale(0);
  Tween::MoveInWorld(heart, place + Vec3(0, 1.2f, 0), 2);
  Tween::Chain(heart,
               {Tween::Scale(heart, 0.4f, 0.4f, {.ease = Ease::OutBack}), Tween::Pause(1.3f),
                Tween::Scale(heart, 0, 0.3f)},
               {.onComplete = [heart] { heart->Destroy(); }});
}

Particles* NpcEffects::Watering(Object& figure) {
  return Add("Watering", &figure, {-0.2f, 0.7f, 0.85f}, Drops(36, 0.42f, Vec3(0.05f), {0, 0.2f, 1.1f}));
}

Particles* NpcEffects::Grains(Object& figure) {
  Spray grains = Drops(14, 0.6f, Vec3(0.1f), {0, 1, 1.6f});
  grains.shape = Soft;
  grains.young = grains.old = palette::Grain;
  grains.scatter.x = 0.8f;
  return Add("Grains", &figure, {0, 0.8f, 0.4f}, grains);
}

// Recolours the grains after they are made, which is early enough because they don't play yet.
// Changes to Grains show here too.
Particles* NpcEffects::Fertilizer(Object& figure) {
  Particles* pellets = Grains(figure);
  pellets->object->name = "Fertilizer";
  pellets->spray.young = pellets->spray.old = palette::Leaf;
  return pellets;
}

// At 1.2 puffs a second, each living 2 seconds, two or three are in the air at a time.
Particles* NpcEffects::Dreams(Object& figure) {
  return Add("Dreams", &figure, {0.15f, 1.25f, 0.2f},
             {.shape = Puff,
              .young = palette::White,
              .old = palette::Lilac.WithAlpha(0),
              .rate = 1.2f,
              .life = {2, 2},
              .size = {0.14f, 0.16f},
              .growth = 3,
              .velocity = {0.15f, 0.45f, 0}});
}

Particles* NpcEffects::Rain(Object& above) {
  return Add("Rain", &above, Vec3(0), Drops(60, 0.72f, {1.3f, 0, 1.3f}, {0, -1.5f, 0}));
}

// No burst, but 30 stars a second. With velocity and pull at zero, only the scatter moves them.
Particles* NpcEffects::Trail(Object& flyer) {
  Spray trail = Stars(0, Vec3(0.2f));
  trail.rate = 30;
  trail.velocity = trail.pull = Vec3(0);
  trail.scatter = Vec3(0.3f);
  return Add("Trail", &flyer, Vec3(0), trail);
}

Particles* NpcEffects::Wind(Object& seat) {
  return Add("Wind", &seat, {0, 1, 0},
             {.shape = Leaf,
              .young = palette::Leaf,
              .old = palette::SunnyGrass.WithAlpha(0),
              .rate = 5,
              .life = {1, 1.5f},
              .size = {0.14f, 0.22f},
              .area = {1, 1, 0.4f},
              .velocity = {0, 0.8f, -2},
              .scatter = Vec3(0.5f),
              .spin = 1.5f});
}

// Takes null, for poses without an effect, and acts only on a real change, so repeated calls don't
// restart a running effect.
void NpcEffects::Switch(Particles* particles, bool isOn) {
  if (particles && particles->IsPlaying() != isOn) isOn ? particles->Play() : particles->Stop();
}

}  // namespace game
