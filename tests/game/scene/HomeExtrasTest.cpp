// Small things of the home screen and the home scene.
#include <gmock/gmock.h>

#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "game/config/records/EnvironmentConfig.h"
#include "game/map/edit/SceneAids.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/production/looks/FramePlayer.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/FeatureBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/weather/WeatherController.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/scene/world/Construction.h"
#include "tests/game/map/Builder.h"

namespace game {
namespace {

using HomeExtrasTest = Builder;

TEST_F(HomeExtrasTest, TheCounterOfPeopleExplainsItself) {
  ASSERT_TRUE(person.Tap("ResourceBars/people"));
  test.Play(0.5);
  album.Add("people");
  EXPECT_EQ(person.Read("PeopleInfoBubble/peopleText"),
            LanguageHelper::Format("bubble_popu", GameManager::PlayerData().Population()));
  EXPECT_THAT(person.Read("PeopleInfoBubble/next"), testing::HasSubstr("people")) << "what more would open";
  // A tap on the bubble itself leaves it open; the tap beside it further down closes it.
  ASSERT_TRUE(person.Tap("PeopleInfoBubble"));
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("PeopleInfoBubble"));
  person.TapAt({640, 200});
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("PeopleInfoBubble"));
}

TEST_F(HomeExtrasTest, ABubbleThatIsToggledOffStaysAwayUntilItIsToggledOn) {
  Object& barn = *map.GetConstruction(map.GetUnits(kProductStash).front()->uid)->object;
  Farm::LookAt(barn.Position());
  // Leaves the barn without signs of the game's own, so that the one created next is the one that
  // is seen or missed.
  GameManager::BubbleModule().RemoveAllBubbleFromObject(barn);
  auto* bubble = GameManager::BubbleModule().Create<BubbleGameroom>(barn);
  test.Play(0.5);
  ASSERT_TRUE(person.Sees("BubbleGameroom"));
  bubble->Toggle();
  // The view moves while the bubble is off, since following its building to a new place on the
  // screen must not bring it back.
  Farm::LookAt(barn.Position() + Vec3(1, 0, 0));
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("BubbleGameroom"));
  bubble->Toggle();
  test.Play(0.5);
  EXPECT_TRUE(person.Sees("BubbleGameroom"));
}

TEST_F(HomeExtrasTest, TheGrassGoesThroughItsColoursInBetween) {
  StageMaterials materials;
  // The second value is where the colour ends, and the third lists the colours in between, parted
  // by &. Three seconds make three legs of one second each: red after the first, green after the
  // second and blue after the third.
  const MapValue change{"_Color", "0,0,1", "1,0,0&0,1,0", int(MatValueType::Color)};
  materials.SwitchShader("lawn", change, 3, true);
  for (const Vec4 reached : {Vec4(1, 0, 0, 1), Vec4(0, 1, 0, 1), Vec4(0, 0, 1, 1)}) {
    test.Play(1);
    EXPECT_LT(glm::distance(materials.Get("lawn", "_Color", Vec4(0)), reached), 0.15f);
  }
}

TEST_F(HomeExtrasTest, TwoFingersCanDragTheViewUnlessItsCentreIsLocked) {
  auto& rig = Run::Get<CameraPerspective>();
  // Both fingers go the same way and stay 100 apart, so the gesture holds neither a pinch nor a
  // turn. The result is how far the view has moved, whatever the direction.
  const auto drag = [&](float by) {
    const Vec3 before = rig.FinalOffset();
    person.MoveTwoFingers([by](float t) {
      return std::array{Vec2(550 + by * t, 360), Vec2(650 + by * t, 360)};
    });
    // The view may glide on after the fingers have left, so it gets two seconds to settle before
    // it is measured.
    test.Play(2);
    return glm::distance(rig.FinalOffset(), before);
  };
  // Before the input map is changed, two fingers that move together leave the view nearly where it
  // is.
  EXPECT_LT(drag(100), 0.5f);
  rig.ChangeTwoFingersInputMap(InputMap::Translate);
  EXPECT_GT(drag(100), 1);
  // Locks the centre where it already is, so a change measured afterwards comes from the drag and
  // not from the lock.
  TheCamera::SetIsLockCameraCenter(true, rig.FinalOffset());
  EXPECT_LT(drag(-100), 0.01f);
}

TEST_F(HomeExtrasTest, TheStoreLeadsBackFromItsDecorations) {
  BuildStoreDialog::ShowDialog(BuildingType::Garnish);
  test.Play(1);
  album.Add("store-return");
  ASSERT_TRUE(person.Tap("BuildStoreDialog/returnBtn"));
  test.Play(0.5);
  EXPECT_FALSE(person.Sees("BuildStoreDialog/garnishName"));
}

TEST_F(HomeExtrasTest, AFeaturesSignLeadsIntoItsBuilding) {
  Object& barn = *map.GetConstruction(map.GetUnits(kProductStash).front()->uid)->object;
  Farm::LookAt(barn.Position());
  // Other signs could lie over the one to be tapped, so they are taken away first.
  GameManager::BubbleModule().RemoveAllBubbleFromObject(barn);
  GameManager::BubbleModule().Create<BubbleAchievement>(barn);
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("BubbleAchievement/onClickBtn"));
  EXPECT_TRUE(person.WaitFor("StashDialog"));
}

TEST_F(HomeExtrasTest, TheDayBeginsToPassWithTheLevelThatOpensIt) {
  // Compares the sun's direction before and after two seconds; true means that the day passes.
  const auto moves = [&] {
    const Vec3 sun = GameManager::WeatherModule().Look().sunDirection;
    test.Play(2);
    return GameManager::WeatherModule().Look().sunDirection != sun;
  };
  EXPECT_FALSE(moves());
  // This experience is the one thing that differs between the two calls of moves, so the level it
  // brings is what sets the sun going.
  Give({{kExpKey, 152}});
  EXPECT_TRUE(moves());
}

class WinterTest : public testing::Test, protected Farm {
 protected:
  static constexpr double kNewYear = 1'704'067'200, kWeek = 7 * 86400;
  // The clock starts one minute before the first week of the year is over, so a test can begin in
  // the snow and play past its end.
  WinterTest() : Farm("", kNewYear + kWeek - 60) {}
};

TEST_F(WinterTest, TheFirstSnowFallsWhereThePlayerSeesIt) {
  ASSERT_TRUE(test.PlayToHome());
  // The level is reached behind an open window, which hides the island; the snow has to wait until
  // the window is closed.
  Tap("craftBtn");
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, 152}}); });
  test.Play(1);
  EXPECT_FALSE(GameManager::WeatherModule().IsSnowing());
  GameManager::UIModule().CloseAllDialogs();
  ASSERT_TRUE(person.WaitFor("TipManager/textDescrip"));
  EXPECT_EQ(person.Read("TipManager/textDescrip"), LanguageHelper::Text("weather_snow").Str());
  EXPECT_TRUE(GameManager::WeatherModule().IsSnowing());
}

TEST_F(WinterTest, ItSnowsInTheFirstWeekOfTheYear) {
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, 152}}); });
  ASSERT_TRUE(test.PlayToHome());
  const auto flakes = [] {
    return WeatherController::Instance().object->Find("Snow")->Get<Particles>()->Count();
  };
  GameManager::WeatherModule().WeatherSystemDetection();
  GameManager::WeatherModule().OpenSwitchWeather(EnvironmentType::Noon);
  test.Play(8);
  album.Add("snow");
  EXPECT_GT(flakes(), 0);
  GameManager::WeatherModule().CloseSwitchWeather();
  // Together with what was played before, 65 seconds lead past the minute that was left of the
  // week, and the last flakes have time to go.
  test.Play(65);
  EXPECT_EQ(flakes(), 0);
}

TEST_F(HomeExtrasTest, FramesThatDoNotLoopStayOnTheLast) {
  Object* object = Box::Create("frames", nullptr)->object;
  const Image* image = object->Add<Image>();
  auto* player = object->Add<FramePlayer>();
  int rounds = 0;
  player->onComplete = [&] { ++rounds; };
  // Loops unless told otherwise: within a second the three frames are through once, which calls
  // onComplete, and the player goes on running.
  player->AnimPlay({"cow", "hen", "pig"});
  test.Play(1);
  EXPECT_TRUE(player->IsRunning());
  EXPECT_EQ(rounds, 1);
  // The second argument turns looping off, so the player stops by itself and the image keeps the
  // last sprite, hen, instead of going back to cow.
  player->AnimPlay({"cow", "hen"}, false);
  test.Play(1);
  EXPECT_FALSE(player->IsRunning());
  EXPECT_EQ(image->sprite, "hen");
}

TEST_F(HomeExtrasTest, AStandInTakesABuildingsPlaceWhileTheIslandIsEdited) {
  Object& barn = *map.GetConstruction(map.GetUnits(kProductStash).front()->uid)->object;
  auto* place = barn.Add<FixedPosBuild>();
  place->build = Object::Create("usual", &barn);
  place->tempBuild = Object::Create("stand-in", &barn);
  // Goes into editing and out again, as the two objects have to change places both ways and never
  // show together.
  for (const bool isEditing : {true, false}) {
    Publish(BuildStart{isEditing});
    EXPECT_EQ(place->tempBuild->Active(), isEditing);
    EXPECT_EQ(place->build->Active(), !isEditing);
  }
}

TEST_F(HomeExtrasTest, FourThingsShareTheirPlane) {
  Object* plane = Object::Create("plane");
  for (int i = 0; i < 4; ++i) Object::Create("thing", plane);
  plane->Add<BuildPlane>()->ChangePosition();
  // The things stand 2.5 from the middle along both axes. The second and the fourth share their z
  // and mirror each other in x, which puts them 5 apart.
  EXPECT_EQ(plane->Children().At(1)->LocalPosition(), Vec3(2.5f, 0, -2.5f));
  EXPECT_EQ(plane->Children().At(3)->LocalPosition(), Vec3(-2.5f, 0, -2.5f));
}

}  // namespace
}  // namespace game
