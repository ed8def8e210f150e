/*
 * Runs the friends window and the dialog that asks for confirmation. A toggle's place in `tab` is
 * also the place of its page in Panels(), and switching closes all pages before it opens the
 * chosen one. While the window is open, a loop keeps asking for fresh friend data, and the clan's
 * tab comes and goes with the local clan.
 */
#include "game/social/friends/FriendDialog.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/Toggle.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/friends/FriendItem.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/socialsdk/groups/SocialGroup.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/TabPanelBase.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(FriendDialog, UI::Dialog)
VIEW(FriendTipsDialog, UI::Dialog)

void FriendDialog::ShowStart() {
  if (dialogContext.RefreshFriendList) GameManager::FriendsDataManager().RefreshModuleData();

  // Set before the first switch, because opening the friends page already draws rows that read it.
  friends->invitesToClan = dialogContext.invitesToClan;
  // The cast turns Default (-1) into a huge number, so it fails the test just as FriendSearch (10)
  // does with seven tabs. Both open the first page.
  SwitchPanelShow(size_t(dialogContext.Type) < tab.size() ? size_t(dialogContext.Type) : 0);
  for (size_t page = 0; page < tab.size(); ++page) {
    tab[page]->onChanged.Add([this, page](bool isOn) {
      if (isOn) SwitchPanelShow(page);
    });
  }

  const std::string id = FriendsDataManager::MyInfo().userid();
  ownId->Set(LanguageHelper::Format("profile_id", id));
  copyBtn->onClick.Add([id] {
    if (SocialSdk::Get().copyToClipboardFunc(id)) Toast("copy_success");
  });

  requestPoint->Follow(
      [] { return Waiting{.toCollect = GameManager::FriendsDataManager().redPoint, .isDot = true}; });
  newsPoint->Follow([] { return Waiting{.toCollect = GameManager::GuildModule().Unread().SocialCount}; });
  // Must follow the handlers above. If the window was opened on the clan's page but there is no
  // clan, this turns on the first toggle, and its handler is what then switches the page.
  RefreshTabState();
  subscriptions_ += SocialController::Instance().group.listener.onJoinedGroupsChange.Subscribe(
      [this](const LocalGroup&) { RefreshTabState(); });

  // Who may only now have chosen one.
  const auto refresh = [this] { ownName->Set(FriendsDataManager::MyInfo().nickname()); };
  refresh();
  Listen<EventFriendRefrsh>(refresh);
  // The loop has no exit of its own. It ends through the stop token, here that of the window's
  // life.
  Forget(KeepLooking(Life()));
}

// Friends play on: one asks for help, another has got it.
Task<> FriendDialog::KeepLooking(std::stop_token stop) {
  constexpr double kBetweenLooks = 10;  // seconds
  for (;;) {
    co_await Delay(kBetweenLooks, stop);
    // A look is skipped while the same request is still underway or the socket is down; the next
    // try comes ten seconds later.
    if (!Underway::Has("user.info.get") && Run::Get<WebsocketClient>().IfWebSocketConnected())
      GameManager::FriendsDataManager().RefreshAllFriendInfo();
  }
}

void FriendDialog::CloseStart() {
  if (!dialogContext.RefreshFriendList) GameManager::FriendsDataManager().RefreshAllFriendInfo();
}

std::array<TabPanelBase*, 7> FriendDialog::Panels() const {
  // The order must match `tab` and the values of FriendPageType: requests stand at 3, as
  // FriendRequest does. The news, at 6, has no value there.
  return {friends.Get(), clan.Get(),      strangers.Get(), requests.Get(),
          fans.Get(),    following.Get(), news.Get()};
}

void FriendDialog::SwitchPanelShow(size_t page) {
  // When a toggle's own handler calls this, the toggle is on already, and the test keeps it from
  // being set again.
  if (!tab[page]->isOn) tab[page]->Set(true);
  for (TabPanelBase* panel : Panels()) panel->ClosePanel();
  Panels()[page]->OpenPanel();
}

void FriendDialog::RefreshTabState() {
  Toggle& clanTab = *tab[size_t(FriendPageType::GuildFriend)];
  const std::optional<LocalGroup> ownClan = ClanHandler::GetLocalClan();
  // Done before the tab is hidden, so that the window doesn't stay on a page whose tab is gone.
  if (!ownClan && clanTab.isOn) tab.front()->Set(true);
  clanTab.object->SetActive(ownClan.has_value());
  if (ownClan) guildAvatarBox->SetGuildAvatar(ownClan->faceURL);
}

void FriendTipsDialog::ShowStart() {
  const bool isRequest = dialogContext.type == FriendPageType::FriendRequest;
  const Phrase deed = LanguageHelper::Text(isRequest ? "friend_quest_reject_title" : "friend_delete_title");
  title->Set(deed);
  sureBtn->text = deed;
  descriptionText->Set(
      LanguageHelper::Text(isRequest ? "friend_quest_reject_content" : "friend_delete_content"));
  cancelBtn->onClick.Add([this] { Close(); });
  sureBtn->onClick.Add([this] {
    // Copied before Close, so that the call after it needs neither the dialog nor its context.
    const std::function<void()> action = dialogContext.CallAction;
    Close();
    if (action) action();
  });
}

}  // namespace game
