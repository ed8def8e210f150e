/*
 * Lists who waits to join the group named in the dialog's context, with buttons to accept or
 * reject each. RefreshView builds the rows from the local group store, and the buttons only send
 * requests. A row is not removed by the tap itself: the group listener's signals call RefreshView
 * again, which reads the store anew.
 */
#include "game/guild/page/GroupViews.h"

#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {

VIEW(GroupApplicationDialog, UI::Dialog)

void GroupApplicationDialog::ShowStart() {
  if (dialogContext.GroupId.empty()) return Close();
  auto& groups = GuildModule::Group().listener;
  const auto refresh = [this](const auto&) { RefreshView(); };
  // A braced list needs pointers of one type, so the signals are joined in two loops. The generic
  // refresh ignores what they carry and fits both.
  for (auto* change : {&groups.onGroupApplicationAdded, &groups.onGroupApplicationDeleted})
    subscriptions_ += change->Subscribe(refresh);
  for (auto* answer : {&groups.onGroupApplicationAccepted, &groups.onGroupApplicationRejected})
    subscriptions_ += answer->Subscribe(refresh);
  RefreshView();
}

void GroupApplicationDialog::RefreshView() {
  const auto clan = ClanHandler::GetLocalClan();
  // Without a clan the text ends after the colon.
  memberCountText->Set(LanguageHelper::Text("member") + " : " +
                       (clan ? std::to_string(clan->memberCount) : std::string()));
  const auto waiting = GroupDB::GetAdminGroupApplicationByGroupID(dialogContext.GroupId, true);
  emptyPanel->SetActive(waiting.empty());
  contentRect.Show(waiting, &LocalAdminGroupRequest::userID,
                   [](ApplicationFriendView& row, const LocalAdminGroupRequest& application) {
                     row.Setup(UserDB::GetUserInfo(application.userID));
                     // Both ids are copied, since the list of applications is local to RefreshView
                     // and gone by the time of a tap.
                     row.acceptBtn->onClick.Set([clan = application.groupID, user = application.userID] {
                       GuildModule::Group().AcceptGroupApplication(clan, user);
                     });
                     row.rejectBtn->onClick.Set([clan = application.groupID, user = application.userID] {
                       GuildModule::Group().RefuseGroupApplication(clan, user);
                     });
                   });
}

}  // namespace game
