/*
 * Keeps the list of decorations that the player has had, and works out from it the progress of
 * each theme's page, the badges for new ones and the announcement of a full page. Server messages
 * replace the list, while the settings store remembers what was recorded last time and which
 * badges are still unseen. News is the difference between the list and that record, so comparisons
 * must come before Record writes it anew. A separate badge for the entry follows the themes that
 * are on offer.
 */
#include "game/production/decorations/DecorationHandbookInfoModule.h"

#include "engine/core/Json.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "engine/core/Task.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/decorations/DecorationSources.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/GameManager.h"
#include "game/ui/general/Celebration.h"

namespace game {
namespace {

constexpr std::string_view kPending = "RedDotListKey", kRecorded = "DecorativeList";
constexpr std::string_view kOfferedThemes = "RedDotActivityListKey", kEntryBadge = "RedDotActivityKey";

std::string OfPlayer(std::string_view key) {
  // The player's id goes in front of the key: user 42 gets "42RedDotActivityKey", and 0 stands in
  // when nobody is logged in.
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  return fmt::format("{}{}", user ? user->userId : 0, key);
}

// Empty for anything that is no list.
std::vector<int> GetPlayerPrefsList(std::string_view key) {
  std::vector<int> list;
  // FromJson answers with the error, so an empty answer means success. After a failure the list
  // may be partly filled, and a new empty one is returned instead.
  return FromJson(Run::Get<SettingsStore>().GetString(key, "[]"), list).empty() ? list : std::vector<int>();
}

void SetPlayerPrefsList(std::string_view key, const std::vector<int>& list) {
  Run::Get<SettingsStore>().SetString(key, ToJson(list));
}

// Events and leagues are told only after the player's state.
Task<> CompareOffers(std::stop_token stop) {
  // The stop token ends the wait with the session, so a new login doesn't meet a comparison left
  // over from the last one.
  co_await WaitUntil([] { return Run::Get<Situation>().isMainSceneLoaded; }, stop);
  GameManager::DecorationHandbookInfoModule().UpdateLocalActivityRedDot();
}

}  // namespace

void DecorationHandbookInfoModule::Init() {
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { GetUserAsstDecorationHandbookInfo(state); });
}

std::map<int, std::vector<int>> DecorationHandbookInfoModule::GetDecorativeIllustrationDic() {
  const BuildingConfig& buildings = *GameManager::ConfigModule().newConfigTable.buildingConfigData;
  std::map<int, std::vector<int>> themes;
  for (const auto& [unitId, info] : buildings.buildingDetailV2.decorationExtInfo) {
    // Theme 0 means that the decoration belongs to no page. Pages arise only with their first
    // unit, so none of them is ever empty.
    if (info.themeType != 0) themes[info.themeType].push_back(unitId);
  }
  // The score is negated to put the highest first, and the id settles ties: units 7, 9 and 5 with
  // scores 30, 50 and 30 become 9, 5, 7. The first one also serves as the picture when a full page
  // is announced.
  for (auto& [theme, units] : themes)
    std::ranges::sort(units, {},
                      [](int unitId) { return std::pair(-UserResourceManager::ScoreOf(unitId), unitId); });
  return themes;
}

// --- What the player has had ---

bool DecorationHandbookInfoModule::IsCollected(int unitId) const {
  return std::ranges::count(decorativeIllustrationList_, unitId) > 0;
}

int DecorationHandbookInfoModule::GetDecorativeProgress(const std::vector<int>& unitIds) const {
  return static_cast<int>(std::ranges::count_if(unitIds, [this](int unitId) { return IsCollected(unitId); }));
}

void DecorationHandbookInfoModule::AddDecorativeProgress(int unitId) {
  // Changes only the list in memory. The stored record stays as it was, so the next
  // DecorationHandbookInfo message that contains the unit still counts it as new.
  if (!IsCollected(unitId)) decorativeIllustrationList_.push_back(unitId);
}

void DecorationHandbookInfoModule::GetUserAsstDecorationHandbookInfo(const ws::GetUserAssetResp& state) {
  decorativeIllustrationList_.assign(state.unlockdecoration().begin(), state.unlockdecoration().end());
  // On a new device, not all that the player has is news.
  Record(!GetPlayerPrefsList(kPending).empty());
  // Not waited for: it goes on by itself until the main scene is loaded.
  Forget(CompareOffers(session_.Token()));
}

void DecorationHandbookInfoModule::GetDecorationHandbookInfo(const ws::DecorationHandbookInfo& message) {
  decorativeIllustrationList_.assign(message.unlockunit().begin(), message.unlockunit().end());
  // Must run before Record, which overwrites the stored list that this compares with.
  TellFullPages(GetPlayerPrefsList(kRecorded));
  Record(true);
}

void DecorationHandbookInfoModule::TellFullPages(const std::vector<int>& before) const {
  if (!GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::DecorativeIllustrations)) return;
  // A page is announced when it is complete now and at least one of its units wasn't in the
  // earlier list. With 2 of 3 units before and 3 now it is told; if all 3 were there before, it
  // stays quiet.
  const auto wasThere = [&](int unitId) { return std::ranges::count(before, unitId) > 0; };
  for (const auto& [theme, units] : GetDecorativeIllustrationDic())
    if (GetDecorativeProgress(units) == std::ssize(units) && !std::ranges::all_of(units, wasThere))
      Celebration::Announce(
          {.text = LanguageHelper::Format("handbook_page_full",
                                          LanguageHelper::Text(fmt::format("Preview_{}", theme))),
           .picture = ItemArt::GetItemSprite(units.front()),
           .size = Celebration::SizeOf(Celebration::Deed::Page)});
}

// --- Badges ---

void DecorationHandbookInfoModule::Record(bool badges) const {
  if (badges) {
    const std::vector<int> recorded = GetPlayerPrefsList(kRecorded);
    std::vector<int> pending = GetPlayerPrefsList(kPending);
    // New units are added to the badges that are still unseen: with 1 and 2 recorded, 2 pending
    // and a list of 1, 2 and 5, the pending ones become 2 and 5.
    std::ranges::copy_if(decorativeIllustrationList_, std::back_inserter(pending),
                         [&](int unitId) { return std::ranges::count(recorded, unitId) == 0; });
    SetPlayerPrefsList(kPending, pending);
  }
  // Written in both cases and after the comparison. Without badges this is what makes the present
  // list count as known, so that it never shows up as news.
  SetPlayerPrefsList(kRecorded, decorativeIllustrationList_);
}

// Gives a number and not a yes or no: how many of these units still have an unseen badge.
int DecorationHandbookInfoModule::IsHaveRedDot(const std::vector<int>& unitIds) {
  const std::vector<int> pending = GetPlayerPrefsList(kPending);
  return static_cast<int>(
      std::ranges::count_if(unitIds, [&](int unitId) { return std::ranges::count(pending, unitId) > 0; }));
}

bool DecorationHandbookInfoModule::RemoveRedDot(int unitId) {
  std::vector<int> pending = GetPlayerPrefsList(kPending);
  // The store is written only when something was removed; false tells the caller that there was no
  // badge.
  if (std::erase(pending, unitId) == 0) return false;
  SetPlayerPrefsList(kPending, pending);
  return true;
}

// A badge that the player can't reach would never go.
bool DecorationHandbookInfoModule::IsHaveRedDot() const {
  // The stored flag isn't cleared while the feature is locked, so a badge raised earlier appears
  // once it is unlocked.
  return GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::DecorativeIllustrations) &&
         Run::Get<SettingsStore>().GetInt(OfPlayer(kEntryBadge)) == 1;
}

void DecorationHandbookInfoModule::UpdateLocalActivityRedDot() {
  std::vector<int> offered;
  // The map is walked in ascending order of theme, so equal offers give equal lists and can be
  // compared directly below.
  for (const auto& [theme, units] : GetDecorativeIllustrationDic()) {
    if (std::ranges::any_of(units, DecorationSource::IsJump)) offered.push_back(theme);
  }
  // Any difference counts, also a theme that has gone: from 3 and 7 to only 3 raises the badge. An
  // empty offer never does.
  if (!offered.empty() && offered != GetPlayerPrefsList(OfPlayer(kOfferedThemes)))
    Run::Get<SettingsStore>().SetInt(OfPlayer(kEntryBadge), 1);
  // Stored even when empty, so that a theme which disappears and later returns is news again.
  SetPlayerPrefsList(OfPlayer(kOfferedThemes), offered);
}

void DecorationHandbookInfoModule::ReadeRedDot() {
  // The stored offer is left alone, so the badge stays away until the themes on offer change.
  Run::Get<SettingsStore>().SetInt(OfPlayer(kEntryBadge), 0);
}

}  // namespace game
