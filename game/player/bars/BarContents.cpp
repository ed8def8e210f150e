/*
 * Ties every kind of bar in one constant table to what it counts, and answers all questions from
 * there. A gain searches the table by content to find its bar; a bar searches it by kind to find
 * its number, its picture and its warehouse. The rows are read from the top, so their order
 * decides which bar takes an item that several count, and in what order the sidebars are listed.
 * No number is stored here: each is read afresh from the player's data or from a module.
 */
#include "game/player/bars/BarContents.h"

#include <algorithm>

#include "game/config/records/ConfigEnums.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/ProgDataModule.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

using Contents = std::variant<int, ItemType, StashType>;

// A row by ItemType needs its own count and picture, as CountOf and PictureOf end by reading the
// contents as an int, and std::get throws when they hold something else. The second row of
// NpcShard can do without, since Find stops at the first.
struct Bar {
  ResourceBarKind kind;
  Contents contents;
  int (*count)() = nullptr;  // where the player's items don't tell it
  std::string_view picture;  // in place of the item's
};

// Makes a plain function for each league, as Bar::count is a function pointer and can't carry a
// captured league.
template <LeagueMatchType kLeague>
int ScoreIn() {
  return GameManager::LeagueMatchModule().GetLeagueMatchScoreByType(kLeague);
}

using Side = ResourceSidebarType;

// The first line of an item holds where nothing covers the screen.
constexpr Bar kBars[] = {
    {ResourceProgressBarType::LevelBar, kExpKey},
    {ResourceProgressBarType::PeopleBar, kPopulationKey},
    {ResourceProgressBarType::PeopleCeilBar, kPopulationCeilingKey},
    {ResourceNumberBarType::CoinBar, kCoinKey},
    {ResourceNumberBarType::DiamondBar, kDiamondKey},
    {ResourceNumberBarType::CrystalBar, kCrystalKey},
    {ResourcePageBarType::TaskBar, kTaskPointsKey},
    {ResourcePageBarType::PointBar, kGoldenPassScoreKey},
    {ResourcePageBarType::IsLandTaskBar, kIslandTaskScoreKey},
    {Side::CoinBar, kCoinKey},
    {Side::DiamondBar, kDiamondKey},
    {Side::CrystalBar, kCrystalKey},
    {Side::SiloBar, StashType::Crop},
    {Side::StashBar, StashType::Product},
    {Side::SpecialMatStashBar, StashType::SpecialMatStash},
    {Side::IsLandStashBar, StashType::IsLand},
    {Side::TemporarilyStashBar, StashType::TemporarilyStash,
     [] { return GameManager::StashModule().GetTemporarilyAllItemNum(); }},
    {Side::BuildBar, ItemType::Build, [] { return GameManager::PlayerData().GetTakeAllCount(); }, "crate"},
    {Side::LeafBar, kCloverKey},
    {Side::RotationLeagueScoreBar, kRotationLeagueMatchScoreKey,
     [] { return GameManager::LeagueMatchModule().GetRotationLeagueMatchScore(); }},
    {Side::ResidentLeagueScoreBar, kResidentLeagueMatchScoreKey,
     [] { return GameManager::LeagueMatchModule().GetOrderLeagueMatchScore(); }},
    {Side::IsLandStashPower, kIsLandPowerKey, [] { return GameManager::IslandModule().GetCruPowerCount(); }},
    {Side::NpcShard, kNpcCardKey},
    {Side::NpcShard, ItemType::Npc},  // all workers' cards are kept as one
    {Side::CurrencyTypeNpcCurrency1, kNpcCurrency1Key},
    {Side::CurrencyTypeNpcCurrency2, kNpcCurrency2Key},
    {Side::MaterialCoin, kMaterialCoinKey},
    {Side::LuckyDrawCoupon, kLuckyDrawCouponKey},
    {Side::LuckyDrawNpcCoupon, kLuckyDrawNpcCouponKey},
    {Side::IsLandLeagueScoreBar, kIsLandLeagueMatchScoreKey, ScoreIn<LeagueMatchType::IsLand>},
    {Side::HarborLeagueMatchScoreBar, kHarborLeagueMatchScoreKey, ScoreIn<LeagueMatchType::Harbor>},
    {Side::IsLandCard, ItemType::IsLandCard,
     [] { return GameManager::IslandModule().isLandCardModel.GetCardAllCount(); }, "cards"},
    {Side::IsLandProgReward, kIsLandProgRewardKey,
     [] { return GameManager::ProgDataModule().GetProgDataItem(ProgKey::energyConsume).prog; }},
};

// The first row of a kind wins, so NpcShard is found with kNpcCardKey and not with ItemType::Npc.
// Null for a kind without a row, such as any ResourceMagicBarType.
const Bar* Find(const ResourceBarKind& kind) {
  const auto* found = std::ranges::find(kBars, kind, &Bar::kind);
  return found == std::end(kBars) ? nullptr : found;
}

}  // namespace

// Goes through the whole table for the item itself, then for its type, then for its warehouse, so
// a row of the item beats one of its type wherever they stand. For kCoinKey the number bar is met
// first; with isCovered it is passed over, and the search goes on to Side::CoinBar. What matches
// no row ends at StashBar.
ResourceBarKind BarContents::KindFor(int itemId, bool isCovered) {
  for (const Contents& contents :
       {Contents(itemId), Contents(TypeOfItem(itemId)), Contents(GetItemStashType(itemId))})
    for (const Bar& bar : kBars)
      if (bar.contents == contents && !(isCovered && BarTypeOf(bar.kind) == ResourceBarType::NumberBar))
        return bar.kind;
  return ResourceSidebarType::StashBar;
}

int BarContents::CountOf(const ResourceBarKind& kind) {
  const Bar* bar = Find(kind);
  if (!bar) return 0;
  // The row's own function goes before its contents, as for TemporarilyStashBar, which has a
  // warehouse and yet is counted by StashModule directly.
  if (bar->count) return bar->count();
  const NewPlayerData& player = GameManager::PlayerData();
  const auto* stash = std::get_if<StashType>(&bar->contents);
  return stash ? player.GetNewProductNum(*stash) : player.GetItemNum(std::get<int>(bar->contents));
}

// The kind must have a row in kBars, since what Find returns is dereferenced at once.
std::string BarContents::PictureOf(const ResourceBarKind& kind) {
  const Bar& bar = *Find(kind);
  if (!bar.picture.empty()) return std::string(bar.picture);
  const auto* stash = std::get_if<StashType>(&bar.contents);
  return stash ? std::string(GetStashIcon(*stash)) : ItemArt::GetItemSprite(std::get<int>(bar.contents));
}

std::optional<StashType> BarContents::StashOf(const ResourceBarKind& kind) {
  const Bar* bar = Find(kind);
  // None both for a kind without a row and for a row that counts an item or a type.
  const auto* stash = bar ? std::get_if<StashType>(&bar->contents) : nullptr;
  return stash ? std::optional(*stash) : std::nullopt;
}

std::vector<ResourceBarKind> BarContents::Sidebars() {
  std::vector<ResourceBarKind> kinds;
  for (const Bar& bar : kBars)
    if (BarTypeOf(bar.kind) == ResourceBarType::Sidebar) kinds.push_back(bar.kind);
  return kinds;
}

}  // namespace game
