/*
 * Builds random protobuf messages by reflection, from values that Learn has collected out of real
 * ones. Make takes a planned message if there is one, else often a kept one with a single field
 * changed, else fills a new one field by field. Keep closes the circle: a message that got far
 * becomes a pattern for later ones, and PlanMoneyIn derives from it variants with diamonds added.
 * All choices draw on one generator, so a seed repeats its messages as long as the calls come in
 * the same order.
 */
#include "tests/Fuzz.h"

#include <cstdlib>
#include <limits>

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include "engine/core/Numbers.h"
#include "game/protocol/Bounds.h"
#include "game/rules/ItemIds.h"

using google::protobuf::DescriptorPool;
using google::protobuf::Message;
using google::protobuf::MessageFactory;

namespace {

constexpr int kDeepest = 5, kLongList = 300;

template <class T>
void AddOnce(std::vector<T>& known, T value) {
  // Without duplicates, a value that turns up often is no likelier to be picked than a rare one.
  if (std::ranges::find(known, value) == known.end()) known.push_back(std::move(value));
}

// Fields have several names for the same meaning, such as a player's id.
std::string Meaning(const std::string& name) {
  const auto ends = [&](auto... words) { return (name.ends_with(words) || ...); };
  // \"friendid\" and \"ownerid\" both become \"userid\", so an id learned from one field serves
  // the other. Below, \"itemidlist\" becomes \"itemid\".
  if (ends("userid", "friendid", "otherid", "receiveid", "recvid", "ownerid")) return "userid";
  if (ends("targetid", "uid")) return "uniqueunitid";
  return name.ends_with("list") ? name.substr(0, name.size() - 4) : name;
}

}  // namespace

int Fuzz::Seeds() {
  const char* wanted = std::getenv("FUZZ");
  // Unset, or not a number, means one seed.
  return std::max(1, wanted ? std::atoi(wanted) : 0);
}

std::string Fuzz::TypeIn(std::string_view complaint) {
  // Without a space rfind gives npos, and adding 1 wraps to 0, so the whole complaint is taken as
  // the word.
  std::string word(complaint.substr(complaint.rfind(' ') + 1));
  return DescriptorPool::generated_pool()->FindMessageTypeByName(word) ? word : "";
}

void Fuzz::Learn(const Message& message) {
  const auto& of = *message.GetReflection();
  std::vector<const Field*> fields;
  of.ListFields(message, &fields);
  for (const Field* field : fields) {
    if (field->is_map()) continue;  // their order differs from run to run
    const std::string name = Meaning(field->lowercase_name());
    const Field::CppType type = field->cpp_type();
    if (field->is_repeated()) {
      // Of repeated fields just the messages are searched; lists of plain numbers or texts teach
      // nothing.
      for (int i = 0; type == Field::CPPTYPE_MESSAGE && i < of.FieldSize(message, field); ++i)
        Learn(of.GetRepeatedMessage(message, field, i));
    } else if (type == Field::CPPTYPE_MESSAGE) {
      Learn(of.GetMessage(message, field));
    } else if (type == Field::CPPTYPE_INT32) {
      AddOnce<int64_t>(numbers_[name], of.GetInt32(message, field));
    } else if (type == Field::CPPTYPE_INT64) {
      AddOnce(numbers_[name], of.GetInt64(message, field));
    } else if (type == Field::CPPTYPE_STRING) {
      const std::string text = of.GetString(message, field);
      AddOnce(texts_[name], text);
      // Digits in a text count as a number too, so an id seen as text can fill a numeric field of
      // that meaning.
      if (const auto id = engine::ParseNumber<int64_t>(text)) AddOnce(numbers_[name], *id);
    }
  }
}

std::string Fuzz::Make(const std::string& type) {
  const auto* descriptor = DescriptorPool::generated_pool()->FindMessageTypeByName(type);
  // An unknown type gives no bytes and clears Last.
  if (!descriptor) return last_ = "";
  // A new object each time. Keep may have stored the previous one in kept_, which therefore
  // mustn't be changed.
  made_.reset(MessageFactory::generated_factory()->GetPrototype(descriptor)->New());
  constexpr int kWildness[] = {0, 10, 30, 80};
  // One degree for the whole message: a quarter of them have no extreme values at all.
  wildness_ = kWildness[Below(std::size(kWildness))];
  if (auto& planned = planned_[type]; !planned.empty()) {
    // Each planned message is used once, the latest first, and goes out unchanged.
    made_ = planned.back();
    planned.pop_back();
  } else if (const auto& kept = kept_[type]; !kept.empty() && Below(3) != 0) {
    // Two times in three, once something of the type was kept.
    made_->CopyFrom(*kept[Below(kept.size())]);
    const Field& field = *descriptor->field(Below(descriptor->field_count()));
    // A single field is replaced. A list is emptied first half of the time, and otherwise just
    // grows by one entry.
    if (!field.is_repeated() || Below(2) == 0) made_->GetReflection()->ClearField(made_.get(), &field);
    Add(*made_, field, 0);
  } else {
    Fill(*made_, 0);
  }
  last_ = made_->ByteSizeLong() < 1000 ? made_->ShortDebugString() : "a long " + type;
  return made_->SerializeAsString();
}

void Fuzz::Keep(const std::shared_ptr<Message>& message) {
  const auto& type = *message->GetDescriptor();
  // Make picks a field with Below(field_count), which would divide by zero for such a type.
  if (type.field_count() == 0) return;
  kept_[type.full_name()].push_back(message);
  PlanMoneyIn(*message);
}

void Fuzz::PlanMoneyIn(const Message& message) {
  const auto& type = *message.GetDescriptor();
  for (int i = 0; i < type.field_count(); ++i) {
    const Field& list = *type.field(i);
    const bool hasEntries = list.is_repeated() && list.cpp_type() == Field::CPPTYPE_MESSAGE;
    // Looks for lists whose entries have an itemid, as lists of goods do.
    const Field* item = hasEntries ? list.message_type()->FindFieldByLowercaseName("itemid") : nullptr;
    if (!item || item->cpp_type() != Field::CPPTYPE_INT32 ||
        message.GetReflection()->FieldSize(message, &list) == 0)
      continue;
    // Each such list gets a variant of its own, with the other lists as they were.
    const std::shared_ptr<Message> bought(message.New());
    bought->CopyFrom(message);
    Message& gem = *bought->GetReflection()->AddMessage(bought.get(), &list);
    const auto& of = *gem.GetReflection();
    // Sets all int32 fields of the new entry to 1, whatever the count is called. The itemid is one
    // of them, so it has to be set after this loop.
    for (int n = 0; n < list.message_type()->field_count(); ++n)
      if (const Field& count = *list.message_type()->field(n); count.cpp_type() == Field::CPPTYPE_INT32)
        of.SetInt32(&gem, &count, 1);
    of.SetInt32(&gem, item, game::kDiamondKey);
    planned_[type.full_name()].push_back(bought);
  }
}

void Fuzz::Keep(const Message& message) {
  // Copied, since the caller's message may change or end while kept_ still holds it.
  const std::shared_ptr<Message> copy(message.New());
  copy->CopyFrom(message);
  Keep(copy);
}

// Leaves out about one field in eight. An errcode is set with a chance of 7/8 times 1/8, about one
// in nine.
void Fuzz::Fill(Message& message, int depth) {
  const auto& type = *message.GetDescriptor();
  for (int i = 0; i < type.field_count(); ++i) {
    const Field& field = *type.field(i);
    // The error code is mostly left out: most handlers would read nothing else of a message with an error.
    if (Below(8) == 0 || (field.lowercase_name() == "errcode" && Below(8) != 0)) continue;
    // Ends the recursion, as a message type may contain itself.
    if (field.cpp_type() == Field::CPPTYPE_MESSAGE && depth == kDeepest) continue;
    // Long lists occur at the top level alone. Their entries are filled at depth kDeepest, so
    // without messages inside them, which keeps 300 entries from multiplying further.
    const bool isLong = depth == 0 && IsWild() && Below(8) == 0;
    const int count = !field.is_repeated() ? 1 : isLong ? kLongList : 1 + Below(3);
    for (int n = 0; n < count; ++n) Add(message, field, isLong ? kDeepest - 1 : depth);
  }
}

void Fuzz::Add(Message& message, const Field& field, int depth) {
  using Of = google::protobuf::Reflection;
  const Of& of = *message.GetReflection();
  // Picks the setter or the adder of one type, as reflection has separate ones for single and
  // repeated fields. The cast cuts a number down to the field's type: INT64_MAX becomes -1 in an
  // int32.
  const auto put = [&]<class T>(void (Of::*set)(Message*, const Field*, T) const, decltype(set) add,
                                auto value) {
    (of.*(field.is_repeated() ? add : set))(&message, &field, static_cast<T>(value));
  };
  const auto real = [&] {
    // At a wildness of 80, this gives NaN four times in ten; the rest go through Number, which may
    // still choose an extreme.
    return IsWild() && Below(2) ? std::numeric_limits<double>::quiet_NaN()
                                : static_cast<double>(Number(field));
  };
  switch (field.cpp_type()) {
    case Field::CPPTYPE_INT32:
      return put(&Of::SetInt32, &Of::AddInt32, Number(field));
    case Field::CPPTYPE_INT64:
      return put(&Of::SetInt64, &Of::AddInt64, Number(field));
    case Field::CPPTYPE_UINT32:
      return put(&Of::SetUInt32, &Of::AddUInt32, Number(field));
    case Field::CPPTYPE_UINT64:
      return put(&Of::SetUInt64, &Of::AddUInt64, Number(field));
    case Field::CPPTYPE_ENUM:
      return put(&Of::SetEnumValue, &Of::AddEnumValue, Number(field));
    case Field::CPPTYPE_FLOAT:
      return put(&Of::SetFloat, &Of::AddFloat, real());
    case Field::CPPTYPE_DOUBLE:
      return put(&Of::SetDouble, &Of::AddDouble, real());
    case Field::CPPTYPE_BOOL:
      return put(&Of::SetBool, &Of::AddBool, Below(2));
    case Field::CPPTYPE_STRING:
      return field.is_repeated() ? of.AddString(&message, &field, Text(field))
                                 : of.SetString(&message, &field, Text(field));
    case Field::CPPTYPE_MESSAGE:
      // Both calls create the inner message within its parent, which owns it, and Fill then works
      // on it in place.
      return Fill(
          field.is_repeated() ? *of.AddMessage(&message, &field) : *of.MutableMessage(&message, &field),
          depth + 1);
  }
}

int64_t Fuzz::Number(const Field& field) {
  // Among them are the largest numbers that client and server accept.
  constexpr int64_t kExtremes[] = {
      -1,        0,         game::kMostSteps, game::kMostCount,  -game::kMostCount, 10'000,
      INT32_MAX, INT32_MIN, UINT32_MAX,       game::kLatestTime, INT64_MAX,         INT64_MIN};
  if (IsWild()) return kExtremes[Below(std::size(kExtremes))];
  // What everything is paid in, where goods are expected.
  if (field.lowercase_name() == "itemid" && Below(3) == 0)
    return Below(2) ? game::kDiamondKey : game::kCoinKey;
  const std::vector<int64_t>& known = numbers_[Meaning(field.lowercase_name())];
  // One time in five, or when nothing was learned for this meaning, a small number from 0 to 5.
  return known.empty() || Below(5) == 0 ? Below(6) : known[Below(known.size())];
}

std::string Fuzz::Text(const Field& field) {
  // Among these are broken placeholders and JSON, and a number too large for 64 bits.
  constexpr const char* kOdd[] = {"",
                                  "{0}{9}{",
                                  "a\nb",
                                  "../..",
                                  "岛屿",
                                  "null",
                                  "{\"a\":[[[[",
                                  "-1,-1,-1",
                                  "2147483647,0,2147483647",
                                  "<b>",
                                  "99999999999999999999"};
  if (IsWild())
    return Below(20) == 0 ? std::string(game::kLongestText / 8, 'x') : kOdd[Below(std::size(kOdd))];
  // With nothing learned, a digit from 0 to 5, which also passes where a text has to be a number.
  const std::vector<std::string>& known = texts_[Meaning(field.lowercase_name())];
  return known.empty() ? std::to_string(Below(6)) : known[Below(known.size())];
}
