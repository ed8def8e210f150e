/*
 * Shows the player's own page by packing what the local managers know into the same message that
 * describes a visited player, so the card needs no second way of being filled. ShowStart draws at
 * once from what is already known, then asks the server for newer data; answers come back as
 * events that redraw the card or the list. Both tabs lead through ShowPage, which also decides
 * whether the achievements may be seen yet. The sorted medal list gives the rows their order, and
 * the place to scroll to is counted in that same order.
 */
#include "game/social/profile/UserHomeDialog.h"
#include "engine/core/Phrase.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/AchievementItem.h"
#include "game/events/AchievementsDataManager.h"
#include "game/events/LeagueMatchModule.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/map/UserResourceManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/friends/UserInfoCache.h"
#include "game/social/profile/ProfileEditors.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/Dialog.h"
#include "game/ui/tips/EventTipMessage.h"
#include "game/ui/widgets/ClaimAll.h"

namespace game {

VIEW(UserHomeDialog, UI::Dialog)

namespace {

using enum UserHomeDialogOpenPage;
using Medal = std::pair<int, ws::MedalStageInfos>;

// Keeps the order of the medals, so place n in the result is place n in the list given.
// ShowAchievements counts on this when it scrolls.
std::vector<int> IdsOf(const std::vector<Medal>& medals) {
  std::vector<int> ids;
  for (const auto& [id, stages] : medals) ids.push_back(id);
  return ids;
}

// Looks at the first task of a stage and no further. A stage without tasks has nothing to claim,
// and the test for empty must come first, because begin() of an empty map can't be read.
bool HasRewardWaiting(const Medal& medal) {
  constexpr int kClaimable = 1;
  return std::ranges::any_of(medal.second.medalstageinfo(), [](const auto& stage) {
    const auto& tasks = stage.second.medaltaskinfo();
    return !tasks.empty() && tasks.begin()->second.medaltaskstatus() == kClaimable;
  });
}

// As the server would describe the player to others.
ws::VisitUserSelfInfoResp OwnPage() {
  // Built anew on each call, so the card shows the managers' present values. Fields that aren't
  // set here, such as botid, keep their defaults.
  ws::VisitUserSelfInfoResp page;
  *page.mutable_userinfo() = FriendsDataManager::MyInfo();
  page.mutable_levelinfo()->set_userlevel(GameManager::PlayerData().Level());
  page.set_peoplecount(GameManager::PlayerData().Population());
  page.set_likecount(GameManager::FriendsDataManager().LikeCount());
  page.set_decorationscores(GameManager::UserResourceManager().GetDecorScore());
  page.set_leaguematchroomlevel(GameManager::LeagueMatchModule().GetResidentRoomLevel());
  page.set_leaguematchscore(GameManager::LeagueMatchModule().GetOrderLeagueMatchScore());
  for (const auto& [id, medal] : GameManager::AchievementsDataManager().medals.MedalDataDic)
    *page.add_newmedalinfos() = medal;
  return page;
}

}  // namespace

Waiting UserHomeDialog::Rewards() {
  return {.toCollect = GameManager::AchievementsDataManager().GetRedPointNum()};
}

void UserHomeDialog::ShowStart() {
  // The badge is given the function, not a number, so it can ask for the count again.
  achievementPoint->Follow(Rewards);
  // Comes before the tabs get their listeners, so switching the first tab on doesn't lead back
  // into ShowPage.
  ShowPage(dialogContext.openPage);
  for (const UserHomeDialogOpenPage each : {userInfo, achievement}) {
    // The enum value is the index of the tab: userInfo is 0, achievement is 1. A tab that goes off
    // reports false and is ignored, so one change of tab draws the page once.
    tab[size_t(each)]->onChanged.Add([this, each](bool isOn) {
      if (isOn) ShowPage(each);
    });
  }
  avatarBtn->onClick.Add(
      [] { SetAvatarDialog::ShowDialog(std::to_string(FriendsDataManager::MyInfo().faceurl())); });
  card->clanBtn->onClick.Add([] { CommunityHomeDialog::ShowDialog(); });
  nameBtn->onClick.Add([] { SetNameDialog::ShowDialog(FriendsDataManager::MyInfo().nickname()); });

  // Name and face are shown as the server has them, so one that it refuses never is.
  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onUserInfoUpdate.Subscribe(
      [this](const EventUserInfoUpdate&) { ShowUserInfo(); });
  subscriptions_ += achievementItems->onScrolled.Subscribe([this] { RefreshFlashes(); });
  Listen<RefreshMedalPanel>([this] { ShowUserInfo(); });
  // Passes false because new data may come while the player reads, and the list shouldn't jump
  // then.
  Listen<RefreshAchievementPanelData>([this] { ShowAchievements(false); });

  FriendsDataManager& friends = GameManager::FriendsDataManager();
  friends.QueryUserInfosForType({Run::Get<GameManager>().MyUserId()}, QueryUserInfoType::userInfo);
  // The answer may come after the dialog has gone; the Ref is then empty and nothing is drawn.
  friends.AddUserInfoTrigger([self = Ref(this)] {
    if (self) self->ShowUserInfo();
  });
  GameManager::AchievementsDataManager().GetMedalInfo();
}

void UserHomeDialog::ShowPage(UserHomeDialogOpenPage chosen) {
  // While the achievements are locked, the player is told the level that opens them and gets the
  // userInfo page instead. This covers a caller that asks for the page as well as a press on the
  // tab.
  if (chosen == achievement && !IsOpen(UnlockModuleType::CityHall)) {
    EventTipMessage::ShowTipMessage(LanguageHelper::Format(
        "harbor_toast", GameManager::UnlockControlModule().UnlockLevel(UnlockModuleType::CityHall)));
    chosen = userInfo;
  }
  // A press has already turned its tab on, so Set is left out then. It is needed when the dialog
  // opens, and when a locked page sends the player back to the other tab.
  if (!tab[size_t(chosen)]->isOn) tab[size_t(chosen)]->Set(true);
  page->SetCurrentState(int(chosen));
  if (chosen == userInfo) GameManager::AchievementsDataManager().SendGetNewMedalInfosReq();
  ShowUserInfo();
  // Both halves are redrawn whichever is in front, but scrolling waits for the achievement page. A
  // medal asked for therefore isn't used up while the list is out of sight.
  ShowAchievements(chosen == achievement);
  if (chosen == achievement) GameManager::NewGuideModule().TriggerUiGuide(GuideTypeUserHome);
}

void UserHomeDialog::ShowUserInfo() {
  card->ShowPlayer(OwnPage());
  if (const auto clan = ClanHandler::GetLocalClan())
    card->ShowClan(clan->groupName, GuildModule::GetUserGuideInfo().second, clan->faceURL);
  else
    card->ShowClan(LanguageHelper::Text("clan_title"), LanguageHelper::Text("clan_find"), "");
}

// Goes through the ids in the order of the rows and asks for the reward of each stage that
// StagesOf gives for them.
void UserHomeDialog::Claim(const Button& pressed) {
  AchievementsDataManager& achievements = GameManager::AchievementsDataManager();
  ClaimAll(achievementItems, &AchievementItem::claimButton,
           IdsOf(achievements.GetSortedAchievementInfoList()), pressed, [&](int id, Object& from) {
             for (const AchievementStage& stage : achievements.StagesOf(id))
               achievements.GetMedalTaskReward(id, stage, &from);
           });
}

void UserHomeDialog::RefreshExperiencePanelInfo() {
  std::vector<ws::ExperienceInfo> counters;
  for (const auto& [id, count] : GameManager::AchievementsDataManager().experience) {
    counters.emplace_back().set_id(id);
    counters.back().set_num(count);
  }
  experienceItems.Show(std::move(counters),
                       [](ExperienceItem& row, const ws::ExperienceInfo& counter) { row.Init(counter); });
  // This state is chosen by name, as it has no value in UserHomeDialogOpenPage. The tabs are left
  // as they were.
  page->SetCurrentState("Experience");
}

void UserHomeDialog::RefreshFlashes() {
  const Rect list = achievementItems->GetBox().OnScreen();
  for (int place = 0; place < achievementItems->Count(); ++place) {
    AchievementItem* row = achievementItems[place];
    // A place in the list may have no row at the moment, so there is nothing to flash there.
    if (!row) continue;
    const Rect area = Box::Of(row->object)->OnScreen();
    // Allows for less than one unit of rounding. A row 120 high flashes with 119.5 in view, but
    // not with 119, since 119 > 119 is false.
    row->RefreshFlashObj(area.Intersect(list).height > area.height - 1);
  }
}

void UserHomeDialog::ShowAchievements(bool scroll) {
  const AchievementsDataManager& achievements = GameManager::AchievementsDataManager();
  const std::vector<Medal> medals = achievements.GetSortedAchievementInfoList();
  // Counts stages, not medals: with 2 of 3 stages done in one medal and 1 of 5 in another, the
  // total reads 3/8.
  int finished = 0, stages = 0;
  for (const auto& [id, ofMedal] : medals) {
    finished += achievements.GetAchievementFinishStage(id);
    stages += achievements.GetAchievementStageNum(id);
  }
  totalProgress->Set(medals.empty() ? Phrase()
                                    : LanguageHelper::Format("named_notice",
                                                             LanguageHelper::Text("profile_achievements"),
                                                             fmt::format("{}/{}", finished, stages)));
  noAchievements->SetActive(medals.empty());
  achievementItems.Show(IdsOf(medals), [](AchievementItem& row, int id) { row.Init(id); });

  // The rows have just been filled again without any scrolling, so the flashes must be worked out
  // here too.
  RefreshFlashes();

  if (!scroll) return;
  // The medal asked for is taken once and reset to 0. The next time the page is chosen, the list
  // goes to the first medal with a reward waiting instead. An id that isn't in the list scrolls
  // nowhere.
  const int asked = std::exchange(dialogContext.achievementId, 0);
  const auto target = asked != 0 ? std::ranges::find(medals, asked, &Medal::first)
                                 : std::ranges::find_if(medals, HasRewardWaiting);
  if (target == medals.end()) return;
  achievementItems->SetOffset(achievementItems->Range());  // from the end, the row comes to the top
  achievementItems->ScrollTo(int(target - medals.begin()));
}

}  // namespace game
