// The mini-games' tables come from the server, and nothing that arrives can spoil those that work.
#include "game/minigames/hub/GameTables.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/Zip.h"
#include "game/protocol/game/session.pb.h"
#include "tests/TestServer.h"

namespace game {
namespace {

// Offers game tables as archives from a test server and checks which tables the game ends up
// reading. Offer sets the bytes the page returns and passes their name and checksum to GameTables,
// while Update plays until the download task has answered, then reads the text from the config
// folder. The test keeps one GameTables throughout, so each step depends on what the steps before
// it left in place.
class GameTablesTest : public testing::Test, protected TestServer {
 protected:
  GameTablesTest() {
    server.routes.pages["/tables"] = [this](const server::Request&) {
      ++asked_;
      return server::Reply{status_, bytes_};
    };
  }
  // The server offers this archive, and names that checksum for it.
  void Offer(std::string archive, std::string md5 = "", std::string name = "MergeConfig.zip") {
    bytes_ = std::move(archive);
    ws::GetGameConfigResp config;
    *config.add_baseconfiglist() = ws::BaseConfig({.key = name,
                                                   .md5 = md5.empty() ? engine::Md5(bytes_) : md5,
                                                   .url = web.Url("/tables"),
                                                   .gameplayid = int(GameModuleId::Merge)});
    tables_.InitByGameConfig(config);
  }
  // Whether the game can be played, and by which tables.
  std::string Update() {
    std::optional<bool> isThere;
    // The lambda captures nothing and takes references as parameters, because a coroutine keeps
    // its parameters in its frame, while captures would go with the temporary lambda.
    engine::Forget([](GameTables& tables, std::optional<bool>& isThere) -> engine::Task<> {
      isThere = co_await tables.OnDownloadConf(GameModuleId::Merge);
    }(tables_, isThere));
    for (int i = 0; i < 200 && !isThere; ++i) Play(0.1);
    if (!isThere.value_or(false)) return "none";
    return GameTables::GetTextForStreamingAssetsEdit(GameTables::ConfigPath(GameModuleId::Merge) +
                                                     "/Chess.csv");
  }
  static std::string Archive(const std::string& text) {
    return engine::Zip({{"MergeConfig/Chess.csv", text}});
  }

  engine::LogCapture log_;
  GameTables tables_;
  std::string bytes_;
  int status_ = 200, asked_ = 0;
};

TEST_F(GameTablesTest, NewTablesTakeThePlaceOfOldOnesAndBrokenOnesDont) {
  Offer(Archive("first"));
  EXPECT_EQ(Update(), "first");
  EXPECT_EQ(Update(), "first");
  EXPECT_EQ(asked_, 1) << "what is here isn't fetched again";

  const std::string second = Archive("second");
  Offer(second.substr(0, second.size() / 2), engine::Md5(second));  // damaged on its way
  EXPECT_EQ(Update(), "first");
  // The damaged archive costs four requests in one Update before the old tables are settled for.
  EXPECT_EQ(asked_, 1 + 4);
  Offer("this is no archive");
  EXPECT_EQ(Update(), "first");
  Offer(engine::Zip({{"Chess.csv", "at the top"}}));
  EXPECT_EQ(Update(), "first");
  Offer(engine::Zip({{"MergeConfig/../../../Chess.csv", "elsewhere"}}));
  EXPECT_EQ(Update(), "first");
  Offer(second, "", "../../MergeConfig.zip");
  EXPECT_EQ(Update(), "first");
  // The archive itself is good here, so the failing status alone must keep the old tables.
  status_ = 500;
  Offer(second);
  EXPECT_EQ(Update(), "first");

  status_ = 200;
  // There is no new Offer: the one that failed with 500 is still wanted, and the next Update
  // fetches it.
  EXPECT_EQ(Update(), "second");
  engine::Files::Delete(GameTables::ConfigPath(GameModuleId::Merge));
  EXPECT_EQ(Update().empty(), false) << "the archive is unpacked again, or the one that ships with the game";
}

}  // namespace
}  // namespace game
