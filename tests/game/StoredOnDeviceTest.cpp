// The names under which the game keeps things on a player's device.
#include <gtest/gtest.h>

#include "engine/core/Database.h"
#include "engine/core/Json.h"
#include "game/socialsdk/store/DB.h"
#include "tests/StoredNames.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// "TaskShowCd#", "PushNpcDialogData#.NpcId": a # stands for a number, such as the player's.
void Describe(const std::string& name, const JsonValue& value, std::set<std::string>& names) {
  // Objects add one name per key, lists pass their own name on, so the parts of a list share it
  // and its length does not matter. Anything else ends the walk, unless it is text that holds JSON
  // itself.
  if (value.IsObject()) {
    for (const auto& [key, part] : value.Members()) {
      std::string general = name.empty() ? "" : name + ".";
      // A run of digits becomes a single #: "day12_3" gives "day#_#". Without this the names would
      // change with the player's number.
      for (const char letter : key)
        if (letter < '0' || letter > '9')
          general += letter;
        else if (!general.ends_with('#'))
          general += '#';
      names.insert(general);
      Describe(general, part, names);
    }
  } else if (value.IsList()) {
    for (const JsonValue& part : value.Items()) Describe(name, part, names);
  } else if (JsonValue inner; value.IsText() && FromJson(value.Text(), inner).empty() && !inner.IsText()) {
    // Text within text is opened under the same name, so {"a":"{\"b\":1}"} gives "a" and "a.b".
    Describe(name, inner, names);
  }
}

struct StoredOnDeviceTest : testing::Test, protected Farm {
  StoredOnDeviceTest() : Farm(Level{30}) {}
};

TEST_F(StoredOnDeviceTest, KeepsTheNamesUnderWhichPlayersHaveIt) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(5);
  std::set<std::string> stored;
  // Both stores are written out first, because the names are read from the files and not from
  // memory.
  Run::Get<SettingsStore>().Save();
  Run::Get<ProtectedStore>().Save();
  for (const char* file : {"/settings.json", "/protected.json"}) {
    JsonValue content;
    EXPECT_EQ(FromJson(Files::Read(Files::DataFolder() + file).value_or(""), content), "");
    Describe("", content, stored);
  }

  const std::string user = std::to_string(LoginHelper::GetLoginUserInfo()->userId);
  Database chats(DB::FileOf(user), DB::PasswordOf(user));
  std::vector<std::string> tables;
  chats.Execute("select name from sqlite_master where type = 'table'", {},
                [&](std::span<DbValue> cells) { tables.push_back(std::get<std::string>(cells[0])); });
  for (const std::string& table : tables) {
    std::string columns;
    // The second cell of each row of table_info is the column's name. A table t with the columns
    // id and name is stored as "t[id name]", so a changed order of columns shows too.
    chats.Execute(fmt::format("pragma table_info(\"{}\")", table), {}, [&](std::span<DbValue> cells) {
      columns += (columns.empty() ? "" : " ") + std::get<std::string>(cells[1]);
    });
    stored.insert(fmt::format("{}[{}]", table, columns));
  }
  ExpectStoredNames("tests/game/StoredOnDevice.txt", stored);
}

}  // namespace
}  // namespace game
