/*
 * Drives the grid-editing panel by touch and checks which cells the editor holds as marked. The
 * fixture opens the panel before the island is loaded, plays on until home is reached, and turns
 * cell indices into screen points, so that taps land on known cells. One test covers rectangles
 * and undo. The other covers painting, erasing and saving, then swaps the marks for those of the
 * buildings and loads the saved ones back.
 */
#include "game/devtools/MapGridEditor.h"

#include "engine/core/Files.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/devtools/GridEditPanel.h"
#include "game/ui/UILayerConst.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

class MapGridEditorTest : public testing::Test, protected Farm {
 protected:
  void SetUp() override {
    Canvas* canvas = Canvas::Create("editor", UILayerConst::Frame);
    Run::Get<World>().Keep(*canvas->object);
    editor = &Run::Get<Views>().Open<GridEditPanel>(canvas->object)->Editor();
    test.Frame();
    EXPECT_FALSE(person.Sees("GridEditPanel/saveBtn")) << "not before the island is there";
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
  }
  Vec2 At(int x, int z) const { return OnScreen(GridUtil::GetCellPositionFromGridCellIndex({x, 0, z})); }
  void Press(std::string_view button) {
    ASSERT_TRUE(person.Tap("GridEditPanel/" + std::string(button)));
    test.Play(0.4);
  }

  Ref<MapGridEditor> editor;
};

TEST_F(MapGridEditorTest, TwoTapsSpanARectangleAndUndoBringsBackWhatWasBefore) {
  Press("rectangles");
  person.TapAt(At(52, 60));
  person.TapAt(At(50, 62));
  EXPECT_EQ(editor->Count(), 0) << "editing is off";

  Press("editing");
  // Both corners are the same cell, so this marks just (51, 61). It lies inside the rectangle
  // drawn next, whose undo must therefore keep it.
  editor->Change({{51, 0, 61}, {51, 0, 61}});
  person.TapAt(At(52, 60));
  person.TapAt(At(52, 60));
  EXPECT_EQ(editor->Count(), 1) << "it waits for another cell";
  person.TapAt(At(50, 62));
  // x runs from 50 to 52 and z from 60 to 62, which makes 3 x 3 = 9 cells; the one marked before
  // is not counted twice.
  EXPECT_EQ(editor->Count(), 9);
  EXPECT_TRUE(editor->IsMarked({50, 0, 60}));
  album.Add("grid-editor");

  Press("unDoBtn");
  EXPECT_EQ(editor->Count(), 1);
  EXPECT_TRUE(editor->IsMarked({51, 0, 61}));
  Press("unDoBtn");
  // Only two changes were made, so this third press also shows that undo with nothing left does no
  // harm.
  Press("unDoBtn");
  EXPECT_EQ(editor->Count(), 0);
}

TEST_F(MapGridEditorTest, AFingerPaintsAndErasesCellsWhichAreSaved) {
  Press("editing");
  Press("cameraStays");
  // The drag covers x from 49 to 52 in row 61, which gives four cells. Holding on 50 then erases
  // one, so 49, 51 and 52 reach the file.
  person.DragAt(At(49, 61), At(52, 61), 2);
  EXPECT_EQ(editor->Count(), 4);
  Press("removing");
  person.HoldAt(At(50, 61), 1.2);
  Press("saveBtn");
  EXPECT_EQ(Files::Read(Files::DataFolder() + "/CantClickGridInfo.json"),
            R"({"list":[{"x":49,"z":61},{"x":51,"z":61},{"x":52,"z":61}]})");

  // This replaces the marks by those of the buildings; loading afterwards must bring back the
  // saved cells alone.
  Press("constructions");
  EXPECT_TRUE(editor->IsMarked({47, 0, 61})) << "a corner of the farmhouse";
  EXPECT_FALSE(editor->IsMarked({50, 0, 61}));
  Press("loadBtn");
  EXPECT_FALSE(editor->IsMarked({47, 0, 61}));
}

}  // namespace
}  // namespace game
