/*
 * Checks how downloaded files are recognised, named and unpacked, with real files in the download
 * folder. A file is first judged by its digest or archive name, its path is built from names the
 * server sends, and archives are then unpacked beside it. Each test writes the files it needs
 * before it calls the store.
 */
#include "game/shell/AssetBundleManager.h"

#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Zip.h"

namespace game {
namespace {

using Store = AssetBundleManager;

class AssetBundleManagerTest : public testing::Test {
 protected:
  engine::Run run_;
  LogCapture log_;
  const std::string folder_ = Store::DownloadDataPath();
};

TEST_F(AssetBundleManagerTest, AFileCountsWhenItsDigestIsTheServers) {
  ASSERT_TRUE(Files::Write(folder_ + "/items", "rows"));
  EXPECT_TRUE(Store::CheckFileExist("items", Md5("rows")));
  EXPECT_FALSE(Store::CheckFileExist("levels", Md5("rows")));
  // A file with another digest is deleted by the check itself, so this call has to come after the
  // one that expects a match.
  EXPECT_FALSE(Store::CheckFileExist("items", Md5("newer rows")));
  EXPECT_FALSE(Files::Exists(folder_ + "/items"));  // makes room for the newer one

  // For an archive the second argument is its file name, not a digest. The content here is no
  // archive at all and still counts, as the name alone decides.
  ASSERT_TRUE(Files::Write(folder_ + "/lang_7.zip", "anything"));
  EXPECT_TRUE(Store::CheckFileExist("lang", "lang_7.zip"));
  EXPECT_FALSE(Store::CheckFileExist("lang", "lang_8.zip"));
}

TEST_F(AssetBundleManagerTest, ANameFromTheServerStaysInTheFolder) {
  EXPECT_EQ(Store::GetDownloadDataPath("items", "x"), folder_ + "/items");
  EXPECT_EQ(Store::GetDownloadDataPath("lang", "lang_7.zip"), folder_ + "/lang_7.zip");
  EXPECT_EQ(Store::GetDownloadDataPath("../items", "x"), std::nullopt);
  // The second name is checked even where it would not form the path: "x" above is merely ignored,
  // while this one yields no path.
  EXPECT_EQ(Store::GetDownloadDataPath("lang", "../../x"), std::nullopt);
}

TEST_F(AssetBundleManagerTest, AnArchiveOfLanguagesTakesThePlaceOfTheLast) {
  const std::string languages = Store::DownloadLangPath();
  ASSERT_TRUE(Files::Write(languages + "/old.csv", "old"));
  ASSERT_TRUE(Files::Write(folder_ + "/lang_7.zip", Zip({{"en.csv", "hello"}})));
  ASSERT_TRUE(Files::Write(folder_ + "/island.zip", Zip({{"island/map", "sand"}})));
  // An archive that is not one of languages leaves the language folder as it is.
  Store::CheckLanguageFile(folder_ + "/island.zip");
  EXPECT_EQ(Files::Names(languages), std::vector<std::string>{"old.csv"});
  Store::CheckLanguageFile(folder_ + "/lang_7.zip");
  EXPECT_EQ(Files::Names(languages), std::vector<std::string>{"en.csv"});

  ASSERT_TRUE(Files::Write(folder_ + "/lang_8.zip", "no archive"));
  // A broken archive throws and the earlier languages stay, so the old files must not be removed
  // before the new ones can be read.
  EXPECT_THROW(Store::CheckLanguageFile(folder_ + "/lang_8.zip"), std::runtime_error);
  EXPECT_EQ(Files::Names(languages), std::vector<std::string>{"en.csv"});

  // The path is given without ".zip". The entry island/map ends up at island/map in the download
  // folder, so the archive's own folder is not nested a second time.
  Store::UnzipPlayResourceFile(folder_ + "/island", "island");
  EXPECT_EQ(Files::Read(folder_ + "/island/map"), "sand");
}

}  // namespace
}  // namespace game
