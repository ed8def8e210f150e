/*
 * Finds the names of pictures and models for ids of items, buildings, chests and avatars.
 * GetItemSpritePath picks a name by the kind of id without asking whether such a picture exists;
 * GetItemSprite passes it through OrUnknown, which puts the question mark in place of a missing
 * one. Models go a similar way through GetPathByUnitId. For avatars the sprite is chosen first and
 * the model is derived from its name, so the two stay in step.
 */
#include "game/player/catalogue/ItemArt.h"

#include "game/art/Catalogue.h"
#include "game/art/icons/IconNames.h"
#include "game/events/LeagueMatchModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/player/catalogue/Avatars.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"

namespace game {

namespace {

std::string OrUnknown(std::string name) {
  // For "abc \r" the last other character is at 2, so all from 3 on goes. For a name of nothing
  // but blanks the search gives npos, and npos + 1 wraps to 0, which empties the string.
  name.erase(name.find_last_not_of(" \t\r\n") + 1);  // as sheets leave them
  return HasIcon(name) ? name : std::string(ItemArt::kUnknown);
}

// Of the scores; see Icons.cpp for what these names show.
std::string NameOfScore(int id) {
  switch (id) {
    case kExpKey:
      return "Exp";
    case kGoldenPassScoreKey:
      return "Bp_Badge";
    case kTaskPointsKey:
      return "Task";
    case kIslandTaskScoreKey:
      return "island_tasks";
    case kIsLandProgRewardKey:
      return "EventPoints";
    case kRotationLeagueMatchScoreKey:
      // The paths of both leagues are asked from the module at each call, so they mustn't be kept
      // as constants here.
      return GameManager::LeagueMatchModule().GetRotationLeagueMatchPath();
    case kResidentLeagueMatchScoreKey:
      return GameManager::LeagueMatchModule().GetResidentLeagueMatchPath();
    default:
      return "League_Score";
  }
}

}  // namespace

std::string ItemArt::GetItemSpritePath(int id) {
  // These two ids are settled before the switch, so their kind doesn't matter here.
  if (id == kGoldenPassKey) return "golden_ticket";
  if (id == kIsLandPowerKey) return "energy";
  switch (TypeOfItem(id)) {
    case ItemType::Currency:
      return fmt::format("Currency_{}", id);
    case ItemType::OptionalChestType:
      return fmt::format("OptionalChest_{}", id);
    case ItemType::Population:
      return id == kPopulationKey ? "Population" : "Population_Limit";
    case ItemType::Exp:
      return NameOfScore(id);
    case ItemType::Build:
      return BuildingInfo::GetBuildNameById(id);
    case ItemType::Buff:
    case ItemType::BpBuffType:
      return fmt::format("Buff_{}", id);
    case ItemType::Power:
      return "Power";
    case ItemType::TreasureChest: {
      const ChestItem* chest = ItemInfo::GetChestConfById(id);
      // The icon from the configuration wins; a chest without one, or one that isn't configured,
      // gets a path made from its name.
      return chest && !chest->icon.empty() ? chest->icon : "TreasureChest/" + ItemInfo::GetItemNameById(id);
    }
    case ItemType::IsLandCard:
      return CardConfig{.id = id}.IconPath();
    case ItemType::Npc: {  // a worker's card
      // The worker is looked up under the number after the card's: card n belongs to worker n + 1.
      const std::string worker = NpcDevelopmentInfo::GetNpcNameById(id + 1);
      return worker.empty() ? "" : NpcDevelopmentInfo::GetCardNpcIcon(worker);
    }
    case ItemType::Level:
    case ItemType::BuildType:
      return "";
    default:
      return ItemInfo::GetItemNameById(id);
  }
}
std::string ItemArt::GetItemSprite(int id) { return OrUnknown(GetItemSpritePath(id)); }
bool ItemArt::IsExistSprite(int id) { return HasIcon(GetItemSpritePath(id)); }
Phrase ItemArt::GetProductionIconExpression(int itemId) {
  return Phrase::Markup(fmt::format(R"(<sprite="product" name="{}">)", GetItemSprite(itemId)));
}
std::string ItemArt::GetGarnishTypeSprite(GarnishType type) {
  return fmt::format("GarnishType_{}", int(type));
}
std::string ItemArt::GetChestSprite(int chestId) {
  const ChestItem* chest = ItemInfo::GetChestConfById(chestId);
  // A chest that isn't configured is treated like one with an empty icon.
  return OrUnknown(chest ? chest->icon : "");
}
std::string ItemArt::GetChestRewardSprite(int chestId) {
  const ChestItem* chest = ItemInfo::GetChestConfById(chestId);
  return OrUnknown(chest ? chest->rewardIcon : "");
}
std::string ItemArt::GetCardIconByItemId(int itemId) {
  switch (ItemInfo::GetItemTypeById(itemId)) {
    case ItemUseingType::BuildingPdt:
      return "bricks";
    case ItemUseingType::WarehouseUpgradesPdt:
      return "warehouse";
    case ItemUseingType::GraphicLockMaterial:
      return "shovel";
    default:
      return "";
  }
}

std::string ItemArt::GetPathByUnitId(int unitId) {
  // Buffs and crops have to be sorted out first, since all that is left is looked up as a
  // building.
  if (TypeOfItem(unitId) == ItemType::BpBuffType) return fmt::format("PropItemPath_{}", unitId);
  if (TypeOfItem(unitId) == ItemType::Product) return ItemInfo::GetItemNameById(unitId) + "/2";
  // What the player has bought mustn't get lost among what grows wild.
  const std::string name = BuildingInfo::GetBuildNameById(unitId), planted = "planted_" + name;
  return HasModel(planted) ? planted : name;
}
bool ItemArt::IsExistPrefab(int id) { return HasModel(GetPathByUnitId(id)); }

// Tries three sources in turn: a worker's own face, a plain face by the number in avatarId, and
// one by userId when that number is 0. Each result starts with "Avatar/", which GetAvatarModel
// cuts off again.
std::string ItemArt::GetAvatarSprite(std::string_view avatarId, std::string_view userId) {
  if (HasModel(fmt::format("face_{}", avatarId))) return fmt::format("Avatar/{}", avatarId);
  const int given = AvatarUtils::ConvertToNumber(avatarId);
  if (given) return fmt::format("Avatar/{}", given % kPlainFaces);
  // The remainder is smaller than the count of faces from kNeighboursFaces up, so the sum stays
  // below kPlainFaces. With 10 plain faces and 4 as the start, user 27 would get 4 + 27 % 6 = 7.
  // The same user gets the same face each time.
  const int number = AvatarUtils::ConvertToNumber(userId) % (kPlainFaces - kNeighboursFaces);
  return fmt::format("Avatar/{}", kNeighboursFaces + number);
}
std::string ItemArt::GetAvatarModel(std::string_view avatarId, std::string_view userId) {
  const std::string face = GetAvatarSprite(avatarId, userId).substr(std::string_view("Avatar/").size());
  const std::string plain = "islander_" + face;
  // std::stoi throws on text that doesn't begin with a number, so a face whose id isn't numeric
  // needs an "islander_" model.
  return HasModel(plain) ? plain : std::string(NpcDevelopmentInfo::GetNpcModel(std::stoi(face)));
}
bool ItemArt::CheckAvatarIsUnlock(std::string_view avatarId) {
  // A string_view needn't end in a zero byte as atoi requires, hence the copy. Text that isn't a
  // number becomes 0.
  const int npcId = std::atoi(std::string(avatarId).c_str());
  return avatarId == kDefaultAvatarId || GameManager::NpcDevelopmentModule().GetNpcLevel(npcId) > 0;
}

}  // namespace game
