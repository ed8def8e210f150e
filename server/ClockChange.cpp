#include "server/ClockChange.h"

#include <google/protobuf/unknown_field_set.h>

#include "engine/core/JsonValue.h"
#include "engine/core/Log.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/GameYears.h"
#include "server/Calendar.h"

namespace server {
namespace {

using engine::JsonValue;

constexpr int kNoted = kMinute;  // so often the time is stored, and less is no mistake of a clock
constexpr int64_t kFarthest = 2 * 365 * kDay;  // nothing takes longer

// The latest time that the server has seen: the world's, and the same by the second.
struct LatestTime {
  int64_t time = 0;
  FIELDS(time)
};

class Correction {
 public:
  Correction(int64_t wrong, int64_t right) : wrong_(wrong), right_(right) {}

  // Takes any number between the right time and two years after the wrong one for a moment, in seconds or in
  // milliseconds.
  int64_t Move(int64_t number) const {
    for (const int64_t unit : {1, 1000})
      if (number > right_ * unit && number <= (wrong_ + kFarthest) * unit)
        return number - (wrong_ - right_) * unit;
    return number;
  }

  JsonValue Move(const JsonValue& value) const {
    if (value.IsWhole()) return Move(value.Int());
    if (value.IsNumber()) return value.Number() - double(value.Int() - Move(value.Int()));
    if (value.IsText()) return MoveText(value.Text());
    if (value.IsList()) {
      JsonValue::List items;
      for (const JsonValue& item : value.Items()) items.push_back(Move(item));
      return items;
    }
    if (value.IsObject()) {
      JsonValue::Object members;
      for (const auto& [name, member] : value.Members()) members.emplace_back(name, Move(member));
      return members;
    }
    return value;
  }

  // Records are JSON, and messages have their moments at the top.
  std::string MoveRow(const std::string& bytes) const {
    if (bytes.starts_with('{')) return MoveText(bytes);
    google::protobuf::UnknownFieldSet fields;
    if (!fields.ParseFromString(bytes)) return bytes;
    for (int i = 0; i < fields.field_count(); ++i) {
      google::protobuf::UnknownField& field = *fields.mutable_field(i);
      if (field.type() == field.TYPE_VARINT) field.set_varint(uint64_t(Move(int64_t(field.varint()))));
    }
    std::string moved;
    fields.SerializeToString(&moved);
    return moved;
  }

  // Lists in the order of time have it in the upper half of their keys.
  Store::Key MoveKey(const Store::Key& key) const {
    const int64_t* number = std::get_if<int64_t>(&key);
    return number ? Move(*number >> 32) << 32 | (*number & UINT32_MAX) : key;
  }

 private:
  // The mini-games keep numbers and whole records as texts.
  std::string MoveText(const std::string& text) const {
    JsonValue value;
    if (text.size() < 10 || !engine::FromJson(text, value).empty()) return text;
    const JsonValue moved = Move(value);
    return moved == value ? text : engine::ToJson(moved);
  }

  const int64_t wrong_, right_;
};

void PutRight(Realm& realm, int64_t wrong) {
  engine::LogWarning("the clock was set back by {} seconds", wrong - Now());
  const Correction correction(wrong, Now());
  realm.Rewrite([&](Store::Key& key, std::string& value) {
    std::string moved = correction.MoveRow(value);
    const Store::Key movedKey = correction.MoveKey(key);
    if (moved == value && movedKey == key) return false;
    value = std::move(moved);
    key = movedKey;
    return true;
  });
  ForgetAlarms(realm);
  const ws::PushServerTimeToClientResp time({.servertime = Now()});
  realm.Do([&] {
    for (auto& [id, player] : realm.Players()) player.Push("user.server.time", time);
  });
  for (auto& [id, player] : realm.Players())
    for (const auto& line : {player.game, player.social})
      if (line) line->Close(0);
}

}  // namespace

void FollowClock(Realm& realm) {
  // An empty battery makes a machine begin long ago, until it has asked the network for the time.
  if (Now() < kEpoch) return;
  int64_t& latest = realm.Shared<LatestTime>().time;
  if (latest == 0) latest = realm.World().Get<LatestTime>().time;
  if (Now() < latest - kNoted) {
    // When the game's years have begun again, it is known how long that took: see game/rules/GameYears.h.
    const int64_t unturned = Now() + int64_t(game::kAllYears);
    const bool hasTurned = unturned >= latest && unturned < latest + 365 * kDay;
    PutRight(realm, hasTurned ? unturned : latest);
  }
  latest = Now();
  if (std::abs(latest - realm.World().Get<LatestTime>().time) >= kNoted)
    realm.Do([&] { realm.World().Edit<LatestTime>().time = latest; });
}

}  // namespace server
