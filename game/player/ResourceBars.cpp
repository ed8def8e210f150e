/*
 * Sets up the home screen's bars once, when the view awakes. The fixed bars and the sidebars go
 * through one helper that gives each its sprite and its kind; the sidebars are first opened on
 * `sidebars`, one for each row of a table. The level button leads to the level dialog.
 */
#include "game/player/ResourceBars.h"

#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"
#include "game/player/LevelDialog.h"

namespace game {

VIEW(ResourceBars, View, "Home/ResourceBars")

void ResourceBars::Awake() {
  levelButton->onClick.Add(LevelDialog::ShowDialog);
  // Takes the base class and a kind that can be made from any of the three enums, so that
  // progress, number and side bars share it.
  const auto begin = [](ResourceBarBase* bar, ResourceBarKind kind, std::string_view sprite) {
    bar->icon->sprite = sprite;
    bar->SetKind(kind);
  };
  begin(level.Get(), ResourceProgressBarType::LevelBar, "star");
  begin(people.Get(), ResourceProgressBarType::PeopleBar, "population");
  begin(coin.Get(), ResourceNumberBarType::CoinBar, "coin");
  begin(diamond.Get(), ResourceNumberBarType::DiamondBar, "gem");
  begin(crystal.Get(), ResourceNumberBarType::CrystalBar, "crystal");

  using enum ResourceSidebarType;
  static constexpr std::pair<ResourceSidebarType, std::string_view> kSidebars[] = {
      {CoinBar, "coin"},
      {DiamondBar, "gem"},
      {CrystalBar, "crystal"},
      {StashBar, "warehouse"},
      {SiloBar, "silo"},
      {BuildBar, "hammer"},
      {LeafBar, "clover"},
      {RotationLeagueScoreBar, "trophy"},
      {ResidentLeagueScoreBar, "trophy"},
      {IsLandStashBar, "island_fruit_basket"},
      {IsLandStashPower, "energy"},
      {NpcShard, "npc_shard"},
      {CurrencyTypeNpcCurrency1, "blue_coin"},
      {CurrencyTypeNpcCurrency2, "purple_coin"},
      {TemporarilyStashBar, "crate"},
      {MaterialCoin, "bronze_medal"},
      {LuckyDrawCoupon, "ticket"},
      {SpecialMatStashBar, "bricks"},
      {LuckyDrawNpcCoupon, "ticket"},
      {IsLandLeagueScoreBar, "trophy"},
      {HarborLeagueMatchScoreBar, "trophy"},
      {IsLandCard, "cards"},
      {IsLandProgReward, "palm"},
  };
  // They are opened in the table's order, and a kind without a row here gets no sidebar from this
  // view.
  for (const auto& [kind, sprite] : kSidebars)
    begin(Run::Get<Views>().Open<ResourceBarSidebar>(sidebars.Get()), kind, sprite);
}

}  // namespace game
