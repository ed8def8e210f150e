/*
 * Runs models in a small engine world and checks what becomes of them there: their animations, the
 * arms of fences, the meadow beneath buildings, shadows and shared meshes. Every test gets a fresh
 * engine::Run from the fixture. Changes are made to objects first, and Frame then lets the world
 * react before the result is read. Several tests count the instances in the stage's RenderWorld,
 * which shows whether anything was left behind or drawn twice.
 */
#include "game/art/ModelView.h"

#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/stage/Drawable.h"
#include "engine/stage/Stage.h"
#include "game/art/Catalogue.h"
#include "game/art/land/Meadow.h"

namespace game {
namespace {

struct ModelViewTest : testing::Test {
  engine::Run run;
  void Frame() {
    // The clock moves first, so that both updates see the new time.
    run.Get<Clock>().Step(0.1);
    run.Get<World>().Update();
    run.Get<World>().LateUpdate();
  }
  Object* Put(std::string_view model, float x, float z) {
    Object* object = ModelView::Make(model);
    object->SetPosition({x, 0, z});
    return object;
  }
};

TEST_F(ModelViewTest, AnimationsFindThePartsOfTheirModels) {
  LogCapture log;
  std::set<std::string> sets;
  for (const auto family : {People, Animals, Workshops, Vehicles, Garden}) {
    for (const ModelEntry& entry : family()) {
      Object* object = ModelView::Make(entry.name);
      Animator* animator = object->Get<Animator>();
      // A set of clips is tried on the first model that uses it, and skipped for later ones.
      if (!animator || !sets.insert(animator->clips).second) continue;
      const auto clips = run.Get<ClipSets>().Get(animator->clips);
      ASSERT_TRUE(clips) << animator->clips;
      for (const Clip& clip : clips->clips) {
        animator->Play(clip.name);
        Frame();
      }
    }
  }
  // Keeps the test from passing when few or no animators are found.
  EXPECT_GE(sets.size(), 8u);
  // Any line logged while the clips play counts as a failure.
  for (const LogLine& line : log.Lines()) ADD_FAILURE() << line.text;
}

TEST_F(ModelViewTest, FencesReachOutToTheirNeighbours) {
  auto arms = [&](const Object* fence) {
    std::string shown;
    for (const Object* part : fence->Children().First()->Children()) shown += part->ActiveSelf() ? 'x' : '-';
    return shown;  // the post, then the arms to +x, +z, -x and -z
  };
  Object* corner = Put("fence", 1, 1);
  Frame();
  EXPECT_EQ(arms(corner), "-x-x-");  // alone: a straight piece
  Object* right = Put("fence", 3, 1);
  Object* above = Put("fence", 1, 3);
  // The turn must not matter: the corner lies towards -z of this fence, and that is the arm
  // expected below.
  above->SetRotation(glm::angleAxis(glm::half_pi<float>(), Vec3(0, 1, 0)));
  Frame();
  EXPECT_EQ(arms(corner), "xxx--");
  EXPECT_EQ(arms(right), "x--x-");
  EXPECT_EQ(arms(above), "x---x");
  above->SetPosition({9, 0, 9});
  right->DestroyNow();
  // One frame has to notice both the fence that moved away and the one that was destroyed.
  Frame();
  EXPECT_EQ(arms(corner), "-x-x-");

  // A fence that is put away, as in the stash, is nobody's neighbour wherever it is moved.
  above->SetActive(false);
  // The place where it was a neighbour before, so only its being inactive can keep the corner
  // straight.
  above->SetPosition({1, 0, 3});
  Frame();
  EXPECT_EQ(arms(corner), "-x-x-");
}

TEST_F(ModelViewTest, BuildingsCoverTheMeadow) {
  RenderWorld& world = run.Get<Stage>().world;
  auto& meadow = run.Get<Meadow>();
  meadow.Sow(world, {-10, -10, 20, 20}, [](Vec2) { return 5.f; });
  while (!meadow.IsGrown()) meadow.Tend();
  // The order matters: the frame lets the meadow hear of a moved building, and Tend then regrows
  // the ground before the instances are counted.
  const auto count = [&] {
    Frame();
    meadow.Tend();
    return world.InstanceCount();
  };
  const int wild = count();
  ASSERT_GT(wild, 50);
  Object* barn = Put("barn", 0, 0);
  // The barn's own drawables are among the instances, and are taken off so that only plants are
  // compared.
  const int own = int(barn->GetAllInChildren<Drawable>().size());
  const int left = count() - own;
  EXPECT_LT(left, wild);
  barn->SetPosition({0, 1, 0});  // carried
  EXPECT_EQ(count() - own, wild);
  barn->SetPosition({0, 0, 0});
  EXPECT_EQ(count() - own, left);
  barn->DestroyNow();
  EXPECT_EQ(count(), wild);
}

TEST_F(ModelViewTest, WhatChangesWhileTheMeadowComesUpGrowsOnce) {
  RenderWorld& world = run.Get<Stage>().world;
  auto& meadow = run.Get<Meadow>();
  constexpr Rect kArea{-10, -10, 20, 20};
  const auto grown = [&](bool changes) {
    meadow.Sow(world, kArea, [](Vec2) { return 5.f; });
    while (!meadow.IsGrown()) {
      // Asks for the whole area again before every step. The growing must still come to an end,
      // and no plant may come up twice.
      if (changes) meadow.Regrow(kArea);
      meadow.Tend();
    }
    return world.InstanceCount();
  };
  const int wild = grown(false);
  ASSERT_GT(wild, 50);
  // The second sowing uses the same world, so an equal count also shows that the first one's
  // plants were replaced.
  EXPECT_EQ(grown(true), wild);
}

TEST_F(ModelViewTest, AnotherModelTakesEverythingOfTheOldOneAway) {
  RenderWorld& world = run.Get<Stage>().world;
  Object* object = ModelView::Make("feed_mill");
  ModelView* view = object->Get<ModelView>();
  ASSERT_TRUE(object->Get<Animator>());
  Object* bubble = Object::Create("Bubble", object);
  // No frame is run after this, so the old model must be gone as soon as Show returns.
  view->Show("wheat/2");
  EXPECT_FALSE(object->Get<Animator>());
  EXPECT_EQ(object->Children().First(), bubble);  // a child that isn't part of the model stays
  EXPECT_EQ(world.InstanceCount(), 1);
  view->Show("");
  EXPECT_EQ(world.InstanceCount(), 0);
}

TEST_F(ModelViewTest, MarksInTheAirThrowNoShadowOnHouses) {
  const auto throwsShadow = [](std::string_view model) {
    const auto* body = ModelView::Make(model)->GetInChildren<Drawable>();
    return body->GetLook().castsShadow;
  };
  for (const std::string_view mark : {"idle_mark", "guide_marker", "angle_model"})
    EXPECT_FALSE(throwsShadow(mark)) << mark;
  // The counterpart: without it, the test would pass if nothing threw a shadow.
  EXPECT_TRUE(throwsShadow("dairy"));
}

TEST_F(ModelViewTest, ManyVariantsShareFewShapes) {
  std::set<const Mesh*> trees, barns;
  // Negative numbers and those beyond the variant count must also lead to an existing shape: 80
  // trees share as many meshes as there are variants, and all barns share one.
  for (int i = -40; i < 40; i++) {
    trees.insert(ModelView::Make("tree", nullptr, i)->GetInChildren<Drawable>()->GetMesh().get());
    barns.insert(ModelView::Make("barn", nullptr, i)->GetInChildren<Drawable>()->GetMesh().get());
  }
  EXPECT_EQ(int(trees.size()), VariantCount("tree"));
  EXPECT_EQ(barns.size(), 1u);
}

}  // namespace
}  // namespace game
