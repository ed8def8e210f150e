/*
 * Builds a still view of a clearing from ground, woods, the things in the middle and whatever was
 * planted, and sets a slanted eye without perspective over it. Plant keeps the list and asks for a
 * new drawing only if the visible part of it has changed; Arrange then fills the world. Arrange
 * must set the world and the dice first, because PlantWoods and Put work on both. The dice start
 * anew from the same text, so a redrawn glade has the same woods.
 */
#include "game/art/land/GladePicture.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Run.h"
#include "engine/render/Terrain.h"
#include "engine/ui/View.h"
#include "game/art/HalfBuilt.h"
#include "game/art/ModelLibrary.h"
#include "game/art/land/HomeLand.h"

namespace game {

WIDGET(GladePicture)

namespace {

constexpr float kPitch = 55;          // of the eye, in degrees, as over the animal tiles
constexpr float kPixelsPerUnit = 46;  // of the canvas
constexpr float kToScale = 3;         // logs are built small
constexpr Rect kLand{-40, -30, 80, 60};

// The place on the ground that is seen at a point of the canvas, from its middle.
Vec2 Ground(Vec2 point) { return point / kPixelsPerUnit / Vec2(1, std::sin(glm::radians(kPitch))); }

// Canvas y becomes depth, stretched because the slanted eye shortens it: the point (46, 46) stands
// at x 1 and z 1.22. The model is scaled first, then turned, then moved, so its size doesn't shift
// its place.
Mat4 Stand(Vec2 place, float turn, float size) {
  const Vec2 ground = Ground(place);
  Mat4 transform = glm::translate(Mat4(1), Vec3(ground.x, 0, ground.y));
  transform = glm::rotate(transform, glm::radians(turn), {0, 1, 0});
  return glm::scale(transform, Vec3(size));
}

}  // namespace

void GladePicture::Plant(std::vector<Planted> planted) {
  constexpr float kReach = 260;  // with its shadow
  const Vec2 size = GetBox().Size() / zoom, corner = Middle() - size / 2.f;
  const Rect sight = Around({corner.x, corner.y, size.x, size.y}, kReach);
  // What is out of sight goes before the comparison, so that a change there doesn't cause a new
  // drawing.
  std::erase_if(planted, [&](const Planted& thing) { return !sight.Contains(thing.place); });
  if (planted == planted_) return;
  // The model names are only views, so their text must outlive this list: Arrange reads them again
  // at a later drawing.
  planted_ = std::move(planted);
  DrawAnew();
}

Shot GladePicture::Arrange(RenderWorld& world) {
  world_ = &world;
  dice_ = Dice("glade with " + things);
  world.terrain = MakeGround(kLand, 1);
  world.terrain->Paint(Terrain::Land, Terrain::Box(Around(kLand, 40), 1));
  if (things == "logs") {
    constexpr float kRows[] = {104, -136, -376};  // where mushrooms stand, see MushRoomMainGameDialog.view
    PlantWoods({-840, -470, 1680, 800});
    for (int row = 0; row < 3; ++row) {
      Put("mushroom_log", {row % 2 ? 8 : -8, kRows[row]}, 0, kToScale, row);
      for (float x = -720; x < 720; x += dice_.Between(90, 260))
        Put(dice_.Chance(0.7f) ? "grass" : "flowers", {x, kRows[row] - 30}, dice_.Between(0, 360), 0.8f);
    }
  } else {
    PlantWoods({-960, -620, 1920, 1090});
  }
  for (const Planted& thing : planted_) {
    if (thing.part >= 1) {
      Put(thing.model, thing.place, thing.turn, thing.size);
      continue;
    }
    // An unfinished thing is drawn whole but faint, with its present pieces over it. With a part
    // of 0 only the faint one is there.
    const Mat4 stand = Stand(thing.place, thing.turn, thing.size);
    Run::Get<ModelLibrary>()
        .Get(thing.model)
        .AddTo(world, stand, {.tint = {1, 1, 1, 0.4f}, .wash = {1, 1, 1, 0.6f}, .castsShadow = false});
    if (thing.part > 0) world.Add(HalfBuilt(thing.model, thing.part), stand);
  }

  Shot shot{.ambience = Ambience::Noon(), .middle = 60};
  shot.ambience.hazeDensity = 0;
  shot.eye.orthographic = true;
  shot.eye.halfHeight = GetBox().Size().y / 2 / kPixelsPerUnit / zoom;
  // The view shortens depth by just what Ground stretched it, so canvas lengths divided by 46
  // serve unchanged in the plane of the eye.
  shot.eye.rotation = FromEuler({kPitch, 0, 0});
  shot.eye.position =
      shot.eye.rotation * Vec3(Middle() / kPixelsPerUnit, 0) - shot.eye.Forward() * shot.middle;
  return shot;
}

void GladePicture::PlantWoods(const Rect& clearing) {
  constexpr std::string_view large[] = {"tree", "birch", "tree", "blossom_tree", "pine"},
                             small[] = {"flowers",      "bush",          "pink_flowers", "grass",
                                        "pink_flowers", "lilac_flowers", "grass",        "flower_bush",
                                        "rock",         "grass",         "pebbles"};
  constexpr float kStep = 105;
  // From the back, where whole trees may stand. Those in front would hide what lies in the glade.
  for (float y = 900; y > -700; y -= kStep)
    for (float x = -1500; x < 1500; x += kStep) {
      const Vec2 place = Vec2(x, y) + Vec2(dice_.Around(40), dice_.Around(40));
      // How far the place lies outside the clearing on each axis, negative within. For a clearing
      // from -840 to 840, x 900 gives 60 and gets small plants, while x 1000 gives 160 and may get
      // a tree.
      const Vec2 beyond = glm::max(Vec2(clearing.x, clearing.y) - place,
                                   place - Vec2(clearing.x, clearing.y) - clearing.Size());
      const float out = std::max(beyond.x, beyond.y);
      const bool isFar = (beyond.y > 25 && y > 0) || beyond.x > 130;
      if (out < 20 || !dice_.Chance(isFar ? 0.42f : 0.6f)) continue;
      Put(isFar ? dice_.Pick(large) : dice_.Pick(small), place, dice_.Between(0, 360),
          dice_.Between(1.3f, 1.7f), dice_.Below(3));
    }
}

void GladePicture::Put(std::string_view model, Vec2 place, float turn, float size, int variant) {
  Run::Get<ModelLibrary>().Get(model, variant).AddTo(*world_, Stand(place, turn, size));
}

}  // namespace game
