// Coming into the game: its configuration, the player's state, and the clock.
#include <set>

#include "engine/core/Numbers.h"
#include "engine/core/Run.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "server/AssetVersions.h"
#include "server/Calendar.h"
#include "server/ConfigFiles.h"
#include "server/Hooks.h"
#include "server/content/Content.h"
#include "server/content/Settings.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Leagues.h"
#include "server/features/Snapshot.h"
#include "server/features/Weather.h"

namespace server {

namespace {

// The version of the oldest game that understands this server: rises with changes that break older ones.
constexpr int kOldestGame = 100;

bool IsTooOld(const Request& signIn) {
  const auto version = engine::ParseNumber<int>(signIn.Query("cvc"));
  return version && *version < kOldestGame;
}

ws::PushServerTimeToClientResp Time() { return ws::PushServerTimeToClientResp({.servertime = Now()}); }

// Players whose game took its time from somewhere within a second, and so is up to a second behind: a wait
// of a minute would begin at 1:01.
struct InexactClocks {
  std::set<int> players;
};

void TellTimeExactly(Player& player) {
  if (player.realm.Shared<InexactClocks>().players.erase(player.id)) player.Push("user.server.time", Time());
}

void TellSettings(Player& player) {
  player.realm.Shared<InexactClocks>().players.insert(player.id);
  ws::GetGameConfigResp config({.servertime = Now()});
  engine::Run::Get<ConfigFiles>().Announce(player.signIn.Header("host"), player.realm.World(), config);
  TellUnlockLevels(player, config);
  *config.mutable_gameconfig() = GameSettings();
  engine::Run::Get<AssetVersions>().Announce(player.signIn.Header("host"), *config.mutable_gameconfig());
  auto& settings = *config.mutable_gameconfig()->mutable_clientexcfg();
  settings[game::kDoneOnceSetting] = "1";
  settings["createGroupLv"] = std::to_string(UnlockLevel(player, Gate::LaborUnion));
  PlanWeather(config);
  PlanClanLeague(*config.mutable_gameconfig());
  player.Push("user.game.config", config);
}

void EnterGame(Player& player) {
  if (IsTooOld(player.signIn)) {
    player.Push("game.upgrade.cvc", ws::PushUpgradeCvc({.cvc = kOldestGame}));
  }
  TellSettings(player);
  player.Push("user.asset.get", TakeSnapshot(player));
  // After a silent reconnect the client is still in the game.
  if (player.signIn.Query("reconnect") != "1") player.Push("game.enter.v2", ws::PushEnterGame());
}

void TellState(Player& player) {
  for (auto* tell : player.realm.Shared<Hooks>().states) tell(player);
}

void GetState(Player& player, const ws::GetUserAssetReq&, ws::GetUserAssetResp& reply) {
  reply = TakeSnapshot(player);
  TellState(player);
}

// A level opens features, and raises what is to be won.
void TellNewLevel(Player& player, DeedList deeds) {
  if (player.IsOnline() && CountDeeds(deeds, {Verb::Earned, game::kLevelKey}) > 0) TellState(player);
}

void GetTime(Player& player, const ws::PushServerTimeToClientReq&, ws::PushServerTimeToClientResp& reply) {
  player.realm.Shared<InexactClocks>().players.insert(player.id);
  reply = Time();
}
void ReportProgress(Player&, const ws::ReportProgressReq&, ws::ReportProgressResp&) {}

}  // namespace

void AddLevelNews(Hooks& on) { on.Deeds(TellNewLevel); }

void AddSession(Service& on) {
  on.OnEnter(EnterGame);
  // The settings name the week of the clans' league.
  on.realm.Shared<Hooks>().NewPeriod("settings", kWeeks, [](Player& player, int) {
    if (player.IsOnline()) TellSettings(player);
  });
  on.Answer("user.asset.get", GetState);
  on.Answer("user.server.time", GetTime);
  on.EverySecond(TellTimeExactly);
  on.Answer("user.report.progress", ReportProgress);
}

}  // namespace server
