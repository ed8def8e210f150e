# Adds to each message class in a header by protoc a constructor from named values:
#   ws::SellStoreItemsReq({.itemid = kWheat, .number = 3})
# The values stand in the order of the schema, and what isn't named stays empty. Lists and messages within a
# message have their usual setters.
/^class .* final :/ { message = $2; last = 0; split("", types); split("", names) }
/^  \/\/ .* = [0-9]+/ { number = $0; sub(/^[^=]* = /, "", number); number += 0 }
/^  bool has_/ { number = 0 }  # one of several: setting it would drop the others
/^  void set_[a-z0-9_]+\((ArgT0|[^,*]* value)/ && number {
  name = type = $0
  sub(/^  void set_/, "", name); sub(/\(.*/, "", name)
  sub(/^[^(]*\(/, "", type); sub(/ value.*/, "", type)
  names[number] = name
  types[number] = type ~ /^ArgT0/ ? "std::string" : type
  if (number > last) last = number
}
/@@protoc_insertion_point\(class_scope:/ && last {
  values = setters = ""
  for (i = 1; i <= last; ++i)
    if (i in names) {
      values = values " " types[i] " " names[i] "{};"
      setters = setters " set_" names[i] "(values." names[i] ");"
    }
  print "  struct Values {" values " };"
  print "  explicit " message "(const Values& values) : " message "() {" setters " }"
}
{ print }
