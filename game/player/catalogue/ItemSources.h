// Which buildings make an item, and which ones use it.
#pragma once
#include <string_view>
#include <unordered_map>
#include <vector>

namespace game {

class ItemSources {
 public:
  // Reads the catalogues anew.
  void InitItemData();

  // The buildings that make the item, in the catalogue's order.
  const std::vector<int>& GetItemSourceIds(int itemId) const { return Of(sources_, itemId); }
  // The buildings that make something out of the item.
  const std::vector<int>& GetItemUserIds(int itemId) const { return Of(users_, itemId); }

 private:
  using Buildings = std::unordered_map<int, std::vector<int>>;  // by item
  static const std::vector<int>& Of(const Buildings& buildings, int itemId);

  Buildings sources_, users_;
};

}  // namespace game
