// A server offers newer assets, and the game is started again and again on one device.
#include "engine/core/AssetPatches.h"
#include "engine/core/Hash.h"
#include "engine/platform/Window.h"
#include "game/config/update/AssetVersionManager.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/scene/GamePlayScenes.h"
#include "game/ui/UIModule.h"
#include "server/AssetVersions.h"
#include "tests/game/account/Phone.h"

namespace game {
namespace {

constexpr const char* kAsset = "views/SystemNotificationTipDialog.view";

// Every Start on folder_ is one launch of the game on the same device, so downloads and the
// account last from one to the next. What the server offers lies in the updates folder beside
// them.
class HotUpdateTest : public Phone {
 protected:
  // This Start is a temporary and ends with the statement, so the tests begin with an account and
  // no running game.
  HotUpdateTest() { Start(folder_).SignInForTheFirstTime(); }

  static std::string Template(std::string_view words) {
    return fmt::format("SystemNotificationTipDialog size=600x400\n  confirmButton center text={}\n", words);
  }
  // The path begins with the version, then says how it is delivered (required, optional or games),
  // then names the bundle; the rest is the asset's own path.
  void Offer(const std::string& path, const std::string& bytes) {
    Files::Write(folder_ + "/updates/" + path, bytes);
  }
  // Gives the contents of the file that replaces the asset, or "built in" if none does.
  static std::string InUse(std::string_view asset) {
    const std::string* patch = engine::Run::Get<AssetPatches>().Find(asset);
    return patch ? *Files::Read(*patch) : "built in";
  }
  // The server gives this reply when it is asked for these bytes, until Mend.
  static void Spoil(Start& start, const std::string& bytes, server::Reply reply) {
    // Files are asked for by the MD5 of their contents, so only the download of exactly these
    // bytes is spoiled.
    start.server.routes.pages[server::AssetVersions::kPath + Md5(bytes)] = [reply](const server::Request&) {
      return reply;
    };
  }
  static void Mend(Start& start, const std::string& bytes) {
    start.server.routes.pages.erase(server::AssetVersions::kPath + Md5(bytes));
  }
  static std::string Question(Start& start) {
    start.Play(1);
    // A function that returns a value can't use ASSERT, so a missing dialog is reported here and
    // reading goes on.
    EXPECT_TRUE(start.player.WaitFor("HotUpdateTipDialog/content"));
    return start.player.Read("HotUpdateTipDialog/content");
  }
  void TakeFirstVersion() {
    Offer(std::string("1/required/Halcyra/") + kAsset, Template("first"));
    Start start(folder_);
    ASSERT_TRUE(start.IsHome());
    // The question names the size of the download, which for one file is the length of its
    // template.
    EXPECT_THAT(Question(start), testing::HasSubstr(fmt::format("({} B)", Template("first").size())));
    Album::Add("update");
    start.Open("HotUpdateTipDialog/confirmButton");
    // The dialog is shown in the same run, so a new template works without another start.
    GameManager::UIModule().ShowDialogByName("SystemNotificationTipDialog");
    EXPECT_EQ(start.player.Read("SystemNotificationTipDialog/confirmButton"), "first");
  }
};

TEST_F(HotUpdateTest, ARequiredUpdateThatFailsLeavesTheWorkingVersionAndSaysWhy) {
  TakeFirstVersion();
  Offer("2/required/Halcyra/Sound/a.mp3", "moo");
  Offer(std::string("2/required/Halcyra/") + kAsset, Template("second"));
  {
    Start start(folder_);
    start.critic.Tolerate(".unchecked");
    ASSERT_TRUE(start.IsHome());
    // Confirms the update and returns the next question. After each failure neither asset may have
    // changed: the sound could arrive well enough, but a version is put to use only as a whole.
    const auto retry = [&] {
      start.Open("HotUpdateTipDialog/confirmButton");
      EXPECT_EQ(InUse(kAsset), Template("first"));
      EXPECT_EQ(InUse("Sound/a.mp3"), "built in");
      return Question(start);
    };
    Question(start);
    Spoil(start, Template("second"), {503});
    EXPECT_THAT(retry(), testing::HasSubstr("interrupted"));
    // The reply succeeds but its bytes don't match the MD5 they were asked by, which counts as
    // damage and not as an interruption.
    Spoil(start, Template("second"), {200, Template("forged")});
    EXPECT_THAT(retry(), testing::HasSubstr("damaged"));
    Mend(start, Template("second"));
    // Writing a file below this path turns the path into a folder, so the download can't be saved
    // under that name.
    const std::string inTheWay = AssetVersionManager::Folder() + "/" + Md5(Template("second")) + ".unchecked";
    Files::Write(inTheWay + "/file", "");
    EXPECT_THAT(retry(), testing::HasSubstr("can't be saved"));
    Files::Delete(inTheWay);
    EXPECT_FALSE(engine::Run::Get<Window>().WantsToClose());
    // A required update can't be put off: closing its dialog asks the window to close.
    start.Open("HotUpdateTipDialog/CloseButton");
    EXPECT_TRUE(engine::Run::Get<Window>().WantsToClose());
  }
  Start again(folder_);
  EXPECT_EQ(InUse(kAsset), Template("first"));
  ASSERT_TRUE(again.IsHome());
  // The sound came through during the failed tries and is kept, so only the size of the template
  // is asked for.
  EXPECT_THAT(Question(again), testing::HasSubstr(fmt::format("({} B)", Template("second").size())))
      << "only the rest";
  again.Open("HotUpdateTipDialog/confirmButton");
  EXPECT_EQ(InUse(kAsset), Template("second"));
  EXPECT_EQ(InUse("Sound/a.mp3"), "moo");
}

TEST_F(HotUpdateTest, WhatIsDamagedLaterIsFetchedAgain) {
  TakeFirstVersion();
  // Damages one stored file, starts the game again and tells whether it asked to update. An empty
  // name damages nothing. Whatever the answer, the first version must be in use at the end.
  const auto isAskedAfterDamageTo = [&](const std::string& file) {
    // The question marks have the same length as the template, so the size alone can't give the
    // damage away.
    if (!file.empty()) Files::Write(folder_ + "/Bundles/" + file, std::string(Template("first").size(), '?'));
    Start start(folder_);
    EXPECT_TRUE(start.IsHome());
    start.Play(1);
    const bool isAsked = start.player.Sees("HotUpdateTipDialog");
    if (isAsked) start.Open("HotUpdateTipDialog/confirmButton");
    EXPECT_EQ(InUse(kAsset), Template("first"));
    return isAsked;
  };
  EXPECT_FALSE(isAskedAfterDamageTo(""));
  EXPECT_FALSE(isAskedAfterDamageTo("versions.json")) << "all files are here";
  // Stored files are named by the MD5 of their contents.
  EXPECT_TRUE(isAskedAfterDamageTo(Md5(Template("first"))));
}

TEST_F(HotUpdateTest, AManifestReplacesNothingButTemplatesClipsAndSounds) {
  Offer("1/required/Halcyra/Config.json", "{}");
  Start start(folder_);
  ASSERT_TRUE(start.IsHome());
  // The whole manifest is refused for a path of the wrong kind, and the player is told so.
  EXPECT_THAT(Question(start), testing::HasSubstr("don't belong"));
  EXPECT_EQ(InUse("Config.json"), "built in");

  // The first entry climbs out of the folder by its path, the second by its hash. The hash needs
  // the check as well because it becomes a file name.
  for (const AssetVersionEntry& entry :
       {AssetVersionEntry{"a", "../x", 1, Md5("x")}, {"a", "x", 1, "../../settings.json"}})
    EXPECT_EQ(engine::Run::Get<AssetVersionManager>().MissingManifests({.entries = {entry}})->refusal,
              DownloadError::Unsafe);
}

TEST_F(HotUpdateTest, OptionalAndComingVersionsArriveWithoutAQuestion) {
  Offer("1/optional/HalcyraDynamic/Sound/a.mp3", "moo");
  Offer("1/optional/HalcyraDynamic/Sound/b.mp3", "baa");
  Offer("2-coming/required/Halcyra/Sound/c.mp3", "oink");
  const auto play = [&](bool isCut) {
    Start start(folder_);
    // Only b.mp3 is cut off, yet a.mp3 stays built in too: an optional version also waits until it
    // is complete.
    if (isCut) Spoil(start, "baa", {503});
    EXPECT_TRUE(start.IsHome());
    start.Play(2);
    EXPECT_FALSE(start.player.Sees("HotUpdateTipDialog"));
    return InUse("Sound/a.mp3") + ", " + InUse("Sound/c.mp3");
  };
  EXPECT_EQ(play(true), "built in, built in");
  EXPECT_EQ(play(false), "moo, built in");
  // The new name makes the coming version the current one. Until then c.mp3 stayed built in, and
  // the next start uses it.
  std::filesystem::rename(folder_ + "/updates/2-coming", folder_ + "/updates/2");
  EXPECT_EQ(play(false), "moo, oink");
}

TEST_F(HotUpdateTest, TheExpeditionIsFetchedWhenThePlayerSetsOut) {
  Offer("1/games/IsLand/Sound/a.mp3", "splash");
  Start start(folder_);
  start.critic.Expect("there is no expedition now");
  ASSERT_TRUE(start.IsHome());
  // Tells whether the player has left the main scene within three seconds of asking for the
  // expedition.
  const auto setsOut = [&] {
    GameManager::IslandModule().EnterIslandGame(7, 1);
    start.Play(3);
    return !engine::Run::Get<GamePlayScenes>().GetIsMainGamePlay();
  };
  // The first try only opens the progress dialog, as the files of this game are not on the device
  // yet.
  EXPECT_FALSE(setsOut());
  Spoil(start, "splash", {503});
  start.Open("HotUpdateProgressDialog/confirmButton");
  EXPECT_THAT(start.player.Read("HotUpdateProgressDialog/content"), testing::HasSubstr("interrupted"));
  Mend(start, "splash");
  start.Open("HotUpdateProgressDialog/confirmButton");
  EXPECT_FALSE(start.player.Sees("HotUpdateProgressDialog"));
  EXPECT_EQ(InUse("Sound/a.mp3"), "splash");
  // With the files in place the same request now leads away from the island.
  EXPECT_TRUE(setsOut());
}

}  // namespace
}  // namespace game
