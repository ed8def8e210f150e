// The developers' page of a clan; players have CommunityHomeDialog.
#include "game/guild/page/ClanHall.h"

#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/chat/ChatField.h"
#include "game/guild/page/ClanForms.h"
#include "game/guild/page/ClanRoleDialog.h"
#include "game/guild/page/GroupViews.h"
#include "game/guild/views/CommonMsgDialog.h"
#include "game/protocol/Social.h"
#include "game/social/SocialViews.h"
#include "game/socialsdk/WSUtils.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

// Joins the widgets of the clan page to the clan module and to other dialogs. The two halls open
// and close their child panels together with themselves. The info panel works on localGroup_, a
// copy of the clan's record that SetView reads anew when the panel opens and when the clan's info
// changes. That copy goes on to the bubble of further actions, whose buttons open dialogs or,
// after a question, send the request to quit.
VIEW(ClanHallOutside, View)
VIEW(ClanInfoPanel, View)
VIEW(ClanMainBubble, View)
VIEW(ClanHallWithinV2, View)

void ClanHallOutside::OpenPanel() {
  TabPanelBase::OpenPanel();
  subscriptions_ += createBtn->onClick.Subscribe([] { UI::Show<ClanCreateDialog>(); });
  clanRecPanel->OpenPanel();
}

void ClanHallOutside::ClosePanel() {
  TabPanelBase::ClosePanel();
  clanRecPanel->ClosePanel();
}

void ClanHallWithinV2::OpenPanel() {
  TabPanelBase::OpenPanel();
  infoPanel->OpenPanel();
  memberPanel->OpenPanel();
}

void ClanHallWithinV2::ClosePanel() {
  TabPanelBase::ClosePanel();
  infoPanel->ClosePanel();
  memberPanel->ClosePanel();
}

void ClanInfoPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  // The event may tell of other groups, so ids are compared. localGroup_ is read when the event
  // comes, which makes it the clan that SetView took last.
  subscriptions_ +=
      GuildModule::Group().listener.onGroupInfoChanged.Subscribe([this](const LocalGroup& changed) {
        if (changed.groupID == localGroup_.groupID) SetView();
      });
  subscriptions_ += notificationText->onEnd.Subscribe([this](const std::string& text) { OnEndEditor(text); });
  // One handler serves both labels. It copies the bare id or name from localGroup_, not the
  // label's text, which has "ID: " in front. The toast comes only when the copy function reports
  // success.
  for (Button* label : {clanIDText.Get(), clanNameText.Get()})
    subscriptions_ += label->onClick.Subscribe([this, label] {
      const bool isId = label == clanIDText.Get();
      if (SocialSdk::Get().copyToClipboardFunc(isId ? localGroup_.groupID : localGroup_.groupName))
        Toast("copy_success");
    });
  subscriptions_ += menuBtn->onClick.Subscribe([this] {
    CommonBaseBubble::CreateBubble<ClanMainBubble>(*menuBtn->object, CommonBaseBubble::Side::Down)
        ->SetLocalGroup(localGroup_);
  });
  SetView();
}

void ClanInfoPanel::SetView() {
  // Without a clan this becomes a default record, so the lines below need no case of their own for
  // it.
  localGroup_ = ClanHandler::GetLocalClan().value_or(LocalGroup());
  clanIcon->Setup(localGroup_.faceURL);
  clanIDText->text = "ID: " + localGroup_.groupID;
  clanNameText->text = localGroup_.groupName;
  clanMemberText->Set(LanguageHelper::Format("named_notice", LanguageHelper::Text("member"),
                                             GuildModule::MemberCountOf(localGroup_)));
  notificationText->placeholder =
      LanguageHelper::Format("named_notice", LanguageHelper::Text("clan_notification"), "...");
  notificationText->Set(localGroup_.notification);
}

// Leaving the field without a change sends nothing. Else a copy of the whole record goes out with
// the new notice in it; localGroup_ keeps the old one until SetView runs again.
void ClanInfoPanel::OnEndEditor(const std::string& notice) {
  if (notice == localGroup_.notification) return;
  LocalGroup edited = localGroup_;
  edited.notification = notice;
  GuildModule::Group().SetGroupInfo(edited);
}

// To be called once for a bubble: Add stacks handlers, so a second call would run each action
// twice. The handlers hold copies of the clan, since the reference need not last until a tap.
void ClanMainBubble::SetLocalGroup(const LocalGroup& clan) {
  authorityBtn->object->SetActive(SocialHelper::IsSelf(clan.ownerUserID));
  applicationBtn->onClick.Add([clan] { UI::Show<GroupApplicationDialog>({clan.groupID}); });
  settingBtn->onClick.Add([clan] { UI::Show<ClanSettingDialog>(clan); });
  authorityBtn->onClick.Add([] { UI::Show<ClanRoleDialog>(); });
  chatBtn->onClick.Add(
      [clan] { ChatDialog::ShowDialog(clan.groupName, "", clan.groupID, ChatConst::ClanChatType); });
  searchBtn->onClick.Add([] { UI::Show<ClanSearchDialog>(); });
  quitBtn->onClick.Add([clan] { OnClickQuit(clan); });
  // A second handler beside the action. The actions above hold no pointer to the bubble, so they
  // don't depend on it staying open.
  for (Button* button : {applicationBtn.Get(), settingBtn.Get(), authorityBtn.Get(), chatBtn.Get(),
                         searchBtn.Get(), quitBtn.Get()})
    button->onClick.Add([this] { CloseBubble(); });
}

void ClanMainBubble::OnClickQuit(const LocalGroup& clan) {
  // The member count is taken when the player confirms, not when the question appears. An owner
  // with 3 members gets the error; one who is alone, with a count of 1, may quit, as may those who
  // aren't the owner.
  const auto quit = [clan] {
    if (SocialHelper::IsSelf(clan.ownerUserID) && GroupDB::GetGroupMemberCount(clan.groupID) != 1)
      return Toast("clan_leader_quit_error");
    GuildModule::Group().QuitGroup(clan.groupID);
  };
  CommonMsgDialog::Ask(LanguageHelper::Text("clan_quit_msg"), quit, {}, "clan_quit_title");
}

}  // namespace game
