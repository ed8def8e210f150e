/*
 * Fills C++ values from a JSON text while the parser is still going through it. The parser reports
 * events to Reader; a value event asks Next or Filled for the place that the value belongs to,
 * checks the kind there and stores it. Brackets push and pop open_, whose last frame decides how
 * the next place is found: a list supplies an item, an object uses next_, which key has set just
 * before. An event that returns false stops the parser, and Read then joins error_ with the line
 * that the cursor had reached.
 */
#include <nlohmann/json.hpp>

#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"

namespace engine {

namespace {

using Kind = FieldType::Kind;

// Reads characters for the parser and lets the reader know how far it came.
class Cursor {
 public:
  using iterator_category = std::input_iterator_tag;
  using value_type = char;
  using difference_type = std::ptrdiff_t;
  using pointer = const char*;
  using reference = const char&;

  // The parser works on copies of the cursor, so progress goes through a pointer to one place
  // outside them. The end cursor gets null for it, as it is only compared and never advanced.
  Cursor(const char* at, const char** reached) : at_(at), reached_(reached) {}
  const char& operator*() const { return *at_; }
  Cursor& operator++() {
    *reached_ = ++at_;
    return *this;
  }
  Cursor operator++(int) {
    Cursor old = *this;
    ++*this;
    return old;
  }
  friend bool operator==(const Cursor& a, const Cursor& b) { return a.at_ == b.at_; }

 private:
  const char* at_;
  const char** reached_;
};

// What the next value is stored in. Without a type it is passed over.
struct Target {
  const FieldType* type = nullptr;
  void* at = nullptr;
};

// Stores the parser's events straight in the fields, without a document in between.
class Reader {
 public:
  Reader(std::string_view text, Target root) : text_(text), reached_(text.data()), next_(root) {}

  // The character read last isn't counted: after a 7 at the end of a line the parser has already
  // taken the line break, yet the error belongs to the line before it. With an empty text,
  // std::max keeps the range from ending before its start.
  std::string Read(std::string_view file) {
    const char* end = text_.data() + text_.size();
    if (nlohmann::json::sax_parse(Cursor(text_.data(), &reached_), Cursor(end, nullptr), this)) return "";
    // The parser has looked one character ahead.
    const auto line = 1 + std::count(text_.data(), std::max(text_.data(), reached_ - 1), '\n');
    return fmt::format("{}:{}: {}", file, line, error_);
  }

  // A null stores nothing but still takes its place: Next adds an item to a growing list or steps
  // over one in a fixed array, so in [1, null, 3] the 3 stays third.
  bool null() {
    Next();
    return true;
  }
  bool boolean(bool value) {
    const Target target = Filled();
    if (!target.type) return true;
    if (JsonValue* any = Any(target)) {
      *any = value;
      return true;
    }
    if (target.type->kind != Kind::Bool) return Refuse(*target.type, value ? "true" : "false");
    *static_cast<bool*>(target.at) = value;
    return true;
  }
  bool number_integer(int64_t value) { return Integer(value, value < 0 ? 0 : uint64_t(value)); }
  bool number_unsigned(uint64_t value) {
    return Integer(int64_t(std::min(value, uint64_t(INT64_MAX))), value);
  }
  // Numbers with a point or an exponent come here, so a whole-number field refuses 1.0 and 1e3.
  // The other way round, Integer lets a Float field take whole numbers.
  bool number_float(double value, const std::string& text) {
    const Target target = Filled();
    if (!target.type) return true;
    if (JsonValue* any = Any(target)) {
      *any = value;
      return true;
    }
    if (target.type->kind != Kind::Float) return Refuse(*target.type, text);
    StoreFloat(target, value);
    return true;
  }
  bool string(std::string& value) {
    const Target target = Filled();
    if (!target.type) return true;
    if (JsonValue* any = Any(target)) {
      *any = value;
      return true;
    }
    if (target.type->kind != Kind::Text) return Refuse(*target.type, fmt::format("\"{:.40}\"", value));
    *static_cast<std::string*>(target.at) = value;
    return true;
  }
  bool binary(std::vector<uint8_t>&) { return false; }  // not in texts

  // A map is emptied first, so that entries of its default don't mix with the document's. A record
  // isn't, as fields without a key must keep their defaults. A target without a type still opens a
  // frame, under which everything is passed over.
  bool start_object(size_t) {
    const Target target = Filled();
    if (JsonValue* any = Any(target))
      *any = JsonValue::Object();
    else if (target.type && target.type->kind == Kind::Map)
      static_cast<const MapType*>(target.type)->clear(target.at);
    else if (target.type && target.type->kind != Kind::Record)
      return Refuse(*target.type, "an object");
    return Open(target);
  }
  // A fixed array isn't cleared: when the text has fewer items, the rest keep what they held.
  bool start_array(size_t) {
    const Target target = Filled();
    if (JsonValue* any = Any(target))
      *any = JsonValue::List();
    else if (target.type && target.type->kind != Kind::List)
      return Refuse(*target.type, "a list");
    else if (target.type && !static_cast<const ListType*>(target.type)->fixed)
      static_cast<const ListType*>(target.type)->clear(target.at);
    return Open(target);
  }
  bool end_object() { return Close(); }
  bool end_array() { return Close(); }

  bool key(std::string& name) {
    Frame& frame = open_.back();
    if (JsonValue* any = Any(frame)) {
      // The member is added before its value is known, and next_ points into the parent's vector.
      // The pointer lasts because the parent grows again only after this value, with all it
      // contains, has ended.
      next_ = {&FieldKind<JsonValue>::type, &any->Append(name, {})};
    } else if (!frame.type) {
      next_ = {};
    } else if (frame.type->kind == Kind::Map) {
      const auto& map = static_cast<const MapType&>(*frame.type);
      next_ = {map.value, map.at(frame.at, name)};
      if (!next_.at) return Fail(fmt::format("the key \"{:.40}\" is no number", name));
    } else {
      next_ = Member(frame, name);
    }
    return true;
  }

  template <class Exception>
  bool parse_error(size_t, const std::string&, const Exception& exception) {
    // "[json.exception…] parse error at line 1, column 2: the cause"
    std::string_view cause = exception.what();
    if (size_t colon = cause.find(": "); colon != cause.npos) cause.remove_prefix(colon + 2);
    return Fail(std::string(cause));
  }

 private:
  struct Frame : Target {
    size_t index = 0;  // of a list: the next item; of a record: the field that probably comes next
    const Record* record = nullptr;
  };
  // Deeper than any honest document, shallow enough to destroy what was read.
  static constexpr size_t kDeepest = 200;

  static JsonValue* Any(const Target& target) {
    return target.type && target.type->As<JsonValueType>() ? static_cast<JsonValue*>(target.at) : nullptr;
  }

  // Keys in the order of the fields are found by one comparison, others by a search. The index
  // ends one past the field found, which Name relies on; an unknown key leaves it alone.
  static Target Member(Frame& frame, std::string_view name) {
    const std::span<const Field> fields = frame.record->Fields();
    const Field* field = frame.index < fields.size() && fields[frame.index].name == name
                             ? &fields[frame.index]
                             : frame.record->Find(name);
    if (!field) return {};
    frame.index = size_t(field - fields.data()) + 1;
    return {field->type, field->In(frame.at)};
  }

  // Where the value that comes now belongs.
  Target Next() {
    // To be called once for each value, since it adds items and moves the index.
    if (open_.empty()) return next_;
    Frame& frame = open_.back();
    if (!frame.type) return {};
    if (JsonValue* any = Any(frame)) {
      if (any->IsList()) return {&FieldKind<JsonValue>::type, &any->Add({})};
    } else if (frame.type->kind == Kind::List) {
      const auto& list = static_cast<const ListType&>(*frame.type);
      if (!list.fixed) return {list.element, list.add(frame.at)};
      // Elements beyond the end of a fixed array are passed over.
      if (frame.index >= list.count(frame.at)) return {};
      return {list.element, list.at(frame.at, frame.index++)};
    }
    return next_;
  }

  // The same for a value other than null: pointers get something to point to.
  Target Filled() {
    Target target = Next();
    // A loop, as a pointer may lead to another pointer. A null event goes to Next instead, so it
    // makes no object.
    while (target.type && target.type->kind == Kind::Pointer) {
      const auto& pointer = static_cast<const PointerType&>(*target.type);
      target = {pointer.value, pointer.make(target.at)};
    }
    if (target.type && target.type->kind == Kind::Foreign && !Any(target)) return {};
    return target;
  }

  // The number as a signed and as an unsigned one, each at its limit when the other doesn't fit.
  bool Integer(int64_t value, uint64_t positive) {
    const Target target = Filled();
    if (!target.type) return true;
    const bool large = positive > uint64_t(INT64_MAX);
    const double real = large ? double(positive) : double(value);
    // JsonValue has no unsigned kind, so from 2^63 up a number is kept as a double, rounded if
    // need be.
    if (JsonValue* any = Any(target)) {
      *any = large ? JsonValue(real) : JsonValue(value);
      return true;
    }
    const FieldType& type = *target.type;
    if (type.kind == Kind::Float) {
      StoreFloat(target, real);
      return true;
    }
    const std::string found = large ? std::to_string(positive) : std::to_string(value);
    if (type.kind != Kind::Int) return Refuse(type, found);
    // The bits without the sign: 7 for an int8_t, 8 for a uint8_t. So 127 >> 7 is 0 and fits, 128
    // >> 7 is 1 and doesn't, and -128 just meets the lower limit, -(1 << 6) * 2. The test for 64
    // comes before the shift because shifting by the full width is undefined.
    const int bits = type.size * 8 - type.isSigned;
    // The lower limit comes in two steps: the lowest int64 has no positive twin.
    const bool fits = value < 0 ? type.isSigned && value >= -(int64_t(1) << (bits - 1)) * 2
                                : bits == 64 || positive >> bits == 0;
    if (!fits) return Fail(fmt::format("{} is out of the range of {}", found, Name()));
    std::memcpy(target.at, value < 0 ? static_cast<const void*>(&value) : &positive, type.size);
    return true;
  }

  static void StoreFloat(const Target& target, double value) {
    if (target.type->size == sizeof(float))
      *static_cast<float*>(target.at) = float(value);
    else
      *static_cast<double*>(target.at) = value;
  }

  bool Open(const Target& target) {
    // Brackets in parts that are passed over count too; the 201st open one is refused.
    if (open_.size() >= kDeepest) return Fail("nested too deeply");
    Frame& frame = open_.emplace_back(Frame{target});
    if (target.type && target.type->kind == Kind::Record)
      frame.record = &static_cast<const RecordType*>(target.type)->record();
    return true;
  }
  bool Close() {
    open_.pop_back();
    return true;
  }

  bool Fail(std::string cause) {
    error_ = std::move(cause);
    return false;
  }
  // The names are indexed by Kind, so both must keep the same order. Pointers and foreign types
  // need none, as Filled has dealt with them before.
  bool Refuse(const FieldType& type, std::string_view found) {
    static constexpr const char* kNames[] = {"true or false", "a whole number", "a number", "a text",
                                             "an object",     "a list",         "an object"};
    return Fail(fmt::format("{} expects {}, not {}", Name(), kNames[int(type.kind)], found));
  }
  // The field that is being read.
  std::string Name() const {
    // Lists and maps have no record, so a bad item is reported under the field that holds them:
    // with whole numbers expected, {"levels": [1, "x"]} names 'levels'.
    for (auto frame = open_.rbegin(); frame != open_.rend(); ++frame)
      if (frame->record && frame->index)
        return fmt::format("'{}'", frame->record->Fields()[frame->index - 1].name);
    return "the document";
  }

  const std::string_view text_;
  const char* reached_;
  Target next_;  // the root, later the member that key named
  std::vector<Frame> open_;
  std::string error_;
};

}  // namespace

// Stores as it reads, so after an error value may be partly filled. FromJson therefore hands in a
// fresh one and moves it out only on success.
std::string ReadJson(std::string_view text, const FieldType& type, void* value, std::string_view file) {
  return Reader(text, {&type, value}).Read(file);
}

}  // namespace engine
