/*
 * Builds animal pens and a bee farm from their models, gives them a state of work and checks the
 * clips, places, looks and blinks that come of it. The slots are made by hand and passed to
 * BreedingPlantAnime, while BeeAnim is started and stopped directly, so the looks are tested apart
 * from the production that would drive them. Time moves only through Wait, so what a refresh or a
 * start sets in motion shows its progress after that.
 */
#include "engine/animation/Animator.h"
#include "engine/animation/Tweens.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "game/art/ModelView.h"
#include "game/production/looks/BeeAnim.h"
#include "game/production/looks/BreedingPlantAnime.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Construction.h"

namespace game {
namespace {

struct WorkLooksTest : testing::Test {
  engine::Run run;
  Object* Building(std::string_view model, int unitId) {
    Object* building = ModelView::Make(model);
    building->Add<Construction>()->unitId = unitId;
    return building;
  }
  // Takes only direct children of Body and keeps their order, which the tests rely on when they
  // speak of the first or third animal.
  std::vector<Object*> Animals(const Object& pen) {
    std::vector<Object*> animals;
    for (Object* part : pen.Find("Body")->Children())
      if (part->name == "Animal") animals.push_back(part);
    return animals;
  }
  // Goes in steps of 0.05 seconds, so Wait(0.1f) makes two. The clock steps first, so the updates
  // and tweens after it see the new time.
  void Wait(float seconds) {
    for (float time = 0; time < seconds; time += 0.05f) {
      run.Get<Clock>().Step(0.05);
      run.Get<World>().Update();
      run.Get<Tweens>().Step();
      run.Get<World>().LateUpdate();
    }
  }
};

TEST_F(WorkLooksTest, AnimalsShowTheStatesOfTheirSlotsTheRarestFirst) {
  Object* pen = Building("cow_pasture", 1205);
  const std::vector<Object*> cows = Animals(*pen);
  ASSERT_EQ(cows.size(), 3u);
  auto* looks = pen->Add<BreedingPlantAnime>();
  // Each slot's id is its index, since the size is read before the slot is added. The result joins
  // the clips in the order of the cows, each followed by a space.
  auto show = [&](std::vector<SlotStatus> states) {
    std::vector<ProductSlot> slots;
    for (SlotStatus state : states) slots.push_back({.slotId = int(slots.size()), .state = state});
    looks->RefreshAnimalAnimPlay(slots);
    std::string clips;
    for (const Object* cow : cows) clips += cow->Get<Animator>()->Playing() + " ";
    return clips;
  };
  using enum SlotStatus;
  // Two slots are at work, yet only one cow eats; the third waits with Idle01.
  EXPECT_EQ(show({Complete, InProduct, InProduct}), "Idle02 Eat Idle01 ");
  // Kept to show later that the cow outside the change of places hasn't been turned by it.
  const Quat turned = cows[2]->LocalRotation();
  EXPECT_EQ(show({InProduct, InProduct, InProduct}), "Walk Walk Idle01 ")
      << "they change places at the trough";
  Wait(8);
  EXPECT_EQ(cows[0]->Get<Animator>()->Playing(), "Eat");
  EXPECT_EQ(cows[1]->Get<Animator>()->Playing(), "Idle01");
  const Vec3 trough = pen->FindDeep("Trough")->Position();
  EXPECT_NEAR(glm::distance(cows[0]->Position(), trough), 1, 0.05f);
  // A cow one unit from the trough and facing it has this point about 0.5 from the trough; facing
  // away, it would be about 1.5.
  const Vec3 head = cows[0]->Find("Body")->ToWorld({0, 0, -0.5f});  // models are built with the front to -z
  EXPECT_LT(glm::distance(head, trough), 0.6f) << "it doesn't turn its tail to what it eats";
  EXPECT_EQ(cows[2]->LocalRotation(), turned);
}

// So far the middles of their backs are apart, where they are nearest.
float Apart(const Object& a, const Object& b) {
  // The back is a line along the body that stops half a width short of either end. A body 1 wide
  // that reaches from z -1 to 1 has its back from -0.5 to 0.5.
  const auto back = [](const Object& animal, float share) {
    const Bounds body = animal.Get<ModelView>()->Size();
    const float end = body.Size().x / 2;
    return animal.Find("Body")->ToWorld({0, 0, glm::mix(body.min.z + end, body.max.z - end, share)});
  };
  float least = 100;
  for (float i = 0; i <= 1; i += 0.1f)
    for (float j = 0; j <= 1; j += 0.1f) least = std::min(least, glm::distance(back(a, i), back(b, j)));
  return least;
}

TEST_F(WorkLooksTest, NoAnimalStandsInAnotherWhicheverIsAtTheTrough) {
  using enum SlotStatus;
  // The last load has four slots, more than the three cows of the pasture.
  const std::vector<SlotStatus> kWork[] = {
      {Empty}, {InProduct}, {Complete, InProduct, InProduct}, {Empty, Complete, InProduct, InProduct}};
  for (const auto& [model, unitId] : {std::pair("cow_pasture", kCowPasture),
                                      {"chicken_coop", kChickenCoop},
                                      {"sheep_pasture", kSheepPasture},
                                      {"pigsty", kPigsty}}) {
    for (const auto& work : kWork) {
      Object* pen = Building(model, unitId);
      std::vector<ProductSlot> slots;
      for (const SlotStatus state : work) slots.push_back({.slotId = int(slots.size()), .state = state});
      // No time passes before the measuring, so this checks the places the first refresh gives at
      // once.
      pen->Add<BreedingPlantAnime>()->RefreshAnimalAnimPlay(slots);
      const std::vector<Object*> animals = Animals(*pen);
      for (size_t i = 0; i < animals.size(); ++i) {
        // Compares each pair once. Bodies one width apart just touch, and 0.85 lets them overlap a
        // little: at width 1, backs 0.9 apart pass and 0.8 fail.
        for (size_t j = 0; j < i; ++j)
          EXPECT_GT(Apart(*animals[i], *animals[j]), 0.85f * animals[i]->Get<ModelView>()->Size().Size().x)
              << model << " " << i << " " << j << " with " << work.size() << " at work";
      }
      pen->Destroy();
    }
  }
}

TEST_F(WorkLooksTest, HungryAnimalsLookToThePlayerInTurn) {
  Object* eye = Object::Create("Camera");
  eye->SetPosition({0, 20, -20});
  eye->SetRotation(FromEuler({45, 0, 0}));
  eye->Add<Camera>();
  Object* pen = Building("cow_pasture", kCowPasture);
  pen->Add<BreedingPlantAnime>()->RefreshAnimalAnimPlay({{.state = SlotStatus::Empty}});
  const std::vector<Object*> cows = Animals(*pen);
  // Starts at 180, the widest angle possible, so the first look measured replaces it or equals it.
  std::vector<float> nearest(cows.size(), 180);  // degrees between its look and the way to the player
  // 80 steps of 0.1 seconds watch the cows for 8 seconds, enough for the turns to go round.
  for (int step = 0; step < 80; ++step) {
    Wait(0.1f);
    for (size_t i = 0; i < cows.size(); ++i) {
      const Vec3 look = cows[i]->FindDeep("Head")->Rotation() * Vec3(0, 0, -1);
      // Height is dropped, so a nod doesn't count. The player is towards -z, where the camera
      // stands: a look along (1, 0, -1) is 45 degrees away.
      const float away =
          glm::degrees(std::acos(glm::dot(glm::normalize(Vec3(look.x, 0, look.z)), Vec3(0, 0, -1))));
      nearest[i] = std::min(nearest[i], away);
    }
  }
  EXPECT_LT(*std::ranges::min_element(nearest), 10);
  EXPECT_LT(*std::ranges::max_element(nearest), 120) << "who stands with the back to the player turns round";
}

TEST_F(WorkLooksTest, AnimalsThatWaitBlink) {
  for (const std::string_view model :
       {"cow_pasture", "chicken_coop", "sheep_pasture", "pigsty", "duck_pond"}) {
    Object* pen = Building(model, kCowPasture);
    pen->Add<BreedingPlantAnime>()->RefreshAnimalAnimPlay({{.state = SlotStatus::Empty}});
    Object* eyes = Animals(*pen).front()->FindDeep("Eyes");
    ASSERT_TRUE(eyes) << model;
    int blinks = 0, closed = 0;
    for (int step = 0; step < 160; ++step) {
      // The comma lets the time pass between the two readings, so they are one step apart. An eye
      // counts as open above half its height.
      const bool wasOpen = eyes->LocalScale().y > 0.5f, isOpen = (Wait(0.05f), eyes->LocalScale().y > 0.5f);
      // Only the change from open to closed is a blink: eyes shut for three steps add one blink
      // and three closed steps.
      blinks += wasOpen && !isOpen;
      closed += !isOpen;
    }
    EXPECT_GE(blinks, 2) << model;
    // Of 160 steps, 8 seconds in all, fewer than 20 may be closed, which is less than one second.
    EXPECT_LT(closed, 20) << model << " sleeps";
    pen->Destroy();
  }
}

TEST_F(WorkLooksTest, BeesFlyToTheFlowersWhileTheyWork) {
  Object* farm = Building("bee_farm", 300105);
  const std::vector<Object*> bees = Animals(*farm);
  ASSERT_EQ(bees.size(), 4u);
  // Read before BeeAnim is added, so it is the place the model gives the bee.
  const Vec3 home = bees[0]->LocalPosition();
  auto* anim = farm->Add<BeeAnim>();
  anim->PlayAnimation();
  Wait(5);
  const Vec3 flower = bees[0]->LocalPosition();
  EXPECT_GT(glm::distance(flower, home), 0.5f);
  EXPECT_EQ(bees[0]->Get<Animator>()->Playing(), "Idle");
  // Brings the flight to 9.9 seconds, when the first bee must be back from its flower.
  Wait(4.9f);
  EXPECT_LT(glm::distance(bees[0]->LocalPosition(), home), 0.1f);
  Wait(2);  // the bees fly out again
  anim->StopAnimation();
  // The stop came while the bees were out, so they need time to get home. The margin is tighter
  // than before because they must now have settled there.
  Wait(9);
  EXPECT_LT(glm::distance(bees[0]->LocalPosition(), home), 0.01f);
}

}  // namespace
}  // namespace game
