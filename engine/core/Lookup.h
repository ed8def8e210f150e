// What a map has for a key, without asking twice:
//   const Uid* uid = FindValue(uids, name);   // null when there is none
//   return ValueOr(counts, itemId);           // an empty value then, or the one that is given
#pragma once

namespace engine {

template <class Map, class Key = typename Map::key_type>
auto* FindValue(Map& map, const Key& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : &found->second;
}

template <class Map, class Key = typename Map::key_type>
typename Map::mapped_type ValueOr(const Map& map, const Key& key, typename Map::mapped_type otherwise = {}) {
  const auto found = map.find(key);
  return found == map.end() ? otherwise : found->second;
}

}  // namespace engine
