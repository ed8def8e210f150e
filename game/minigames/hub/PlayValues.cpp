/*
 * Carries the values and chests of the mini-games between client and game server, and turns
 * replies into plain lists. Requests go out as websocket events and return nothing; a reply that
 * comes later is read through PairsOf and ChestsOf, and MergeInto lays such pairs over a list that
 * the caller holds. NextOf then narrows the chests to the few that are shown and works out their
 * icons and starting points. No state is kept here: lists belong to the caller. Reading a number
 * by key turns bad text into 0, while Convert throws std::invalid_argument for it.
 */
#include "game/minigames/hub/PlayValues.h"

#include "engine/core/Numbers.h"
#include "game/config/ConfigModule.h"
#include "game/config/NewConfigTable.h"
#include "game/config/records/GamePlayConfig.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

// A protobuf map iterates in no fixed order, so the pairs are sorted to make the result
// repeatable.
PlayPairs InOrder(const google::protobuf::Map<std::string, std::string>& values) {
  PlayPairs pairs(values.begin(), values.end());
  std::ranges::sort(pairs);
  return pairs;
}

// Writes the target only after the text has been parsed, so on a throw it keeps what it had. The
// pointer must lead to a T; Convert picks T by the field's kind and size.
template <class T>
void Parse(std::string_view text, void* value) {
  const std::optional<T> number = ParseNumber<T>(text);
  if (!number) throw std::invalid_argument(fmt::format("'{}' is no such number", text));
  *static_cast<T*>(value) = *number;
}

}  // namespace

// --- Chests ---

const GameplayChestConfigConfData* ChestInfo::Config() const {
  return GameManager::ConfigModule().newConfigTable.gamePlayConfig->playChestConfigDic.Find(chestId);
}

// A chest without a row asks for kMostCount points, so IsReady stays false for smaller totals.
int ChestInfo::PointsNeeded() const {
  const GameplayChestConfigConfData* row = Config();
  return row ? row->needPoints : kMostCount;
}

// --- Requests ---

void PlayValues::SendGetGameplayData(GameModuleId game, const std::vector<std::string>& keys) {
  ws::PlayDataFindReq request({.gameplayid = int(game)});
  for (const std::string& key : keys) request.add_keys(key);
  WebsocketClient::SendEvent("gameplay.data.find", request);
}

void PlayValues::SendChangeData(GameModuleId game, PlayDataAction action, std::string key,
                                std::string value) {
  SendChangeData(game, {{action, std::move(key), std::move(value)}});
}

void PlayValues::SendChangeData(GameModuleId game, const std::vector<DataAction>& changes) {
  ws::PlayDataActionReq request({.gameplayid = int(game)});
  for (const DataAction& change : changes) {
    ws::DataAction& action = *request.add_dataactionlist();
    // The action crosses over by its number, so Set, Incr and Del must stand in the same order as
    // in the protocol's enum.
    action.set_action(ws::PlayDataAction(change.action));
    action.set_key(change.key);
    action.set_value(change.value);
  }
  WebsocketClient::SendEvent("gameplay.data.action", request);
}

void PlayValues::SendGetGameplayChestReward(GameModuleId game, int chestId) {
  WebsocketClient::SendEvent("gameplay.chest.get",
                             ws::PlayDataChestReq({.gameplayid = int(game), .chestid = chestId}));
}

// --- Reading ---

PlayPairs PlayValues::PairsOf(const ws::PlayDataFindResp& reply) { return InOrder(reply.playdata()); }
PlayPairs PlayValues::PairsOf(const ws::PlayDataActionResp& reply) { return InOrder(reply.playdata()); }
PlayPairs PlayValues::PairsOf(const ws::StartGamePlayResp& reply) { return InOrder(reply.playdata()); }

std::vector<ChestInfo> PlayValues::ChestsOf(const ws::PlayDataFindResp& reply) {
  std::vector<ChestInfo> chests;
  for (const ws::ChestInfo& chest : reply.chestlist())
    chests.push_back({chest.chestid(), chest.cheststatus(), ToItemConfs(chest.rewards())});
  return chests;
}

std::vector<ChestInfo> PlayValues::NextOf(std::vector<ChestInfo> chests) {
  constexpr size_t kShown = std::size(ChestInfo::kIcons);
  // The steps below take a chest's place in the list for its rank, so sorting comes first.
  std::ranges::stable_sort(chests, {}, &ChestInfo::chestId);
  for (size_t i = 0; i < chests.size(); ++i) {
    // Spreads the three icons evenly over the whole season, before any chest is dropped. Of seven
    // chests, places 0 to 2 get the first icon, 3 and 4 the second, 5 and 6 the third. With fewer
    // than three the divisor stays 3, so two chests get the first and second.
    chests[i].icon = ChestInfo::kIcons[i * kShown / std::max(kShown, chests.size())];
    if (i > 0) chests[i].from = chests[i - 1].PointsNeeded();
  }
  const auto isOpen = [](const ChestInfo& chest) { return chest.chestStatus != ChestInfo::kClaimed; };
  const auto first = std::ranges::find_if(chests, isOpen) - chests.begin(),
             last = std::max<ptrdiff_t>(0, std::ssize(chests) - ptrdiff_t(kShown));
  // Drops the claimed chests in front, but leaves three where there were as many. Of ten with four
  // claimed, min(4, 7) drops four; if all ten are claimed, min(10, 7) still leaves the last three.
  chests.erase(chests.begin(), chests.begin() + std::min(first, last));
  if (chests.size() > kShown) {
    // Keeps the first two and the last. The last one's start is then set anew, because the chest
    // now shown before it is another than in the full list.
    chests.erase(chests.begin() + kShown - 1, chests.end() - 1);
    chests.back().from = chests[kShown - 2].PointsNeeded();
  }
  return chests;
}

void PlayValues::MergeInto(PlayPairs& values, const PlayPairs& changes) {
  // Both sets of views point into strings of the two lists. Values therefore must not grow inside
  // the loop, as moving its strings could leave the views dangling; new pairs wait in added.
  // Merging b:5, c:7, b:9 into a:1, b:2 gives a:1, b:5, c:7.
  std::unordered_map<std::string_view, size_t> places;
  for (size_t i = 0; i < values.size(); ++i) places.try_emplace(values[i].first, i);
  std::unordered_set<std::string_view> done;
  PlayPairs added;
  for (const auto& [key, value] : changes) {
    if (!done.insert(key).second) continue;
    if (const auto known = places.find(key); known != places.end())
      values[known->second].second = value;
    else
      added.emplace_back(key, value);
  }
  std::ranges::move(added, std::back_inserter(values));
}

const std::string* PlayValues::Find(const PlayPairs& values, std::string_view key) {
  const auto found = std::ranges::find(values, key, &PlayPairs::value_type::first);
  return found == values.end() ? nullptr : &found->second;
}

int PlayValues::GetGameDataByKeyAndData(const PlayPairs& values, std::string_view key) {
  const std::string* value = Find(values, key);
  return value ? ParseNumber<int>(*value).value_or(0) : 0;
}

void PlayValues::Convert(const engine::FieldType& type, std::string_view text, void* value) {
  using Kind = engine::FieldType::Kind;
  // This holds for text fields too: they can't be set to an empty string this way.
  if (text.empty()) throw std::invalid_argument("Data cannot be null or empty.");
  if (type.kind == Kind::Text) {
    *static_cast<std::string*>(value) = text;
    return;
  }
  if (type.kind == Kind::Int && type.size == 4) return Parse<int>(text, value);
  if (type.kind == Kind::Int && type.size == 8) return Parse<int64_t>(text, value);
  if (type.kind == Kind::Float && type.size == 4) return Parse<float>(text, value);
  if (type.kind == Kind::Bool) {
    std::string lower(text);
    // Case is ignored, so "True" and "TRUE" pass, but "1" throws. The unsigned char matters, as
    // std::tolower is undefined for negative values other than EOF.
    std::ranges::transform(lower, lower.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    if (lower != "true" && lower != "false")
      throw std::invalid_argument(fmt::format("'{}' is neither true nor false", text));
    *static_cast<bool*>(value) = lower == "true";
    return;
  }
  throw std::invalid_argument("Conversion to this type is not supported.");
}

}  // namespace game
