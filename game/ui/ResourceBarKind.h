// The bars of the screen that count something, by the place where they stand and by what they count.
#pragma once
#include <variant>

namespace game {

enum class ResourceProgressBarType { LevelBar, PeopleBar, PeopleCeilBar };
enum class ResourceNumberBarType { CoinBar, DiamondBar, CrystalBar };
enum class ResourceSidebarType {
  CoinBar,
  DiamondBar,
  CrystalBar,
  StashBar,
  SiloBar,
  BuildBar,
  LeafBar,
  RotationLeagueScoreBar,
  ResidentLeagueScoreBar,
  IsLandStashBar,
  IsLandStashPower,
  NpcShard,
  CurrencyTypeNpcCurrency1,
  CurrencyTypeNpcCurrency2,
  CurrencyTypeNpcCurrency3,
  TemporarilyStashBar,
  MaterialCoin,
  LuckyDrawCoupon,
  SpecialMatStashBar,
  LuckyDrawNpcCoupon,
  IsLandLeagueScoreBar,
  HarborLeagueMatchScoreBar,
  IsLandCard,
  IsLandProgReward
};
enum class ResourcePageBarType { TaskBar, PointBar, IsLandTaskBar };
enum class ResourceMagicBarType { Default = 101 };

// Two kinds are equal only when they belong to the same sort of bar. The order is that of ResourceBarType.
using ResourceBarKind = std::variant<ResourceProgressBarType, ResourceNumberBarType, ResourceSidebarType,
                                     ResourcePageBarType, ResourceMagicBarType>;
enum class ResourceBarType { ProgressBar, NumberBar, Sidebar, PageBar, MagicBar };

inline ResourceBarType BarTypeOf(const ResourceBarKind& kind) {
  return static_cast<ResourceBarType>(kind.index());
}

}  // namespace game
