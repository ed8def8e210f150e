/*
 * Holds the table of the home screen's buttons and answers from it whether one is shown, how it is
 * named and whether the player knows it. The small functions at the top are the table's conditions
 * and badge sources; they are called when somebody asks, so their answers follow the state of the
 * game. Which buttons have come, and which are known, lies in the local data under one key, read
 * anew by each query and written back by Remember. The player's level and a running guide decide
 * whether buttons are folded.
 */
#include "game/scene/hud/HomeEntry.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ActivityConfig.h"
#include "game/events/ActivityModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/guild/SocializePanel.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/guild/teams/TeamPreviewDialog.h"
#include "game/map/store/BuildRedPoint.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shop/GiftButton.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/MailModule.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {
namespace {

// Reaching it is enough: at level 9 there are no menus, at 10 there are.
constexpr int kManyButtons = 10;  // the level whose buttons fill both sides

bool HasEvents() { return !GameManager::ActivityModule().GetActivityList().empty(); }
bool HasOffers() {
  // The table's condition replaces the level check in IsShown, so the feature has to be asked for
  // here.
  return IsOpen(UnlockModuleType::Harbor) &&
         !GameManager::RechargeStoreModule().GetGiftPackageInfos().empty();
}
// The order panel stays away until its guide is no longer open.
bool KnowsOrders() { return !GameManager::GuideModule().IsGuideUnDo(GuideTypeForTradingNew); }
bool HasNewUserBuff() {
  const ActivityConfig& events = *GameManager::ConfigModule().newConfigTable.activityConfigData;
  // The last level still counts: with a limit of 8 the clock is there at level 8 and gone at 9.
  // Before its guide is done it isn't shown at all.
  return !GameManager::GuideModule().IsGuideUnDo(GuideTypeForBuffNew) &&
         GameManager::PlayerData().Level() <= events.GetProduceBuffLevel();
}
// The life tree's button takes the place of the buff's.
bool HasVitality() {
  // Asking for the opposite of the buff's condition keeps the two buttons from standing there
  // together.
  return !HasNewUserBuff() && IsOpen(UnlockModuleType::LifeTree) &&
         Run::Get<GamePlayScenes>().GetIsMainGamePlay();
}

// --- What the badges tell ---

Waiting Mails() { return {.toKnow = GameManager::MailModule().GetUnreadMailCount()}; }
Waiting Friends() { return {.toKnow = GameManager::FriendsDataManager().redPoint, .isDot = true}; }
Waiting Leagues() { return {.toCollect = LeagueMatches().GetAllLeagueReaCount()}; }
// Awards and finished tasks share one number: 2 and 3 show as 5.
Waiting Pass() { return {.toCollect = GoldenPass().UnclaimedAwardCount + GoldenPass().CompleteTaskCount()}; }
Waiting Events() {
  const int rewards = LiveEvents().GetAllActivityCanDrawCount();
  // Rewards are shown as a number. Without them, an event in its last chance still counts as 1 to
  // know and becomes a dot, and with neither nothing waits.
  return {.toCollect = rewards, .toKnow = !LiveEvents().LastChance().empty(), .isDot = rewards == 0};
}
Waiting Workers() { return {.toKnow = GameManager::NpcDevelopmentModule().GetRedPointNum()}; }
Waiting Ships() { return GameManager::OrderManager().CheckOrderForRedPoint(); }
Waiting Shop() {
  return {.toCollect = GameManager::RechargeStoreModule().GetShopRedPointCount(), .isDot = true};
}
Waiting Buildings() { return {.toKnow = NewBuildings().CountNew(), .isDot = true}; }

// The buttons that have come, and whether the player knows what each is for.
using KnownButtons = std::map<std::string, bool>;
constexpr std::string_view kKnownButtons = "KnownHomeButtons";
// Gives a copy of what is stored, so a change to it is lost unless it is written back, as Remember
// does.
KnownButtons Known() { return GameManager::LocalDataModule().Read<KnownButtons>(kKnownButtons); }

// Texts are looked up by the icon's word, so mailBtn uses "home_mail". A button without an icon
// falls back to its name, as in "home_giftBtn"; changing an icon therefore also changes the text
// keys.
std::string_view Word(const HomeEntry& entry) { return entry.icon.empty() ? entry.name : entry.icon; }

void OnClickFriendPanel() { FriendDialog::ShowDialog(FriendPageType::CurrentFriend, true); }

}  // namespace

// The table is static, so the span and pointers into it stay valid as long as the program runs.
// Its order is also the order of the items in the menus. A name ties an entry to the object on the
// screen and to what is remembered about it: a renamed button would count as one that has not come
// yet. FoldingEdge looks up its menu here without checking for a miss, so the menus' names must
// stay in the list.
std::span<const HomeEntry> HomeEntry::All() {
  using enum Place;
  using enum UnlockModuleType;
  // clang-format off
  static constexpr HomeEntry kEntries[] = {
      {"settingBtn",       Left,        "settings", "SettingBubble",        None,             {}, nullptr, nullptr, UserHomeDialog::Rewards},
      {"mailBtn",          Left,        "mail",     "MailDialog",           None,             {}, nullptr, nullptr, Mails},
      {"friendBtn",        Left,        "friends",  "FriendDialog",         FriendAndChat,    {GuideTypeForOther, 1}, nullptr, OnClickFriendPanel, Friends},
      {"chatBtn",          Left,        "chat",     "SocializePanel",       FriendAndChat,    {GuideTypeForOther, 1}, nullptr, ChatHomeBtn::OnClickChatBtn, ChatHomeBtn::Unread},
      {"newUserBuffBtn",   Left,        "clock",    "NewUserBuffBubble",    None,             {}, HasNewUserBuff},
      {"vitalityBut",      Left,        "",         "VitalityBut",          LifeTree,         {}, HasVitality},

      // From the bottom up in the order of their levels: so no button moves when one comes. What comes and
      // goes with the days stands at the free end.
      {"giftBtn",          Right,       "",         "GiftButton",           Harbor,           {}, HasOffers},
      {"dragonGiftButton", Right,       "",         "DragonGiftButton",     DragonGift,       {}, DragonGiftButton::IsShown},
      {"goldenPassBtn",    Right,       "ticket",   "GoldenPassDialog",     GoldenPassModule, {GuideTypeForHarbor, 4}, nullptr, nullptr, Pass},
      {"activityBtn",      Right,       "calendar", "ActivityDialog",       Activity,         {}, HasEvents, nullptr, Events},
      {"rankingBtn",       Right,       "trophy",   "LeagueEntranceDialog", LeagueMatchModule, {}, nullptr, nullptr, Leagues},
      {"npcBtn",           Right,       "worker",   "NpcDevelopmentDialog", NpcCultivate,     {GuideTypeForHarbor, 4}, nullptr, nullptr, Workers},
      {"gameplayBtn",      Right,       "gamepad",  "GameplayMainDialog",   GameRoom,         {}, nullptr, nullptr, GameplayMainDialog::Chests},
      {"moreBtn",          Right,       "more",     "MoreBubble",           None,             {}, AreFolded},

      {"taskButton",       BottomLeft,  "",         "TaskButton",           TaskModule,       {GuideTypeForOther, 0}},
      {"tradingBtn",       BottomLeft,  "plane",    "PlaneDialog",          TradingPost,      {GuideTypeForTrading, 3}},
      {"homeOrderPanel",   BottomLeft,  "",         "HomeOrderPanel",       TradingPost,      {GuideTypeForTradingNew, 0}, KnowsOrders},

      // The team may be known late: at this end of its row it moves no other button.
      {"teamBtn",          BottomRight, "people",   "TeamPreviewDialog",    FriendAndChat,    {}, TeamHandler::IsInTeam, nullptr, TeamHomeTip::Unread},
      {"harborBtn",        BottomRight, "ship",     "HarborDialog",         Harbor,           {GuideTypeForHarbor, 4}, nullptr, nullptr, Ships},
      {"newShopBtn",       BottomRight, "shop",     "RechargeStoreDialog",  FriendAndChat,    {GuideTypeForOther, 1}, nullptr, nullptr, Shop},
      {"editBtn",          BottomRight, "pencil",   "BuildEdit",            None,             {}, nullptr, PlayerUI::OnClickEditBtn},
      {"craftBtn",         Corner,      "hammer",   "BuildStoreDialog",     BuildStore,       {GuideTypeForBuild, 1}, nullptr, nullptr, Buildings},
  };
  // clang-format on
  return kEntries;
}

bool HomeEntry::HaveMenus() { return GameManager::PlayerData().Level() >= kManyButtons; }
// During a guide all buttons come out of the menus, whatever the level. FoldingEdge asks in each
// frame, so they fold again once the guide is over.
bool HomeEntry::AreFolded() { return HaveMenus() && !GameManager::GuideModule().IsInGuide(); }
// Follows the level alone, so it doesn't change when a guide begins or ends.
size_t HomeEntry::Room() { return HaveMenus() ? 2 : 3; }

std::string HomeEntry::NameKey() const { return fmt::format("home_{}", Word(*this)); }
Phrase HomeEntry::Purpose() const {
  const std::string key = fmt::format("home_for_{}", Word(*this));
  // A missing text gives an empty phrase, which IsKnown takes to mean that there is nothing to
  // explain.
  return LanguageHelper::TextIsExist(key) ? LanguageHelper::Text(key) : Phrase();
}

bool HomeEntry::IsShown() const {
  // An own condition decides alone, and the feature's level isn't looked at after it. An entry
  // that needs both must ask for the feature in its condition, as HasOffers and HasVitality do.
  if (isShown) return isShown();
  return feature == UnlockModuleType::None ||
         GameManager::PlayerData().Level() >= GameManager::UnlockControlModule().UnlockLevel(feature);
}

// True as soon as the name is stored, even with false: the button has come, but the player doesn't
// know yet what it is for.
bool HomeEntry::HasCome() const { return Known().contains(std::string(name)); }
bool HomeEntry::IsKnown() const { return Purpose().empty() || engine::ValueOr(Known(), std::string(name)); }
void HomeEntry::Remember(bool isKnown) const {
  KnownButtons known = Known();
  // Knowing is kept: Remember(false) after Remember(true) leaves it true. For a new name it stores
  // false, which marks the button as come.
  known[std::string(name)] |= isKnown;
  GameManager::LocalDataModule().Write(kKnownButtons, known);
}

}  // namespace game
