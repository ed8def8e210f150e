// The developers' editor of a map's areas: what it reads, what it stores, and its panel under real fingers.
#include "engine/core/Files.h"
#include "engine/scene/World.h"
#include "game/minigames/hub/island/editor/AreaUi.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Checks the text formats of the area editor without a world, then works its panel by taps in a
// running farm. The first two tests call the converters directly. The last one is a single chain:
// it makes an area, moves it, gives the move up, exports, empties the list and imports again, so a
// later step needs what the earlier ones left in the editor's data.
TEST(AreaTextTest, ItemListsAreReadWholeOrNotAtAll) {
  const struct {
    const char* text;
    std::vector<ItemConf> items;
  } cases[] = {{"", {}},
               {"1001,2;", {{1001, 2}}},
               {"1001,2;101,50", {{1001, 2}, {101, 50}}},
               {"1001;2", {}},
               {"1001,2;x,1", {}},
               {"1,2,3", {}},
               {"99999999999,1", {}}};
  for (const auto& [text, items] : cases) {
    const std::vector<ItemConf> read = GetItemsByString(text);
    // The loop below indexes the result by the expected count, so the sizes have to agree first. A
    // single bad pair empties the whole list: "1001,2;x,1" gives nothing, although its first pair
    // is good, while a semicolon at the end is allowed.
    ASSERT_EQ(read.size(), items.size()) << text;
    for (size_t i = 0; i < items.size(); ++i)
      EXPECT_TRUE(read[i].id == items[i].id && read[i].num == items[i].num);
  }
  EXPECT_EQ(GetStringByItems({{1001, 2}, {101, 50}}), "1001,2;101,50");
}

TEST(AreaTextTest, CellsLieAroundTheCenter) {
  // A side of 3 around x = 5 covers 4 to 6. An even side takes its extra cell on the lower side,
  // so 2 around z = 5 covers 4 and 5. The order counts in this comparison: x runs outside, z
  // inside.
  EXPECT_EQ(GetVector2Ints({5, 0, 5}, {3, 0, 2}),
            (std::vector<IVec3>{{4, 0, 4}, {4, 0, 5}, {5, 0, 4}, {5, 0, 5}, {6, 0, 4}, {6, 0, 5}}));
  EXPECT_TRUE(GetVector2Ints({5, 0, 5}, {0, 0, 2}).empty());
}

struct AreaEditorTest : testing::Test, protected Farm {
  AreaEditorTest() : Farm(Level{12}) { test.PlayToHome(); }
};

TEST_F(AreaEditorTest, AnAreaIsMadeMovedStoredAndRead) {
  AreaUi::OpenAreaUI();
  test.Play(0.5);
  ASSERT_TRUE(person.Tap("AreaUi/newButton"));
  ASSERT_TRUE(person.Tap("AreaUi/createButton"));
  EXPECT_EQ(person.Read("AreaUi/tipText"), "范围坐标格式异常");
  for (const auto& [field, text] : {std::pair("longField", "5"),
                                    {"wideField", "3"},
                                    {"newVersion", "1"},
                                    {"newConditions", "101,5"},
                                    {"newCosts", "101,50;201,1"}})
    ASSERT_TRUE(person.Type(std::string("AreaUi/") + field, text));
  ASSERT_TRUE(person.Tap("AreaUi/createButton"));
  test.Play(0.3);
  album.Add("area-editor");
  person.TapAt({500, 450});  // puts the new area there
  test.Play(0.3);
  EXPECT_FALSE(person.Sees("AreaUi/saveButton"));
  auto* editor = Run::Get<World>().FindByType<AreaUi>();
  ASSERT_EQ(editor->data.isLandAreas.size(), 1u);
  // A copy, as the move below changes the area's own text.
  const std::string place = editor->data.isLandAreas.front().pos;
  EXPECT_EQ(editor->data.isLandAreas.front().size, "5,0,3");
  EXPECT_EQ(editor->data.isLandAreas.front().costs.size(), 2u);

  // What is given up in the middle of a move goes back.
  test.critic.Expect("AreaUi/Group/Group/buildingText");  // more stands there than the panel can list
  person.TapAt({500, 450});
  test.Play(0.3);
  ASSERT_TRUE(person.Tap("AreaUi/moveButton"));
  test.Play(0.3);
  EXPECT_NE(editor->data.isLandAreas.front().pos, place) << "it follows the pointer, which is on the button";
  ASSERT_TRUE(person.Tap("AreaUi/discardButton"));
  EXPECT_EQ(editor->data.isLandAreas.front().pos, place);

  ASSERT_TRUE(person.Tap("AreaUi/exportButton"));
  // With the list emptied, the area can come back by the import alone.
  editor->data.isLandAreas.clear();
  ASSERT_TRUE(person.Tap("AreaUi/importButton"));
  ASSERT_EQ(editor->data.isLandAreas.size(), 1u);
  EXPECT_EQ(editor->data.isLandAreas.front().pos, place);
  const auto sheet = Files::Read(fmt::format("{}/{}", Files::DataFolder(), AreaSeveData::InitFilePath));
  EXPECT_NE(sheet.value_or("").find("101,50;201,1"), std::string::npos);

  AreaUi::OpenAreaUI();
  // OpenAreaUI is a switch: called while the panel is open, it closes it, and the next call shows
  // it again.
  EXPECT_FALSE(person.Sees("AreaUi"));
  AreaUi::OpenAreaUI();
  EXPECT_TRUE(person.Sees("AreaUi"));
  EXPECT_EQ(editor->data.isLandAreas.size(), 1u) << "closing it loses nothing";
}

}  // namespace
}  // namespace game
