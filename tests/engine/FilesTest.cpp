/*
 * Checks file access, the settings kept in a file and zip archives, all on real files in the data
 * folder of a Run. The folder goes when its Run ends, so a Run has to be there before DataFolder
 * is asked for. Settings are read back by new stores on the same file, which shows that the values
 * came from disk and not from memory.
 */
#include "engine/core/Files.h"

#include <sys/stat.h>

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/core/SettingsStore.h"
#include "engine/core/Zip.h"

using namespace engine;

TEST(Files, NamesNeverLeadOutOfTheirFolder) {
  const struct {
    std::string_view name;
    bool allowed;
  } cases[] = {{"a.txt", true},
               {"a/b c/ü..txt", true},
               {"..", false},
               {"a/../../b", false},
               {"/etc", false},
               {"", false},
               {"a//b", false},
               {"..\\a", false},
               {"a/", false},
               {"./a", false},
               {std::string_view("a\0b", 3), false}};
  // Inside joins folder and name or returns nothing. Two dots within a longer name are allowed, as
  // in the second case; as a whole part of the path they are not.
  for (const auto& [name, allowed] : cases)
    EXPECT_EQ(Files::Inside("/f", name), allowed ? std::optional("/f/" + std::string(name)) : std::nullopt)
        << name;
}

TEST(Files, AreWrittenWholeInFoldersThatEndWithTheRun) {
  std::string folder;
  {
    engine::Run run;
    folder = Files::DataFolder() + "/new/folder";
    const std::string bytes("a\0\n", 3);
    EXPECT_FALSE(Files::Read(folder + "/a"));
    ASSERT_TRUE(Files::Write(folder + "/a", "long before"));
    // Shorter than what it replaces, so a rest of the old text would show.
    ASSERT_TRUE(Files::Write(folder + "/a", bytes));
    ASSERT_TRUE(Files::WritePrivate(folder + "/b", ""));
    EXPECT_EQ(Files::Read(folder + "/a"), bytes);
    EXPECT_EQ(Files::Read(folder + "/b"), "");
    EXPECT_THAT(Files::Names(folder), testing::ElementsAre("a", "b"));  // nothing else is left behind

    struct stat state;
    ASSERT_EQ(stat((folder + "/b").c_str(), &state), 0);
    // Only the owner may read and write what WritePrivate made.
    EXPECT_EQ(state.st_mode & 0777, 0600u);

    LogCapture log;
    // A file stands where the folder would have to be, so this must fail and log one error.
    EXPECT_FALSE(Files::Write(folder + "/a/c", "a is no folder"));
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
  }
  EXPECT_FALSE(std::filesystem::exists(folder));
}

TEST(Settings, OutliveTheRunAndTheDamageOfTheirFile) {
  engine::Run home;
  const std::string data = Files::DataFolder();
  const std::string file = data + "/settings.json";
  SettingsStore settings;
  settings.SetInt("Volume", -7);
  settings.SetString("Ünit 😀", "a\n\"b\"");
  settings.SetFloat("Scale", 0.1);
  EXPECT_FALSE(Files::Exists(file));
  // Setting a value doesn't write the file at once. Three steps of 0.6 seconds let the scheduler
  // get round to saving.
  for (int i = 0; i < 3; ++i) {
    Run::Get<Clock>().Step(0.6);
    Run::Get<Scheduler>().Step();
  }
  ASSERT_TRUE(Files::Exists(file));

  SettingsStore again;
  EXPECT_EQ(again.GetInt("Volume", 5), -7);
  EXPECT_EQ(again.GetString("Ünit 😀"), "a\n\"b\"");
  EXPECT_EQ(again.GetFloat("Scale"), 0.1);
  // A value of another type counts as missing, so the fallback comes back.
  EXPECT_EQ(again.GetInt("Scale", 5), 5);
  EXPECT_EQ(again.GetString("Volume", "none"), "none");
  again.Delete("Volume");
  EXPECT_FALSE(again.Has("Volume"));
  again.DeleteAll();
  again.Save();
  EXPECT_FALSE(SettingsStore().Has("Scale"));

  LogCapture log;
  // The object is never closed. The store then starts without its values and logs the file's name.
  ASSERT_TRUE(Files::Write(file, "{\"Volume\": 3,\n"));
  EXPECT_EQ(SettingsStore().GetInt("Volume", 5), 5);
  EXPECT_TRUE(log.Has("settings.json:"));
}

TEST(Zip, KeepsFilesAndRefusesHostileArchives) {
  engine::Run run;
  const std::string folder = Files::DataFolder() + "/out";
  const std::string archive = Zip({{"a.txt", "one"}, {"sub/b", std::string(100000, 'x')}, {"empty", ""}});
  EXPECT_LT(archive.size(), 2000u);
  ASSERT_EQ(Unzip(archive, folder), "");
  EXPECT_EQ(Files::Read(folder + "/a.txt"), "one");
  EXPECT_EQ(Files::Read(folder + "/sub/b")->size(), 100000u);
  EXPECT_EQ(Files::Read(folder + "/empty"), "");

  std::string damaged = archive;
  // The same length and a sound structure, so just the checksum can tell that the content has
  // changed.
  damaged.replace(damaged.find("one"), 3, "two");
  const std::string elsewhere = folder + "/inner";
  // In the first archive the entry before the bad one is fine, yet it may not be left in the
  // folder either.
  for (const std::string& bad :
       {Zip({{"a", "1"}, {"../escaped", "2"}}), damaged, archive.substr(0, 200), std::string("PK")})
    EXPECT_NE(Unzip(bad, elsewhere), "");
  EXPECT_THAT(Files::Names(elsewhere), testing::IsEmpty());
  EXPECT_FALSE(Files::Exists(folder + "/escaped"));
}
