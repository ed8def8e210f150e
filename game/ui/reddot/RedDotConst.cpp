/*
 * Translates a RedDotType into its dotted path by searching a table of pairs. The views point at
 * string literals, so a caller may keep the result for as long as it likes.
 */
#include "game/ui/reddot/RedDotConst.h"

#include <utility>

namespace game {

RedDotConst::Path RedDotConst::GetPath(RedDotType type) {
  using Type = RedDotType;
  // A new type needs a pair here, or its path comes back empty and RedDotPaths doesn't offer it.
  // Paths such as ShopTabBtn, ClanMainMenu and TeamChat have no type, so they are reached by their
  // constants alone.
  static constexpr std::pair<RedDotType, Path> kPaths[] = {{Type::HomeTabMain, HomeTabMain},
                                                           {Type::HomePveGrowth, PveGrowth},
                                                           {Type::HomeRankEntry, RankEntry},
                                                           {Type::HomeCountryEntry, CountryEntry},
                                                           {Type::HomeTabMainMenu, HomeTabMainMenu},
                                                           {Type::MailEntry, MailEntry},
                                                           {Type::Recruit, Recruit},
                                                           {Type::Event, Event},
                                                           {Type::BpEntry, BPEntry},
                                                           {Type::BpTask, BPTask},
                                                           {Type::BattleReport, BattleReport},
                                                           {Type::SignIn, SignIn},
                                                           {Type::Avatar, Avatar},
                                                           {Type::HomeUserInfo, HomeUserInfo},
                                                           {Type::BuildingShopEntry, BuildingShopEntry},
                                                           {Type::BindAccount, BindAccount},
                                                           {Type::Setting, Setting},
                                                           {Type::HomeTabShop, HomeTabShop},
                                                           {Type::HomeTabSocial, HomeTabSocial},
                                                           {Type::HomeTabSocialChat, Chat},
                                                           {Type::HomeTabSocialClan, Clan},
                                                           {Type::HomeTabSocialFriends, Friends},
                                                           {Type::HomeTabTask, HomeTabTask},
                                                           {Type::HomeCard, HomeTabCard}};
  // Compares values instead of indexing, because the numbers have gaps: HomeTabShop is 100 but
  // stands eighteenth in the table.
  for (const auto& [known, path] : kPaths) {
    if (known == type) return path;
  }
  // None ends here, and so does a number between the named ones, such as 18. RedDotPaths depends
  // on that: it casts every number up to HomeCard and drops the empty answers.
  return {};
}

}  // namespace game
