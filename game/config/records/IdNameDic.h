// What items are called in texts and pictures, by id.
#pragma once
#include <span>
#include <string>
#include <string_view>

namespace game {

struct IdNameDic {
  struct Entry {
    int id;
    std::string_view name;
  };
  static std::span<const Entry> All();  // by id
  static constexpr std::string_view NpcShard = "npc_shard";
  // "wheat" for 106; empty for an id without a name of its own.
  static std::string_view Find(int itemId);
  // "treasure_chest_2" for the chests that have a name by their number; false, and "treasure_chest_5", for
  // any other item.
  static bool GenerateChestIdNameDic(int itemId, std::string& name);
};

}  // namespace game
