/*
 * Tests ray casts, touch queries and trigger messages. Put makes an object with one collider, and
 * Step must run after objects were made or moved, before the physics is asked about them. The
 * largest test compares the answers with a plain search over every collider; the others use small
 * scenes whose distances can be worked out by hand.
 */
#include "engine/physics/Physics.h"

#include <random>

#include "engine/core/Run.h"
#include "engine/scene/World.h"

namespace engine {
namespace {

struct PhysicsTest : testing::Test {
  engine::Run run;
  World& world = run.Get<World>();
  Physics& physics = run.Get<Physics>();

  template <class Shape>
  Shape* Put(const char* name, Vec3 at, Shape shape, int layer = 0) {
    Object* object = Object::Create(name);
    object->layer = layer;
    object->SetLocalPosition(at);
    return object->Add<Shape>(shape);
  }
  void Step() {
    world.LateUpdate();
    physics.Step();
  }
  // A miss gives the empty string, so tests can compare it like a name.
  static std::string Name(const RayHit& hit) { return hit ? hit.collider->object->name : ""; }
};

constexpr Vec3 kDown(0, -1, 0);

TEST_F(PhysicsTest, RaysFindWhatSearchingEverythingFinds) {
  // The seed is fixed, but the standard library may turn it into other floats, and the order in
  // which a Vec3's arguments are drawn is open. The test therefore counts on no particular place.
  std::mt19937 random(1);
  auto any = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };
  auto anywhere = [&] { return Vec3(any(-40, 40), any(0, 8), any(-40, 40)); };
  // References rather than pointers, because some colliders are destroyed on the way and their
  // entries then read null.
  std::vector<Ref<Collider>> all;
  for (int i = 0; i < 400; ++i) {
    Object* object = Object::Create("thing");
    object->SetLocalPosition(anywhere());
    object->SetLocalRotation(glm::normalize(Quat(any(-1, 1), any(-1, 1), any(-1, 1), any(-1, 1))));
    object->SetLocalScale({any(0.5f, 2), any(0.5f, 2), any(0.5f, 2)});
    if (i % 3)
      all.push_back(object->Add<BoxCollider>(Vec3(any(0.5f, 4), any(0.5f, 4), any(0.5f, 4))));
    else
      all.push_back(object->Add<BallCollider>(any(0.3f, 2)));
  }
  int found = 0;
  for (int round = 0; round < 60; ++round) {
    // Some walk, some leave, some jump.
    for (int i = 0; i < 20; ++i) {
      Collider* c = all[size_t(any(0, 400))].Get();
      if (!c) continue;
      // Each round picks twenty: the first is destroyed, the next nine shift by at most 0.2 on
      // each axis, the other ten land anywhere. That covers both small and large moves between two
      // steps.
      if (i == 0)
        c->object->DestroyNow();
      else
        c->object->SetLocalPosition(i < 10 ? c->object->LocalPosition() + Vec3(any(-.2f, .2f)) : anywhere());
    }
    Step();
    for (int i = 0; i < 30; ++i) {
      const Ray ray{anywhere() + Vec3(0, 10, 0), glm::normalize(Vec3(any(-1, 1), any(-1, 0), any(-1, 1)))};
      std::vector<std::pair<float, Collider*>> expected;
      for (const Ref<Collider>& c : all) {
        if (!c) continue;
        // A negative distance means the ray misses, while 0 still counts as a hit.
        if (const float distance = c->GetVolume().DistanceAlong(ray); distance >= 0)
          expected.push_back({distance, c});
      }
      // CastAll must report the nearest first, so the searched list is put in that order before
      // the two are compared.
      std::ranges::sort(expected);
      std::vector<RayHit> hits;
      physics.CastAll(ray, hits);
      // Must stop the test here, since the loop below uses the index of one list in the other.
      ASSERT_EQ(hits.size(), expected.size());
      for (size_t k = 0; k < hits.size(); ++k) EXPECT_EQ(hits[k].collider, expected[k].second);
      EXPECT_EQ(physics.Cast(ray).collider, expected.empty() ? nullptr : expected[0].second);
      found += int(hits.size());

      const Volume ball = Volume::Ball(anywhere(), 3);
      size_t near = 0;
      for (const Ref<Collider>& c : all) near += c && c->GetVolume().Touches(ball);
      EXPECT_EQ(physics.Touching(ball).size(), near);
    }
  }
  // Without enough hits the comparisons above would agree on empty lists and prove little. There
  // are 60 * 30 = 1800 rays.
  EXPECT_GT(found, 1000);
}

TEST_F(PhysicsTest, HitsTellWhereAndOnWhichSide) {
  Object* turned = Put("house", {0, 0, 0}, BoxCollider({4, 2, 2}, {0, 1, 0}))->object;
  // The quarter turn lays the long side of 4 along z and leaves x from -1 to 1. So a ray down at z
  // = 1.5 meets the roof at height 2, after 8 units, and one at x = 1.5 passes by.
  turned->SetLocalRotation(glm::angleAxis(glm::radians(90.f), Vec3(0, 1, 0)));
  Put("balloon", {10, 5, 0}, BallCollider(1))->object->SetLocalScale({1, 2, 1});
  Step();
  const RayHit roof = physics.Cast({{0, 10, 1.5f}, kDown});
  EXPECT_EQ(Name(roof), "house");
  EXPECT_NEAR(roof.distance, 8, 1e-4f);
  EXPECT_NEAR(roof.normal.y, 1, 1e-4f);
  EXPECT_FALSE(physics.Cast({{1.5f, 10, 0}, kDown}));
  const RayHit wall = physics.Cast({{-9, 1, 0}, {1, 0, 0}});
  EXPECT_NEAR(wall.point.x, -1, 1e-4f);
  EXPECT_NEAR(wall.normal.x, -1, 1e-4f);
  // The largest scale, 2, makes the radius 2, so the top is at 5 + 2 = 7.
  EXPECT_NEAR(physics.Cast({{10, 20, 0}, kDown}).point.y, 7, 1e-4f);    // a ball grows on all sides alike
  EXPECT_FALSE(physics.Cast({{0, 1, 0}, {1, 0, 0}}, {.farthest = 5}));  // from inside
}

TEST_F(PhysicsTest, LayersTriggersAndDistancesChoose) {
  Put("floor", {0, -1, 0}, BoxCollider({50, 2, 50}), 9);
  Put("house", {0, 1, 0}, BoxCollider({2, 2, 2}), 0);
  Put("zone", {0, 3, 0}, BoxCollider({2, 2, 2}), 0)->isTrigger = true;
  Step();
  // From height 10 the ray meets the zone's top after 6 units, the house's after 8 and the floor's
  // after 10, which is why a limit of 9 loses the floor.
  const Ray ray{{0, 10, 0}, kDown};
  EXPECT_EQ(Name(physics.Cast(ray)), "zone");
  EXPECT_EQ(Name(physics.Cast(ray, {.triggers = false})), "house");
  EXPECT_EQ(Name(physics.Cast(ray, {.layers = 1 << 9})), "floor");
  EXPECT_EQ(Name(physics.Cast(ray, {.layers = 1 << 9, .farthest = 9})), "");
  // There is no Step in between: switching a collider off must count at once.
  physics.Cast(ray).collider->SetEnabled(false);
  EXPECT_EQ(Name(physics.Cast(ray)), "house");
}

struct Noticer : Component, TriggerTarget {
  std::string told;
  void OnTriggerEnter(Collider& other) override { told += "+" + other.object->name; }
  void OnTriggerExit(Collider& other) override { told += "-" + other.object->name; }
  // Empties the record, so that each check sees just what came since the last one.
  std::string Take() { return std::exchange(told, ""); }
};

TEST_F(PhysicsTest, TriggersNoticeWhoComesAndGoes) {
  Collider* sickle = Put("sickle", {-9, 0, 0}, BallCollider(0.5f));
  sickle->isTrigger = true;
  Noticer* tool = sickle->object->Add<Noticer>();
  Collider* wheat = Put("wheat", {0, 0, 0}, BoxCollider({2, 1, 2}));
  Noticer* plot = wheat->object->Add<Noticer>();
  Put("corn", {2, 0, 0}, BoxCollider({2, 1, 2}));
  Step();
  EXPECT_EQ(tool->Take(), "");  // the plots touch each other, but neither is a trigger
  EXPECT_EQ(plot->Take(), "");

  // The ball reaches 0.5 to each side, wheat covers x from -1 to 1 and corn from 1 to 3. At -1.4
  // it reaches -0.9 and enters wheat, at 1 it touches both, at 2 it starts at 1.5 and has left
  // wheat. Wheat is told as well, though only the sickle is a trigger.
  for (auto [x, toTool, toPlot] : {std::tuple{-1.4f, "+wheat", "+sickle"},
                                   {0.f, "", ""},
                                   {1.f, "+corn", ""},
                                   {2.f, "-wheat", "-sickle"},
                                   {9.f, "-corn", ""}}) {
    sickle->object->SetLocalPosition({x, 0, 0});
    Step();
    EXPECT_EQ(tool->Take(), toTool) << x;
    EXPECT_EQ(plot->Take(), toPlot) << x;
  }
  // Touches also count when the other object moves. What is destroyed ends them without a message.
  wheat->object->SetLocalPosition({9, 0, 0});
  Step();
  EXPECT_EQ(tool->Take(), "+wheat");
  wheat->object->DestroyNow();
  Step();
  // At 0 the ball ends at 0.5, short of the corn, so that no new touch blurs the result.
  sickle->object->SetLocalPosition({0, 0, 0});
  Step();
  EXPECT_EQ(tool->Take(), "");
}

}  // namespace
}  // namespace engine
