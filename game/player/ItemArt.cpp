/*
 * Turns ids into the names under which sprites and models are found. The type of the id decides
 * whether the name is fixed, built from the id, or read from the item or building tables.
 * GetItemSpritePath may answer with an empty name; GetItemSprite puts kUnknown in its place, and
 * the text icons go through it too. Models take a separate path, GetPathByUnitId, which
 * IsExistPrefab checks against the catalogue.
 */
#include "game/player/ItemArt.h"

#include "game/art/Catalogue.h"
#include "game/player/BuildingInfo.h"
#include "game/player/ItemIds.h"
#include "game/player/ItemInfo.h"

namespace game {

namespace {

// Of the scores; see Icons.cpp for what these names show.
std::string NameOfScore(int id) {
  switch (id) {
    case kExpKey:
      return "Exp";
    case kGoldenPassScoreKey:
      return "Bp_Badge";
    case kTaskPointsKey:
      return "Task";
    case kIsLandProgRewardKey:
      return "EventPoints";
    // Any other id of type Exp ends up here, so a new score shows the league's picture until it
    // has a case of its own.
    default:
      return "League_Score";
  }
}

}  // namespace

std::string ItemArt::GetItemSpritePath(int id) {
  switch (TypeOfItem(id)) {
    case ItemType::Currency:
      return fmt::format("Currency_{}", id);
    case ItemType::Population:
      return id == kPopulationKey ? "Population" : "Population_Limit";
    case ItemType::Exp:
      return NameOfScore(id);
    case ItemType::Build:
      return BuildingInfo::GetBuildNameById(id);
    case ItemType::Buff:
      return fmt::format("Buff_{}", id);
    case ItemType::Power:
      return "Power";
    case ItemType::IsLandCard:
      return fmt::format("IsLandCard_{}", id);
    // No picture for these: the empty name is what GetItemSprite looks for.
    case ItemType::Level:
    case ItemType::Npc:
    case ItemType::BuildType:
      return "";
    default:
      return ItemInfo::GetItemNameById(id);
  }
}
std::string ItemArt::GetItemSprite(int id) {
  std::string name = GetItemSpritePath(id);
  return name.empty() ? std::string(kUnknown) : name;
}
std::string ItemArt::GetProductionIconExpression(int itemId) {
  return fmt::format(R"(<sprite="product" name="{}">)", GetItemSprite(itemId));
}
std::string ItemArt::GetGarnishTypeSprite(GarnishType type) {
  // The enum's number is part of the sprite's name, so renumbering GarnishType would change the
  // pictures.
  return fmt::format("GarnishType_{}", int(type));
}

std::string ItemArt::GetPathByUnitId(int unitId) {
  // Whatever isn't a product is looked up as a building.
  return TypeOfItem(unitId) == ItemType::Product ? ItemInfo::GetItemNameById(unitId) + "/2"
                                                 : BuildingInfo::GetBuildNameById(unitId);
}
bool ItemArt::IsExistPrefab(int id) { return HasModel(GetPathByUnitId(id)); }

std::string ItemArt::GetAvatarSprite(std::string_view avatarId) { return fmt::format("Avatar/{}", avatarId); }

}  // namespace game
