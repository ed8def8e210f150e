#include "tests/game/ui/Windows.h"

#include "game/events/leagues/LeagueEntranceDialog.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/guild/teams/TeamHallDialog.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/minigames/hub/GameplayMainDialog.h"
#include "game/npc/ui/NpcDevelopmentDialog.h"
#include "game/npc/ui/NpcInfoDialog.h"
#include "game/npc/ui/NpcSkillDialog.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/TradingDialog.h"
#include "game/player/level/LevelDialog.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/player/warehouse/StashUpgradeDialog.h"
#include "game/player/warehouse/TemporarilyTakeDialog.h"
#include "game/production/decorations/DecorativeIllustrationsDialog.h"
#include "game/scene/hud/SettingDialog.h"
#include "game/social/cropsteal/StealNpcListDialog.h"
#include "game/social/feed/MessageBoardDialog.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/gifts/CloverChestDialog.h"
#include "game/social/gifts/GiftDialogs.h"
#include "game/social/mail/MailDialog.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/tasks/TaskDialog.h"
#include "game/tasks/TaskRecordDialog.h"
#include "tests/game/npc/Villagers.h"

namespace game {

std::vector<std::function<void()>> HomeWindows() {
  return {
      [] { StashDialog::ShowDialog(StashType::Crop); },
      [] { StashUpgradeDialog::ShowDialog(StashType::Crop); },
      [] { TemporarilyTakeDialog::ShowDialog(); },
      [] { LevelDialog::ShowDialog(); },
      [] { BuildStoreDialog::ShowDialog(BuildingType::Factory); },
      [] { BuildStoreDialog::ShowDialog(BuildingType::Tenement); },
      [] { BuildStoreDialog::ShowDialog(BuildingType::Garnish); },
      [] { BuildEdit::ShowEditMode(); },
      [] { DecorativeIllustrationsDialog::ShowDialog(); },
      [] { SettingDialog::ShowDialog(); },
      [] { GameplayMainDialog::ShowDialog(); },
      [] { CommunityHomeDialog::ShowDialog(); },
      [] { CommunityHomeDialog::ShowDialog(GuildHomePanelType::RequestGuild); },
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

}  // namespace game
