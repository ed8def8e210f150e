/*
 * Measures physics on one generated scene: the cost of a single ray, and of a frame in which a
 * tenth of the objects move. The scene is complete before timing starts, since its constructor
 * places the colliders, runs the world's late update and steps the physics once. The walking
 * benchmark keeps that order in each frame: positions, late update, physics step.
 */
#include <benchmark/benchmark.h>

#include <random>

#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"

namespace engine {
namespace {

// An island of 2,000 houses and people, seen from above at a slant.
struct Island {
  // Must stay above physics, which is initialised from it; members are initialised in the order of
  // their declaration.
  engine::Run run;
  Physics& physics = run.Get<Physics>();
  std::vector<Object*> people;
  std::vector<Ray> rays;

  Island() {
    // The fixed seed gives the same island on each run of a build, so that times can be compared.
    std::mt19937 random(1);
    auto any = [&](float low, float high) {
      return std::uniform_real_distribution<float>(low, high)(random);
    };
    for (int i = 0; i < 2000; ++i) {
      Object* object = Object::Create("thing");
      object->SetLocalPosition({any(-90, 90), 0, any(-90, 90)});
      // Each tenth object, from 0 to 1990, is a person with a ball: 200 people among 1,800 boxes.
      if (i % 10) {
        object->Add<BoxCollider>(Vec3(any(1, 3), any(1, 5), any(1, 3)));
      } else {
        object->Add<BallCollider>(0.5f);
        people.push_back(object);
      }
    }
    for (int i = 0; i < 1024; ++i)
      rays.push_back({{any(-60, 60), 45, any(-90, 20)}, glm::normalize(Vec3(any(-.3f, .3f), -1, 1))});
    run.Get<World>().LateUpdate();
    physics.Step();
  }
};

void RayAmong2000(benchmark::State& state) {
  Island island;
  size_t next = 0, hits = 0;
  // Goes round the 1,024 prepared rays, one per iteration. The counter is the share of rays that
  // hit, from 0 to 1.
  for (auto _ : state) hits += bool(island.physics.Cast(island.rays[next++ % 1024]));
  state.counters["hits"] = double(hits) / double(state.iterations());
}
BENCHMARK(RayAmong2000);

void FrameOf200WalkingAmong2000(benchmark::State& state) {
  Island island;
  for (auto _ : state) {
    for (Object* person : island.people)
      person->SetLocalPosition(person->LocalPosition() + Vec3(0.02f, 0, 0.01f));
    island.run.Get<World>().LateUpdate();
    island.physics.Step();
  }
}
BENCHMARK(FrameOf200WalkingAmong2000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
