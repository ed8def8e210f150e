// A player who builds: the farm's fixture, with the touches that lead through the store and the edit frame.
#pragma once
#include <gtest/gtest.h>

#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/rules/GridUtil.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/ui/UIModule.h"
#include "server/features/Items.h"
#include "tests/game/scene/Farm.h"

namespace game {

class Builder : public testing::Test, protected Farm {
 protected:
  static constexpr int kLamp = 53505;
  static constexpr IVec3 kMeadow{42, 0, 47};

  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
  }

  // The server gives the items. Windows that open because of them, such as that of a new level, are closed.
  void Give(const server::ItemCounts& items) {
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), items); });
    for (int round = 0; round < 4; ++round) {
      test.Play(1.5);
      GameManager::UIModule().CloseAllDialogs();
    }
  }

  // --- The store ---
  void OpenStore(BuildingType type) {
    GameManager::UIModule().CloseAllDialogs();
    BuildStoreDialog::ShowDialog(type);
    test.Play(1);
  }
  // The path to a part of the row that offers this unit.
  static std::string Row(int unitId, std::string_view part) {
    return fmt::format("rows/{}/{}", BuildingInfo::GetBuildNameById(unitId), part);
  }
  void Buy(int unitId) {
    OpenStore(BuildDataManager::GetBuildTypeByUnitId(unitId));
    ASSERT_TRUE(person.Tap(Row(unitId, "back")));
    test.Play(1.5);
    ASSERT_TRUE(Held());
  }

  // --- The island ---
  static Vec3 At(IVec3 cell) { return GridUtil::GetCellPositionFromGridCellIndex(cell); }
  void LookAt(IVec3 cell) { Farm::LookAt(At(cell)); }
  void TapCell(IVec3 cell, double seconds = 0) {
    LookAt(cell);
    person.HoldAt(OnScreen(At(cell)), seconds);
    test.Play(0.7);
  }
  void Press(std::string_view button) {
    ASSERT_TRUE(person.Tap(fmt::format("BuildEdit/{}", button)));
    test.Play(1);
  }
  static const Craftable* Held() {
    const BuildEdit* frame = BuildEdit::Find();
    return frame && frame->selectObject ? &frame->selectObject->Craft() : nullptr;
  }
  static Phrase Says(std::string_view key) { return LanguageHelper::Text(key); }

  BuildDataManager& map = engine::Run::Get<BuildDataManager>();
};

}  // namespace game
