/*
 * Gives two lists of functions, each of which opens a window or a pair of them when it is called.
 * Windows that need no more than fixed arguments are opened by short lambdas. Those that show
 * something out of the player's data have a helper, which looks for the first fitting clan member,
 * gift, offer, talk or medal. A helper that finds nothing suitable returns without opening that
 * window, so a call that shows nothing is no error by itself.
 */
#include "tests/game/ui/Windows.h"

#include "game/events/AchievementsDataManager.h"
#include "game/events/achievements/AchievementsDialog.h"
#include "game/events/leagues/LeagueEntranceDialog.h"
#include "game/events/leagues/LeagueWays.h"
#include "game/events/mastery/CareerMasterDialog.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/guild/SocializePanel.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/chat/FriendTabChatView.h"
#include "game/guild/clan/ClanMembers.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/guild/clan/CreateCommunityDialog.h"
#include "game/guild/clan/HelpItemDialog.h"
#include "game/guild/teams/TeamHallDialog.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/npc/ui/NpcDevelopmentDialog.h"
#include "game/npc/ui/NpcInfoDialog.h"
#include "game/npc/ui/NpcSkillDialog.h"
#include "game/orders/AdvertiseDialog.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/SellingEditDialog.h"
#include "game/orders/TradeModule.h"
#include "game/orders/TradingDialog.h"
#include "game/player/level/LevelDialog.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/player/warehouse/StashUpgradeDialog.h"
#include "game/player/warehouse/TemporarilyTakeDialog.h"
#include "game/production/decorations/DecorativeIllustrationsDialog.h"
#include "game/protocol/Game.h"
#include "game/rules/ChatConst.h"
#include "game/rules/ItemIds.h"
#include "game/scene/hud/SettingDialog.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/cropsteal/StealNpcListDialog.h"
#include "game/social/feed/MessageBoardDialog.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/gifts/CloverChestDialog.h"
#include "game/social/gifts/GiftDialogs.h"
#include "game/social/mail/MailDialog.h"
#include "game/social/profile/ProfileEditors.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/tasks/TaskDialog.h"
#include "game/tasks/TaskRecordDialog.h"
#include "tests/game/npc/Villagers.h"

namespace game {
namespace {

// The right to change the clan is asked first, and the local clan is read only after it was
// granted.
void EditClan() {
  if (GuildModule::May(RolePowerType::GroupModInfo))
    UI::Show<CreateCommunityDialog>(GuildInfoData::Of(*ClanHandler::GetLocalClan()));
}

// Opens the editor for the first member who stands below the player. A larger roleLevel is a lower
// rank: a player of level 2 passes over levels 1 and 2 and gets the first member of level 3.
void ManageMember() {
  const int rank = ClanHandler::GetMemberRole(SocialHelper::UserId());
  // Kept in a local list, because `below` points into it until the dialog has been shown.
  const std::vector<LocalGroupMember> members = GuildModule::GetMemberList();
  const auto below = std::ranges::find_if(members, [rank](const auto& one) { return one.roleLevel > rank; });
  // The comparison with end() guards *below. A player with nobody beneath them, or without the
  // right to remove members, gets no window.
  if (below != members.end() && GuildModule::May(RolePowerType::GroupMangeKick))
    UI::Show<GuildEditMemberDialog>(*below);
}

// Outside a clan there is nobody to ask, so nothing opens.
void AskClan() {
  if (GuildModule::IsInClan()) UI::Show<HelpItemDialog>();
}

void OpenGift() {
  // The check for empty comes before begin() is read. Which gift is shown depends on the order of
  // the container, as the first one is taken.
  const auto& gifts = GameManager::SendGiftModule().GiftInfos();
  if (!gifts.empty()) UI::Show<GiftAnimDialog>(gifts.begin()->second);
}

// The return ends the loop at the first place that is selling, so one dialog opens however many
// offers there are. With no offer the loop runs out and nothing opens.
void EditOffer() {
  for (const TradingData& place : GameManager::TradeModule().GetTradingPanelData())
    if (place.state == TradingItemState::SellingState) return SellingEditDialog::ShowDialog(place);
}

// As a long press on a talk does, and then the button to delete it.
void AskToDeleteTalk() {
  // Has to come before GetPanel, which asks for the panel that this call opens.
  SocializePanel::Open(SocialPanelTabType::FriendsPage);
  const auto talks = ConversationDBUtil::GetAllLocalConversationList();
  // Compares the conversationType of the talks and stops at the first between two people, so group
  // talks are passed over.
  const auto talk = std::ranges::find(talks, ChatConst::SingleChatType, &LocalConv::conversationType);
  SocializePanel* panel = Run::Get<TheUI>().GetPanel<SocializePanel>();
  // With no such talk, or no panel, the function ends here and the friends page stays open without
  // a question.
  if (talk == talks.end() || !panel) return;
  auto* bubble = CommonBaseBubble::CreateBubble<ConversationItemBubble>(*panel->object);
  // The bubble gets its talk before the button is raised, since the click has to know which talk
  // it is about.
  bubble->Setup(ConversationViewModelUtil::Transfer(*talk));
  // Calls the listeners of the button directly, so no touch has to find it on the screen.
  bubble->deleteBtn->onClick.Raise();
}

// One that can be had, if there is any.
void LookAtMedal() {
  // Goes through the medals in their sorted order and through the stages of each. The return
  // leaves both loops at the first stage that can be had, but the dialog is given the whole medal
  // and not that stage.
  for (const auto& [id, medal] : GameManager::AchievementsDataManager().GetSortedAchievementInfoList())
    for (const auto& [number, stage] : medal.medalstageinfo())
      if (stage.medalstagestatus() == ws::Status_CanGet) return AchievementsDialog::ShowDialog(id, medal);
}

}  // namespace

// Nothing opens while the list is built, as the entries are functions still to be called. Some
// dialogs stand in it several times with another argument, because each opens on a different page
// or kind: the tasks, for one, have three entries. None of the lambdas captures anything, so the
// list may be kept and called later.
std::vector<std::function<void()>> HomeWindows() {
  return {
      [] { StashDialog::ShowDialog(StashType::Crop); },
      [] { StashUpgradeDialog::ShowDialog(StashType::Crop); },
      [] { TemporarilyTakeDialog::ShowDialog(); },
      [] { LevelDialog::ShowDialog(); },
      [] { BuildStoreDialog::ShowDialog(BuildingType::Factory); },
      [] { BuildStoreDialog::ShowDialog(BuildingType::Tenement); },
      [] { BuildStoreDialog::ShowDialog(BuildingType::Garnish); },
      [] { BuildEdit::ShowBuildEdit(BuildEditType::Multi); },
      [] { DecorativeIllustrationsDialog::ShowDialog(); },
      [] { SettingDialog::ShowDialog(); },
      [] { GameplayMainDialog::ShowDialog(); },
      [] { UI::Show<CommunityHomeDialog>({}); },
      [] { UI::Show<CommunityHomeDialog>({GuildHomePanelType::RequestGuild}); },
      [] { UI::Show<TeamHallDialog>(); },
      [] { LeagueEntranceDialog::ShowDialog(); },
      [] { PlaneDialog::ShowDialog(OrderPanelType::Self); },
      [] { HarborDialog::ShowDialog(HarborPanelType::Self); },
      [] { NpcDevelopmentDialog::ShowDialog({}, 0); },
      [] { NpcDevelopmentDialog::ShowDialog(NpcDevelopmentType::Power, 0); },
      [] { NpcInfoDialog::ShowDialog(kGrace, {kGrace}, NpcInfoType::Info); },
      [] { NpcInfoDialog::ShowDialog(kGrace, {kGrace}, NpcInfoType::Skin); },
      [] { NpcSkillDialog::ShowDialog(kGrace, SkillType::ReduceTime); },
      [] { MailDialog::ShowDialog(); },
      [] { StealNpcListDialog::ShowDialog(); },
      [] { MessageBoardDialog::ShowDialog(); },
      [] { GiftInfoDialog::ShowDialog(); },
      [] { CloverChestDialog::ShowDialog(); },
      [] { FriendDialog::ShowDialog(FriendPageType::CurrentFriend, true); },
      [] { UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo); },
      [] { TaskDialog::ShowDialog(TaskUiType::GrowthTask); },
      [] { TaskDialog::ShowDialog(TaskUiType::DailyTask); },
      [] { TaskDialog::ShowDialog(TaskUiType::SalleTask); },
      [] { TaskRecordDialog::ShowDialog(); },
      [] { TradingDialog::ShowDialog(); },
  };
}

// Holds the helpers above along with windows reached from within others. Functions that can be
// called without arguments stand here by name. The rest need a lambda, also where arguments have
// defaults, because a default is lost once a function is stored as a pointer.
std::vector<std::function<void()>> InnerWindows() {
  return {
      EditClan,
      ManageMember,
      AskClan,
      OpenGift,
      EditOffer,
      LookAtMedal,
      [] { UI::Show<CareerMasterDetailDialog>({kWheat}); },
      AskToDeleteTalk,
      ResourceWheelUI::Open,
      AdvertiseDialog::ShowDialog,
      [] {
        // The two calls belong to one entry and in this order: the trading window is opened first,
        // and the dialog for adding an offer follows while it is there.
        TradingDialog::ShowDialog();
        TradingDialog::ShowAddDialog(StashType::Product);
      },
      [] { StashDialog::ShowDialog(StashType::TemporarilyStash); },
      [] { SocializePanel::Open(SocialPanelTabType::ClanPage); },
      [] { SocializePanel::Open(SocialPanelTabType::FriendsPage); },
      [] { LeagueWays::ShowLeagueMatchDialog(LeagueMatchType::Order); },
      [] { HuaRongDaoDialog::ShowDialog(GameModuleId::Match); },
      [] { SetAvatarDialog::ShowDialog(std::to_string(FriendsDataManager::MyInfo().faceurl())); },
      [] { UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement); },
  };
}

}  // namespace game
