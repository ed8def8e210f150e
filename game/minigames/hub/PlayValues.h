// What the game server keeps of the mini-games: texts by key, for each game its own. The client changes its
// copy first and then tells the server; only replies bring the truth back.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Fields.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/GameModuleId.h"

namespace game {

struct GameplayChestConfigConfData;

using PlayPairs = std::vector<std::pair<std::string, std::string>>;

enum class PlayDataAction { Set, Incr, Del };
struct DataAction {
  PlayDataAction action = PlayDataAction::Set;
  std::string key, value;  // of Incr: what to add
};

// A chest of the season, for a game's points.
struct ChestInfo {
  static constexpr int kClaimed = 2;
  // From a game's first to its last. So many are shown at a time.
  static constexpr std::string_view kIcons[] = {"Icon_SmallChest", "Icon_MiddleChest",
                                                "Icon_MusteriousChest_1"};
  int chestId = 0, chestStatus = 0;
  std::vector<ItemConf> rewards;
  int from = 0;           // points that the chest shown before it takes
  std::string_view icon;  // the later, the larger

  // Null for one that the configuration doesn't know, which can't be reached.
  const GameplayChestConfigConfData* Config() const;
  int PointsNeeded() const;
  // With so many points it can be opened, and hasn't been yet.
  bool IsReady(int points) const { return chestStatus != kClaimed && points >= PointsNeeded(); }
};

struct PlayValues {
  // --- Requests, without waiting for the reply ---
  static void SendGetGameplayData(GameModuleId game, const std::vector<std::string>& keys);
  static void SendChangeData(GameModuleId game, PlayDataAction action, std::string key, std::string value);
  static void SendChangeData(GameModuleId game, const std::vector<DataAction>& changes);
  static void SendGetGameplayChestReward(GameModuleId game, int chestId);

  // --- Reading ---
  // In the order of their keys.
  static PlayPairs PairsOf(const ws::PlayDataFindResp& reply);
  static PlayPairs PairsOf(const ws::PlayDataActionResp& reply);
  static PlayPairs PairsOf(const ws::StartGamePlayResp& reply);
  static std::vector<ChestInfo> ChestsOf(const ws::PlayDataFindResp& reply);
  // By their ids: the first that isn't claimed, the one after it and the season's last, which is worth
  // playing for from the start.
  static std::vector<ChestInfo> NextOf(std::vector<ChestInfo> chests);

  // New values take the place of those with the same key; others go to the end. The first of a key counts.
  static void MergeInto(PlayPairs& values, const PlayPairs& changes);
  // Null when there is none.
  static const std::string* Find(const PlayPairs& values, std::string_view key);
  // 0 when there is none, and when it is no number.
  static int GetGameDataByKeyAndData(const PlayPairs& values, std::string_view key);

  // The value that the text spells: a number, "True", "false" or any text. Throws std::invalid_argument.
  template <class T>
  static T ConvertToType(std::string_view text) {
    T value{};
    Convert(engine::FieldKind<T>::type, text, &value);
    return value;
  }
  // Sets the target's field of exactly that name. Nothing happens when it has none; throws as ConvertToType.
  template <class T>
  static void SetDataByName(T& target, std::string_view name, std::string_view value) {
    const engine::Field* field = engine::RecordOf<T>().Find(name);
    if (field && field->name == name) Convert(*field->type, value, field->In(&target));
  }

 private:
  static void Convert(const engine::FieldType& type, std::string_view text, void* value);
};

}  // namespace game
