// What is gained while many fields fill the screen.
#include "game/player/bars/GainRow.h"

#include <gtest/gtest.h>

#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Group.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/general/ClearWay.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

class GainRowTest : public testing::Test, protected Farm {
 protected:
  GainRowTest() : Farm(Level{30}) {}
};

TEST_F(GainRowTest, StaysInSightDuringAStrokeOverManyFields) {
  // Distances in the scene: that of the camera, and that between neighbouring plots.
  constexpr float kNear = 22, kCell = 2;
  constexpr int kInRow = 6;
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  std::vector<Soil*> plots = Soil::GetSoils();
  // Ripe fields come first, so the six at the front, over which the finger will go, have something
  // to harvest.
  std::ranges::partition(plots,
                         [](const Soil* plot) { return plot->plant && plot->plant->CanHarvest(true); });
  const Vec3 middle = plots.front()->object->Position();
  for (int i = 0; i < int(plots.size()); ++i) {
    // Rows are laid out to both sides of the first in turn: rows 0, 1, 2, 3, 4 get aside 0, 1, -1,
    // 2, -2. The ripe row thus stays in the middle, with x from -3 to 2 cells.
    const int row = i / kInRow, aside = (row + 1) / 2 * (row % 2 ? 1 : -1);
    plots[size_t(i)]->object->SetPosition(middle + kCell * Vec3(i % kInRow - kInRow / 2, 0, aside));
  }
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(middle, {.distance = kNear, .seconds = 0});
  test.Frame();
  // Index 3 has x = 0, so the tapped plot lies where the camera looks.
  person.TapAt(OnScreen(*plots[kInRow / 2]->object));
  test.Play(1.5);
  BeginDrag("HarvestDialog/collectButton");
  const Rect level = Box::Of(person.Find("levelButton"))->OnScreen();
  int seen = 0, frames = 0;
  for (int i = 0; i < kInRow; ++i) {
    DragTo(*plots[size_t(i)]);
    if (i == kInRow / 2) album.Add("gains-over-many-fields");
    // Ten frames over each of six plots make 60. Frames without a row aren't counted, hence the
    // check for more than 20 below, without which the share of visible ones could be met by very
    // few.
    for (int frame = 0; frame < 10; ++frame, test.Frame()) {
      const auto* row = ClearWay::Sky().GetInChildren<GainRow>();
      if (!row) continue;
      EXPECT_FALSE(Box::Of(row->totals.Get())->OnScreen().Overlaps(level));
      // A row can exist and yet be faded out, so it counts as seen above half its alpha.
      ++frames, seen += row->object->Get<Group>()->alpha > 0.5f;
    }
  }
  EndDrag();
  EXPECT_GT(frames, 20);
  EXPECT_GT(seen, frames * 0.8) << frames;
}

}  // namespace
}  // namespace game
