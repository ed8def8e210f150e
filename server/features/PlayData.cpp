/*
 * Keeps each player's values for the mini-games and answers the requests that read and change
 * them, open chests, buy or tell of events. Features put their PlayGame into a map that the realm
 * shares, and requests find it there by id. The player's state is then reached through
 * PlayStateOf, which first closes a season that is over, so it has to come before any direct edit.
 * A change of points goes through ReportPoints and CountWin, one of the level through ReachLevel,
 * and others through the game's own accept; SetPlayValue stores the outcome.
 */
#include "server/features/PlayData.h"

#include <ranges>

#include "engine/core/Lookup.h"
#include "engine/core/Numbers.h"
#include "engine/core/Run.h"
#include "game/protocol/ItemLists.h"
#include "game/protocol/game/minigames.pb.h"
#include "server/Allowance.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Mail.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr size_t kMostKept = 64 * 1024;  // bytes of a game
constexpr int kMostChanges = 300;        // of one request
// Games report their wins by themselves, so no more count than can be played. After a lost connection many
// come together.
constexpr Allowance kWins{.atOnce = 10, .seconds = 15};
constexpr int kWinsADay = 100;
// Levels go on when wins no longer count, and after hours without a connection.
constexpr Allowance kLevels{.atOnce = 100, .seconds = 15};
// FindValues sends these numbers to the client as they are, so their order matters.
enum ChestStatus { kChestClosed, kChestReady, kChestClaimed };

struct KnownPlayGames : std::map<int, PlayGame> {};

struct PlayState {
  // 0 marks a state that was only just made, which still has to get the game's first values.
  int season = 0;
  PlayValues values;
  std::vector<int> claimed;  // chests
  // Counted apart, so that levels can go on when the wins are used up.
  Used wins, levels;
  DailyCount winsToday;
  int level = 0;  // the player's when the season began for them: see WorthFor
  std::vector<game::GameplayChestConfigConfData> chests;  // that the player can reach; older data don't tell
  FIELDS(season, values, claimed, wins, levels, winsToday, level, chests)
};
struct PlayStates {
  std::map<int, PlayState> byGame;
  FIELDS(byGame)
};

const PlayGame& GameOf(Player& player, int id) {
  const auto& known = player.realm.Shared<KnownPlayGames>();
  const auto found = known.find(id);
  if (found == known.end()) throw Refusal{NetWorkErrorCode::ParamError, "there is no such game"};
  return found->second;
}

ChestStatus StatusOf(const game::GameplayChestConfigConfData& chest, const PlayState& state, int points) {
  // Asked first, since the points still suffice after a chest was opened, and it would look ready
  // again.
  if (std::ranges::count(state.claimed, chest.chestId) > 0) return kChestClaimed;
  return points >= chest.needPoints ? kChestReady : kChestClosed;
}

// A missing key, or a text that is no number, reads as 0.
int NumberIn(const PlayValues& values, const std::string& key) {
  return int(engine::ParseNumber<int64_t>(engine::ValueOr(values, key)).value_or(0));
}

// Names the claim both in the letter that SendLeftChests sends and in GetChest, which looks for it
// there. Were the two to differ, a chest in a letter could not be claimed from the game.
std::string ClaimOf(int chest) { return fmt::format("game chest {}", chest); }

// Sends what was reached and not opened, when its season is over or an update brings other chests.
void SendLeftChests(Player& player, const PlayGame& game, PlayState& state) {
  std::vector<LeftReward> left;
  // Goes by the chests saved with the state, not by today's content, which may no longer have the
  // ones that the player reached.
  for (const auto& chest : state.chests) {
    if (StatusOf(chest, state, NumberIn(state.values, game.points)) != kChestReady) continue;
    left.push_back({ClaimOf(chest.chestId), Sum(chest.rewardList), state.level});
    // Within a season the claims outlast a change of chests, so without this a chest that was sent
    // could be opened once more.
    state.claimed.push_back(chest.chestId);
  }
  SendWhatIsLeft(player, "chests_left", std::move(left));
}

// Brings a new season, or the game's very first.
const PlayState& PlayStateOf(Player& player, const PlayGame& game) {
  const int season = game.season.Current();
  auto chests = Data().gamePlay.playChestConfigList |
                std::views::filter([&](const auto& chest) { return chest.gamePlayId == game.id; });
  const auto isOfToday = [&](const PlayState& state) {
    return state.season == season && std::ranges::equal(state.chests, chests);
  };
  // Looks without editing first, so that a state which is up to date is only read.
  const PlayState* known = engine::FindValue(player.Get<PlayStates>().byGame, game.id);
  if (known && isOfToday(*known)) return *known;

  PlayState& state = player.Edit<PlayStates>().byGame[game.id];
  if (state.season == 0) state.values = game.first;
  // Older data have no chests saved. They get today's, so that in a running season nothing counts
  // as changed, and in one that is over there is a list to send from.
  if (state.chests.empty()) state.chests.assign(chests.begin(), chests.end());
  if (isOfToday(state)) return state;
  // Has to come before the lines below, as it reads the old chests, claims, points and level that
  // they replace.
  SendLeftChests(player, game, state);
  state.chests.assign(chests.begin(), chests.end());
  // Only the chests were others: points, claims and level stay as they are until the season ends.
  if (state.season == season) return state;
  state.season = season;
  // Kept for the whole season, so that a chest's worth doesn't change when the player rises a
  // level in between.
  state.level = CountItem(player, game::kLevelKey);
  state.claimed.clear();
  if (!game.points.empty()) state.values[game.points] = "0";
  return state;
}

std::string AddNumbers(const std::string& before, const std::string& more) {
  // A key without a value counts as 0, so "" and "3" give "3". The sum is held between 0 and
  // kMostCount: "5" and "-8" give "0".
  const auto added = engine::ParseNumber<int64_t>(more),
             known = before.empty() ? 0 : engine::ParseNumber<int64_t>(before);
  if (!added || !known) throw Refusal{NetWorkErrorCode::ParamError, "only numbers can be added"};
  if (std::abs(*added) > game::kMostCount) throw Refusal{NetWorkErrorCode::ParamError, "that is too much"};
  return std::to_string(std::clamp<int64_t>(*known + *added, 0, game::kMostCount));
}

// How many of the points that a game reports are a win's.
int CountWin(Player& player, const PlayGame& game, int points) {
  PlayState& state = player.Edit<PlayStates>().byGame[game.id];
  // Taken from a copy, which is stored only once the game has granted points. A win that brings
  // nothing uses up neither the allowance nor the day's count.
  Used wins = state.wins;
  if (state.winsToday.Today() >= kWinsADay || !wins.Take(kWins)) return 0;
  points = game.win(player, points);
  if (points < 1) return 0;
  state.wins = wins;
  state.winsToday.Add();
  Did(player, {Verb::Won, game.id});
  return points;
}

// What a game says that its points are now. They never fall.
void ReportPoints(Player& player, const PlayGame& game, const std::string& text) {
  const auto reported = engine::ParseNumber<int>(text);
  const int before = PlayNumber(player, game.id, game.points);
  if (!reported) throw Refusal{NetWorkErrorCode::ParamError, "points are whole numbers"};
  if (!game.win || *reported <= before) return;
  // The game reports a total, and what it has more than the stored one is taken as the win. With
  // 10 stored and 14 reported, CountWin gets 4; if it grants 3 of them, 13 is stored.
  SetPlayValue(player, game.id, game.points,
               std::to_string(before + CountWin(player, game, *reported - before)));
}

// Whether the player is on the next level. After a lost connection, a game tells of earlier ones again.
bool ReachLevel(Player& player, const PlayGame& game, const PlayChange& change) {
  // From level 5, a report of 6 is a step, 7 is refused, and 5 or less leaves the value as it is.
  // The allowance is asked last, so that only a real step uses it.
  const auto before = engine::ParseNumber<int>(change.before), after = engine::ParseNumber<int>(change.after);
  if (!before || !after || *after > *before + 1)
    throw Refusal{NetWorkErrorCode::ParamError, "levels are won one by one"};
  return *after > *before && player.Edit<PlayStates>().byGame[game.id].levels.Take(kLevels);
}

// --- Requests ---

void StartPlay(Player& player, const ws::StartGamePlay& request, ws::StartGamePlayResp& reply) {
  reply.set_gameplayid(request.gameplayid());
  const PlayGame& game = GameOf(player, request.gameplayid());
  if (game.start) return game.start(player, request, reply);
  for (const auto& [key, value] : PlayStateOf(player, game).values) (*reply.mutable_playdata())[key] = value;
}

void FindValues(Player& player, const ws::PlayDataFindReq& request, ws::PlayDataFindResp& reply) {
  reply.set_gameplayid(request.gameplayid());
  // Without a season the client takes the game for closed.
  if (!player.realm.Shared<KnownPlayGames>().contains(request.gameplayid())) return;
  const PlayGame& game = GameOf(player, request.gameplayid());
  const PlayState& state = PlayStateOf(player, game);
  for (const std::string& key : request.keys()) {
    if (const auto* value = engine::FindValue(state.values, key)) (*reply.mutable_playdata())[key] = *value;
  }
  reply.set_seasonstarttime(game.season.Start(state.season));
  reply.set_seasonendtime(game.season.End(state.season) - 1);
  const int points = PlayNumber(player, game.id, game.points);
  for (const auto& row : Data().gamePlay.playChestConfigList) {
    if (row.gamePlayId != game.id) continue;
    ws::ChestInfo& chest = *reply.add_chestlist();
    chest.set_chestid(row.chestId);
    chest.set_cheststatus(StatusOf(row, state, points));
    // Valued by the same level as in GetChest, so the player gets what was shown here.
    game::WriteItems(WorthFor(player, row.rewardList, state.level), *chest.mutable_rewards());
  }
}

void ChangeValue(Player& player, const PlayGame& game, const ws::DataAction& action) {
  // Games without points or a level have empty names for those keys, and an empty key would be
  // taken for them below.
  if (action.key().empty()) throw Refusal{NetWorkErrorCode::ParamError, "no such value is kept"};
  const PlayState& state = PlayStateOf(player, game);
  // A copy, since accept may change the values while PlayChange still refers to this text.
  const std::string before = engine::ValueOr(state.values, action.key());
  // Deleting is setting to an empty text, which SetPlayValue turns into erasing the key. Any other
  // action than these two sets the value as it was sent.
  const std::string after = action.action() == ws::INCR  ? AddNumbers(before, action.value())
                            : action.action() == ws::DEL ? ""
                                                         : action.value();
  const bool takesAny = player.realm.isForDevelopers;
  const PlayChange change{action.key(), before, after};
  const auto isNew = [&] {
    if (change.key == game.level) return ReachLevel(player, game, change);
    if (!game.accept) throw Refusal{NetWorkErrorCode::ParamError, "this game keeps no such thing"};
    return game.accept(player, change);
  };
  // ReportPoints has stored what counts by itself. Only a developers' realm goes on, and stores
  // the reported number over it.
  if (change.key == game.points) {
    ReportPoints(player, game, after);
    if (!takesAny) return;
  } else {
    // In a developers' realm neither a refusal nor a false keeps the value from being written.
    // Elsewhere the refusal goes on to the caller unchanged.
    try {
      if (!isNew() && !takesAny) return;
    } catch (const Refusal&) {
      if (!takesAny) throw;
    }
  }
  SetPlayValue(player, game.id, action.key(), after);
}

// The reply has the values as they are now. After a refusal those are the old ones, which the game goes back
// to.
void ChangeValues(Player& player, const ws::PlayDataActionReq& request, ws::PlayDataActionResp& reply) {
  reply.set_gameplayid(request.gameplayid());
  const PlayGame& game = GameOf(player, request.gameplayid());
  const auto tell = [&] {
    const PlayValues& values = PlayStateOf(player, game).values;
    for (const ws::DataAction& action : request.dataactionlist()) {
      (*reply.mutable_playdata())[action.key()] = engine::ValueOr(values, action.key());
    }
  };
  if (request.dataactionlist_size() > kMostChanges)
    throw Refusal{NetWorkErrorCode::ParamError, "too many changes at once"};
  // Fills the reply before anything changes, so that the old values are in it if a change throws.
  // The second call writes over them, with an empty text for a key that is gone.
  tell();
  for (const ws::DataAction& action : request.dataactionlist()) ChangeValue(player, game, action);
  tell();
}

void GetChest(Player& player, const ws::PlayDataChestReq& request, ws::PlayDataChestResp& reply) {
  reply.set_gameplayid(request.gameplayid());
  const PlayGame& game = GameOf(player, request.gameplayid());
  const auto* row = Data().gamePlay.playChestConfigDic.Find(request.chestid());
  if (!row || row->gamePlayId != game.id)
    throw Refusal{NetWorkErrorCode::ParamError, "there is no such chest"};
  const PlayState& state = PlayStateOf(player, game);
  // A chest that isn't ready may still be waiting in a letter. One reached last season but not
  // opened was sent when the season changed; with the points back at 0 it is closed here, and its
  // reward comes out of the letter.
  const bool isReady = StatusOf(*row, state, NumberIn(state.values, game.points)) == kChestReady;
  const std::vector<ItemConf> rewards = isReady ? WorthFor(player, row->rewardList, state.level)
                                                : TakeOutOfLetter(player, ClaimOf(row->chestId));
  if (isReady) player.Edit<PlayStates>().byGame[game.id].claimed.push_back(row->chestId);
  game::WriteItems(GiveRewards(player, rewards), *reply.mutable_rewards());
}

void BuyInGame(Player& player, const ws::PlayDataExchangeReq& request) {
  const PlayGame& game = GameOf(player, request.gameplayid());
  if (!game.exchange) throw Refusal{NetWorkErrorCode::ParamError, "nothing is sold there"};
  game.exchange(player, request.exchangeid());
}

void TellOfEvent(Player& player, const ws::GamePlayEvent& request, ws::GamePlayEventResp& reply) {
  reply.set_gameplayid(request.gameplayid());
  const PlayGame& game = GameOf(player, request.gameplayid());
  if (!game.event) throw Refusal{NetWorkErrorCode::ParamError, "nothing happens there"};
  game.event(player, request, reply);
}

// Calls PlayStateOf only for what it does on the way: left chests are sent even if the player
// doesn't open the game again. Games that the player never began are passed over, so no state is
// made for them.
void EndSeasons(Player& player, int) {
  for (const auto& [id, game] : player.realm.Shared<KnownPlayGames>())
    if (player.Get<PlayStates>().byGame.contains(id)) PlayStateOf(player, game);
}

}  // namespace

void AddPlayGame(Service& game, PlayGame play) {
  // Read before play is moved from.
  const int id = play.id;
  if (!game.realm.Shared<KnownPlayGames>().try_emplace(id, std::move(play)).second)
    throw std::logic_error("two features add one mini-game");
}

const PlayValues& PlayValuesOf(Player& player, int game) {
  return PlayStateOf(player, GameOf(player, game)).values;
}

void SetPlayValue(Player& player, int game, const std::string& key, const std::string& value) {
  // Also makes sure that the state exists, with its first values and the present season, before it
  // is edited below.
  const PlayValues& values = PlayValuesOf(player, game);
  // A value that stays the same causes no edit and no count of the size.
  if (engine::ValueOr(values, key) == value) return;
  PlayValues& edited = player.Edit<PlayStates>().byGame[game].values;
  if (value.empty()) {
    edited.erase(key);
    return;
  }
  edited[key] = value;
  // Keys count as well as texts, so many short values can reach the limit too. Exactly kMostKept
  // bytes still pass. Erasing returns earlier, as it can only make the sum smaller.
  size_t kept = 0;
  for (const auto& [name, text] : edited) kept += name.size() + text.size();
  if (kept > kMostKept) throw Refusal{NetWorkErrorCode::ParamError, "too much to keep"};
}

int PlayNumber(Player& player, int game, const std::string& key) {
  return NumberIn(PlayValuesOf(player, game), key);
}

FEATURE(PlayData) {
  game.Answer("gameplay.start", StartPlay);
  game.Answer("gameplay.data.find", FindValues);
  game.Answer("gameplay.data.action", ChangeValues);
  game.Answer("gameplay.chest.get", GetChest);
  game.Answer("gameplay.exchange", BuyInGame);
  game.Answer("gameplay.event", TellOfEvent);
  on.NewPeriod("ended games", kDays, EndSeasons);
}

}  // namespace server
