#include "game/socialsdk/Transfer.h"

#include <strings.h>

#include "engine/core/Run.h"

namespace game {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

enum class Type { Other, Bool, Int32, UInt32, Int64, Text };

struct Property {
  std::string name;
  Type type;
  size_t offset = 0;                       // in a record
  const FieldDescriptor* field = nullptr;  // in a message
};
using Pairs = std::vector<std::pair<Property, Property>>;

// By the types of source and destination.
struct PairCache : std::map<std::pair<const void*, const void*>, Pairs> {};

Message& MessageOf(Transfer::Side side) { return *static_cast<Message*>(side.object); }

Type TypeOf(const FieldType& type) {
  if (type.kind == FieldType::Kind::Bool) return Type::Bool;
  if (type.kind == FieldType::Kind::Text) return Type::Text;
  if (type.kind != FieldType::Kind::Int) return Type::Other;
  if (type.size == 4) return type.isSigned ? Type::Int32 : Type::UInt32;
  return type.size == 8 && type.isSigned ? Type::Int64 : Type::Other;
}

Type TypeOf(const FieldDescriptor& field) {
  if (field.is_repeated()) return Type::Other;
  switch (field.type()) {
    case FieldDescriptor::TYPE_BOOL:
      return Type::Bool;
    case FieldDescriptor::TYPE_INT32:
    case FieldDescriptor::TYPE_ENUM:
      return Type::Int32;
    case FieldDescriptor::TYPE_UINT32:
      return Type::UInt32;
    case FieldDescriptor::TYPE_INT64:
      return Type::Int64;
    case FieldDescriptor::TYPE_STRING:
      return Type::Text;
    default:
      return Type::Other;
  }
}

std::vector<Property> PropertiesOf(Transfer::Side side) {
  std::vector<Property> all;
  if (side.record) {
    for (const Field& field : side.record->Fields())
      all.push_back({std::string(field.name), TypeOf(*field.type), field.offset});
  } else {
    const auto& message = *MessageOf(side).GetDescriptor();
    for (int i = 0; i < message.field_count(); ++i)
      all.push_back({message.field(i)->camelcase_name(), TypeOf(*message.field(i)), 0, message.field(i)});
  }
  return all;
}

const Pairs& GetPropertyList(Transfer::Side from, Transfer::Side to) {
  const auto typeOf = [](Transfer::Side side) -> const void* {
    return side.record ? static_cast<const void*>(side.record) : MessageOf(side).GetDescriptor();
  };
  const auto [entry, isNew] = Run::Get<PairCache>().try_emplace({typeOf(from), typeOf(to)});
  if (!isNew) return entry->second;
  const std::vector<Property> sources = PropertiesOf(from);
  for (const Property& target : PropertiesOf(to))
    for (const Property& source : sources)
      if (target.type != Type::Other && source.type == target.type &&
          strcasecmp(source.name.c_str(), target.name.c_str()) == 0)
        entry->second.emplace_back(source, target);
  return entry->second;
}

template <class T>
using Getter = T (Reflection::*)(const Message&, const FieldDescriptor*) const;
template <class T>
using Setter = void (Reflection::*)(Message*, const FieldDescriptor*, T) const;

template <class T>
void CopyValue(Transfer::Side from, const Property& source, Getter<T> get, Transfer::Side to,
               const Property& target, Setter<T> set) {
  const auto in = [](Transfer::Side side, const Property& property) -> T& {
    return *reinterpret_cast<T*>(static_cast<char*>(side.object) + property.offset);
  };
  T value =
      from.record ? in(from, source) : (MessageOf(from).GetReflection()->*get)(MessageOf(from), source.field);
  if (to.record)
    in(to, target) = std::move(value);
  else
    (MessageOf(to).GetReflection()->*set)(&MessageOf(to), target.field, std::move(value));
}

bool IsEnum(const Property& property) { return property.field && property.field->enum_type(); }

}  // namespace

void Transfer::Copy(Side from, Side to) {
  for (const auto& [source, target] : GetPropertyList(from, to)) {
    switch (source.type) {
      case Type::Bool:
        CopyValue<bool>(from, source, &Reflection::GetBool, to, target, &Reflection::SetBool);
        break;
      case Type::Int32:
        CopyValue<int32_t>(from, source, IsEnum(source) ? &Reflection::GetEnumValue : &Reflection::GetInt32,
                           to, target, IsEnum(target) ? &Reflection::SetEnumValue : &Reflection::SetInt32);
        break;
      case Type::UInt32:
        CopyValue<uint32_t>(from, source, &Reflection::GetUInt32, to, target, &Reflection::SetUInt32);
        break;
      case Type::Int64:
        CopyValue<int64_t>(from, source, &Reflection::GetInt64, to, target, &Reflection::SetInt64);
        break;
      case Type::Text:
        CopyValue<std::string>(from, source, &Reflection::GetString, to, target, &Reflection::SetString);
        break;
      case Type::Other:
        break;
    }
  }
}

}  // namespace game
