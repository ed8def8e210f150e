// Where the counts of news stand in the tree of badges. A count lights the badges of all paths above it, too.
#pragma once
#include <string_view>

namespace game {

// Types without a number follow the one before: Setting is 17, HomeTabSocialChat 201. Each needs
// its pair in RedDotConst::GetPath to have a path.
enum class RedDotType {
  None,
  HomeTabMain,
  HomePveGrowth,
  HomeRankEntry,
  HomeCountryEntry,
  HomeTabMainMenu,
  MailEntry,
  Recruit,
  Event,
  BpEntry,
  BpTask,
  BattleReport,
  SignIn,
  Avatar,
  HomeUserInfo,
  BuildingShopEntry,
  BindAccount,
  Setting,
  // Starts at a round number, so types added after Setting don't shift the values from here on.
  HomeTabShop = 100,
  HomeTabSocial = 200,
  HomeTabSocialChat,
  HomeTabSocialClan,
  HomeTabSocialFriends,
  HomeTabTask = 300,
  // The highest value, and the end of the loop in RedDotOptions::RedDotPaths. A type with a larger
  // number would be left out of that list unless the loop's bound changes too.
  HomeCard = 400
};

// A dot in a path leads one level down, so changing a path means changing those that begin with it
// as well.
struct RedDotConst {
  using Path = std::string_view;

  static constexpr Path HomeTabMain = "HomeTabMain";
  static constexpr Path HomeTabMainMenu = "HomeTabMain.Menu";
  static constexpr Path MailEntry = "HomeTabMain.Menu.Mail";
  static constexpr Path BattleReport = "HomeTabMain.Menu.BattleReport";
  static constexpr Path BuildingShopEntry = "HomeTabMain.Menu.BuildingShopEntry";
  static constexpr Path Setting = "HomeTabMain.Menu.Setting";
  // Four levels deep: a count here also reaches Setting, HomeTabMainMenu and HomeTabMain.
  static constexpr Path BindAccount = "HomeTabMain.Menu.Setting.Account";
  static constexpr Path HomeTabShop = "HomeTabShop";
  // {0} is the shop's tab, {1} the free resource: format them in.
  static constexpr Path ShopTabBtn = "HomeTabShop.TabBtn_{0}";
  // Tab 2 and resource 5 give HomeTabShop.TabBtn_2.FreeResource_5, which lies below the button of
  // tab 2.
  static constexpr Path ShopFreeResource = "HomeTabShop.TabBtn_{0}.FreeResource_{1}";
  static constexpr Path ShopVip = "HomeTabShop.TabBtn_{0}.ShopVip";
  static constexpr Path HomeTabSocial = "HomeTabSocial";
  static constexpr Path Chat = "HomeTabSocial.Chat";
  static constexpr Path Clan = "HomeTabSocial.Clan";
  static constexpr Path ClanMainMenu = "HomeTabSocial.Clan.Menu";
  static constexpr Path ClanMainApplication = "HomeTabSocial.Clan.Menu.GuildApplication";
  // The path says Friend, without the s of the constant. Templates bind by the path's text, so
  // that is the spelling they need.
  static constexpr Path Friends = "HomeTabSocial.Friend";
  static constexpr Path FriendsAdd = "HomeTabSocial.Friend.Add";
  static constexpr Path FriendsApplication = "HomeTabSocial.Friend.Add.FriendsApplication";
  // A root of its own, so its count doesn't reach HomeTabSocial.
  static constexpr Path TeamChat = "TeamChat";
  static constexpr Path HomeTabTask = "HomeTabTask";
  static constexpr Path HomeTabCard = "HomeTabCard";
  static constexpr Path BPEntry = "BP";
  static constexpr Path BPTask = "BP.BpTask";
  static constexpr Path PveGrowth = "PveGrowth";
  static constexpr Path Recruit = "Recruit";
  static constexpr Path Event = "event";
  static constexpr Path SignIn = "event.SignIn";
  static constexpr Path RankEntry = "Rank";
  static constexpr Path CountryEntry = "Country";
  static constexpr Path HomeUserInfo = "HomeUserInfo";
  static constexpr Path Avatar = "HomeUserInfo.Avatar";

  // Empty for a type without a path.
  static Path GetPath(RedDotType type);
};

}  // namespace game
