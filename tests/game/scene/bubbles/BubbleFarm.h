// A farm for looking at bubbles.
#pragma once
#include "engine/ui/Box.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Construction.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "tests/game/scene/Farm.h"

namespace game {

class BubbleFarm : public testing::Test, protected Farm {
 protected:
  using Farm::Farm;
  static constexpr IVec3 kMeadow{40, 0, 50};  // nothing stands around there

  // To be called before Enter: puts a building there. With `whole` seconds it is under construction, and
  // `left` seconds of them remain.
  Uid Stand(int unitId, IVec3 cell, int whole = 0, int left = 0) {
    server::Building building{.unit = unitId, .cell = cell};
    if (whole > 0) {
      building.state = BuildState::InBuilding;
      building.finish = int64_t(kStart) + left;
      building.start = building.finish - whole;
    }
    Uid uid = 0;
    test.server.realm.Do([&] {
      auto& island = ServerPlayer().Edit<server::Island>();
      island.buildings[uid = ++island.lastId] = building;
    });
    return uid;
  }
  void Enter() {
    EXPECT_TRUE(test.PlayToHome());
    test.Play(1);
  }
  void Give(const server::ItemCounts& items) {
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), items); });
    test.Play(0.5);
  }
  void Take(const server::ItemCounts& items) {
    test.server.realm.Do([&] { server::PayItems(ServerPlayer(), items); });
    test.Play(0.5);
  }
  // Plays until so many seconds after the start.
  void PassTo(double seconds) {
    test.clock.Step(kStart + seconds - test.clock.Utc() - 0.25);
    test.Play(0.25);
  }

  static Object& Building(Uid uid) {
    return *engine::Run::Get<BuildDataManager>().GetConstruction(uid)->object;
  }
  static Uid First(int unitId) { return engine::Run::Get<BuildDataManager>().GetUnits(unitId).at(0)->uid; }
  void LookAt(Vec3 place) {
    engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject(place, {.seconds = 0});
    test.Play(0.1);
  }
  Object& LookAt(Object& object) {
    LookAt(object.Position());
    return object;
  }
  void Tap(const Object& object) {
    person.TapAt(OnScreen(object.Position() + Vec3(0, 0.3f, 0)));
    test.Play(0.5);
  }
  // Taps grass, while the camera looks at the meadow.
  void TapBeside() {
    person.TapAt(OnScreen(GridUtil::GetCellPositionFromGridCellIndex(kMeadow + IVec3(3, 0, -2))));
    test.Play(0.2);
  }
  static Rect Shown(const Component& bubble) { return Box::Of(bubble.object)->OnScreen(); }

  BubbleModule& bubbles = GameManager::BubbleModule();
  NewPlayerData& player = GameManager::PlayerData();
};

}  // namespace game
