/*
 * Sprays particles at buildings, plots and figures, and hangs a bobbing mark over an idle
 * building. Passing bursts go through Once and remove themselves; lasting sprays go through Add
 * and are handed to the caller, who has to end them. Both are children of the object they belong
 * to and so move with it. The marks share one Bob, which the first of them to ask in a frame
 * brings up to date for the others.
 */
#include "game/scene/world/Effects.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "engine/stage/Accent.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelView.h"
#include "game/scene/bubbles/Bubble.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

// Starts in the middle of its parent and has no end of its own. Callers that want it elsewhere
// move it afterwards.
Particles* Add(std::string_view name, Object& at, const Spray& spray) {
  Object* object = Object::Create(name, &at);
  object->SetLocalPosition(Vec3(0));
  return object->Add<Particles>(spray);
}

// With a delay the particles are added at rest and played by a timer. The object goes after the
// delay, the longest life and half a second: dust that lives up to 0.9 is gone after 1.4. That
// half second also has to cover the emission. Seeds are emitted for 0.16 and live up to 0.38, so
// the last ends at 0.54, well before 0.88.
Object* Once(std::string_view name, Object& at, const Spray& spray, float after = 0) {
  Object* object = Object::Create(name, &at);
  object->SetLocalPosition(Vec3(0));
  auto* particles = object->Add<Particles>(spray, after == 0);
  if (after > 0) particles->Invoke(after, [particles] { particles->Play(); });
  particles->Invoke(after + spray.life.y + 0.5f, [object] { object->Destroy(); });
  return object;
}

// What all bobbing marks share in a frame: how high they are, where the camera looks, and whether they are
// away with all signs while the island is edited, visited or walked on.
struct Bob {
  // No frame has this time, so the first call to Now fills in the rest.
  double time = -1;
  bool isShown = true;
  float height = 0;
  Vec3 eye{0}, ahead{0};
  Quat facing{1, 0, 0, 0};
  float slope = 0;  // of the cone that holds all it sees; 0 for no camera

  static const Bob& Now() {
    Bob& bob = Run::Get<Bob>();
    const double now = Run::Get<Clock>().UnscaledTime();
    // Unscaled time tells the frames apart, and the other clock drives the height. Thus the camera
    // is followed even while game time stands still, and the marks just stop bobbing.
    if (std::exchange(bob.time, now) != now) bob.Take(Run::Get<Clock>().Time());
    return bob;
  }

  void Take(double now) {
    constexpr float kHeight = 0.4f, kSeconds = 0.8f;
    constexpr float kWidest = 2.5f;  // from a window's middle to its corner, in halves of its height
    isShown = GameManager::BubbleModule().AreOwnBubblesShown();
    // Runs from 0 to 0.4 and back in 1.6 seconds: 0 at the start, 0.2 after 0.4 seconds, 0.4 after
    // 0.8. It never falls below 0, so the place given to Bobbing is really its lowest. The cosine
    // is taken in double, which keeps the movement smooth after hours of play.
    height = kHeight / 2 * float(1 - std::cos(now * glm::pi<double>() / kSeconds));
    const Camera* camera = Run::Get<Stage>().MainCamera();
    // Half the height of the view at distance 1, widened to reach the corners. With a field of 60
    // degrees that is 0.577 times 2.5, about 1.44. The factor suffices for windows up to some 2.29
    // times as wide as high.
    slope = camera ? std::tan(glm::radians(camera->fieldOfView) / 2) * kWidest : 0;
    // The slope of 0 already makes IsInSight false, so the old eye and direction may stay.
    if (!camera) return;
    eye = camera->object->Position();
    facing = camera->object->Rotation();
    ahead = facing * Vec3(0, 0, 1);
  }

  // Tests a cone instead of the exact view. Squared distance less squared depth is the squared
  // distance from the line of sight, which saves a root. At slope 1.44 and depth 10 the reach is
  // 16.4: a place 15 aside is seen, one 17 aside is not. The depth must be tested for itself,
  // since squaring would let places far behind the camera pass.
  bool IsInSight(Vec3 place) const {
    constexpr float kMargin = 2;  // units
    const Vec3 away = place - eye;
    const float depth = glm::dot(away, ahead), reach = depth * slope + kMargin;
    return slope > 0 && depth > 0 && glm::dot(away, away) - depth * depth < reach * reach;
  }
};

// Goes up and down and can be read from everywhere, but rests where the camera doesn't look: a large island
// has hundreds of them.
class Bobbing : public Component {
 public:
  explicit Bobbing(Vec3 lowest) : lowest_(lowest) {}
  void Update() override {
    const Bob& bob = Bob::Now();
    const bool isInSight = bob.IsInSight(object->Position());
    // Signs are looked for only if the mark is in sight, which spares the search for all the
    // others.
    const bool isShown = bob.isShown && !(isInSight && HasSign());
    // The model is told only when something changes. This stands before the return below, so that
    // marks out of sight are hidden and shown along with the rest.
    if (std::exchange(isShown_, isShown) != isShown) object->Get<ModelView>()->SetVisible(isShown);
    if (!isInSight) return;
    object->SetLocalPosition(lowest_ + Vec3(0, bob.height, 0));
    // Set in the world and not relative to the building, so the mark faces the camera however the
    // building is turned.
    object->SetRotation(bob.facing);
  }

 private:
  // One over the same building says more, and would hide half of it.
  bool HasSign() const {
    // The mark has to be a direct child of the building, as the bubbles are looked up on its
    // parent. A building without an anchor has no signs.
    const auto* signs = object->Parent()->GetExact<BubbleAnchor>();
    return signs && std::ranges::any_of(signs->Bubbles(), &BubblePrefabBase::IsSeen);
  }

  Vec3 lowest_;
  bool isShown_ = true;
};

}  // namespace

// All stars start at once, as the rate is 0 and the burst 40. The area grows with the size of the
// building, the number does not.
void Effects::BuildingFinish(Object& building, float cells) {
  Once("BuildingFinish", building,
       {.shape = Dot::Shape::Star,
        .young = Color::Hex(0xFFE27A),
        .old = Color::Hex(0xFFFFFF, 0),
        .rate = 0,
        .burst = 40,
        .life = {0.7f, 1.4f},
        .size = {0.25f, 0.5f},
        .area = {cells * 2, 1, cells * 2},
        .velocity = {0, 4, 0},
        .scatter = {2, 2, 2},
        .pull = {0, -3, 0},
        .spin = 0.5f,
        .glow = 0.6f});
}

// Here the number grows too: 12 puffs and 6 for each cell, so 24 for 2 cells. A fraction is cut
// off, 1.5 cells giving 21.
void Effects::Dust(Object& building, float cells) {
  Once("Dust", building,
       {.shape = Dot::Shape::Puff,
        .young = Color::Hex(0xE9DCC4),
        .old = Color::Hex(0xF6EFE2, 0),
        .rate = 0,
        .burst = 12 + int(6 * cells),
        .life = {0.5f, 0.9f},
        .size = {0.5f, 0.9f},
        .growth = 1.8f,
        .area = {cells * 2, 0.2f, cells * 2},
        .velocity = {0, 0.6f, 0},
        .scatter = {3, 0.4f, 3},
        .drag = 2,
        .spin = 0.4f});
}

void Effects::Planting(Object& plot) {
  Once("Seeds", plot,
       {.shape = Dot::Shape::Puff,
        .young = Color::Hex(0xFFDC7A),
        .old = Color::Hex(0xEBAF38),
        .rate = 70,
        .burst = 8,
        .seconds = 0.16f,
        .life = {0.28f, 0.38f},
        .size = {0.22f, 0.32f},
        .area = {1.7f, 0.6f, 1.7f},
        .velocity = {0, -3, 0},
        .pull = {0, -20, 0},
        .glow = 0.5f})
      ->SetLocalPosition({0, 2.4f, 0});
  // The delay lets the seeds come down first. The strong pull brings the soil back quickly.
  Once("Planting", plot,
       {.shape = Dot::Shape::Puff,
        .young = Color::Hex(0x8A5A3C),
        .old = Color::Hex(0x8A5A3C, 0),
        .rate = 0,
        .burst = 18,
        .life = {0.35f, 0.65f},
        .size = {0.16f, 0.32f},
        .area = {1.6f, 0, 1.6f},
        .velocity = {0, 3.6f, 0},
        .scatter = {1.8f, 1.2f, 1.8f},
        .pull = {0, -13, 0}},
       kSeedsFall);
  // The first green glistens.
  Once("Dew", plot,
       {.shape = Dot::Shape::Star,
        .young = Color::Hex(0xF4FFD0),
        .old = Color::Hex(0xFFFFFF, 0),
        .rate = 0,
        .burst = 6,
        .life = {0.4f, 0.8f},
        .size = {0.3f, 0.5f},
        .area = {1.6f, 0.3f, 1.6f},
        .velocity = {0, 1, 0},
        .spin = 0.4f,
        .glow = 1},
       2 * kSeedsFall)
      ->SetLocalPosition({0, 0.6f, 0});
}

void Effects::Harvest(Object& plot) {
  Once("Harvest", plot,
       {.shape = Dot::Shape::Leaf,
        .young = Color::Hex(0xF2CB62),
        .old = Color::Hex(0xE3B65A, 0),
        .rate = 0,
        .burst = 26,
        .life = {0.6f, 1.1f},
        .size = {0.16f, 0.36f},
        .area = {1.4f, 0.6f, 1.4f},
        .velocity = {0, 4.5f, 0},
        .scatter = {2.4f, 1.6f, 2.4f},
        .pull = {0, -8, 0},
        .drag = 0.8f,
        .spin = 1.6f});
}

void Effects::Glisten(Object& find) {
  Once("Glisten", find,
       {.shape = Dot::Shape::Star,
        .young = Color::Hex(0xFFF1A8),
        .old = Color::Hex(0xFFFFFF, 0),
        .rate = 0,
        .burst = 12,
        .life = {0.5f, 1},
        .size = {0.2f, 0.36f},
        .area = {1.4f, 1.2f, 1.4f},
        .velocity = {0, 1.4f, 0},
        .spin = 0.4f,
        .glow = 0.8f});
}

// The count is shared among four colours and rounded down: 50 gives 12 of each, 48 in all, and
// fewer than 4 gives none.
void Effects::Confetti(Object& parent, Vec3 place, int count, Vec3 area) {
  for (const Color color : {palette::Gold, palette::Coral, palette::Choose, palette::Lilac}) {
    const Spray paper{.shape = Dot::Shape::Leaf,
                      .young = color,
                      .old = color,  // pale paper wouldn't be seen on sand
                      .rate = 0,
                      .burst = count / 4,
                      .seconds = 0.1f,
                      .life = {0.7f, 1.4f},
                      .size = {0.9f, 1.4f},
                      .growth = 0.3f,
                      .area = area,
                      .velocity = {0, 9, 0},
                      .scatter = {7, 4, 5},
                      .pull = {0, -14, 0},
                      .spin = 1.5f};
    // Once puts the object in the middle of its parent, so the place in the world is set
    // afterwards, in the same call.
    Once("Confetti", parent, paper)->SetPosition(place);
  }
}

Particles* Effects::Sparks(Object& wheel) {
  Particles* sparks = Add("Sparks", wheel,
                          {.shape = Dot::Shape::Star,
                           .young = palette::Gold,
                           .old = palette::White.WithAlpha(0),
                           .rate = 0,
                           .burst = 40,
                           .seconds = 0.3f,
                           .life = {0.5f, 1.2f},
                           .size = {0.1f, 0.22f},
                           .velocity = {0, 1.2f, -0.6f},
                           .scatter = {2, 1.4f, 0.5f},
                           .pull = {0, -3, 0},
                           .spin = 1,
                           .glow = 1});
  // Handed over at rest: the caller plays it when it is wanted, and can do so again, as nothing
  // here destroys it.
  sparks->Stop();
  return sparks;
}

Particles* Effects::Splash(Object& water) {
  Particles* drops = Add("Splash", water,
                         {.young = Color::Hex(0xFFFFFF, 0.9f),
                          .old = Color::Hex(0xD6F6F5, 0),
                          .rate = 0,
                          .life = {0.35f, 0.7f},
                          .size = {0.12f, 0.3f},
                          .area = {0.4f, 0, 0.4f},
                          .velocity = {0, 3.2f, 0},
                          .scatter = {1.4f, 1, 1.4f},
                          .pull = {0, -9, 0}});
  // Stopped for the same reason as the sparks; the caller decides when it splashes.
  drops->Stop();
  return drops;
}

// The rate follows the ground covered, so that large and small areas look equally dense: 30 by 30
// gives 10 puffs a second, and with lives of 4 to 6 seconds about 50 at a time. The mist is 2
// shorter than the area in x and z, so both sides have to be longer than 2.
Object* Effects::AreaSmoke(Object& area, Vec3 size) {
  Object* mist = Add("AreaSmoke", area,
                     {.young = Color::Hex(0xF3ECFA, 0.3f),
                      .old = Color::Hex(0xF3ECFA, 0),
                      .rate = size.x * size.z / 90,
                      .life = {4, 6},
                      .size = {1.4f, 2.2f},
                      .growth = 1.8f,
                      .area = {size.x - 2, 0.4f, size.z - 2},
                      .velocity = {0.1f, 0.08f, 0}})
                     ->object;
  mist->SetLocalPosition({0, 1, 0});
  return mist;
}

// Three puffs a second that live 3 to 4.5 seconds make about 11 at a time. It smokes until the
// caller removes the object.
Object* Effects::BuildingSmoke(Object& parent) {
  return Add("BuildingSmoke", parent,
             {.young = Color::Hex(0x5A4A60, 0.6f),
              .old = Color::Hex(0x8E8794, 0),
              .rate = 3,
              .life = {3, 4.5f},
              .size = {0.8f, 1.3f},
              .growth = 2,
              .area = {4, 3, 3},
              .velocity = {0.15f, 1.3f, 0},
              .scatter = {0.2f, 0.2f, 0.2f}})
      ->object;
}

Object* Effects::Scuffle(Object& place) {
  Object* dust = Add("Scuffle", place,
                     {.shape = Dot::Shape::Puff,
                      .young = Color::Hex(0xE9DCC4),
                      .old = Color::Hex(0xF6EFE2, 0),
                      .rate = 34,
                      .life = {0.4f, 0.8f},
                      .size = {0.5f, 0.9f},
                      .growth = 1.7f,
                      .area = {1, 0.7f, 1},
                      .velocity = {0, 0.5f, 0},
                      .scatter = {1.4f, 0.6f, 1.4f},
                      .spin = 0.5f})
                     ->object;
  dust->SetLocalPosition({0, 0.5f, 0});
  // The stars hang on the dust and not on the place, so they share its height, and the caller
  // moves or removes both with the one object returned.
  Add("Stars", *dust,
      {.shape = Dot::Shape::Star,
       .young = Color::Hex(0xFFD34F),
       .old = Color::Hex(0xFFD34F, 0),
       .rate = 7,
       .life = {0.4f, 0.7f},
       .size = {0.25f, 0.4f},
       .velocity = {0, 2, 0},
       .scatter = {2.4f, 1, 2.4f},
       .spin = 1,
       .glow = 0.5f});
  return dust;
}

Object* Effects::Tears(Object& figure) {
  Object* tears = Add("Tears", figure,
                      {.shape = Dot::Shape::Drop,
                       .young = Color::Hex(0x7FD3F2),
                       .old = Color::Hex(0xD9F4FF, 0),
                       .rate = 12,
                       .life = {0.5f, 0.7f},
                       .size = {0.1f, 0.16f},
                       .area = {0.25f, 0, 0},
                       .velocity = {0, 1.4f, 0.6f},
                       .scatter = {1, 0.3f, 0.3f},
                       .pull = {0, -6, 0},
                       .glow = 0.3f})
                      ->object;
  // Given in the figure's own space, so the tears turn along with it.
  tears->SetLocalPosition({0, 0.4f, -0.2f});
  return tears;
}

// Unlike Splash this runs from the start and goes on by itself, about 8 drops a second.
Object* Effects::Splashes(Object& pool) {
  return Add("Splashes", pool,
             {.young = Color::Hex(0xEFFFFC),
              .old = Color::Hex(0x7BE6D9, 0),
              .rate = 8,
              .life = {0.4f, 0.7f},
              .size = {0.1f, 0.2f},
              .area = {3, 0, 3},
              .velocity = {0, 2.2f, 0},
              .scatter = {0.5f, 0.5f, 0.5f},
              .pull = {0, -7, 0}})
      ->object;
}

// At 1.5 a second and about 1.1 seconds of life, fewer than two glints show at a time, which keeps
// a field of many plots cheap.
Object* Effects::Ripe(Object& plot) {
  return Add("Ripe", plot,
             {.shape = Dot::Shape::Star,
              .young = Color::Hex(0xFFF1A8),
              .old = Color::Hex(0xFFF1A8, 0),
              .rate = 1.5f,
              .life = {0.8f, 1.4f},
              .size = {0.16f, 0.28f},
              .area = {1.5f, 1.4f, 1.5f},
              .velocity = {0, 0.4f, 0},
              .spin = 0.3f,
              .glow = 0.8f})
      ->object;
}

Object* Effects::IdleMark(Object& building) {
  const auto* view = building.Get<ModelView>();
  Object* mark = Object::Create("IdleMark", &building);
  // A model 3 high gets its mark at 3.6. Without a model there is nothing to measure, and it hangs
  // at 2.
  const Vec3 top(0, view ? view->Size().max.y + 0.6f : 2, 0);
  // Needed although Bobbing sets the place too: that happens only in sight, and whether it is in
  // sight is judged by this position.
  mark->SetLocalPosition(top);
  mark->Add<ModelView>()->Show("idle_mark");
  // Takes the same place as its lowest point. The mark needs its ModelView for it, because Bobbing
  // switches that on and off.
  mark->Add<Bobbing>(top);
  return mark;
}

}  // namespace game
