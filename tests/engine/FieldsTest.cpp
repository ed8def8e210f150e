/*
 * Describes records by their listed fields and uses that to find fields by name and to copy
 * between types. Panel has a base, pointers, nested lists and a kind of part that the engine
 * doesn't know; Plain has some of the same names with other types. The first test walks the
 * description, the second copies from Panel to Plain and then to another Panel.
 */
#include "engine/core/Fields.h"

using namespace engine;

namespace {

enum class Color3 : int { Red, Green };

struct Cost {
  int id = 0;
  int64_t num = 0;
  FIELDS(id, num)
};

struct Base {
  virtual ~Base() = default;
  int id = 7;
  FIELDS(id)
};

struct Widget {};
template <class T>
struct Slot {
  T* target = nullptr;
};
struct ForeignKind : ForeignType<ForeignKind> {
  constexpr ForeignKind(const char* kind) : kind(kind) {}
  const char* kind;
};

struct Panel : Base {
  Slot<Widget> title;
  std::array<Slot<Widget>, 3> tabs;
  Color3 color = Color3::Green;
  std::map<int, Cost> costs;
  std::vector<std::vector<Cost>> rows;
  std::unique_ptr<Cost> extra;
  std::vector<Panel> children;
  FIELDS_OF(Base, title, tabs, color, Named("Costs, all", costs), rows, extra, children)
};

struct Plain {
  int color = 0;
  std::map<int, Cost> costs;
  std::vector<std::vector<Cost>> rows;
  std::shared_ptr<Cost> extra;
  float id = 1;
  FIELDS(color, Named("Costs, all", costs), rows, extra, id)
};

}  // namespace

// Stands outside the unnamed namespace, since a template can be specialized only from a namespace
// around its own.
template <class T>
struct engine::FieldKind<Slot<T>> {
  static constexpr ForeignKind type{"widget"};
};

TEST(Fields, ListsBaseFieldsAndForeignPartsByName) {
  const Record& record = RecordOf<Panel>();
  std::string names;
  for (const Field& field : record.Fields()) names += std::string(field.name) + ";";
  EXPECT_EQ(names, "id;title;tabs;color;Costs, all;rows;extra;children;");

  Panel view;
  // The field is called id, so the search takes no notice of case.
  EXPECT_EQ(*static_cast<int*>(record.Find("ID")->In(&view)), 7);
  const Field& title = *record.Find("title");
  ASSERT_TRUE(title.type->As<ForeignKind>());
  EXPECT_STREQ(title.type->As<ForeignKind>()->kind, "widget");
  EXPECT_EQ(title.In(&view), &view.title);
  const auto& tabs = static_cast<const ListType&>(*record.Find("tabs")->type);
  EXPECT_EQ(tabs.count(&view.tabs), 3u);
  EXPECT_TRUE(tabs.element->As<ForeignKind>());
  EXPECT_EQ(tabs.at(&view.tabs, 2), &view.tabs[2]);
  EXPECT_FALSE(record.Find("titl"));
}

TEST(Fields, CopiesFieldsOfTheSameNameAndType) {
  Panel from;
  from.costs[3] = {1, 2};
  from.rows = {{}, {{4, 5}, {6, 7}}};
  from.extra = std::make_unique<Cost>(Cost{8, 9});
  Plain to;
  to.costs[9] = {};
  CopyFields(from, to);
  // Green is 1, and an enum passes for the int beneath it.
  EXPECT_EQ(to.color, 1);
  // The map is replaced, not merged: the entry 9 that was there before is gone.
  ASSERT_EQ(to.costs.size(), 1u);
  EXPECT_EQ(to.costs[3].num, 2);
  EXPECT_EQ(to.rows.at(1).at(1).num, 7);
  EXPECT_FALSE(to.extra) << "another type of pointer";
  EXPECT_EQ(to.id, 1) << "an int is no float";

  Panel twin;
  CopyFields(from, twin);
  ASSERT_TRUE(twin.extra);
  // Between equal pointer types the target gets an object of its own with the same values.
  EXPECT_NE(twin.extra, from.extra);
  EXPECT_EQ(twin.extra->num, 9);
}
