/*
 * Walks through a protobuf message by reflection and cuts down, in place, the lists, texts and
 * numbers that are too large. Bound starts a Cutter, whose Cut calls itself for the messages
 * inside; a field's type picks the accessors, and Within works out the value that may stay. The
 * Cutter carries two things through the whole walk: the name of the first field cut, and what is
 * left for amounts.
 */
#include "game/protocol/Bounds.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <google/protobuf/reflection.h>

#include "game/protocol/numbers.pb.h"

namespace game {
namespace {

using google::protobuf::Message;
using google::protobuf::Reflection;
using Field = google::protobuf::FieldDescriptor;

// Serves for one message, since first and amountLeft_ are never set back.
class Cutter {
 public:
  std::string first;

  void Cut(Message& message) {
    std::vector<const Field*> fields;
    // Lists just the fields that are set, so what is absent costs nothing.
    message.GetReflection()->ListFields(message, &fields);
    for (const Field* field : fields) Cut(message, *field);
  }

 private:
  void Note(const Field& field) {
    if (first.empty()) first = field.name();
  }

  void Cut(Message& message, const Field& field) {
    const Reflection& of = *message.GetReflection();
    if (field.is_map() && HoldsLittle(message, field)) return;
    // Shortened before its elements are looked at, so that those beyond the limit cost no further
    // work and use up no amount.
    while (field.is_repeated() && of.FieldSize(message, &field) > kLongestList) {
      Note(field);
      of.RemoveLast(&message, &field);
    }
    switch (field.cpp_type()) {
      case Field::CPPTYPE_INT32:
        return CutEach<int32_t>(message, field, &Reflection::GetInt32, &Reflection::SetInt32);
      case Field::CPPTYPE_INT64:
        return CutEach<int64_t>(message, field, &Reflection::GetInt64, &Reflection::SetInt64);
      case Field::CPPTYPE_UINT32:
        return CutEach<uint32_t>(message, field, &Reflection::GetUInt32, &Reflection::SetUInt32);
      case Field::CPPTYPE_UINT64:
        return CutEach<uint64_t>(message, field, &Reflection::GetUInt64, &Reflection::SetUInt64);
      case Field::CPPTYPE_FLOAT:
        return CutEach<float>(message, field, &Reflection::GetFloat, &Reflection::SetFloat);
      case Field::CPPTYPE_DOUBLE:
        return CutEach<double>(message, field, &Reflection::GetDouble, &Reflection::SetDouble);
      case Field::CPPTYPE_STRING:
        // Bytes are messages themselves, and are bounded when they are read.
        if (field.type() == Field::TYPE_BYTES || IsShort(message, field)) return;
        return CutEach<std::string>(message, field, &Reflection::GetString, &Reflection::SetString);
      case Field::CPPTYPE_MESSAGE:
        if (!field.is_repeated()) return Cut(*of.MutableMessage(&message, &field));
        for (int i = 0, size = of.FieldSize(message, &field); i < size; ++i)
          Cut(*of.MutableRepeatedMessage(&message, &field, i));
        return;
      case Field::CPPTYPE_BOOL:
      case Field::CPPTYPE_ENUM:
        return;
    }
  }

  // An island has ten thousand paving stones in a map. Whatever is written there by its field makes protobuf
  // build the whole map anew, so this only reads.
  static bool HoldsLittle(const Message& message, const Field& field) {
    const Field &key = *field.message_type()->map_key(), &value = *field.message_type()->map_value();
    if (key.cpp_type() != Field::CPPTYPE_INT32 || value.cpp_type() != Field::CPPTYPE_INT32) return false;
    const Reflection& of = *message.GetReflection();
    const int size = of.FieldSize(message, &field);
    if (size > kLongestList) return false;
    for (int i = 0; i < size; ++i) {
      const Message& entry = of.GetRepeatedMessage(message, &field, i);
      const Reflection& ofEntry = *entry.GetReflection();
      const int name = ofEntry.GetInt32(entry, &key), amount = ofEntry.GetInt32(entry, &value);
      // These bounds may be no wider than those of Within, which isn't asked about a map that
      // passes here: an int32 key is an ID there, and amounts up to kMostSteps come back as they
      // are.
      if (name < -kLatestTime || name > kLatestTime || amount < -kMostSteps || amount > kMostSteps)
        return false;
    }
    return true;
  }

  // Nearly every text is, and needn't be copied.
  static bool IsShort(const Message& message, const Field& field) {
    std::string copy;
    return !field.is_repeated() &&
           message.GetReflection()->GetStringReference(message, &field, &copy).size() <= kLongestText;
  }

  template <class T>
  void CutEach(Message& message, const Field& field, T (Reflection::*get)(const Message&, const Field*) const,
               void (Reflection::*set)(Message*, const Field*, T) const) {
    const Reflection& of = *message.GetReflection();
    const auto cut = [&](const T& value, auto put) {
      T within = Within(field, value);
      if (within == value) return;
      Note(field);
      put(std::move(within));
    };
    if (!field.is_repeated())
      return cut((of.*get)(message, &field), [&](T value) { (of.*set)(&message, &field, std::move(value)); });
    const auto list = of.GetMutableRepeatedFieldRef<T>(&message, &field);
    for (int i = 0; i < list.size(); ++i) cut(list.Get(i), [&](T value) { list.Set(i, value); });
  }

  template <std::integral T>
  T Within(const Field& field, T value) {
    // An unsigned number beyond int64_t counts as the largest one, and is then cut below like
    // others.
    const int64_t number = std::in_range<int64_t>(value) ? static_cast<int64_t>(value) : INT64_MAX;
    if (number >= -kMostSteps && number <= kMostSteps)
      return value;  // nearly all, without a look at the field
    const auto upTo = [&](int64_t most) { return static_cast<T>(std::clamp(number, -most, most)); };
    const auto moment = [&](int64_t latest) {
      return static_cast<T>(std::clamp<int64_t>(number, -kMostCount, latest));
    };
    // The key of a map has no options of its own in the schema, so it is taken for an ID.
    const bool isKey = field.containing_type()->map_key() == &field;
    switch (isKey ? Number::ID : field.options().GetExtension(is)) {
      case Number::ID:
      case Number::BYTES:
        return upTo(sizeof(T) == 8 ? INT64_MAX / 2 : kLatestTime);
      case Number::MOMENT:
        return moment(kLatestTime);
      case Number::MILLISECONDS:
        return moment(kLatestTime * 1000LL);
      case Number::FEW:
        return upTo(kMostSteps);
      default:
        break;
    }
    // The amounts of a message draw on amountLeft_, which starts at 999,999,900. A first amount of
    // 50,000,000 becomes 9,999,999 and leaves 989,999,901. When less than kMostSteps is left, 999
    // is still granted, just as numbers up to that were returned above without being counted.
    const T amount = upTo(std::clamp<int64_t>(amountLeft_, kMostSteps, kMostCount));
    amountLeft_ -= std::abs(static_cast<int64_t>(amount));
    return amount;
  }

  template <std::floating_point T>
  T Within(const Field&, T value) {
    // NaN has to be asked for: comparisons with it are false, so clamp would let it through.
    return std::isnan(value) ? 0 : std::clamp<T>(value, -kMostCount, kMostCount);
  }

  std::string Within(const Field&, const std::string& text) {
    // At the full size, text[end] is the closing zero, so a short text stays whole. In a longer
    // one, if a letter of three bytes starts at 65,535, end goes back from 65,536 to its first
    // byte, and the letter is left out as a whole.
    size_t end = std::min<size_t>(text.size(), kLongestText);
    while (end > 0 && (text[end] & 0xC0) == 0x80) --end;  // not in the middle of a letter
    return text.substr(0, end);
  }

  int64_t amountLeft_ = 100LL * kMostCount;
};

}  // namespace

std::string Bound(Message& message) {
  Cutter cutter;
  cutter.Cut(message);
  return cutter.first;
}

// A line break or a byte outside ASCII is enough to refuse a text.
bool IsEventName(std::string_view text) {
  return text.size() <= 100 &&
         std::ranges::all_of(text, [](char letter) { return letter >= ' ' && letter <= '~'; });
}

}  // namespace game
