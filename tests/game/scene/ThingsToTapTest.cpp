// Whatever can be tapped is as large as it looks: a finger that means it doesn't go past it, between its
// stems or under its roof, to what lies behind.
#include <set>

#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/stage/MeetShape.h"
#include "engine/stage/Stage.h"
#include "game/art/Catalogue.h"
#include "game/config/ConfigModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/plots/MapLockedCloudGroup.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/LevelInfo.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/CameraBase.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskButton.h"
#include "game/ui/UIModule.h"
#include "tests/Surprises.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/social/AmongFriends.h"

namespace game {
namespace {

class ThingsToTapTest : public AmongFriends {
 protected:
  // Moves the pointer without pressing, so nothing is opened. The frame lets the input arrive, and
  // the ray is then cast by hand, so the answer belongs to this point and not to an earlier one.
  // Null means that nothing was met.
  const SelectableBase* MeantAt(Vec2 point) {
    Run::Get<Input>().Push(InputEvent::Move(point));
    test.Frame();
    auto& finger = Run::Get<PlayerControlsMouse>();
    finger.MobileCheckRaycast();
    return finger.GetCurSelectObject();
  }
  // So that a thing stands alone.
  static void ClearIsland() {
    // Things are hidden and not destroyed, and what is spawned under the same parent afterwards
    // stays visible.
    const InitGameModule& scene = GameManager::InitGameModule();
    for (Object* thing : scene.spawnTransform->Children()) thing->SetActive(false);
    scene.npcParent->SetActive(false);
  }
  // From below the place over which a hint's arrow hangs, down to its foot.
  void ExpectMeantAllTheWayDown(Object& thing) {
    // The thing is destroyed at the end, so a caller must not use it afterwards.
    LookAt(thing.Position());
    const Bounds seen = GetBoundsRecursive(thing);
    const Vec3 middle = seen.Center();
    // Goes down from 0.8 of the height in steps of 0.1. For a thing that reaches from 0 to 5, the
    // first point is at 4 and the next at 3.5.
    for (float height = 0.8f; height > 0; height -= 0.1f) {
      const SelectableBase* meant =
          MeantAt(OnScreen({middle.x, glm::mix(seen.min.y, seen.max.y, height), middle.z}));
      EXPECT_TRUE(meant && meant->object == &thing) << thing.name << " at " << height << " of its height";
    }
    thing.Destroy();
    // Lets a frame pass without the thing, so the next one can stand on the same cell alone.
    test.Frame();
  }
  // At the middle of everything that stands there, what is seen is meant.
  void ExpectMeantWhereSeen() {
    std::vector<const SelectableBase*> things;
    for (const Object* root : Run::Get<World>().ActiveScene().Roots())
      root->ForEach<SelectableBase>([&](const SelectableBase* thing) {
        // Without a collider a thing can't be met by a finger, so it is no candidate here.
        const bool takesTaps = thing->object->GetInChildren<Collider>();
        if (takesTaps && thing->Rank() == TapRank::Unit) things.push_back(thing);
        return true;
      });
    std::set<std::string> kinds;
    for (const SelectableBase* thing : things) {
      // One of each name is enough: insert reports false for a name that has been there before.
      if (!kinds.insert(thing->object->name).second) continue;
      const Vec3 middle = GetBoundsRecursive(*thing->object).Center();
      LookAt(middle);
      const SelectableBase* meant = MeantAt(OnScreen(middle));
      // The ray goes through the pointer, which MeantAt has just left at the middle, so the two
      // lines can't change places.
      const Ray ray = *Run::Get<PlayerControlsMouse>().GetMouseCameraRay();
      // Sorted by distance, so the first entry is the thing nearest to the eye. A negative
      // distance means that the ray misses the shape.
      std::map<float, const SelectableBase*> seen;
      for (const SelectableBase* other : things)
        if (const float distance = MeetShape(*other->object, ray); distance >= 0) seen[distance] = other;
      if (meant && meant->Rank() != TapRank::Unit) continue;  // somebody walks by
      // Something may stand in front of the middle, and then that is what should be meant. If the
      // ray goes through a gap and meets no shape at all, the thing itself is still expected.
      EXPECT_EQ(meant, seen.empty() ? thing : seen.begin()->second) << PathOf(*thing->object);
    }
    // Guards against a scene in which too little was found for the test to mean anything.
    EXPECT_GT(kinds.size(), 10u);
  }
  static Object* Ground() { return GameManager::InitGameModule().spawnTransform; }
};

TEST_F(ThingsToTapTest, EveryBuilding) {
  ClearIsland();
  int count = 0;
  for (const BuildingConfData& unit : BuildingInfo::GetAllBuildConf()) {
    // Units without a picture have nothing to tap.
    if (ItemArt::GetPathByUnitId(unit.id).empty()) continue;
    const Vec3 place = GridUtil::GetCellPositionFromGridCellIndex({42, 0, 45});
    ExpectMeantAllTheWayDown(*Construction::CreateBuildMode(unit.id, place)->object);
    ++count;
  }
  EXPECT_GT(count, 100);
}

TEST_F(ThingsToTapTest, EverythingOnTheExpedition) {
  ClearIsland();
  int count = 0;
  for (const IslandGoodsData& goods :
       GameManager::ConfigModule().newConfigTable.activityLandConfig->islandGoods) {
    // A model may come in several looks, each with its own outline, so each is tried; goods
    // without a model are spawned once.
    const int variants = HasModel(goods.key) ? VariantCount(goods.key) : 1;
    for (int variant = 0; variant < variants; ++variant) {
      auto* thing = IslandConstruction::Spawn({.id = variant, .pos = {42, 0, 45}}, goods,
                                              IslandConstruction::Locked, Ground());
      ASSERT_TRUE(thing) << goods.key;
      // The name appears in the message of a failure, which would otherwise not say which goods
      // were meant.
      thing->object->name = goods.key;
      ExpectMeantAllTheWayDown(*thing->object);
      ++count;
    }
  }
  EXPECT_GT(count, 30);
}

TEST_F(ThingsToTapTest, CloudsWhereNothingElseIsMet) {
  ClearIsland();
  // The signs of the plots hang among the clouds and would be met instead of them.
  for (const auto& [id, plot] : GameManager::MapLockModule().unlockPrefabs) plot->object->SetActive(false);
  const auto clouds = MapLockedCloudGroup::GetMapLockedCloud();
  const MapLockCloud& cloud =
      **std::ranges::find_if(clouds, [](const auto* one) { return one->object->LocalScale().x == 1; });
  LookAt(cloud.object->Position());
  // The cast gives null both when nothing is met and when it is something other than a cloud, so
  // either fails.
  EXPECT_TRUE(dynamic_cast<const MapLockCloud*>(MeantAt(OnScreen(cloud.object->Position()))));
}

// The next tap is on its way to what the player has seen.
TEST_F(ThingsToTapTest, NothingInSightMovesUnderTheFingerThatTapsIt) {
  std::map<std::string, Ref<Object>> kinds;
  for (const Object* root : Run::Get<World>().ActiveScene().Roots())
    root->ForEach<SelectableBase>([&](const SelectableBase* thing) {
      // Keeps the first thing of each name, as try_emplace leaves an existing entry alone.
      if (thing->object->GetInChildren<Collider>()) kinds.try_emplace(thing->object->name, thing->object);
      return true;
    });
  EXPECT_GT(kinds.size(), 15u);
  // A tap on one thing may make another vanish, so the reference is checked when its turn comes.
  for (const auto& [name, thing] : kinds) {
    // These lead to a place of their own.
    if (!thing || name == "angler" || name == "fortune_wheel") continue;
    const Vec3 place = thing->Position();
    // Looks at the ground below the thing, whatever height its own position has.
    LookAt({place.x, 0, place.z});
    test.Play(0.5);
    // Measured before the tap and again 1.5 seconds after it, when a movement of the view would
    // have shown; less than 1 on the screen is allowed.
    const Vec2 before = OnScreen(place);
    person.TapAt(OnScreen(GetBoundsRecursive(*thing).Center()));
    test.Play(1.5);
    UIModule& ui = GameManager::UIModule();
    // The strip of seeds or the basket has to leave room for the field.
    if (!ui.HasShowMainUiFrameOpen()) EXPECT_LT(glm::distance(OnScreen(place), before), 1) << name;
    // Closes what the tap has opened, so that it doesn't cover the next thing.
    ui.CloseAllUIDialogAndFrame();
    test.Play(0.5);
  }
}

// The level is told once its stars have landed.
TEST_F(ThingsToTapTest, AFieldTakesSeedsRightAfterAHarvestThatBringsALevel) {
  const LevelInfo::Progress level = LevelInfo::GetExpProgress(Count(kLevelKey), Count(kExpKey));
  // Leaves the player one point short of the next level. If 100 are needed and 40 are there, 59
  // are given, and the harvest brings the last one.
  OnServer([&](server::Player& me) { server::GiveItems(me, {{kExpKey, level.needed - level.exp - 1}}); });
  Soil* plot = Soil::GetSoils().front();
  LookAt(plot->object->Position());
  test.Play(1);
  person.TapAt(OnScreen(*plot->object));
  test.Play(1.2);
  DragOver("HarvestDialog/collectButton", {plot});
  // The level is already reached, but its window must not come up yet, or it would take the next
  // tap.
  ASSERT_FALSE(person.Sees("UpgradeLevelDialog"));
  person.TapAt(OnScreen(*plot->object));
  test.Play(3);
  ASSERT_TRUE(person.Sees("PlantPanel/seeds/0"));
  // Sowing works while the news of the level is still waiting, and the window follows afterwards.
  DragOver("PlantPanel/seeds/0", {plot});
  EXPECT_TRUE(plot->plant);
  EXPECT_TRUE(person.WaitFor("UpgradeLevelDialog"));
}

TEST_F(ThingsToTapTest, AHintLeadsOnAlsoWhileARewardIsCounted) {
  // Remembered before the reward is handed out, so the tap goes where the player saw the hint.
  const Vec2 hint = TaskButton::Instance()->rows[0]->pill->GetBox().OnScreen().Center();
  GameManager::PlayerData().AddPlayerResources({.itemList = {{kCoinKey, 30}}, .startPos = {300, 300}});
  // Short enough that the coins are still being counted when the tap comes.
  test.Play(0.6);
  person.TapAt(hint);
  test.Play(1.5);
  EXPECT_TRUE(person.Sees("BubbleArrow")) << "at what is to be repaired";
}

// WithPeople is listed first and is therefore constructed before the farm that the other base
// brings along.
class PeopleToTapTest : WithPeople, public ThingsToTapTest {};

// Who moves about is small, and fingers are blunt.
TEST_F(PeopleToTapTest, AFingerBesideAnybodyMeansThem) {
  server::BringSurprises(ServerPlayer());
  // The surprises were put on the server, so the game signs in anew to load them.
  test.game.ReShowSplash();
  ASSERT_TRUE(test.PlayToHome());
  test.Play(3);
  std::map<std::string, Ref<SelectableBase>> kinds;
  for (const Object* root : Run::Get<World>().ActiveScene().Roots())
    root->ForEach<SelectableBase>([&](SelectableBase* figure) {
      // Sorted by the figure's actual class, which typeid finds through the reference, so one of
      // each class is tested.
      if (figure->Rank() == TapRank::Figure && figure->object->GetInChildren<Collider>())
        kinds.try_emplace(typeid(*figure).name(), figure);
      return true;
    });
  EXPECT_GE(kinds.size(), 3u) << "people, a raccoon and the angler";
  // A finger on a building means that.
  for (Object* thing : GameManager::InitGameModule().spawnTransform->Children())
    if (!thing->Get<Soil>()) thing->SetActive(false);
  for (const auto& [kind, figure] : kinds) {
    SCOPED_TRACE(kind);
    LookAt(figure->object->Position());
    const Bounds body = figure->object->GetInChildren<Collider>()->GetBounds();
    // The points beside the foot lie half the body's width and 0.1 more to either side as the
    // camera sees it. A body 0.6 wide is tapped 0.4 from its middle, just outside its collider.
    const Vec3 foot(body.Center().x, body.min.y, body.Center().z),
        right = Run::Get<TheCamera>().GetFacingRight() * (body.Size().x / 2 + 0.1f);
    int met = 0;
    for (const Vec3 beside : {foot + right, foot - right}) {
      const SelectableBase* meant = MeantAt(OnScreen(beside));
      ASSERT_TRUE(meant) << "nothing, beside somebody";
      // A cloud behind the figure must not take the tap.
      EXPECT_NE(meant->SelectType(), SelectableType::LockMap);
      // Counts the sides on which a figure was meant; one side alone isn't enough.
      met += meant->Rank() == TapRank::Figure;
    }
    EXPECT_EQ(met, 2);
  }
}

TEST_F(ThingsToTapTest, AtHomeAndOnVisits) {
  ExpectMeantWhereSeen();
  // The same check on a friend's island, where other things stand.
  SetOut(kCaptain);
  ExpectMeantWhereSeen();
}

}  // namespace
}  // namespace game
