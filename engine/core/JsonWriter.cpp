/*
 * Appends a value to a text as JSON by walking its type description. Value chooses by kind and
 * calls itself for items, members and what pointers lead to; Any does the same for a JsonValue,
 * whose kind is known only at run time. Open, Item and Close place the brackets, commas and line
 * breaks for both, so each item must be announced by Item before it is written.
 */
#include <nlohmann/json.hpp>

#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"

namespace engine {

namespace {

using Kind = FieldType::Kind;

class Writer {
 public:
  Writer(bool pretty, std::string& out) : pretty_(pretty), out_(out) {}

  void Value(const FieldType& type, const void* at) {
    switch (type.kind) {
      case Kind::Bool:
        return Bool(*static_cast<const bool*>(at));
      case Kind::Int:
        return Int(type, at);
      case Kind::Float:
        return type.size == sizeof(float) ? Number(*static_cast<const float*>(at))
                                          : Number(*static_cast<const double*>(at));
      case Kind::Text:
        return Text(*static_cast<const std::string*>(at));
      case Kind::Record:
        Open('{');
        for (const Field& field : static_cast<const RecordType&>(type).record().Fields())
          if (field.type->kind != Kind::Foreign || field.type->As<JsonValueType>())
            Member(field.name, *field.type, field.In(at));
        return Close('}');
      case Kind::List: {
        const auto& list = static_cast<const ListType&>(type);
        Open('[');
        for (size_t i = 0, count = list.count(at); i < count; ++i) {
          Item();
          Value(*list.element, list.at(const_cast<void*>(at), i));
        }
        return Close(']');
      }
      case Kind::Map: {
        const auto& map = static_cast<const MapType&>(type);
        Open('{');
        std::pair entries{this, map.value};
        // The callback is handed its context as a bare pointer, so the lambda captures nothing and
        // gets the writer and the value type through entries.
        map.each(at, &entries, [](void* context, std::string_view key, const void* value) {
          auto [writer, type] = *static_cast<decltype(entries)*>(context);
          writer->Member(key, *type, value);
        });
        return Close('}');
      }
      case Kind::Pointer: {
        const auto& pointer = static_cast<const PointerType&>(type);
        const void* value = pointer.get(at);
        return value ? Value(*pointer.value, value) : Null();
      }
      case Kind::Foreign:
        return type.As<JsonValueType>() ? Any(*static_cast<const JsonValue*>(at)) : Null();
    }
  }

 private:
  void Any(const JsonValue& value) {
    if (value.IsNull())
      Null();
    else if (value.IsBool())
      Bool(value.Bool());
    else if (value.IsText())
      Text(value.Text());
    else if (value.IsWhole())
      out_ += std::to_string(value.Int());
    else if (value.IsNumber())
      Number(value.Number());
    else if (value.IsList()) {
      Open('[');
      for (const JsonValue& item : value.Items()) {
        Item();
        Any(item);
      }
      Close(']');
    } else {
      Open('{');
      for (const auto& [name, member] : value.Members()) Member(name, FieldKind<JsonValue>::type, &member);
      Close('}');
    }
  }

  void Null() { out_ += "null"; }
  void Bool(bool value) { out_ += value ? "true" : "false"; }
  // Works for each size without a case of its own. An int8_t of -1 is read as 0xFF, moved up by 56
  // bits and back down, which fills the upper bits with the sign and gives -1 again.
  void Int(const FieldType& type, const void* at) {
    uint64_t bits = 0;
    std::memcpy(&bits, at, type.size);
    const int unused = 64 - type.size * 8;
    out_ += type.isSigned ? std::to_string(int64_t(bits << unused) >> unused) : std::to_string(bits);
  }
  // A template, so that a float is printed with the digits a float needs: 0.1f becomes 0.1, where
  // a double made from it would show many more.
  template <class Real>
  void Number(Real value) {
    if (std::isfinite(value))
      fmt::format_to(std::back_inserter(out_), "{}", value);
    else
      Null();
  }
  void Text(std::string_view text) {
    // Where char is signed, bytes above 127 are negative and fail the first test. Such texts go to
    // the library, which keeps valid UTF-8 as it is and replaces broken bytes instead of throwing.
    const bool plain = std::all_of(text.begin(), text.end(),
                                   [](char c) { return c >= ' ' && c != '"' && c != '\\' && c != 127; });
    if (plain)
      (out_ += '"').append(text) += '"';
    else
      out_ += nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
  }

  void Member(std::string_view name, const FieldType& type, const void* at) {
    Item();
    Text(name);
    out_ += pretty_ ? ": " : ":";
    Value(type, at);
  }

  void Open(char bracket) {
    out_ += bracket;
    ++depth_;
    first_ = true;
  }
  void Item() {
    if (!first_) out_ += ',';
    first_ = false;
    NewLine();
  }
  // An empty container still has first_ set and closes on the same line, as []. Afterwards first_
  // is false because the container was itself an item of the one around it, whose next item needs
  // a comma. That is why one flag serves all depths.
  void Close(char bracket) {
    --depth_;
    if (!first_) NewLine();
    first_ = false;
    out_ += bracket;
  }
  void NewLine() {
    if (pretty_) (out_ += '\n').append(depth_ * 2, ' ');
  }

  const bool pretty_;
  std::string& out_;
  size_t depth_ = 0;
  bool first_ = true;  // no item yet since the last bracket opened
};

}  // namespace

void WriteJson(const FieldType& type, const void* value, bool pretty, std::string& out) {
  Writer(pretty, out).Value(type, value);
}

}  // namespace engine
