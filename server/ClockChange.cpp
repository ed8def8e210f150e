/*
 * Notices when the clock has fallen behind the latest time the server has seen, and shifts stored
 * moments back to match. FollowClock keeps that latest time in memory and, after each minute of
 * change, in the world. On a step back, PutRight runs the stored values through a Correction,
 * which walks JSON records by field type and protobuf messages by descriptor. Then it drops the
 * alarms and disconnects the players, who still go by the old time.
 */
#include "server/ClockChange.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/unknown_field_set.h>

#include "engine/core/JsonValue.h"
#include "engine/core/Log.h"
#include "game/protocol/game/session.pb.h"
#include "game/protocol/numbers.pb.h"
#include "game/rules/GameYears.h"
#include "server/Calendar.h"

namespace server {
namespace {

using engine::FieldType;
using engine::JsonValue;

constexpr int kNoted = kMinute;  // so often the time is stored, and less is no mistake of a clock

// The latest time that the server has seen: the world's, and the same by the second.
struct LatestTime {
  Moment time = 0;
  FIELDS(time)
};

// Moves what lies after the right time.
class Correction {
 public:
  Correction(Moment wrong, Moment right) : right_(right), error_(wrong - right) {}

  std::string Move(const std::string& bytes, const StoredType& type) const {
    if (type.message) return Move(bytes, *type.message());
    JsonValue record;
    return engine::FromJson(bytes, record).empty() ? engine::ToJson(Move(record, *type.fields)) : bytes;
  }

 private:
  // With right 1000 and wrong 5000, a deadline at 5600 becomes 1600 and still has 600 seconds to
  // go, while a moment at 900 stays.
  int64_t Move(Moment time, int perSecond) const {
    return time > right_ * perSecond ? time - error_ * perSecond : time;
  }

  JsonValue Move(const JsonValue& value, const FieldType& type) const {
    // Moments are told from plain numbers by the identity of their type object; the checks by kind
    // below would leave them unmoved.
    if (&type == &engine::FieldKind<Moment>::type) return Move(value.Int(), 1);
    if (&type == &engine::FieldKind<game::Milliseconds>::type) return Move(value.Int(), 1000);
    if (value.IsNull()) return value;
    if (type.kind == FieldType::Kind::Pointer)
      return Move(value, *static_cast<const engine::PointerType&>(type).value);
    if (type.kind == FieldType::Kind::List) {
      JsonValue::List items;
      for (const JsonValue& item : value.Items())
        items.push_back(Move(item, *static_cast<const engine::ListType&>(type).element));
      return items;
    }
    JsonValue::Object members;
    for (const auto& [name, member] : value.Members())
      if (type.kind == FieldType::Kind::Map)
        members.emplace_back(name, Move(member, *static_cast<const engine::MapType&>(type).value));
      else if (const auto* field = MemberOf(type, name))
        members.emplace_back(name, Move(member, *field->type));
      else
        members.emplace_back(name, member);
    return value.IsObject() ? members : value;
  }

  // Null for what the record doesn't know any more, and for what isn't a record.
  static const engine::Field* MemberOf(const FieldType& type, std::string_view name) {
    return type.kind == FieldType::Kind::Record
               ? static_cast<const engine::RecordType&>(type).record().Find(name)
               : nullptr;
  }

  std::string Move(const std::string& bytes, const google::protobuf::Descriptor& type) const {
    // Parsed without the schema, so that fields the descriptor doesn't know are written back too.
    google::protobuf::UnknownFieldSet fields;
    if (!fields.ParseFromString(bytes)) return bytes;
    for (int i = 0; i < fields.field_count(); ++i) {
      google::protobuf::UnknownField& value = *fields.mutable_field(i);
      const auto* field = type.FindFieldByNumber(value.number());
      if (!field) continue;
      const Number::Kind kind = field->options().GetExtension(is);
      if (kind == Number::MOMENT || kind == Number::MILLISECONDS)
        value.set_varint(uint64_t(Move(int64_t(value.varint()), kind == Number::MOMENT ? 1 : 1000)));
      if (field->message_type())
        value.set_length_delimited(Move(value.length_delimited(), *field->message_type()));
    }
    std::string moved;
    fields.SerializeToString(&moved);
    return moved;
  }

  const Moment right_, error_;
};

void PutRight(Realm& realm, Moment wrong) {
  engine::LogWarning("the clock was set back by {} seconds", wrong - Now());
  const Correction correction(wrong, Now());
  realm.Rewrite([&](std::string_view list, std::string value) {
    // Only the part before the first slash selects the types: "a/7" is looked up as "a".
    const auto [first, last] = StoredTypes().equal_range(list.substr(0, list.find('/')));
    for (auto type = first; type != last; ++type) value = correction.Move(value, type->second);
    return value;
  });
  // The alarms in memory carry the old times, and Calendar.cpp ignores an alarm whose time differs
  // from the stored deadline, so the moved deadlines would be missed.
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
  Moment& latest = realm.Shared<LatestTime>().time;
  if (latest == 0) latest = realm.World().Get<LatestTime>().time;
  if (Now() < latest - kNoted) {
    // When the game's years have begun again, it is known how long that took: see game/rules/GameYears.h.
    const Moment unturned = Now() + Moment(game::kAllYears);
    // If the clock shows two days more than latest - kAllYears, unturned is latest plus two days.
    // The shift is then exactly kAllYears, and those two days count as elapsed; with latest,
    // deadlines would come two days late.
    const bool hasTurned = unturned >= latest && unturned < latest + 365 * kDay;
    PutRight(realm, hasTurned ? unturned : latest);
  }
  latest = Now();
  // Compared without the sign, since after a correction the stored time may be ahead of the clock.
  if (std::abs(latest - realm.World().Get<LatestTime>().time) >= kNoted)
    realm.Do([&] { realm.World().Edit<LatestTime>().time = latest; });
}

}  // namespace server
