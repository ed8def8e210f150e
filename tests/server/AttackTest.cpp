// A stranger's program attacks the real server: one that shares no code with the game.
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>

#include "engine/core/Clock.h"
#include "engine/core/Database.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Run.h"
#include "game/app/OwnServer.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Tile.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/Server.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/Production.h"
#include "server/neighbours/Growth.h"
#include "server/social/Groups.h"
#include "tests/TempFolder.h"
#include "tests/game/minigames/hub/FirstIsland.h"

namespace server {
namespace {

using engine::JsonValue;

double Utc() {
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

// Accounts as a stranger could have made them by playing, and what they have.
class World {
 public:
  explicit World(const std::string& folder) {
    engine::Run::Get<engine::Clock>().SetUtc(Utc());
    Server server(folder + "/server.db");
    server.realm.Do([&] {
      for (const char* name : {"victim", "thief", "liar", "leaver", "broken"})
        facts_.Set(name, MakePlayer(server, name, 14));  // the leagues are open
      for (int i = 0; i < 6; ++i) mules_.Add(MakePlayer(server, "mule", 6));
      facts_.Set("cell", FreeCell(server.realm.GetPlayer(int(mules_[0]["id"].Int()))));
      facts_.Set("mules", mules_);
      facts_.Set("products", BusyWorkshops(PlayerCalled(server, "victim")));
      facts_.Set("fields", GrowingFields(PlayerCalled(server, "thief")));
    });
    engine::Database(folder + "/server.db")
        .Execute("UPDATE lists SET value = 'damaged' WHERE key = ?",
                 std::vector<engine::DbValue>{engine::Sha256(facts_["broken"]["token"].Text())});
    facts_.Set("repair", JsonValue::List{game::kIsland, game::kPier, PartOfPier(), game::kDiamondKey});
    facts_.Set("mail", folder + "/mail.txt");
    facts_.Set("world", WorldChannel().id);
  }
  std::string Facts() const { return engine::ToJson(facts_); }

 private:
  static JsonValue MakePlayer(Server& server, const std::string& name, int level) {
    const Accounts::Guest guest = server.accounts.MakeGuest();
    Player& player = server.realm.GetPlayer(guest.player);
    GrowIsland(player, level);
    if (name != "mule") player.Edit<Profile>().name = name;
    return JsonValue::Object{{"id", guest.player}, {"token", guest.token}, {"name", name}};
  }
  Player& PlayerCalled(Server& server, const char* name) {
    return server.realm.GetPlayer(int(facts_[name]["id"].Int()));
  }
  // What lies in the decoration workshop is no product.
  static JsonValue BusyWorkshops(Player& player) {
    JsonValue workshops(JsonValue::List{});
    for (auto& [id, product] : EditProducts(player, Now())) {
      if (GetBuilding(player, id).unit != game::kDecorationFactory) continue;
      game::ProductSlot& slot = product.output.at(0);
      slot.itemId = kBush;
      slot.state = game::SlotStatus::Complete;
      slot.finishTime = Now();
      workshops.Add(JsonValue::List{id, slot.productId, slot.itemId});
    }
    return workshops;
  }
  // Where the player can lay a tile.
  static int FreeCell(Player& player) {
    const auto& island = player.Get<Island>();
    const game::CellSet land = Land(island);
    for (const engine::IVec3 cell :
         game::CellRect{{0, 0, 0}, {game::CellSet::kSide, 0, game::CellSet::kSide}})
      if (land.IsFree(cell) && game::places::IsFirmGround(cell) && !TileAt(island.floors, cell) &&
          !TileAt(island.terrain, cell))
        return game::Tile::Id(cell, 0);
    throw std::logic_error("the island is full");
  }
  static int PartOfPier() {
    const game::ActivityLandConfig& islands = Data().islands;
    const int pier = islands.islandInfo.at(game::kIsland).layoutDic.Find(game::kPier)->goodId;
    return game::FindRow(islands.islandGoods, &game::IslandGoodsData::goodId, pier)->costs.front().id;
  }
  // The player's fields, with crops that grow for most of an hour yet.
  static JsonValue GrowingFields(Player& player) {
    JsonValue fields(JsonValue::List{});
    for (auto& [id, product] : EditProducts(player, Now())) {
      if (GetBuilding(player, id).unit != game::kPlowland) continue;
      product.output[0].itemId = game::kWheat;
      product.output[0].state = game::SlotStatus::InProduct;
      product.output[0].finishTime = Now() + 50 * kMinute;
      fields.Add(id);
    }
    return fields;
  }

  static constexpr int kBush = 50105;
  JsonValue facts_, mules_{JsonValue::List{}};
};

TEST(AttackTest, AStrangersProgramGetsNowhere) {
  const TempFolder folder;
  engine::Run run;
  engine::Files::Write(std::string(folder) + "/facts", World(folder).Facts());
  // With the sanitizers it would keep what it has freed, which isn't memory that an attack holds.
  setenv("ASAN_OPTIONS", "quarantine_size_mb=1", true);
  const game::OwnServer server(folder);
  unsetenv("ASAN_OPTIONS");
  const auto script = engine::Files::Project("tests/server/attack.py");
  const std::string command = fmt::format("python3 '{0}' {1} '{2}/facts' {3} >'{2}/said' 2>&1", script,
                                          server.Url(), std::string(folder), server.Process());
  const int status = std::system(command.c_str());
  const std::string said = engine::Files::Read(std::string(folder) + "/said").value_or("");
  EXPECT_EQ(status, 0) << said;
  EXPECT_NE(said.find("got nowhere"), said.npos);
}

}  // namespace
}  // namespace server
