// The database knows records and their fields by their names. StoredTypes.txt has those of all that players
// may already have.
#include <set>

#include <gtest/gtest.h>

#include "server/Table.h"
#include "tests/StoredNames.h"
#include "tests/TestServer.h"

namespace server {
namespace {

using engine::FieldType;

const std::set<std::string_view> kIds{"id",          "uid",    "lastId", "plot",    "product", "productId",
                                      "lastProduct", "orders", "seq",    "deleted", "hidden",  "readUpTo"};

// "[id state adEnds@]" for a record, or for what a list or a map is full of. An @ is a moment.
std::string Describe(const FieldType& type, std::string_view name = {}) {
  using enum FieldType::Kind;
  if (&type == &engine::FieldKind<game::Moment>::type ||
      &type == &engine::FieldKind<game::Milliseconds>::type)
    return "@";
  if (type.kind == List) return Describe(*static_cast<const engine::ListType&>(type).element, name);
  if (type.kind == Map) return Describe(*static_cast<const engine::MapType&>(type).value, name);
  if (type.kind == Pointer) return Describe(*static_cast<const engine::PointerType&>(type).value, name);
  if (type.kind == Int && type.size == 8)
    EXPECT_TRUE(kIds.contains(name)) << name << " is a long number. Is it a Moment, or one more id?";
  if (type.kind != FieldType::Kind::Record) return "";
  std::string fields;
  for (const engine::Field& field : static_cast<const engine::RecordType&>(type).record().Fields())
    fields.append(fields.empty() ? "" : " ").append(field.name).append(Describe(*field.type, field.name));
  return "[" + fields + "]";
}

TEST(StoredTypesTest, KeepTheNamesUnderWhichPlayersHaveThem) {
  const TestServer server;  // some records begin with what the sheets say
  const std::set<std::string_view> ofTests{"CommonItem", "DeedCount", "Farewells", "Note", "Post", "Purse"};
  std::set<std::string> stored;
  for (const auto& [name, type] : StoredTypes())
    if (!ofTests.contains(name))
      stored.insert(std::string(name) + (type.fields ? Describe(*type.fields) : ""));
  ExpectStoredNames("tests/server/StoredTypes.txt", stored);
}

}  // namespace
}  // namespace server
