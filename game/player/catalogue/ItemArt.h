// The pictures and models of items, by the names under which the catalogue of models has them.
#pragma once
#include <string>
#include <string_view>

#include "engine/core/Phrase.h"
#include "game/config/records/ConfigEnums.h"

namespace game {

struct ItemArt {
  static constexpr std::string_view kUnknown = "question";

  // The picture of any item, building or buff, as Image::sprite takes it; a question mark for those without
  // one. Image::grey shows what is still locked.
  static std::string GetItemSprite(int id);
  // What that picture is called, whether it exists or not; "" for kinds of items that have none.
  static std::string GetItemSpritePath(int id);
  // As an icon within a text.
  static Phrase GetProductionIconExpression(int itemId);
  static std::string GetGarnishTypeSprite(GarnishType type);
  // Of a treasure chest: closed, and when it gives its reward.
  static std::string GetChestSprite(int chestId);
  static std::string GetChestRewardSprite(int chestId);
  // For the card that hides a material of that use; "" for all other items.
  static std::string GetCardIconByItemId(int itemId);

  // The model of a building, or of a crop when it is ripe, as ModelLibrary takes it.
  static std::string GetPathByUnitId(int unitId);
  // Whether there is art for it, so that it can be offered.
  static bool IsExistSprite(int id);
  static bool IsExistPrefab(int id);
  static bool IfExistSpriteAndPrefab(int id) { return IsExistSprite(id) && IsExistPrefab(id); }

  // --- The faces that players choose ---
  static constexpr std::string_view kDefaultAvatarId = "0";
  // One of the plain ones for an id that isn't a worker's: which one depends on the player, so that newcomers
  // aren't twins, or for neighbours on the id.
  static std::string GetAvatarSprite(std::string_view avatarId, std::string_view userId = "");
  // Who has that face, as they walk about on the island.
  static std::string GetAvatarModel(std::string_view avatarId, std::string_view userId = "");
  // A worker's face comes with the worker.
  static bool CheckAvatarIsUnlock(std::string_view avatarId);
};

}  // namespace game
