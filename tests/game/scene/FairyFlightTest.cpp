// The fairy comes and goes before the player's eyes, and is never in two places.
#include <gtest/gtest.h>

#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/scene/World.h"
#include "engine/stage/Drawable.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/npc/NpcModule.h"
#include "game/rules/ItemIds.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Plays a real game at level 12 and watches the fairy frame by frame. Want puts up a place that
// calls for her, Figures finds her body in the scene, and Watch plays on while noting sudden
// changes. last_ and lastAlpha_ outlive a call of Watch, so a jump between two calls is noticed
// too.
class FairyFlightTest : public testing::Test, protected Farm {
 protected:
  FairyFlightTest() : Farm(Level{12}) {}
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(3);
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    LookAt(Lawn());
    test.Play(1);
    // Removes the object that holds her body, so the tests begin without a fairy and last_ starts
    // out empty to match.
    for (const Object* figure : Figures()) figure->Parent()->Destroy();
    test.Play(1);
    ASSERT_TRUE(Figures().empty());
  }
  static Vec3 Lawn() { return Run::Get<Placement>().GetBuildInitPos(kFarmhouse, IVec3(42, 0, 62)); }
  // The wish lasts as long as the returned object: destroying it sends her away.
  static Object& Want(Vec3 place) {
    return *Construction::InstantiateAngle(
                place, {.key = "GuideTypeForHarvestNew", .confType = SoftGuideType::NewGuide}, nullptr)
                ->object;
  }
  // All of her that is seen now.
  static std::vector<Object*> Figures() {
    std::vector<Object*> figures;
    for (const Object* root : Run::Get<World>().ActiveScene().Roots())
      root->ForEach<Drawable>([&](const Drawable* part) {
        // Climbs from a drawn part to the root, because the body is known by its name and two of
        // its children. Many parts lead to the same body, so it is added once.
        for (Object* body = part->object; body; body = body->Parent()) {
          const bool isHers = body->name == "Body" && body->Find("WingLeft") && body->Find("LegLeft");
          if (isHers && std::ranges::count(figures, body) == 0) figures.push_back(body);
        }
        return true;
      });
    return figures;
  }
  // Plays on, and tells what an eye would be startled by.
  std::string Watch(double seconds) {
    constexpr float kFastest = 2;  // units in a frame
    std::string jumps;
    // Reckons with 50 frames a second, so kFastest allows 100 units in a second.
    for (int frame = 0; frame < int(seconds * 50); ++frame) {
      test.Frame();
      const std::vector<Object*> now = Figures();
      if (now.size() > 1) jumps += "there are two; ";
      const std::optional<Vec3> place = now.empty() ? std::nullopt : std::optional(now.front()->Position());
      // Looks at the first figure, so it may be called just when `place` is set. The conditions
      // below test that first.
      const auto alpha = [&] { return now.front()->GetInChildren<Drawable>()->GetLook().tint.a; };
      if (last_ && place && glm::distance(*last_, *place) > kFastest) jumps += "she jumps; ";
      // She has to fade: a first frame above half opacity counts as a sudden appearance, and so
      // does vanishing from above half below.
      if (!last_ && place && alpha() > 0.5f) jumps += "she is there at once; ";
      if (last_ && !place && lastAlpha_ > 0.5f) jumps += "she is gone at once; ";
      last_ = place;
      lastAlpha_ = place ? alpha() : 0;
    }
    return jumps;
  }
  static bool IsAt(const Object& place) {
    const std::vector<Object*> now = Figures();
    // Her body hangs directly under the place once she has arrived. A second figure makes this
    // false even if one of them is there.
    return now.size() == 1 && now.front()->Parent() == &place;
  }

  std::optional<Vec3> last_;
  float lastAlpha_ = 0;
};

TEST_F(FairyFlightTest, SheFliesWhereverSheIsWanted) {
  Ref<Object> here = &Want(Lawn());
  EXPECT_EQ(Watch(2), "");
  EXPECT_TRUE(IsAt(*here));

  // The new place is put up before the old one goes, so there is no moment without a wish. It lies
  // 8 units away, so covering that in one frame would exceed kFastest and be reported.
  Object& there = Want(Lawn() + Vec3(8, 0, 0));
  here->Destroy();
  EXPECT_EQ(Watch(3), "") << "another lesson begins";
  EXPECT_TRUE(IsAt(there));

  Construction* house = Construction::CreateBuildMode(kFarmhouse, there.Position());
  house->TakeCells();
  EXPECT_EQ(Watch(3), "") << "a house is built where she is";
  EXPECT_TRUE(IsAt(there));

  there.Destroy();
  EXPECT_EQ(Watch(2), "") << "nobody wants her any more";
  EXPECT_TRUE(Figures().empty());
}

TEST_F(FairyFlightTest, SheStaysUntilHerPresentIsHandedOver) {
  GameManager::NPCModule().CreateTipMessageBubble();
  const Object& hall =
      *GameManager::UserResourceManager().GetConstructionAssets(int(SpecialBuildingUnitId::CityHall)).front();
  LookAt(hall.Position());
  ASSERT_TRUE(test.PlayUntil([] { return !Figures().empty(); }, 20));
  EXPECT_EQ(Watch(2), "");
  // Remembers the object that carries her, so that the later checks notice if another one takes
  // its place.
  const Object* fairy = Figures().front()->Parent();
  ASSERT_TRUE(person.Tap("BubbleGuideTip"));
  ASSERT_TRUE(person.WaitFor("NpcInteractChatDialog"));
  // Taps the talk forward until the present shows up. The limit of 20 taps ends the loop if it
  // doesn't come, and the WaitFor below then fails the test.
  for (int tap = 0; tap < 20 && !person.Sees("CommonRewardDialog"); ++tap) {
    EXPECT_TRUE(IsAt(*fairy)) << "she speaks";
    person.TapAt({640, 100});
    EXPECT_EQ(Watch(0.5), "");
  }
  ASSERT_TRUE(person.WaitFor("CommonRewardDialog/exitBtn"));
  EXPECT_TRUE(IsAt(*fairy)) << "her present is still to be taken";
  test.Play(1);
  person.Tap("CommonRewardDialog/exitBtn");
  EXPECT_EQ(Watch(3), "");
  EXPECT_TRUE(Figures().empty());
}

TEST_F(FairyFlightTest, SheWaitsForTheFingerAndForAHouseThatSpringsUp) {
  // One event and one frame for each call. The finger stays down until FingerUp is sent, and she
  // must not come during that time.
  const auto touch = [&](InputEvent::Kind kind) {
    Run::Get<Input>().Push(InputEvent::Finger(kind, 0, OnScreen(Lawn() + Vec3(6, 0, 0))));
    test.Frame();
  };
  touch(InputEvent::Kind::FingerDown);
  Object& place = Want(Lawn());
  test.Play(2);
  EXPECT_FALSE(IsAt(place));

  Construction* house = Construction::CreateBuildMode(kFarmhouse, Lawn() + Vec3(12, 0, 0));
  auto* looks = house->object->GetOrAdd<BuildPerformance>();
  // Creating and removing the temporary object sets off the springing up. This happens before the
  // finger is lifted, so that the house is already in motion when the finger no longer holds her
  // back.
  looks->CreateTempObjectForBuilding();
  looks->DestroyTempObjectForBuilding();
  touch(InputEvent::Kind::FingerUp);
  // Allows 250 frames and keeps a picture of every fifth, at most 50.
  for (int frame = 0; frame < 250 && !IsAt(place); ++frame) {
    if (frame % 5 == 0) album.Add(fmt::format("fairy-after-repair-{:02}", frame / 5));
    test.Frame();
  }
  EXPECT_TRUE(IsAt(place));
  // Read in the frame of her arrival: full scale means that the house had finished before she
  // came.
  EXPECT_EQ(house->object->LocalScale(), Vec3(1)) << "it is still springing up";
}

}  // namespace
}  // namespace game
